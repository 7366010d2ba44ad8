using SkiaSharp;
using Vexillora.Client.Core;
using Vexillora.Engine;

namespace Vexillora.Tour;

/// <summary>Tries every language in the place of the one that is shown, without a picture: does each text still fit?</summary>
public sealed class Languages(Interface ui)
{
    readonly Wording wording = new(new TextFiles(Path.Combine("src", "Client", "Assets", "Texts")).In(TextFiles.Base).Keys);

    /// <summary>What doesn't fit, each with its language and key. Afterwards everything stands there as before.</summary>
    public List<string> Look()
    {
        var (shownIn, faults) = (Lang.langId, new List<string>());
        var known = Misfits().Select(Place).ToHashSet();
        var texts = ui.World.Scenes.Append(ui.World.Lasting).SelectMany(scene => scene.Root.Below()).OfType<Text>().Where(text => text.Active && text.Value != "")
            .Select(text => (Text: text, Before: text.Value, IsOwn: text.Key != "", Words: text.Key != "" ? new(text.Key, () => Lang.Get(text.Key)) : wording.Find(text.Value)!))
            .Where(text => text.Words is not null).ToList();
        foreach (var language in Lang.langIds.Skip(1).Where(language => language != shownIn && language != "us"))
        {
            Lang.langId = language; // texts that know their key follow by themselves
            foreach (var text in texts.Where(text => !text.IsOwn)) text.Text.Value = text.Words.Say();
            var keys = texts.ToLookup(text => text.Text.Value, text => text.Words.Keys);
            faults.AddRange(from misfit in Misfits()
                            where !known.Contains(Place(misfit))
                            let key = keys.Where(text => misfit.Contains(text.Key)).MaxBy(text => text.Key.Length)
                            select $"{language} {(key is null ? "" : string.Join(", ", key.Distinct()) + ": ")}{misfit}");
            // A list may have filled a row anew meanwhile: then that stays.
            foreach (var (text, before, _, _) in texts.Where(text => !text.IsOwn && text.Text.Value == text.Words.Say())) text.Value = before;
        }
        Lang.langId = shownIn;
        ui.RedrawAll();
        return faults;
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

    /// <summary>A row that is too full is so by another number in each language.</summary>
    static string Place(string misfit) => misfit.Split(" holds ")[0];
}
