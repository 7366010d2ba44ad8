using System.Numerics;
using Vexillora.Client.Miniatures.Land;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Buildings;

/// <summary>A castle in the 3D world with up to three towers, 2 metres wide before scaling. It appears as soon as its meshes are ready.</summary>
public sealed class Castle : Node3D
{
    static readonly Lazy<CastleBuilder> builder = new(() => new CastleBuilder(Assets3D.File("Buildings")));

    /// <summary>Number of meshes of a castle: body, 3 towers, 3 ruins of towers, and destroyed castle.</summary>
    const int MeshCount = 8;

    /// <summary>Index of the first tower's ruin among the meshes.</summary>
    const int FirstRuin = 4;

    readonly Model3D body;
    readonly Model3D[] towers = new Model3D[3], ruins = new Model3D[3];
    Vector3 tint = Vector3.One;

    /// <summary>Scale of a castle and of a destroyed castle on the match's map. Their height is stretched, because the camera looks down steeply.</summary>
    public static readonly Vector3 PieceSize = new(.66f, .86f, .66f), RuinSize = new(.66f, 1.3f, .66f);

    /// <summary>Creates a castle, whose meshes are built in the background.</summary>
    /// <param name="recipe">Name in castles.json: "1" to "25" by the owner's level, or "dark".</param>
    /// <param name="isForMap">
    /// Whether the castle is for the match's map. Its towers are thicker then, and triangles that the map's camera never sees are left out.
    /// </param>
    public Castle(string recipe, Material paint, bool isForMap = false) : base("castle " + recipe)
    {
        body = Add(new Model3D("Body") { Material = paint, IsStatic = true });
        for (var i = 0; i < 3; i++)
        {
            towers[i] = Add(new Model3D($"TOWER{i + 1}") { Material = paint, IsStatic = true });
            ruins[i] = Add(new Model3D($"TOWER{i + 1}_RUIN") { Material = paint, IsStatic = true });
        }
        SetTowers(3);
        Recipe = recipe;
        Model = Get(recipe, isForMap);
        Attach(new RunWhenDone { Task = Model, Then = Build });
    }

    /// <summary>Name of the castle in castles.json.</summary>
    public string Recipe { get; }
    public Task<CastleModel> Model { get; }

    /// <summary>Number of towers that stand; the others are shown as ruins.</summary>
    public int Towers { get; private set; }

    /// <summary>Whether the meshes are ready and the castle can be seen.</summary>
    public bool IsBuilt => body.Mesh is not null;

    /// <summary>Colour of the castle's owner, shown on roofs and flags.</summary>
    public Vector3 Tint
    {
        get => tint;
        set
        {
            tint = value;
            foreach (var part in (Model3D[])[body, .. towers, .. ruins]) part.Uniforms.Set("tint", value);
        }
    }

    /// <summary>Sets how many of the three towers stand; the others are shown as ruins. Tower 1 falls first, tower 3 last.</summary>
    public void SetTowers(int count)
    {
        Towers = count;
        for (var i = 0; i < 3; i++)
        {
            towers[i].SetActive(i >= 3 - count);
            ruins[i].SetActive(i < 3 - count);
        }
    }

    /// <summary>Returns the meshes of a castle, which are built in the background at first use.</summary>
    /// <param name="recipe">Name of the castle in castles.json.</param>
    /// <param name="isForMap">Whether the castle is for the match's map, where its towers are thicker.</param>
    public static Task<CastleModel> Get(string recipe, bool isForMap = false) => AssetBuilder.GetOrCreate($"castle {recipe} {isForMap}", () =>
    {
        var meshes = AssetBuilder.LoadOrCreate((isForMap ? "piece-" : "castle-") + recipe, builder.Value.RecipeText, () => BuildMeshes(recipe, isForMap));
        var whole = builder.Value.CreateModel(recipe, meshes[..MeshCount]);
        return isForMap ? builder.Value.CreateModel(recipe, meshes[MeshCount..]) with { Whole = whole } : whole;
    }, urgent: isForMap);

    static Mesh<SolidVertex>[] BuildMeshes(string recipe, bool isForMap)
    {
        var model = builder.Value.Build(recipe, isForMap ? 1.25f : 1);
        // ambient occlusion: body and towers are shaded as if all towers stood, ruins as if all towers had fallen
        Bake(model.Towers, [model.Body, .. model.Towers]);
        Bake(model.Ruins, [model.Body, .. model.Ruins]);
        Bake([model.Body], [model.Body, .. model.Towers]);
        Bake([model.Fallen], [model.Fallen]);
        Mesh<SolidVertex>[] whole = [model.Body, .. model.Towers, .. model.Ruins, model.Fallen];
        return isForMap ? [.. whole, .. whole.Select(SeenByPlayer)] : whole;

        // A destroyed castle is drawn taller than an intact one, so the map's camera sees other triangles of it. Ruins of single towers appear in
        // both, so they keep the triangles that are visible in either.
        static Mesh<SolidVertex> SeenByPlayer(Mesh<SolidVertex> mesh, int part)
        {
            var inCastle = MapView.ToPlayer / PieceSize;
            var inRuin = MapView.ToPlayer / RuinSize;
            return part < FirstRuin ? HiddenTriangleRemover.Remove(mesh, inCastle) : HiddenTriangleRemover.Remove(mesh, inCastle, inRuin);
        }
    }

    /// <summary>Bakes soft shadows into meshes of the castle. The meshes "around" cast them.</summary>
    static void Bake(Mesh<SolidVertex>[] meshes, Mesh<SolidVertex>[] around)
    {
        var sky = new OcclusionGrid(around.Select(mesh => ((Mesh)mesh, Matrix4x4.Identity)), new(-1.2f, 0, -1.2f), new(2.4f, 2.2f, 2.4f));
        foreach (var mesh in meshes) sky.Bake(mesh, Matrix4x4.Identity);
    }

    void Build()
    {
        if (!Model.IsCompletedSuccessfully) return;
        var model = Model.Result;
        body.Mesh = model.Body;
        body.ShadowMesh = model.Whole?.Body;
        for (var i = 0; i < 3; i++)
        {
            towers[i].Mesh = model.Towers[i];
            towers[i].ShadowMesh = model.Whole?.Towers[i];
            ruins[i].Mesh = model.Ruins[i];
            ruins[i].ShadowMesh = model.Whole?.Ruins[i];
        }
    }
}
