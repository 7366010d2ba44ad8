using System.Text.Json;

namespace Vexillora.Server.Matches;

/// <summary>The data of a map that the rules need: its areas, numbered from 1, their neighbours, and the places for castles.</summary>
public sealed class GameMap
{
    readonly IReadOnlySet<int>[] neighbours;

    GameMap(string id, IReadOnlySet<int>[] neighbours, CastlePlaces places)
    {
        Id = id;
        this.neighbours = neighbours;
        Places = places;
    }

    /// <summary>Name of the map's file without its extension: two lower-case letters, or "fantasy".</summary>
    public string Id { get; }

    public int Areas => neighbours.Length;
    public CastlePlaces Places { get; }

    public IReadOnlySet<int> Neighbours(int area) => neighbours[area - 1];

    /// <summary>Loads all maps from a folder. The keys are their ids.</summary>
    public static IReadOnlyDictionary<string, GameMap> LoadAll(string folder) =>
        CastlePlaces.All.ToDictionary(places => places.Key, places => Load(folder, places.Key, places.Value));

    static GameMap Load(string folder, string id, CastlePlaces places)
    {
        using var file = JsonDocument.Parse(File.ReadAllBytes(Path.Combine(folder, id + ".json")));
        var areas = file.RootElement.GetProperty("areas").EnumerateArray().ToDictionary(area => area.GetProperty("id").GetInt32(), NeighboursOf);
        foreach (var (first, second) in CastlePlaces.SeaLanes.GetValueOrDefault(id, []))
        {
            areas[first].Add(second);
            areas[second].Add(first);
        }
        return new GameMap(id, [.. Enumerable.Range(1, areas.Count).Select(area => areas[area])], places);

        static HashSet<int> NeighboursOf(JsonElement area) => [.. area.GetProperty("neighbours").EnumerateArray().Select(n => n.GetInt32())];
    }
}
