using Vexillora.Client.Map;
using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Tour;

/// <summary>Takes screenshots of the map in several phases of a match.</summary>
static class MapStops
{
    public static void MatchMap(Guide guide)
    {
        guide.OpenHome();
        guide.ReceiveMessage($$$"""
            {"type":"game","gametype":21,"gameid":8,"mapid":"hu","state":"BASES","phase":"SELECTION","duration":30000,"round":1,"turn":1,"order":"123","areas":"{{{new string('0', 38)}}}","available":16404,"boosters":"",
            "p1":{"userid":{{{Guide.Me}}},"name":"Rowena","soldier":9,"points":0,"action":true,"vip_expire":4000000000},"p2":{"userid":2002,"name":"Baldwin","soldier":16,"points":0},"p3":{"userid":93,"soldier":23,"points":0} }
            """);
        guide.WaitUntil("the map", () => MapArea.instance?.actMap is { IsBuilt: true });
        guide.TakeScreenshot("Map-bases", 2);
        guide.ReceiveMessage("""{"type":"game","phase":"CHANGES","available":0,"areas":"00000000790000000000000000B900000000F9","p1":{"action":false}}""");
        guide.TakeScreenshot("Map-castles", 4);
        guide.ReceiveMessage("""{"type":"game","state":"AREAS","phase":"SELECTION","duration":30000,"available":1160,"p1":{"action":true}}""");
        guide.TakeScreenshot("Map-free-land", 2);
        guide.Wait(1);
        guide.ReceiveMessage("""{"type":"game","state":"WAR","phase":"SELECTION","duration":30000,"areas":"43438483790003C2428343C4C4B983C202C3F9","available":45122,"boosters":"WINGS,BUILD","mapevent":{"name":"GIFT","area":9}}""");
        guide.TakeScreenshot("Map-attack", 4.5);
        guide.ReceiveMessage("""{"type":"game","phase":"SHOWMARKER","available":0,"boosters":"","p1":{"selection":14}}""");
        guide.TakeScreenshot("Map-target", 1.5);
        guide.ReceiveMessage("""{"type":"game","phase":"CHANGES","areas":"43434443790043C242434B444441434202C3F9","p2":{"points":0}}""");
        guide.TakeScreenshot("Map-fallen-castle", 1);
        guide.ReceiveMessage("""{"type":"game","phase":"SELECTION","duration":30000,"p1":{"action":false,"selection":0},"p3":{"action":true}}""");
        guide.TakeScreenshot("Map-watching", 2);
        guide.Open("HomeScene");
    }

    /// <summary>
    /// Takes screenshots of an alliance match, in which two players fight against a computer player. This map has the castle that stands closest to
    /// the upper edge of the window, where something could be cut off.
    /// </summary>
    public static void MatchPartners(Guide guide)
    {
        guide.OpenHome();
        guide.ReceiveMessage($$$"""
            {"type":"game","gametype":11,"gameid":8,"mapid":"wd","state":"WAR","phase":"SELECTION","duration":30000,"round":1,"turn":1,"order":"123","areas":"43F94343C343C2C47943C343434282","available":10,"boosters":"",
            "p1":{"userid":{{{Guide.Me}}},"name":"Rowena","soldier":9,"points":1800,"action":true,"vip_expire":4000000000},"p2":{"userid":2002,"name":"Baldwin","soldier":16,"points":2000,"vipskin":"VIKI0000","vip_expire":4000000000},"p3":{"userid":93,"soldier":23,"points":2600} }
            """);
        guide.WaitUntil("the map", () => MapArea.instance?.actMap is { IsBuilt: true });
        guide.WaitUntil("the soldiers", () => guide.Game.World.All<VxSoldier>().Where(soldier => soldier.IsShown).All(soldier => soldier.IsReady));
        guide.TakeScreenshot("Partners-map", 2);
        guide.ReceiveMessage("""{"type":"game","phase":"SELECTION","available":0,"p1":{"action":false},"p3":{"action":true}}""");
        guide.TakeScreenshot("Partners-map-watching", 2);
        guide.Open("HomeScene");
    }
}
