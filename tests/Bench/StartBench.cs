using System.Diagnostics;
using System.Text.RegularExpressions;

namespace Vexillora.Bench;

/// <summary>Measures the time from the start of the program to the first frame, which the game writes into its log.</summary>
sealed partial class StartBench : IBench
{
    [GeneratedRegex(@"First frame (\d+) ms")]
    private static partial Regex FirstFrame();

    public IEnumerable<Measurement> Run()
    {
        var best = double.MaxValue;
        for (var round = 0; round < 3; round++) best = Math.Min(best, Start());
        yield return new("process start to the first picture", best / 1000, 0, "s");
    }

    static double Start()
    {
        var data = Directory.CreateTempSubdirectory("vexillora-start").FullName;
        var log = Path.Combine(data, "client.log");
        var program = Path.Combine(AppContext.BaseDirectory, OperatingSystem.IsWindows() ? "Vexillora.exe" : "Vexillora");
        using var game = Process.Start(new ProcessStartInfo(program, ["--data", data, "--mute"]))!;
        try
        {
            for (var waited = 0; waited < 600; waited++)
            {
                Thread.Sleep(100);
                if (File.Exists(log) && FirstFrame().Match(Read(log)) is { Success: true } found) return double.Parse(found.Groups[1].Value);
            }
            throw new TimeoutException("The game showed no picture within a minute.");
        }
        finally
        {
            game.Kill(entireProcessTree: true);
            game.WaitForExit();
            Directory.Delete(data, true);
        }
    }

    static string Read(string file)
    {
        using var stream = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
        return new StreamReader(stream).ReadToEnd();
    }
}
