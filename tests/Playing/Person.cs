using System.Diagnostics;
using System.Runtime.CompilerServices;
using Microsoft.Extensions.Time.Testing;
using SkiaSharp;

namespace Vexillora.Playing;

/// <summary>
/// Somebody at the game, in a program without a window: reads, points, types, and lets time pass. A fault inside the client
/// ends the test where it happens.
/// </summary>
public abstract class Person : IDisposable
{
    protected const double Frame = 1.0 / GameWindow.LogicRate;

    /// <summary>How long a button may take to come within reach, in the game's time.</summary>
    const double UntilReached = 5;

    static readonly string Home = AppContext.BaseDirectory;

    protected static readonly Painter Painter = new(
        Theme.Load(Path.Combine(Home, "Assets", "Theme.xml")), new IconSet(Path.Combine(Home, "Assets", "Icons")), new Typesetter(Path.Combine(Home, "fonts")));

    readonly List<string> faults = [];
    SKPoint pointer;

    protected Person()
    {
        foreach (var owner in Enum.GetValues<Of>()) Belongings.Forget(owner); // nobody inherits what another test has left
        World.Fault += Note;
    }

    public World World { get; protected set; } = new();
    public Interface Ui { get; protected set; } = null!;
    public FakeTimeProvider Clock { get; } = new(new DateTimeOffset(2026, 12, 25, 12, 0, 0, TimeSpan.Zero));

    /// <summary>For tests that provoke faults inside the client.</summary>
    protected bool ForgivesFaults { get; set; }

    void Note(string where, Exception fault) => faults.Add($"{where}: {fault}");

    void CheckFaults()
    {
        if (!ForgivesFaults) Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    public virtual void Dispose()
    {
        World.Fault -= Note;
        GC.SuppressFinalize(this);
    }

    /// <summary>One frame of the game.</summary>
    protected virtual void Step()
    {
        Clock.Advance(TimeSpan.FromSeconds(Frame));
        World.Step(Frame);
    }

    public virtual void Wait(double seconds)
    {
        for (; seconds > 1e-6; seconds -= Frame) Step();
        CheckFaults();
    }

    /// <summary>Plays on until it has come so far.</summary>
    public void Until(Func<bool> isSo, [CallerArgumentExpression(nameof(isSo))] string what = "")
    {
        // Servers and other threads need real time.
        var (passed, patience) = (0.0, Stopwatch.StartNew());
        do
        {
            if (passed > 60 && patience.Elapsed > Patience) Assert.Fail($"Waited in vain for {what}. On {Screen} one reads: {string.Join(" | ", Texts)}");
            Step(); // what was done last shows in the next frame
            CheckFaults();
            passed += Frame;
        }
        while (!isSo());
    }

    protected static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);

    public void Until(string screen) => Until(() => Screen == screen, screen);

    public string Screen => World.ActiveScene.Name;

    /// <summary>All texts that can be read now.</summary>
    public IEnumerable<string> Texts => World.All<Text>().Where(text => text.Active && text.Value != "").Select(text => text.Value);

    /// <summary>Whether a text can be read, up to the first thing that the game fills in.</summary>
    public bool Reads(string key) => Texts.Any(text => text.Contains(Lang.Get(key).Split('#', '$', '%')[0]));

    public bool Shows(string name) => World.IsOpen(name);

    /// <summary>An element or a component that can be seen, by its name or path.</summary>
    public T Shown<T>(string name) where T : class =>
        Seen(element => Fits(element, name)).Select(element => element as T ?? element.Get<T>()).FirstOrDefault(found => found is not null)
        ?? throw new KeyNotFoundException($"There is no '{name}' to be seen on {Screen}. One reads: {string.Join(" | ", Texts)}");

    IEnumerable<Element> Seen(Func<Element, bool> isIt) => World.All<Element>().Where(element => element.Active && isIt(element));

    /// <summary>"header/name" is a "name" somewhere below a "header".</summary>
    static bool Fits(Node element, string path)
    {
        var names = path.Split('/');
        if (element.Name != names[^1]) return false;
        var left = names.Length - 2;
        for (var above = element.Parent; above is not null && left >= 0; above = above.Parent)
            if (above.Name == names[left]) left--;
        return left < 0;
    }

    public void Click(string name) => Click(element => Fits(element, name), name);

    /// <summary>Presses as soon as it can be reached: nobody presses through a curtain or a message.</summary>
    public virtual void Click(Func<Element, bool> isIt, string name)
    {
        for (var (waited, patience) = (0.0, Stopwatch.StartNew()); ; waited += Frame)
        {
            Handle(new InputFrame { Pointer = pointer }); // arranges what is new
            var found = Seen(isIt).ToList();
            if (found.Find(IsReached) is { } element)
            {
                pointer = element.Middle;
                Handle(new InputFrame { Pointer = pointer });
                if (Ui.HearsPresses) break;
            }
            if (waited > UntilReached && patience.Elapsed > Patience)
                Assert.Fail(found.Count == 0 ? $"There is no '{name}' to press on {Screen}. One reads: {string.Join(" | ", Texts)}" : $"'{name}' on {Screen} can't be pressed: '{Ui.Hit(found[0].Middle)?.Path ?? "nothing"}' is under the pointer.");
            Step();
        }
        ClickAgain();
    }

    /// <summary>Presses where the pointer is, whatever lies there now: impatient people do.</summary>
    public void ClickAgain()
    {
        Handle(new InputFrame { Pointer = pointer });
        Handle(new InputFrame { Pointer = pointer, Down = true });
        Handle(new InputFrame { Pointer = pointer });
    }

    bool IsReached(Element element)
    {
        for (Node? hit = Ui.Hit(element.Middle); hit is not null; hit = hit.Parent)
            if (ReferenceEquals(hit, element)) return true;
        return false;
    }

    void Handle(InputFrame input) => Ui.Handle(input);

    /// <summary>Whoever answers has read what he is asked.</summary>
    public void Press(Key key)
    {
        while (!Ui.HearsPresses) Step();
        Handle(new InputFrame { Pointer = pointer, Keys = [new KeyPress(key)] });
    }

    public void Type(string text) => Handle(new InputFrame { Pointer = pointer, Typed = text });

    /// <summary>Puts a text in the place of what the field holds.</summary>
    public void Type(string field, string text)
    {
        Click(field);
        Press(Key.End);
        while (Shown<TextField>(field).Value != "") Press(Key.Backspace);
        Type(text);
    }

    /// <summary>Answers the message box that shows a text.</summary>
    public void Answer(string key, string button = "OK_BTN")
    {
        Until(() => Shows("AlertDialog") && Reads(key), $"the message '{key}'");
        Click(button);
    }

    /// <summary>Leaves a picture of the screen when a folder for them is named.</summary>
    public void Photo(string name, int width = 1280, int height = 720)
    {
        if (Environment.GetEnvironmentVariable("VEXILLORA_PICTURES") is not { Length: > 0 } folder) return;
        Ui.Resize(width, height);
        using var surface = SKSurface.Create(new SKImageInfo(width, height));
        Ui.RedrawAll();
        Ui.Draw(surface.Canvas);
        Ui.DrawFloats(surface.Canvas);
        using var file = File.Create(Path.Combine(folder, name + ".png"));
        surface.Snapshot().Encode(SKEncodedImageFormat.Png, 90).SaveTo(file);
        Ui.Resize(1280, 720);
    }
}
