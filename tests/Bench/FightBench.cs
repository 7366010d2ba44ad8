using System.Diagnostics;
using Raylib_cs;
using Vexillora.Client.Core;
using Vexillora.Client.Map.Battlegrounds;
using Vexillora.Client.Match;
using Vexillora.Engine;

namespace Vexillora.Bench;

/// <summary>Measures the time for a frame with two fighters without a graphics card: while they wait for the answers, and while they fight.</summary>
sealed class FightBench : IBench
{
    const int Frames = 60;

    static readonly GamePlayer attacker = new() { userid = 2001, gpId = 1, pid = 1, soldier = 21, color = "blue" }, defender = new() { userid = 2002, gpId = 2, pid = 2, soldier = 18, color = "red" };

    static readonly GameState game = new()
    {
        gamerule = "short", state = "WAR", phase = "MCQANSWER", actionPlayersNum = 2, p1 = attacker, p2 = defender,
        attacker = attacker, defender = defender, question = new GameQuestion { good = 1, p1ans = 1, p2ans = 2 },
    };

    public IEnumerable<Measurement> Run()
    {
        Raylib.SetTraceLogLevel(TraceLogLevel.Error);
        Raylib.InitWindow(1280, 720, "Vexillora bench");
        var (before, quality) = (GameEngineV2Main.gameData, Quality.Current);
        (GameEngineV2Main.gameData, Quality.Current, Main.myData) = (game, Quality.Low, JsonValue.Parse("""{"userid":2001}"""));
        var world = new World();
        var stage = new WorldRenderer(world, Quality.Low);
        var area = Open(world);
        do Frame();
        while (!area.IsReady);
        area.Draw();
        Time();
        yield return new("two fighters wait, without a graphics card", Time(), 50, "ms");
        game.phase = "MCQEVALUATE";
        area.Draw();
        yield return new("two fighters fight, without a graphics card", Time(), 100, "ms");
        (GameEngineV2Main.gameData, Quality.Current) = (before, quality);
        Raylib.CloseWindow();

        double Time()
        {
            var times = new List<double>();
            for (var i = 0; i < Frames; i++)
            {
                var start = Stopwatch.GetTimestamp();
                Frame();
                times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            }
            return times.Order().ElementAt(Frames / 2);
        }

        void Frame()
        {
            world.Step(1 / 30.0);
            stage.Draw(1280, 720);
            Raylib.SwapScreenBuffer();
        }
    }

    static MCQArea Open(World world)
    {
        var around = world.PersistentScene.Root.Add(new Node("around"));
        var camera = around.Add(new Vexillora.Engine.Camera3D());
        var area = world.PersistentScene.Root.Add(new Node3D("mcqWar2")).Add<MCQArea>(a => a.Camera = camera);
        area.Draw();
        return area;
    }
}
