using Vexillora.Desktop;
using Vexillora.Engine;
using Vexillora.Tour;

// Tour FOLDER [--scene NAME] [--lang ID] [--size WxH] [--short]
// Starts the real game against the real local server, visits every screen, saves pictures and says what is wrong.
string? folder = null, scene = null, language = null;
var sizes = new List<(int Width, int Height)>();
var isShort = false;
for (var i = 0; i < args.Length; i++)
    switch (args[i])
    {
        case "--scene": scene = args[++i]; break;
        case "--lang": language = args[++i]; break;
        case "--size": sizes.Add(Options.ParseSize(args[++i])); break;
        case "--short": isShort = true; break;
        default: folder = args[i]; break;
    }
if (folder is null)
{
    Console.Error.WriteLine("./test --tour FOLDER [--scene NAME] [--lang ID] [--size WxH]");
    return 2;
}
if (sizes.Count == 0) sizes = isShort || scene is not null ? [(1280, 720)] : [(1280, 720), (1024, 768), (1680, 720)];
var stops = Stops.All.Where(s => scene is null || s.Name.Contains(scene, StringComparison.OrdinalIgnoreCase)).ToList();
if (stops.Count == 0)
{
    Console.Error.WriteLine($"There is no stop '{scene}'. There are: {string.Join(", ", Stops.All.Select(s => s.Name))}");
    return 2;
}
var (pictures, faults) = (0, 0);
foreach (var size in sizes)
{
    var place = sizes.Count > 1 ? Path.Combine(folder, $"{size.Width}x{size.Height}") : folder;
    var data = Directory.CreateTempSubdirectory("vexillora-tour").FullName;
    using (var game = new Game(new Options { Data = data, Size = size, Mute = true }))
    {
        var guide = new Guide(game, place) { IsShort = isShort };
        World.Fault += Report;
        foreach (var (name, visit) in stops)
        {
            var before = guide.Faults.Count;
            visit(guide);
            Console.WriteLine($"{name} {size.Width}x{size.Height}: {(guide.Faults.Count == before ? "fine" : "")}");
            foreach (var fault in guide.Faults.Skip(before)) Console.WriteLine("  " + fault);
        }
        World.Fault -= Report;
        pictures += guide.Pictures;
        faults += guide.Faults.Count;

        void Report(string where, Exception e) => guide.Fault($"{where}: {e}");
    }
    try
    {
        Directory.Delete(data, true);
    }
    catch (IOException)
    {
        // Shapes that were still being kept for the next start; the system clears its temporary folder.
    }
}
Console.WriteLine($"{pictures} pictures, {faults} faults");
return faults == 0 ? 0 : 1;
