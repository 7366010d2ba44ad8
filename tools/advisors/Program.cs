using System.Text.Json;
using SkiaSharp;
using Vexillora.Advisors;
using Vexillora.Client.Miniatures.Soldiers;
using Vexillora.Engine;

// Usage: Advisors FOLDER [NAME...]: renders the images of the advisor and the other characters that speak to the player (see advisors.json),
// or only those named, from the knees up on a transparent background.
// Usage: Advisors --soldiers FOLDER: renders the soldier of each level, from head to foot.
var scrap = Directory.CreateTempSubdirectory("vexillora-advisors").FullName;
Storage.Open(scrap); // an empty folder instead of the game's, whose cached 3D models lack the clothes and objects from Props.cs
if (args[0] == "--soldiers") TakeSoldiers(args[1]);
else TakeAdvisors(args[0], args[1..]);
Directory.Delete(scrap, true);

static void TakeAdvisors(string folder, string[] wanted)
{
    var recipes = Path.Combine(AppContext.BaseDirectory, "advisors.json");
    Props.RegisterAll();
    SoldierModel.Wardrobe.Read(recipes);
    var poses = new ClipLibrary(recipes, new SoldierRig());
    using var json = JsonDocument.Parse(File.ReadAllText(recipes), new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true });
    using var studio = new Studio(new(1200, 1200), low: .40f, high: 1.76f);
    foreach (var picture in json.RootElement.GetProperty("pictures").EnumerateObject().Where(p => wanted.Length == 0 || wanted.Contains(p.Name)))
    {
        var entry = picture.Value;
        string Word(string name, string otherwise) => entry.TryGetProperty(name, out var value) ? value.GetString()! : otherwise;
        float Number(string name, float otherwise) => entry.TryGetProperty(name, out var value) ? value.GetSingle() : otherwise;

        var figure = new SoldierFigure(Word("look", "")) { Yaw = Number("yaw", 0), Position = new(Number("x", 0), Number("y", 0), 0), Scale = new(Number("size", 1)) };
        figure.Arm(Enum.Parse<Weapons>(Word("holds", "SwordAndShield")));
        figure.Animator.Clips = poses;
        figure.Animator.Play(Word("pose", picture.Name));
        Save(studio.Render(figure), folder, picture.Name);
    }
}

static void TakeSoldiers(string folder)
{
    using var studio = new Studio(new(300, 400), low: -.10f, high: 2.44f);
    foreach (var level in Enumerable.Range(1, 25))
        foreach (var female in new[] { false, true })
        {
            var figure = new SoldierFigure(LookNames.Level(level, female)) { Yaw = -18 };
            figure.Arm(Weapons.SwordAndShield);
            figure.Animator.Play("sword and shield idle (4)");
            Save(studio.Render(figure), folder, LookNames.Level(level, female));
        }
}

static void Save(SKData picture, string folder, string name)
{
    Directory.CreateDirectory(folder);
    using (picture) File.WriteAllBytes(Path.Combine(folder, name + ".webp"), picture.ToArray());
    Console.WriteLine($"{name}: {new FileInfo(Path.Combine(folder, name + ".webp")).Length / 1024} KB");
}
