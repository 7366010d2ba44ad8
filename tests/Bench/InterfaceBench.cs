using System.Diagnostics;
using SkiaSharp;
using Vexillora.Client;
using Vexillora.Engine;

namespace Vexillora.Bench;

/// <summary>Measures how much time layout and the search for changed areas add to the drawing itself.</summary>
sealed class InterfaceBench : IBench
{
    readonly SKSurface surface = SKSurface.Create(new SKImageInfo(1280, 720));

    public IEnumerable<Measurement> Run()
    {
        var (world, ui) = Open("Gallery");
        using var recorder = new SKPictureRecorder();
        ui.RedrawAll();
        ui.Draw(recorder.BeginRecording(SKRect.Create(1280, 720)));
        using var recorded = recorder.EndRecording();

        var (replayed, redrawn, idle) = (double.MaxValue, double.MaxValue, double.MaxValue);
        for (var round = 0; round < 25; round++)
        {
            replayed = Math.Min(replayed, Time(() => surface.Canvas.DrawPicture(recorded)));
            redrawn = Math.Min(redrawn, Time(() =>
            {
                ui.RedrawAll();
                ui.Draw(surface.Canvas);
            }));
            idle = Math.Min(idle, Time(() => ui.Draw(surface.Canvas)));
        }
        yield return new("gallery, all drawn anew, against replaying its recorded drawing", redrawn / replayed, 1.3);
        yield return new("gallery, nothing changed, against replaying its recorded drawing", idle / replayed, .1);

        var list = world.Find<VirtualList>("players")!;
        world.Find<Toggle>("tabLists")!.Change(true);
        var (few, many) = (Scroll(100), Scroll(10_000));
        for (var round = 0; round < 20; round++) (few, many) = (Math.Min(few, Scroll(100)), Math.Min(many, Scroll(10_000)));
        yield return new("scrolling a list of 10,000 rows, against one of 100", many / few, 1.1);

        double Scroll(int rows)
        {
            list.Fill("ranked", [.. Enumerable.Range(0, rows)], (row, i) =>
            {
                row.SetText("Place", $"{i % 100}.");
                row.SetText("Name", $"Player {i % 100}");
            });
            list.Position = 0;
            ui.Draw(surface.Canvas);
            return Time(() =>
            {
                for (var i = 0; i < 60; i++)
                {
                    list.Position += 37;
                    ui.Draw(surface.Canvas);
                }
            });
        }
    }

    static (World, UserInterface) Open(string scene)
    {
        var home = AppContext.BaseDirectory;
        var assets = Path.Combine(home, "Assets");
        var world = new World();
        var painter = new Painter(Theme.Load(Path.Combine(assets, "Theme.xml")), new IconSet(Path.Combine(assets, "Icons")), new Typesetter(Path.Combine(home, "fonts")));
        world.SceneMaker = new Layouts(Path.Combine(home, "Layouts"), painter, typeof(GameClient).Assembly).MakeScene;
        var ui = new UserInterface(world, painter);
        world.Load(scene);
        world.Step(.03);
        return (world, ui);
    }

    static double Time(Action action)
    {
        var clock = Stopwatch.StartNew();
        action();
        return clock.Elapsed.TotalSeconds;
    }
}
