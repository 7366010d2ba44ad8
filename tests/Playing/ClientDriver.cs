using System.Diagnostics;
using System.Runtime.CompilerServices;
using Microsoft.Extensions.Time.Testing;
using SkiaSharp;

namespace Vexillora.Playing;

/// <summary>
/// Base class for tests that use the client as a person does: they read the screen, click, type and let time pass, without a window.
/// Exceptions inside the client fail the test.
/// </summary>
public abstract class ClientDriver : IDisposable
{
    /// <summary>Length of a frame, in seconds.</summary>
    protected const double Frame = 1.0 / GameWindow.LogicRate;

    /// <summary>Seconds of game time after which an element must be clickable.</summary>
    const double ClickTimeout = 5;

    static readonly string Home = AppContext.BaseDirectory;

    protected static readonly Painter Painter = new(
        Theme.Load(Path.Combine(Home, "Assets", "Theme.xml")), new IconSet(Path.Combine(Home, "Assets", "Icons")), new Typesetter(Path.Combine(Home, "fonts")));

    readonly List<string> faults = [];
    SKPoint pointer;

    protected ClientDriver()
    {
        foreach (var owner in Enum.GetValues<ResetEvent>()) StaticState.Reset(owner); // resets the client's static fields, which an earlier test may have changed
        World.Fault += RecordFault;
    }

    public World World { get; protected set; } = new();
    public UserInterface Ui { get; protected set; } = null!;
    public FakeTimeProvider Clock { get; } = new(new DateTimeOffset(2026, 12, 25, 12, 0, 0, TimeSpan.Zero));

    /// <summary>Whether exceptions inside the client are ignored, for tests that provoke them.</summary>
    protected bool IgnoresFaults { get; set; }

    void RecordFault(string where, Exception fault) => faults.Add($"{where}: {fault}");

    void CheckFaults()
    {
        if (!IgnoresFaults) Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    public virtual void Dispose()
    {
        World.Fault -= RecordFault;
        GC.SuppressFinalize(this);
    }

    /// <summary>Advances the game by one frame.</summary>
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

    /// <summary>Advances the game until a condition is true. Fails the test if that takes both a minute of game time and 30 seconds of real time.</summary>
    public void WaitUntil(Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string what = "")
    {
        // Game time passes faster than real time, but servers and background threads need real time.
        var (passed, patience) = (0.0, Stopwatch.StartNew());
        do
        {
            if (passed > 60 && patience.Elapsed > Timeout) Assert.Fail($"Waited in vain for {what}. On {Screen} one reads: {string.Join(" | ", Texts)}");
            Step(); // the last action takes effect in the next frame
            CheckFaults();
            passed += Frame;
        }
        while (!condition());
    }

    protected static readonly TimeSpan Timeout = TimeSpan.FromSeconds(30);

    public void WaitUntil(string screen) => WaitUntil(() => Screen == screen, screen);

    public string Screen => World.ActiveScene.Name;

    /// <summary>Contents of all visible text elements.</summary>
    public IEnumerable<string> Texts => World.All<Text>().Where(text => text.Active && text.Value != "").Select(text => text.Value);

    /// <summary>Whether the text with this key is visible. Only its part before the first placeholder is compared.</summary>
    public bool IsTextShown(string key) => Texts.Any(text => text.Contains(Lang.Get(key).Split('#', '$', '%')[0]));

    public bool IsShown(string name) => World.IsOpen(name);

    /// <summary>Returns a visible element, or its component of type T, by the element's name or path.</summary>
    public T GetShown<T>(string name) where T : class =>
        FindShown(element => MatchesPath(element, name)).Select(element => element as T ?? element.Get<T>()).FirstOrDefault(found => found is not null)
        ?? throw new KeyNotFoundException($"There is no '{name}' to be seen on {Screen}. One reads: {string.Join(" | ", Texts)}");

    IEnumerable<Element> FindShown(Func<Element, bool> isMatch) => World.All<Element>().Where(element => element.Active && isMatch(element));

    /// <summary>Whether an element has this name or path. The path "header/name" matches an element "name" anywhere below an element "header".</summary>
    static bool MatchesPath(Node element, string path)
    {
        var names = path.Split('/');
        if (element.Name != names[^1]) return false;
        var left = names.Length - 2;
        for (var above = element.Parent; above is not null && left >= 0; above = above.Parent)
            if (above.Name == names[left]) left--;
        return left < 0;
    }

    public void Click(string name) => Click(element => MatchesPath(element, name), name);

    /// <summary>Clicks an element as soon as nothing covers it. Fails the test if that takes too long.</summary>
    public virtual void Click(Func<Element, bool> isMatch, string name)
    {
        for (var (waited, patience) = (0.0, Stopwatch.StartNew()); ; waited += Frame)
        {
            Handle(new InputFrame { Pointer = pointer }); // updates the layout of new elements
            var found = FindShown(isMatch).ToList();
            if (found.Find(IsReached) is { } element)
            {
                pointer = element.MiddleInPixels;
                Handle(new InputFrame { Pointer = pointer });
                if (Ui.AcceptsClicks) break;
            }
            if (waited > ClickTimeout && patience.Elapsed > Timeout)
                Assert.Fail(found.Count == 0 ? $"There is no '{name}' to press on {Screen}. One reads: {string.Join(" | ", Texts)}" : $"'{name}' on {Screen} can't be pressed: '{Ui.Hit(found[0].MiddleInPixels)?.Path ?? "nothing"}' is under the pointer.");
            Step();
        }
        ClickAgain();
    }

    /// <summary>Clicks at the pointer's current position, whatever is there now.</summary>
    public void ClickAgain()
    {
        Handle(new InputFrame { Pointer = pointer });
        Handle(new InputFrame { Pointer = pointer, Down = true });
        Handle(new InputFrame { Pointer = pointer });
    }

    bool IsReached(Element element)
    {
        for (Node? hit = Ui.Hit(element.MiddleInPixels); hit is not null; hit = hit.Parent)
            if (ReferenceEquals(hit, element)) return true;
        return false;
    }

    void Handle(InputFrame input) => Ui.Handle(input);

    /// <summary>Presses a key as soon as the client accepts input. It ignores input for a moment after a message appears.</summary>
    public void Press(Key key)
    {
        while (!Ui.AcceptsClicks) Step();
        Handle(new InputFrame { Pointer = pointer, Keys = [new KeyPress(key)] });
    }

    public void Type(string text) => Handle(new InputFrame { Pointer = pointer, Typed = text });

    /// <summary>Replaces the content of a text field.</summary>
    public void Type(string field, string text)
    {
        Click(field);
        Press(Key.End);
        while (GetShown<TextField>(field).Value != "") Press(Key.Backspace);
        Type(text);
    }

    /// <summary>Waits for the message box with this text, and clicks one of its buttons.</summary>
    public void AnswerMessageBox(string key, string button = "OK_BTN")
    {
        WaitUntil(() => IsShown("AlertDialog") && IsTextShown(key), $"the message '{key}'");
        Click(button);
    }

    /// <summary>Saves a screenshot if the environment variable VEXILLORA_PICTURES names a folder.</summary>
    public void SaveScreenshot(string name, int width = 1280, int height = 720)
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
