using System.Diagnostics;
using System.Text.Json;
using SkiaSharp;
using Vexillora.Advisors;
using Vexillora.Client.Map.Soldiers;
using Vexillora.Engine;

// Advisors FOLDER [NAME...]: takes the picture of each pose with the soldiers' kit, on nothing, from the knees up.
const int Pixels = 1200, Rendered = 1800;
const float Wide = 1.76f, Low = .40f;

var home = AppContext.BaseDirectory;
var recipes = Path.Combine(home, "advisors.json");
var (folder, wanted) = (args[0], args[1..]);
Directory.CreateDirectory(folder);
var scrap = Directory.CreateTempSubdirectory("vexillora-advisors").FullName;
Storage.Open(scrap); // kept shapes know nothing of the parts below
Props.Teach();
SoldierModel.Wardrobe.Read(recipes);
var poses = new ClipBook(recipes, new SoldierRig());
using var json = JsonDocument.Parse(File.ReadAllText(recipes), new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true });

var assets = Path.Combine(home, "Assets");
var painter = new Painter(Theme.Load(Path.Combine(assets, "Theme.xml")), new IconSet(Path.Combine(assets, "Icons")), new Typesetter(Path.Combine(home, "fonts")));
var world = new World();
using var window = new GameWindow("Advisors", 640, 480, w => new Interface(w, painter), world);
var stage = new Stage3D(world, Quality.High);
window.Backdrop = stage;
World.Fault += (where, fault) => Console.Error.WriteLine($"{where}: {fault}");

var page = world.Lasting.Root.Add(new Element("page"));
var studio = world.Lasting.Root.Add(new Node("studio"));
studio.Add(new Light3D { Mood = Mood.LoadAll(Path.Combine(assets, "moods.json"))["studio"] });
var camera = studio.Add(new Camera3D { Position = new(0, Low + Wide / 2 + .12f, 9), Angle = 2 * MathF.Atan(Wide / 2 / 9 * 9 / 16) * 180 / MathF.PI, Page = page, PictureSize = (Rendered, Rendered) });
camera.LookAt(new(0, Low + Wide / 2, 0));

foreach (var picture in json.RootElement.GetProperty("pictures").EnumerateObject().Where(p => wanted.Length == 0 || wanted.Contains(p.Name)))
{
    var clock = Stopwatch.StartNew();
    var entry = picture.Value;
    string Word(string name, string otherwise) => entry.TryGetProperty(name, out var value) ? value.GetString()! : otherwise;
    float Number(string name, float otherwise) => entry.TryGetProperty(name, out var value) ? value.GetSingle() : otherwise;

    var figure = studio.Add(new SoldierFigure(Word("look", "")) { Yaw = Number("yaw", 0), Position = new(Number("x", 0), Number("y", 0), 0), Scale = new(Number("size", 1)) });
    figure.Arm(Enum.Parse<Weapons>(Word("holds", "SwordAndShield")));
    figure.Animator.Clips = poses;
    figure.Animator.Play(Word("pose", picture.Name));
    figure.Animator.Speed = 0;
    while (!figure.Dressed) window.Round();
    var shaped = clock.ElapsedMilliseconds;
    figure.Settle();
    window.Round();
    window.Round();

    using var kept = Shrink(window, stage.PictureOf(camera)!);
    using var data = kept.Encode(SKEncodedImageFormat.Webp, 84);
    File.WriteAllBytes(Path.Combine(folder, picture.Name + ".webp"), data.ToArray());
    Console.WriteLine($"{picture.Name}: {data.Size / 1024} KB, shaped in {shaped} ms, drawn in {clock.ElapsedMilliseconds - shaped} ms");
    figure.Destroy();
}

Directory.Delete(scrap, true);

static SKImage Shrink(GameWindow window, Vexillora.Engine.Graphics.GpuTexture texture)
{
    SKImage? small = null;
    window.Skia.Use(() =>
    {
        using var large = window.Skia.Show(texture);
        using var raster = large.ToRasterImage(true);
        using var surface = SKSurface.Create(new SKImageInfo(Pixels, Pixels, SKColorType.Rgba8888, SKAlphaType.Premul));
        surface.Canvas.DrawImage(raster, SKRect.Create(Pixels, Pixels), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        small = surface.Snapshot();
    });
    return small!;
}
