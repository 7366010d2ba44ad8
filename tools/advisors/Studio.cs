using SkiaSharp;
using Vexillora.Client.Miniatures.Soldiers;
using Vexillora.Engine;

namespace Vexillora.Advisors;

/// <summary>Renders figures on a transparent background, larger than needed, and scales the images down.</summary>
sealed class Studio : IDisposable
{
    readonly World world = new();
    readonly GameWindow window;
    readonly WorldRenderer renderer;
    readonly Camera3D camera;
    readonly Node root;
    readonly SKSizeI size;

    /// <param name="size">Size of the images, in pixels.</param>
    /// <param name="low">Height of the images' lower edge above the ground, in metres.</param>
    /// <param name="high">Height that the images show from there, in metres.</param>
    public Studio(SKSizeI size, float low, float high)
    {
        this.size = size;
        var home = AppContext.BaseDirectory;
        var assets = Path.Combine(home, "Assets");
        var painter = new Painter(Theme.Load(Path.Combine(assets, "Theme.xml")), new IconSet(Path.Combine(assets, "Icons")), new Typesetter(Path.Combine(home, "fonts")));
        window = new GameWindow("Advisors", 640, 480, w => new UserInterface(w, painter), world);
        window.Backdrop = renderer = new WorldRenderer(world, Quality.High);
        World.Fault += (where, fault) => Console.Error.WriteLine($"{where}: {fault}");

        root = world.PersistentScene.Root.Add(new Node("studio"));
        root.Add(new Light3D { Lighting = LightingSettings.LoadAll(Path.Combine(assets, "lightings.json"))["studio"] });
        const float away = 9;
        // a camera's angle is meant for a window of 16:9, so it has to be converted to the image's proportions
        var angle = 2 * MathF.Atan(high / 2 / away * size.Width / size.Height * 9 / 16) * 180 / MathF.PI;
        camera = root.Add(new Camera3D
        {
            Position = new(0, low + high / 2 + .12f, away),
            FieldOfView = angle,
            DisplayElement = world.PersistentScene.Root.Add(new Element("page")),
            TextureSize = (size.Width * 3 / 2, size.Height * 3 / 2),
        });
        camera.LookAt(new(0, low + high / 2, 0));
    }

    public SKData Render(SoldierFigure figure)
    {
        root.Add(figure);
        figure.Animator.Speed = 0;
        while (!figure.IsBuilt) window.RunOnce();
        figure.SettleCapeAndHair();
        window.RunOnce();
        window.RunOnce();
        SKData? picture = null;
        window.Skia.Use(() =>
        {
            using var large = window.Skia.WrapTexture(renderer.GetTexture(camera)!);
            using var raster = large.ToRasterImage(true);
            using var surface = SKSurface.Create(new SKImageInfo(size.Width, size.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
            surface.Canvas.DrawImage(raster, SKRect.Create(size.Width, size.Height), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
            using var small = surface.Snapshot();
            picture = small.Encode(SKEncodedImageFormat.Webp, 84);
        });
        figure.Destroy();
        return picture!;
    }

    public void Dispose() => window.Dispose();
}
