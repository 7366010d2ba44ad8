using SkiaSharp;

namespace Vexillora.Engine.Tests;

/// <summary>Base class for tests of the interface without a window. Opens a screen from the test's own layouts, and simulates pointer, keys and time.</summary>
public abstract class Stage : IDisposable
{
    static readonly string Home = AppContext.BaseDirectory;

    protected static readonly Painter Painter = new(
        Theme.Load(Path.Combine(Home, "Theme.xml")), new IconSet(Path.Combine(Home, "Icons")), new Typesetter(Path.Combine(Home, "fonts")));

    protected readonly World world = new();
    protected readonly UserInterface ui;

    protected Stage(string scene)
    {
        World.Fault += RecordFault;
        Text.Translate = key => key == "hello" ? "Hello there" : "missing: " + key;
        Assert.Empty(Painter.Theme.Faults);
        ui = new UserInterface(world, Painter);
        world.SceneMaker = new Layouts(Path.Combine(Home, "Layouts"), Painter, typeof(Stage).Assembly).MakeScene;
        world.Load(scene);
        Run(.03);
        Arrange();
    }

    /// <summary>Exceptions in event handlers and layouts, which the engine catches. Here they fail the test.</summary>
    readonly List<string> faults = [];

    void RecordFault(string where, Exception e) => faults.Add($"{where}: {e}");

    public void Dispose()
    {
        World.Fault -= RecordFault;
        Assert.Empty(faults);
    }

    /// <summary>Does something that is expected to raise exceptions.</summary>
    protected void ExpectFaults(Action act)
    {
        World.Fault -= RecordFault;
        act();
        World.Fault += RecordFault;
    }

    protected void Arrange() => ui.Hit(default);

    protected T FindElement<T>(string name) where T : class => world.Find<T>(name) ?? throw new KeyNotFoundException(name);

    protected void Run(double seconds)
    {
        for (var left = seconds; left > 1e-6; left -= .03) world.Step(Math.Min(left, .03));
    }

    protected void PointAt(SKPoint at, bool down = false) => ui.Handle(new InputFrame { Pointer = at, Down = down });

    protected void Click(Element on, Element? release = null)
    {
        PointAt(on.MiddleInPixels);
        PointAt(on.MiddleInPixels, down: true);
        PointAt((release ?? on).MiddleInPixels);
    }

    protected void Drag(SKPoint from, SKPoint to, int steps = 5)
    {
        PointAt(from);
        for (var i = 0; i <= steps; i++)
        {
            PointAt(new(from.X + (to.X - from.X) * i / steps, from.Y + (to.Y - from.Y) * i / steps), down: true);
            world.Step(.016);
        }
        PointAt(to);
    }

    protected void Press(Key key, bool control = false, bool shift = false) =>
        ui.Handle(new InputFrame { Pointer = ui.PointerInPixels, Keys = [new(key, control, shift)] });

    protected void Type(string text) => ui.Handle(new InputFrame { Pointer = ui.PointerInPixels, Typed = text });
}
