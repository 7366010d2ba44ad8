using System.Numerics;
using Vexillora.Client.Map;
using Vexillora.Engine.Tests;

namespace Vexillora.Client.Tests.Map;

/// <summary>A match on the map of fifteen areas, with the local player in the first seat.</summary>
public abstract class MatchMap : Vexillora.Match.Tests.Scene
{
    /// <summary>1 and 2 the player's, 4 his castle; 5 the second player's castle, 6 his; 8 the third's castle, 9 his; the rest free.</summary>
    protected const string Land = "43440079B98200F9C3000000000000";

    protected readonly HeardDevice Sounds = new();

    protected static MapArea Map => MapArea.instance!;
    protected static MapAreaElement Area(int id) => MapArea.GetMapAreaElement(id)!;
    protected static IEnumerable<MapAreaElement> Areas => Map.actMapManager!.Areas;

    /// <summary>What the client has sent since the last look, without the running numbers.</summary>
    protected override string[] Sent() => [.. SentMessages().Select(message =>
    {
        message.Remove("msgnum");
        return message.ToString();
    })];

    /// <summary>Opens the match; the castles stand already.</summary>
    protected void Begin(string state = "WAR", string phase = "ROUNDCHANGE", int gametype = 31, string more = "", string land = Land)
    {
        SoundManager.instance.Mixer = new SoundMixer(Sounds);
        Main.reconnectToGame = true;
        Tell(Game(gametype, state, phase, $$""","areas":"{{land}}","available":0{{more}}"""), 1.2);
        Main.reconnectToGame = false;
        Finish(Map.actMap!);
        Wait(.7);
    }

    /// <summary>Waits until a map can be seen.</summary>
    protected void Finish(MapModel map)
    {
        map.Shapes.Wait();
        Wait(.1);
    }

    /// <summary>Only what a message changes.</summary>
    protected void Next(string members, double wait = .7) => Tell($$"""{"type":"game",{{members}}}""", wait);

    /// <summary>Taps the map where the town of an area stands, as the pointer does.</summary>
    protected void Tap(int area) => Tap(Area(area).actTown.WorldPosition);

    protected void Tap(Vector3 place)
    {
        Ui.Handle(new InputFrame());
        var at = Area3D.instance!.mapAreaCamera.ToPicture(place, 1280 / 720f);
        var pointer = new SkiaSharp.SKPoint(at.X * 1280, at.Y * 720);
        Ui.Handle(new InputFrame { Pointer = pointer });
        Ui.Handle(new InputFrame { Pointer = pointer, Down = true });
        Ui.Handle(new InputFrame { Pointer = pointer });
        Wait(.1);
    }

    /// <summary>When something happened once more, in seconds, to the nearest half.</summary>
    protected string Times(double seconds, Func<int> count)
    {
        var times = new List<string>();
        for (var frame = 0; frame < seconds * 30; frame++)
        {
            while (times.Count < count()) times.Add(FormattableString.Invariant($"{Math.Round(frame / 15.0) / 2}"));
            Wait(.03);
        }
        return string.Join(' ', times);
    }

    protected static Vector3 Colour(int area)
    {
        var tint = Area(area).Node.Need<Model3D>("Ground").Values.Get("tint")!.Value;
        return new(tint.X, tint.Y, tint.Z);
    }
}
