using Vexillora.Client.Core;
using Vexillora.Desktop;
using Vexillora.Engine;
using Vexillora.Tour;

// Tour FOLDER [--scene NAME] [--lang ID] [--size WxH] [--short]
// Starts the real game against the real local server, visits every screen, saves pictures and says what is wrong.
string? folder = null, scene = null;
var languages = new List<string>();
var sizes = new List<(int Width, int Height)>();
var isShort = false;
for (var i = 0; i < args.Length; i++)
    switch (args[i])
    {
        case "--scene": scene = args[++i]; break;
        case "--lang": languages.Add(args[++i]); break;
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
if (languages.Count == 0) languages = isShort || scene is not null ? ["xe"] : ["xe", "hu", "de"];
var stops = Stops.All.Where(s => scene is null || s.Name.Contains(scene, StringComparison.OrdinalIgnoreCase)).ToList();
if (stops.Count == 0)
{
    Console.Error.WriteLine($"There is no stop '{scene}'. There are: {string.Join(", ", Stops.All.Select(s => s.Name))}");
    return 2;
}
var (pictures, faults) = (0, 0);
var tours = languages.SelectMany(language => sizes, (language, size) => (language, size)).ToList();
foreach (var (language, size) in tours)
{
    var place = tours.Count > 1 ? Path.Combine(folder, $"{language}-{size.Width}x{size.Height}") : folder;
    var data = Directory.CreateTempSubdirectory("vexillora-tour").FullName;
    Lang.DeviceLanguage = language switch { "xe" or "us" => "en", "cz" => "cs", "rs" => "sr", "si" => "sl", "br" => "pt", "xs" or "ar" => "es", _ => language };
    using (var game = new Game(new Options { Data = data, Size = size, Mute = true }))
    {
        var guide = new Guide(game, place) { Language = language, IsShort = isShort || (language, size) != tours[0] };
        World.Fault += Report;
        foreach (var (name, visit) in stops)
        {
            var before = guide.Faults.Count;
            visit(guide);
            Console.WriteLine($"{name} {language} {size.Width}x{size.Height}: {(guide.Faults.Count == before ? "fine" : "")}");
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
