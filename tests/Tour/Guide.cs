using SkiaSharp;
using Vexillora.Desktop;
using Vexillora.Engine;

namespace Vexillora.Tour;

/// <summary>Plays the game as a person does: looks, clicks, types, waits. Takes a picture of each place and has it checked.</summary>
public sealed class Guide(Game game, string folder)
{
    public const string InVain = "waited in vain";

    static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    readonly Inspector inspector = new(game.Interface);
    readonly List<string> faults = [];

    public Game Game => game;

    /// <summary>The player's language.</summary>
    public string Language { get; init; } = "xe";

    /// <summary>One picture of each place is enough.</summary>
    public bool IsShort { get; init; }

    public IReadOnlyList<string> Faults => faults;
    public int Pictures { get; private set; }

    public void Fault(string what) => faults.Add(what);

    /// <summary>Lets time pass until something is so; a fault when it takes too long.</summary>
    public bool Until(string what, Func<bool> isSo, TimeSpan? patience = null)
    {
        var end = DateTime.UtcNow + (patience ?? Patience);
        while (DateTime.UtcNow < end)
        {
            game.Window.Round();
            if (isSo()) return true;
        }
        Fault($"{InVain}: {what}");
        return false;
    }

    public void Wait(double seconds)
    {
        var end = DateTime.UtcNow.AddSeconds(seconds);
        while (DateTime.UtcNow < end) game.Window.Round();
    }

    /// <summary>Opens a scene by name and waits for it.</summary>
    public bool Open(string scene)
    {
        // While it starts, the game changes scenes by itself.
        if (!Until("the game has started", () => game.World.Scenes.Count > 0 && game.World.ActiveScene.Name != "WaitingScene")) return false;
        game.World.Load(scene);
        return Until($"scene {scene}", () => game.World.ActiveScene.Name == scene);
    }

    public bool IsOpen(string name) => game.World.IsOpen(name);

    public void Click(string name) => Click(element => element.Name == name, name);

    public void Click(Func<Element, bool> isIt, string name)
    {
        if (game.World.All<Element>().FirstOrDefault(e => e.Active && isIt(e)) is not { } element)
        {
            Fault($"there is no '{name}' to click");
            return;
        }
        var at = element.Middle;
        game.Interface.Handle(new InputFrame { Pointer = at });
        game.Interface.Handle(new InputFrame { Pointer = at, Down = true });
        game.Window.Round();
        game.Interface.Handle(new InputFrame { Pointer = at });
        game.Window.Round();
    }

    public void Type(string field, string text)
    {
        Click(field);
        game.Interface.Handle(new InputFrame { Pointer = game.Interface.Pointer, Typed = text });
    }

    /// <summary>A picture of what is there now, once nothing moves in.</summary>
    public void Photograph(string name, double settle = .6)
    {
        Wait(settle);
        game.Interface.Painter.Type.Misfits.Clear();
        game.Interface.RedrawAll();
        game.Window.Round();
        using var picture = game.Window.Photograph();
        foreach (var fault in inspector.Look(picture)) Fault($"{name}: {fault}");
        Directory.CreateDirectory(folder);
        using var file = File.Create(Path.Combine(folder, name + ".png"));
        picture.Encode(file, SKEncodedImageFormat.Png, 90);
        Pictures++;
    }
}
