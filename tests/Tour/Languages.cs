using SkiaSharp;
using Vexillora.Client.Core;
using Vexillora.Engine;

namespace Vexillora.Tour;

/// <summary>Tries every language in the place of the one that is shown, without a picture: does each text still fit?</summary>
public sealed class Languages(Interface ui)
{
    static readonly string[] all = [.. Lang.langIds.Skip(1).Where(language => language != "us")];

    readonly HashSet<string> told = [];
    readonly Wording wording = new(new TextFiles(Path.Combine("src", "Client", "Assets", "Texts")).In(TextFiles.Base).Keys);

    /// <summary>What doesn't fit beyond what is known, each with its key and its languages, once. Afterwards everything stands there as before.</summary>
    public IEnumerable<string> Look()
    {
        var (shownIn, known) = (Lang.langId, ui.Painter.Type.Misfits.ToHashSet());
        var texts = ui.World.Scenes.Append(ui.World.Lasting).SelectMany(scene => scene.Root.Below()).OfType<Text>().Where(text => text.Active && text.Value != "")
            .Select(text => (Text: text, Before: text.Value, IsOwn: text.Key != "", Words: text.Key != "" ? new(text.Key, () => Lang.Get(text.Key)) : wording.Find(text.Value)!))
            .Where(text => text.Words is not null).ToList();
        var found = new List<(string Place, string Misfit, string Language)>();
        // What is shown comes last: rows are measured anew only when a text in them has changed.
        foreach (var language in all.Where(language => language != shownIn).Append(shownIn))
        {
            Lang.langId = language; // texts that know their key follow by themselves
            foreach (var text in texts.Where(text => !text.IsOwn)) text.Text.Value = language == shownIn ? text.Before : text.Words.Say();
            var keys = texts.ToLookup(text => text.Text.Value, text => text.Words.Keys);
            found.AddRange(from misfit in Misfits()
                           where !known.Contains(misfit)
                           let key = keys.Where(text => misfit.Contains(text.Key)).MaxBy(text => text.Key.Length)
                           select (key is null ? misfit.Split(" holds ")[0] : string.Join(", ", key.Distinct()), misfit, language));
        }
        // What lists have made meanwhile speaks another language.
        foreach (var list in ui.World.All<RowList>()) list.Refresh();
        ui.RedrawAll();
        return found.GroupBy(misfit => misfit.Place).Where(same => told.Add(same.Key)).Select(same =>
            $"{(same.Count() == all.Length ? "all languages" : string.Join(' ', same.Select(misfit => misfit.Language).Distinct()))}: {(same.First().Misfit.Contains(same.Key) ? "" : same.Key + ": ")}{same.MaxBy(misfit => misfit.Misfit.Length).Misfit}");
    }

    /// <summary>Arranges and sets everything as for a picture.</summary>
    List<string> Misfits()
    {
        using var nowhere = new SKNoDrawCanvas((int)(ui.Units.Width * ui.Scale), (int)(ui.Units.Height * ui.Scale));
        ui.Painter.Type.Misfits.Clear();
        ui.RedrawAll();
        ui.Draw(nowhere);
        ui.DrawFloats(nowhere);
        return [.. ui.Painter.Type.Misfits];
    }
}
