using Vexillora.Client.Core;
using Vexillora.Desktop;
using Vexillora.Engine;

namespace Vexillora.Tour;

/// <summary>One stop of the tour in one language and size of window.</summary>
sealed record Visit(string Stop, string Scene, string Language, string Size, bool IsShort, bool SpeaksAll, string Rested, string Folder, string Shapes)
{
    /// <summary>What the process that makes the visit is told.</summary>
    public string[] Words => ["--visit", Stop, Scene, Language, Size, IsShort.ToString(), SpeaksAll.ToString(), Rested, Folder, Shapes];

    public static Visit Parse(string[] words) => new(words[1], words[2], words[3], words[4], bool.Parse(words[5]), bool.Parse(words[6]), words[7], words[8], words[9]);

    /// <summary>Plays the game there and writes down every fault in a line of its own.</summary>
    public int Make()
    {
        var data = Directory.CreateTempSubdirectory("vexillora-tour").FullName;
        ShareShapes(data);
        Lang.DeviceLanguage = Language switch { "xe" or "us" => "en", "cz" => "cs", "rs" => "sr", "si" => "sl", "br" => "pt", "xs" or "ar" => "es", _ => Language };
        using (var game = new Game(new Options { Data = data, Size = Options.ParseSize(Size), Mute = true }))
        {
            // The same pictures on every day of the year.
            game.Server?.Direct(new() { ["do"] = "feast", ["name"] = "" });
            var guide = new Guide(game, Folder) { Language = Language, IsShort = IsShort, SpeaksAll = SpeaksAll, Rested = Rested };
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
            // Shapes that were still being kept for the next start; the system clears its temporary folder.
        }
        return 0;
    }

    void ShareShapes(string data)
    {
        try
        {
            Directory.CreateSymbolicLink(Path.Combine(data, "files"), Shapes);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Windows doesn't let everybody; then each game makes its own.
        }
    }
}
