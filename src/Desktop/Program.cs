using SkiaSharp;
using Vexillora.Engine;

namespace Vexillora.Desktop;

static class Program
{
    static void Main(string[] args)
    {
        var home = AppContext.BaseDirectory;
        World.Fault += (where, e) => Console.Error.WriteLine($"{where}: {e}");
        var world = new World();
        var assets = Path.Combine(home, "Assets");
        var painter = new Painter(Theme.Load(Path.Combine(assets, "Theme.xml")), new IconSet(Path.Combine(assets, "Icons")), new Typesetter(Path.Combine(home, "fonts")));
        var layouts = new Layouts(Path.Combine(home, "Layouts"), painter, System.Reflection.Assembly.Load("Vexillora.Client"));
        world.SceneMaker = layouts.MakeScene;
        using var window = new GameWindow("Vexillora", 1280, 720, w => new Interface(w, painter), world);
        world.Load(args[0]);
        for (var i = 0; i < 12; i++) window.Round();
        using var picture = window.Photograph();
        using var file = File.Create(args[1]);
        picture.Encode(file, SKEncodedImageFormat.Png, 90);
        foreach (var m in painter.Type.Misfits) Console.WriteLine(m);
    }
}
