using System.Diagnostics;
using System.Globalization;
using System.Runtime.InteropServices;
using Vexillora.Client;
using Vexillora.Client.Core;
using Vexillora.Client.Map;
using Vexillora.Client.Match;
using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Engine;
using Vexillora.Engine.Graphics;

namespace Vexillora.Bench;

/// <summary>
/// Measures the map of a match in a window of 1280 × 720. The time of the game's own code is measured with Mesa's driver that draws
/// nothing. It has to be selected before a program starts, so each measurement has a process of its own.
/// </summary>
sealed class MapBench : IBench
{
    public const string Child = "--map-frames";

    const int Frames = 300;

    public IEnumerable<Measurement> Run()
    {
        if (!OperatingSystem.IsLinux()) yield break;
        var own = Measure(quality: 3, driver: false);
        yield return new("map: draw calls", own["calls"], 400, "");
        yield return new("map: triangles", own["triangles"], 500_000, "");
        yield return new("map: main thread without OpenGL, all of it moving, in the middle", own["middle"], 4, "ms");
        yield return new("map: the same, 99 frames in 100", own["slow"], 8, "ms");
        yield return new("map: from the first message until it is seen, nothing kept yet", own["loading"], 1, "s");
        var drawn = Measure(quality: 0, driver: true);
        yield return new("map without a graphics card: something small moves", drawn["calm"], 50, "ms");
        yield return new("map without a graphics card: all of it moves", drawn["middle"], 100, "ms");
    }

    static Dictionary<string, double> Measure(int quality, bool driver)
    {
        var start = new ProcessStartInfo(Environment.ProcessPath!, [Child, $"{quality}"]) { RedirectStandardOutput = true };
        if (!driver) start.Environment["GALLIUM_NOOP"] = "1";
        using var child = Process.Start(start)!;
        var lines = child.StandardOutput.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries);
        return lines.Where(line => line.StartsWith("= ")).Select(line => line.Split(' ')).ToDictionary(w => w[1], w => double.Parse(w[2], CultureInfo.InvariantCulture));
    }

    /// <summary>Shows the map and prints the measured values. Runs in a process of its own.</summary>
    public static void ShowFrames(int quality)
    {
        var home = AppContext.BaseDirectory;
        var assets = Path.Combine(home, "Assets");
        var painter = new Painter(Theme.Load(Path.Combine(assets, "Theme.xml")), new IconSet(Path.Combine(assets, "Icons")), new Typesetter(Path.Combine(home, "fonts")));
        var world = new World();
        using var window = new GameWindow("Vexillora bench", 1280, 720, w => new UserInterface(w, painter), world);
        GameClient.Start(world, UserInterface.Current!, new ClientOptions { Mute = true, ConfigAddress = "http://127.0.0.1:1" });
        world.Step(0);
        Main.instance.CancelCalls();
        Main.reconnectToGame = true;
        GameEngineV2Main.OnGameStateChanged(JsonValue.Parse("""
            {"type":"game","gametype":31,"mapid":"hu","state":"START","phase":"INIT","duration":60000,"areas":"00000000000000000000000000000000000000",
            "p1":{"userid":2001,"soldier":25,"vip_expire":4000000000,"action":true},"p2":{"userid":2002,"soldier":21,"vip_expire":4000000000},"p3":{"userid":2003,"soldier":18,"vip_expire":4000000000} }
            """));
        var stage = new WorldRenderer(world, Quality.FromLevel(quality));
        var loading = Stopwatch.StartNew();
        world.PersistentScene.Root.Add(new Node("match")).Add<Area3D>();
        while (MapArea.instance?.actMap is not { IsBuilt: true }) Frame();
        Say("loading", loading.Elapsed.TotalSeconds);
        GameEngineV2Main.OnGameStateChanged(JsonValue.Parse(
            """{"type":"game","state":"WAR","phase":"SELECTION","available":25377,"areas":"79424344434343B984838482C38483C3C4C3F9"}"""));
        Area3D.instance!.DrawGameSateChange();
        while (world.All<Castle>().Any(castle => !castle.IsBuilt)) Frame();
        for (var i = 0; i < 60; i++) Frame();

        var camera = Area3D.instance.mapAreaCamera;
        var calm = Times(() => { });
        var moving = Times(() => camera.HalfHeight += .0001f);
        Say("calls", DrawCount.Calls);
        Say("triangles", DrawCount.Triangles);
        Say("calm", calm[Frames / 2]);
        Say("middle", moving[Frames / 2]);
        Say("slow", moving[Frames * 99 / 100]);

        List<double> Times(Action move)
        {
            var times = new List<double>();
            for (var i = 0; i < Frames; i++)
            {
                move();
                var before = quality == 0 ? Stopwatch.GetTimestamp() * 1e3 / Stopwatch.Frequency : GetThreadTime();
                Frame();
                times.Add((quality == 0 ? Stopwatch.GetTimestamp() * 1e3 / Stopwatch.Frequency : GetThreadTime()) - before);
            }
            times.Sort();
            return times;
        }

        void Frame()
        {
            world.Step(1 / 30.0);
            if (stage.DetectChanges()) stage.Draw(1280, 720);
            Raylib_cs.Raylib.SwapScreenBuffer();
        }
        static void Say(string name, double value) => Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"= {name} {value:0.###}"));
    }

    /// <summary>Returns the processor time that this thread has used, in milliseconds. Other programs don't change it.</summary>
    static double GetThreadTime()
    {
        const int thisThread = 3;
        _ = clock_gettime(thisThread, out var time);
        return time.Seconds * 1e3 + time.Nanoseconds / 1e6;
    }

    [StructLayout(LayoutKind.Sequential)]
    record struct Time(long Seconds, long Nanoseconds);

    [DllImport("libc")]
    static extern int clock_gettime(int clock, out Time time);
}
