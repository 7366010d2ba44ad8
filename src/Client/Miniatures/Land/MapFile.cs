using System.Numerics;

namespace Vexillora.Client.Miniatures.Land;

/// <summary>Shape of an area on the map, with x to the right and y towards the player. Its town or castle stands on the anchor.</summary>
public sealed record AreaShape(int Id, Vector2 Anchor, IReadOnlyList<Vector2[]> Outlines, IReadOnlyList<int> Neighbours);

/// <summary>A border line with the land on each side of it: 0 is the sea, 1 to 99 are playable areas, and 100 and above are foreign countries.</summary>
public sealed record Border(int Left, int Right, Vector2[] Points)
{
    /// <summary>Whether the border belongs to a playable area.</summary>
    public bool TouchesHome => IsHome(Left) || IsHome(Right);

    /// <summary>Whether the border separates the playable land from the sea or from a foreign country.</summary>
    public bool IsHomeOutline => IsHome(Left) != IsHome(Right);

    public bool IsCoast => Left == 0 || Right == 0;

    /// <summary>Whether an id of land stands for a playable area.</summary>
    static bool IsHome(int land) => land is > 0 and < 100;
}

/// <summary>A map, read from data/maps. Its areas have the same ids as on the server.</summary>
public sealed class MapFile
{
    static readonly Dictionary<string, MapFile> loaded = [];

    MapFile(string id)
    {
        Id = id;
        var root = JsonValue.Parse(File.ReadAllText(FileOf(id)));
        var unit = root["unit"].Float;
        PieceSize = root["pieceSize"].Float;
        Borders = [.. root["borders"].Select(b => new Border(b["left"].Int, b["right"].Int, Points(b["points"])))];
        Areas = [.. root["areas"].Select(Area)];
        Foreign = [.. root["foreign"].Select(Rings)];
        Lakes = [.. root["lakes"].Select(Points)];

        AreaShape Area(JsonValue area) =>
            new(area["id"].Int, Points(area["anchor"])[0], Rings(area["outlines"]), [.. area["neighbours"].Select(n => n.Int)]);
        Vector2[] Points(JsonValue line) => [.. line.Chunk(2).Select(p => new Vector2(p[0].Int, p[1].Int * MapView.DepthStretch) * unit)];
        // a negative number means that the border is followed backwards
        IEnumerable<Vector2> Side(int border) => border >= 0 ? Borders[border].Points : Borders[~border].Points.Reverse();
        Vector2[] Ring(JsonValue numbers) => [.. numbers.SelectMany(n => Side(n.Int).Skip(1))];
        IReadOnlyList<Vector2[]> Rings(JsonValue outlines) => [.. outlines.Select(Ring)];
    }

    public string Id { get; }

    /// <summary>Scale of towns and castles, which is smaller on maps with small areas.</summary>
    public float PieceSize { get; }

    public IReadOnlyList<Border> Borders { get; }

    /// <summary>The playable areas, sorted by id; the first one has the id 1.</summary>
    public IReadOnlyList<AreaShape> Areas { get; }

    /// <summary>Outlines of the foreign countries around the playable land.</summary>
    public IReadOnlyList<IReadOnlyList<Vector2[]>> Foreign { get; }
    public IReadOnlyList<Vector2[]> Lakes { get; }

    /// <summary>Ids of all maps: countries, "fantasy", and "wd" for the world.</summary>
    public static IReadOnlyList<string> Ids { get; } =
        ["ar", "bg", "br", "cz", "de", "es", "fantasy", "fr", "hu", "pl", "ro", "rs", "ru", "si", "tr", "us", "wd"];

    /// <summary>Returns the map with this id, in any letter case, or the world map if the id is unknown.</summary>
    public static MapFile Get(string id)
    {
        id = id.ToLowerInvariant();
        if (!Ids.Contains(id)) id = "wd";
        lock (loaded)
        {
            if (loaded.TryGetValue(id, out var known)) return known;
            var map = new MapFile(id);
            loaded[id] = map;
            return map;
        }
    }

    static string FileOf(string id) => Path.Combine(AppContext.BaseDirectory, "data", "maps", id + ".json");
}
