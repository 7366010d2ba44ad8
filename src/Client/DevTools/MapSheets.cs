/*
 * Shows the maps page by page, each as a 3D model on its own table with light and camera, and as a
 * flat picture. Show() destroys the previous page's tables and calls AddMap() for each map of the
 * new one. AddMap() passes a made-up match through the static state of GameEngineV2Main, from
 * which the areas are then read, so the order of its steps matters.
 */
using System.Numerics;
using Vexillora.Client.Map;
using Vexillora.Client.Miniatures.Land;

namespace Vexillora.Client.DevTools;

/// <summary>Developer screen that shows all maps as they look in the middle of a match, six per page.</summary>
[DeveloperScreen]
public sealed class MapSheets : Component
{
    const int MapsPerPage = 6;

    readonly List<MapModel> maps = [];
    /// <summary>
    /// Starts as an empty node so that the first Show() has something to destroy.
    /// </summary>
    Node allMaps = new();
    Text title = null!;
    CameraImage[] views = [];
    int page;

    /// <summary>
    /// Rounds up, so that a partly filled last page counts: 13 maps give (13 + 5) / 6 = 3 pages.
    /// </summary>
    public static int Count => (MapFile.Ids.Count + MapsPerPage - 1) / MapsPerPage;

    /// <summary>Whether all maps on the current page are loaded.</summary>
    public bool Ready => maps.TrueForAll(map => map.IsBuilt);

    protected override void Created()
    {
        views = [.. Enumerable.Range(0, MapsPerPage).Select(i => Node.Need<CameraImage>($"map{i}"))];
        Show(0);
    }

    /// <summary>
    /// The sample match is in a static field, which would otherwise outlive this screen.
    /// </summary>
    protected override void Destroyed() => GameEngineV2Main.gameData = null;

    void Next() => Show(page + 1);
    void Back() => Show(page - 1);

    void Show(int number)
    {
        // Wraps around at both ends: with 4 pages, -1 becomes 3, and 4 becomes 0.
        page = (number + Count) % Count;
        title.Value = $"Maps {page * MapsPerPage + 1} to {Math.Min(MapFile.Ids.Count, (page + 1) * MapsPerPage)}";
        allMaps.Destroy();
        allMaps = Node.Add(new Node("maps"));
        maps.Clear();
        for (var i = 0; i < MapsPerPage; i++)
        {
            // Null beyond the last map; the loop still visits those places to hide what the
            // previous page showed there.
            var id = MapFile.Ids.ElementAtOrDefault(page * MapsPerPage + i);
            views[i].SetActive(id is not null);
            Node.Need<Text>($"name{i}").Value = id ?? "";
            Node.Need<Art>($"flat{i}").SetActive(id is not null);
            Node.Need<Art>($"flat{i}").Data = id ?? "hu";
            if (id is not null) maps.Add(AddMap(id, i));
        }
    }

    MapModel AddMap(string id, int index)
    {
        var table = allMaps.Add(new Node3D("table") { Position = new(index * 40, 0, 0) });
        table.Add(new Light3D { Lighting = Assets3D.Lightings["map"] });
        var camera = table.Add(new Camera3D { HalfHeight = 5.3f, Position = MapView.Middle + MapView.ToPlayer * 20, Near = 5, Far = 40 });
        // The camera's position is relative to the table, but LookAt() gets a point in the world,
        // hence the conversion.
        camera.LookAt(table.ToWorld(MapView.Middle));
        views[index].Camera = camera;

        GameEngineV2Main.mapDesingIndex = index % 2;
        // Must come before ParseAreas(), which reads the game data.
        GameEngineV2Main.OnGameStateChanged(JsonValue.Parse(
            $$"""{"type":"game","gametype":31,"state":"WAR","phase":"ROUNDCHANGE","areas":"{{CreateSampleAreas(MapFile.Get(id))}}","p1":{"userid":101,"soldier":4},"p2":{"userid":102,"soldier":13},"p3":{"userid":103,"soldier":24} }"""));
        var wasReconnecting = Main.reconnectToGame;
        Main.reconnectToGame = true; // shows the castles at once, without the animation in which they rise
        var map = table.Add(new MapModel(id, index % 2 == 1));
        MapArea.ParseAreas(GameEngineV2Main.gameData!, map.Areas);
        map.Areas.Draw();
        Main.reconnectToGame = wasReconnecting;
        return map;
    }

    /// <summary>
    /// Creates the areas of a sample match in the server's format: three castles far apart with land around them, and some free land.
    /// </summary>
    static string CreateSampleAreas(MapFile map)
    {
        // Begins with the leftmost area, then adds the area whose nearest castle is farthest away.
        // With anchors at 0, 4, 9 and 10 on a line, it takes 0, 10 and then 4, as 9 is only 1 away
        // from 10.
        List<AreaShape> castles = [map.Areas.MinBy(area => area.Anchor.X)!];
        while (castles.Count < 3) castles.Add(map.Areas.MaxBy(area => castles.Min(castle => Vector2.Distance(castle.Anchor, area.Anchor)))!);
        return string.Concat(map.Areas.Select(area =>
        {
            // The nearest castle's number, 1 to 3, matching "p1" to "p3". A castle is nearest to
            // itself and so belongs to its own player.
            var owner = castles.IndexOf(castles.MinBy(castle => Vector2.Distance(castle.Anchor, area.Anchor))!) + 1;
            var landCode = area.Id % 7 == 0 ? 0 : 2 + area.Id % 3;
            if (castles.Contains(area)) landCode = 0x39;
            // Two hexadecimal digits per area, in the order of the map's areas. Area 8 of player 2
            // has land code 2 + 2 = 4 and gives 128 + 4 = 132, "84"; area 7 is free, "00", unless
            // it has a castle. Land codes must stay below 64 to leave the owner's part intact.
            return $"{(landCode == 0 ? 0 : owner * 64) + landCode:X2}";
        }));
    }
}
