using System.Numerics;
using System.Text.Json;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Buildings;

/// <summary>
/// Meshes of a castle: its body, three towers, the towers' ruins, and the destroyed castle (Fallen). Sunk is how many metres the castle is lowered
/// into a lawn, so that its base can't be seen.
/// </summary>
public sealed record CastleModel(
    string Title, Mesh<SolidVertex> Body, Mesh<SolidVertex>[] Towers, Mesh<SolidVertex>[] Ruins, Mesh<SolidVertex> Fallen, float Height, float Sunk)
{
    /// <summary>
    /// The castle with all its triangles, for casting shadows. Null if this model is already complete; models for the map lack the triangles that the
    /// map's camera never sees.
    /// </summary>
    public CastleModel? Whole { get; init; }
}

/// <summary>
/// Builds castles from their descriptions in castles.json, which are named "1" to "25" by the owner's level, and "dark" for the Dark Lord (a computer
/// enemy).
/// </summary>
public sealed class CastleBuilder
{
    /// <summary>Description of a castle in castles.json: its title, its surface materials, and its parts with their sizes and positions.</summary>
    sealed record Recipe(string Title, Dictionary<string, string> Finishes, string[] Parts);

    /// <summary>Height of the round base below each castle.</summary>
    const float Stand = .045f;

    readonly Dictionary<string, SurfaceFinish> finishes;
    readonly Dictionary<string, Recipe> recipes = [];

    public CastleBuilder(string folder)
    {
        finishes = SurfaceFinish.Load(Path.Combine(folder, "finishes.json"));
        var file = Path.Combine(folder, "castles.json");
        RecipeText = File.ReadAllText(file) + File.ReadAllText(Path.Combine(folder, "finishes.json"));
        using var json = DataFile.Read(file);
        var standard = ReadPairs(json.RootElement.GetProperty("standard"));
        foreach (var c in json.RootElement.GetProperty("castles").EnumerateObject())
        {
            var roles = new Dictionary<string, string>(standard);
            foreach (var (role, finish) in ReadPairs(c.Value.GetProperty("finishes"))) roles[role] = finish;
            var parts = c.Value.GetProperty("parts").EnumerateArray().Select(p => p.GetString()!);
            recipes[c.Name] = new(c.Value.GetProperty("title").GetString()!, roles, [.. parts]);
        }
    }

    public IEnumerable<string> Names => recipes.Keys;

    /// <summary>Builds the meshes of the castle that has this name in castles.json.</summary>
    /// <param name="towerThickness">Factor for the outer towers' thickness; above 1 on the match's map, where players must be able to count them.</param>
    public CastleModel Build(string name, float towerThickness = 1)
    {
        var recipe = recipes[name];
        var own = new Dictionary<string, SurfaceFinish>(finishes);
        foreach (var (role, finish) in recipe.Finishes) own[role] = finishes[finish];

        var body = new MeshBuilder(own);
        var ground = new DescriptionLine(recipe.Parts[0]);
        body.Loft(Outline.Circle(ground.Number("r", 1) + .045f, 44), body.Finish("stand"), .014f,
            (-.01f, 0), (0, .014f), (0, Stand - .006f), (-.012f, Stand), (-.2f, Stand));
        var floor = Stand;
        var towers = new DescriptionLine("towers");
        var towerFloor = floor;
        foreach (var part in recipe.Parts.Select(line => new DescriptionLine(line)))
        {
            if (part.Name == "towers")
            {
                towers = part;
                towerFloor = floor;
            }
            else PlacePart(body, part, floor);
            if (part.Name is "mound" or "rock" && !part.Has("low")) floor += part.Number("h", .06f);
        }

        Mesh<SolidVertex>[] Corners(Action<MeshBuilder, DescriptionLine, int> build) =>
            [.. Enumerable.Range(0, 3).Select(i => BuildTower(own, towers, towerFloor, towerThickness, i, build))];
        var whole = body.Build();
        return CreateModel(name, [whole, .. Corners(Towers.Build), .. Corners(Towers.BuildRuin), RuinBuilder.Build(whole, own, floor)]);
    }

    /// <summary>Combines finished meshes into a castle. Their order is body, 3 towers, 3 ruins of towers, destroyed castle.</summary>
    public CastleModel CreateModel(string name, Mesh<SolidVertex>[] m)
    {
        var ground = new DescriptionLine(recipes[name].Parts[0]);
        var height = m[..4].Max(mesh => mesh.Vertices.Max(v => v.At.Y));
        var sunk = Stand + (ground.Name == "moat" ? 0 : ground.Number("h", .06f) - .012f);
        return new(recipes[name].Title, m[0], m[1..4], m[4..7], m[7], height, sunk);
    }

    /// <summary>Text of the files that describe the castles (castles.json and finishes.json). Cached meshes are rebuilt when it changes.</summary>
    public string RecipeText { get; }

    static void PlacePart(MeshBuilder m, DescriptionLine part, float floor)
    {
        if (!Parts.All.TryGetValue(part.Name, out var make)) throw new InvalidDataException($"castles.json: there is no part \"{part.Name}\".");
        // walls, gates and bridges stand around the castle's middle: their builders read x and z themselves
        var spans = part.Name is "wall" or "gate" or "bridge";
        var x = spans ? 0 : part.Number("x", 0);
        var y = floor + part.Number("y", 0);
        var z = spans ? 0 : part.Number("z", 0);
        var angle = part.Number("turn", 0);
        m.At(x, y, z, angle, () => make(m, part));
        if (part.Has("both")) m.At(-x, y, z, -angle, () => make(m, part));
    }

    static Mesh<SolidVertex> BuildTower(
        Dictionary<string, SurfaceFinish> finishes, DescriptionLine towers, float floor, float towerThickness, int index,
        Action<MeshBuilder, DescriptionLine, int> build)
    {
        var m = new MeshBuilder(finishes);
        var at = Parts.Corner(index, towers);
        float taller = 1 + (towerThickness - 1) * .4f, depth = floor - Stand - .02f;
        m.Within(Matrix4x4.CreateScale(towerThickness, taller, towerThickness) * Matrix4x4.CreateTranslation(at.X, floor, at.Z), () =>
        {
            // a tower can stand out over a small terrace, so it gets a foundation down to the lower ground
            if (depth > .07f)
                m.Loft(Outline.Circle(towers.Number("r", .13f), 18), "rubble", (.075f, -depth / taller), (.050f, -.012f), (.050f, .002f), (0, .002f));
            build(m, towers, index);
        });
        return m.Build();
    }

    static Dictionary<string, string> ReadPairs(JsonElement line) =>
        line.GetString()!.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(p => p.Split('=')).ToDictionary(p => p[0], p => p[1]);
}
