using SkiaSharp;
using Vexillora.Client.Core;
using Vexillora.Engine;

namespace Vexillora.Tour;

/// <summary>Finds texts on the current screen that don't fit in other languages, without taking screenshots.</summary>
public sealed class Languages(UserInterface ui)
{
    static readonly string[] all = [.. Lang.langIds.Skip(1).Where(language => language != "us")];

    readonly HashSet<string> told = [];
    readonly Wording wording = new(new TextFiles(Path.Combine("src", "Client", "Assets", "Texts")).GetTexts(TextFiles.Base).Keys);

    /// <summary>
    /// Tries all languages on the current screen, and returns the texts that don't fit, each with its key and the languages concerned. Leaves out
    /// texts that have been reported before. Restores the screen afterwards.
    /// </summary>
    public IEnumerable<string> FindMisfits()
    {
        var (shownIn, known) = (Lang.langId, ui.Painter.Typesetter.Misfits.ToHashSet());
        var texts = ui.World.Scenes.Append(ui.World.PersistentScene).SelectMany(scene => scene.Root.Descendants()).OfType<Text>().Where(text => text.Active && text.Value != "")
            .Select(text => (Text: text, Before: text.Value, IsOwn: text.Key != "", Words: text.Key != "" ? new(text.Key, () => Lang.Get(text.Key)) : wording.Find(text.Value)!))
            .Where(text => text.Words is not null).ToList();
        var found = new List<(string Place, string Misfit, string Language)>();
        // The current language comes last. If it came first, no text would change, so the rows wouldn't be measured again.
        foreach (var language in all.Where(language => language != shownIn).Append(shownIn))
        {
            Lang.langId = language; // texts with a key update themselves
            foreach (var text in texts.Where(text => !text.IsOwn)) text.Text.Value = language == shownIn ? text.Before : text.Words.Say();
            var keys = texts.ToLookup(text => text.Text.Value, text => text.Words.Keys);
            found.AddRange(from misfit in Misfits()
                           where !known.Contains(misfit)
                           let key = keys.Where(text => misfit.Contains(text.Key)).MaxBy(text => text.Key.Length)
                           select (key is null ? misfit.Split(" holds ")[0] : string.Join(", ", key.Distinct()), misfit, language));
        }
        // Lists may have created rows in another language meanwhile.
        foreach (var list in ui.World.All<VirtualList>()) list.Refresh();
        ui.RedrawAll();
        return found.GroupBy(misfit => misfit.Place).Where(same => told.Add(same.Key)).Select(same =>
            $"{(same.Count() == all.Length ? "all languages" : string.Join(' ', same.Select(misfit => misfit.Language).Distinct()))}: {(same.First().Misfit.Contains(same.Key) ? "" : same.Key + ": ")}{same.MaxBy(misfit => misfit.Misfit.Length).Misfit}");
    }

    /// <summary>Lays out and draws the screen without output, and returns the texts that didn't fit.</summary>
    List<string> Misfits()
    {
        using var nowhere = new SKNoDrawCanvas((int)(ui.Size.Width * ui.Scale), (int)(ui.Size.Height * ui.Scale));
        ui.Painter.Typesetter.Misfits.Clear();
        ui.RedrawAll();
        ui.Draw(nowhere);
        ui.DrawFloats(nowhere);
        return [.. ui.Painter.Typesetter.Misfits];
    }
}
