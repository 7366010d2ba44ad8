using System.Numerics;
using Vexillora.Client.Map;
using Vexillora.Engine.Tests;

namespace Vexillora.Client.Tests.Map;

/// <summary>Base class for tests of a match on a map with 15 areas. The local player has the first seat.</summary>
public abstract class MapTest : Vexillora.Match.Tests.MatchScreenTest
{
    /// <summary>
    /// Areas of the map, two hexadecimal digits each. The local player owns areas 1, 2 and 4, the second player 5 and 6, and the third
    /// player 8 and 9. Their castles are in areas 4, 5 and 8.
    /// </summary>
    protected const string AreaStates = "43440079B98200F9C3000000000000";

    protected readonly RecordingSoundDevice Sounds = new();

    protected static MapArea Map => MapArea.instance!;
    protected static MapAreaElement Area(int id) => MapArea.GetMapAreaElement(id)!;
    protected static IEnumerable<MapAreaElement> Areas => Map.actMapManager!.Areas;

    /// <summary>Returns the messages that were sent since the last call, without their message numbers.</summary>
    protected override string[] TakeSentCommands() => [.. TakeSentMessages().Select(message =>
    {
        message.Remove("msgnum");
        return message.ToString();
    })];

    /// <summary>Opens a match in which the castles are already built.</summary>
    protected void StartMatch(string state = "WAR", string phase = "ROUNDCHANGE", int gametype = 31, string more = "", string areaStates = AreaStates)
    {
        SoundManager.instance.Mixer = new SoundMixer(Sounds);
        Main.reconnectToGame = true;
        ReceiveAndWait(MakeFirstMessage(gametype, state, phase, $$""","areas":"{{areaStates}}","available":0{{more}}"""), 1.2);
        Main.reconnectToGame = false;
        AwaitModel(Map.actMap!);
        Wait(.7);
    }

    /// <summary>Waits until the map's 3D model was generated.</summary>
    protected void AwaitModel(MapModel map)
    {
        map.MeshTask.Wait();
        Wait(.1);
    }

    /// <summary>Sends the client a message with these members of the match's state. All others stay as they are.</summary>
    protected void UpdateMatch(string members, double wait = .7) => ReceiveAndWait($$"""{"type":"game",{{members}}}""", wait);

    /// <summary>Clicks the map where the area's town stands.</summary>
    protected void ClickMap(int area) => ClickMap(Area(area).actTown.WorldPosition);

    protected void ClickMap(Vector3 place)
    {
        Ui.Handle(new InputFrame());
        var at = Area3D.instance!.mapAreaCamera.Project(place, 1280 / 720f);
        var pointer = new SkiaSharp.SKPoint(at.X * 1280, at.Y * 720);
        Ui.Handle(new InputFrame { Pointer = pointer });
        Ui.Handle(new InputFrame { Pointer = pointer, Down = true });
        Ui.Handle(new InputFrame { Pointer = pointer });
        Wait(.1);
    }

    /// <summary>Runs the game for this time. Returns the seconds at which the value of "count" has increased, rounded to halves.</summary>
    protected string FindIncreases(double seconds, Func<int> count)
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
        var tint = Area(area).Node.Need<Model3D>("Ground").Uniforms.Get("tint")!.Value;
        return new(tint.X, tint.Y, tint.Z);
    }
}
