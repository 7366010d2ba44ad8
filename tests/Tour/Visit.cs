using Vexillora.Client.Core;
using Vexillora.Desktop;
using Vexillora.Engine;

namespace Vexillora.Tour;

/// <summary>Test run that takes screenshots of one part of the game, in one language and window size. Each runs in a process of its own.</summary>
/// <param name="Stop">Name of the part of the game, such as "Clan" for the class ClanStops.</param>
/// <param name="Scene">Value of the command-line option "--scene", which may select only some of the screenshots.</param>
/// <param name="Language">Id of the language, such as "xe" for English.</param>
/// <param name="Size">Width and height of the window in pixels, such as "1280x720".</param>
/// <param name="IsShort">Whether some screenshots are left out, to save time.</param>
/// <param name="ChecksAllLanguages">Whether the texts of all languages are checked.</param>
/// <param name="IdleScreenshots">
/// Regular expression for the names of screenshots before which the game is left alone for a minute. Empty for none.
/// </param>
/// <param name="Folder">Folder for the screenshots.</param>
/// <param name="ModelCache">Folder in which all visits cache generated 3D models.</param>
sealed record Visit(string Stop, string Scene, string Language, string Size, bool IsShort, bool ChecksAllLanguages, string IdleScreenshots, string Folder, string ModelCache)
{
    /// <summary>Command-line arguments for the new process that takes the screenshots. It reads them with <see cref="Parse"/>.</summary>
    public string[] Arguments => ["--visit", Stop, Scene, Language, Size, IsShort.ToString(), ChecksAllLanguages.ToString(), IdleScreenshots, Folder, ModelCache];

    public static Visit Parse(string[] words) => new(words[1], words[2], words[3], words[4], bool.Parse(words[5]), bool.Parse(words[6]), words[7], words[8], words[9]);

    /// <summary>Runs the game, takes screenshots of one part of it, and prints each fault on a line of its own. Returns the exit code.</summary>
    public int Run()
    {
        var data = Directory.CreateTempSubdirectory("vexillora-tour").FullName;
        ShareShapes(data);
        Lang.DeviceLanguage = Language switch { "xe" or "us" => "en", "cz" => "cs", "rs" => "sr", "si" => "sl", "br" => "pt", "xs" or "ar" => "es", _ => Language };
        using (var game = new Game(new Options { Data = data, Size = Options.ParseSize(Size), Mute = true }))
        {
            // turns off seasonal events, so that the screenshots are the same on every day of the year
            game.Server?.ExecuteTestOrder(new() { ["do"] = "feast", ["name"] = "" });
            var guide = new Guide(game, Folder) { Language = Language, IsShort = IsShort, ChecksAllLanguages = ChecksAllLanguages, IdleScreenshots = IdleScreenshots };
            World.Fault += (where, e) => guide.Fault($"{where}: {e}");
            Tour.Stop.Find(Scene).First(stop => stop.Name == Stop).Visit(guide);
            foreach (var fault in guide.Faults) Console.WriteLine(fault.ReplaceLineEndings(" "));
        }
        try
        {
            Directory.Delete(data, true);
        }
        catch (IOException)
        {
            // Background tasks may still write generated 3D models. The system clears its temporary folder later.
        }
        return 0;
    }

    void ShareShapes(string data)
    {
        try
        {
            Directory.CreateSymbolicLink(Path.Combine(data, "files"), ModelCache);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Windows requires a permission for symbolic links. Without the link to the shared cache, this visit generates its own 3D models.
        }
    }
}
