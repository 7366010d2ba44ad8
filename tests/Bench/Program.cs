using System.Diagnostics;
using System.Reflection;
using Vexillora.Engine;

namespace Vexillora.Bench;

/// <summary>Result of a measurement, with the limit that it should not exceed. The unit "x" means that the value compares two measurements.</summary>
public readonly record struct Measurement(string Name, double Value, double Goal, string Unit = "x")
{
    public bool IsGood => Goal <= 0 || (Goal >= Value) != IsLeast;

    /// <summary>Whether the limit is a minimum instead of a maximum.</summary>
    public bool IsLeast { get; init; }
}

/// <summary>Group of measurements. The program runs all classes that implement this interface.</summary>
public interface IBench
{
    IEnumerable<Measurement> Run();
}

static class Program
{
    /// <summary>Number of rounds, if there is a number on the command line. Only some measurements use it.</summary>
    public static int? Rounds { get; private set; }

    static int Main(string[] args)
    {
        MemoryCleaner.ConfigureAllocator();
        if (args is [MapBench.Child, var quality])
        {
            MapBench.ShowFrames(int.Parse(quality));
            return 0;
        }
        foreach (var name in args)
            if (int.TryParse(name, out var number)) Rounds = number;
        args = [.. args.Where(name => !int.TryParse(name, out _))];
        var kinds = Assembly.GetExecutingAssembly().GetTypes().Where(t => typeof(IBench).IsAssignableFrom(t) && t.IsClass)
            .Where(t => args.Length == 0 || args.Any(a => t.Name.Contains(a, StringComparison.OrdinalIgnoreCase))).OrderBy(t => t.Name).ToList();
        var good = true;
        if (kinds.Count > 1)
        {
            // Each group runs in a process of its own, so that it doesn't influence the next one.
            foreach (var kind in kinds)
            {
                using var own = Process.Start(Environment.ProcessPath!, [kind.Name, .. Rounds is { } rounds ? [$"{rounds}"] : Array.Empty<string>()]);
                own.WaitForExit();
                good &= own.ExitCode == 0;
            }
            return good ? 0 : 1;
        }
        foreach (var kind in kinds)
            foreach (var figure in ((IBench)Activator.CreateInstance(kind)!).Run())
            {
                var goal = figure.Goal > 0 ? $"(goal: {(figure.IsLeast ? "at least" : "at most")} {figure.Goal:0.##})" : "";
                Console.WriteLine($"{(figure.IsGood ? "  " : "! ")}{figure.Name,-70} {figure.Value,9:0.00} {figure.Unit,-4} {goal}");
                good &= figure.IsGood;
            }
        return good ? 0 : 1;
    }
}
