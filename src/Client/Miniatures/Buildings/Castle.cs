using System.Numerics;
using Vexillora.Client.Miniatures.Land;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Buildings;

/// <summary>
/// A castle that can be seen, with any of its towers; half its width is one metre. It appears as soon as it has been shaped.
/// </summary>
public sealed class Castle : Node3D
{
    static readonly Lazy<CastleBook> Book = new(() => new CastleBook(Assets3D.File("Buildings")));

    /// <summary>Meshes of one castle: the body, three towers, their ruins, and what is left of it all.</summary>
    const int Parts = 8, Ruins = 4;

    readonly Model3D body;
    readonly Model3D[] towers = new Model3D[3], ruins = new Model3D[3];
    Vector3 tint = Vector3.One;

    /// <summary>How large it is as a piece on the map. Seen steeply from above it must be taller to look proud; a fallen one most of all.</summary>
    public static readonly Vector3 PieceSize = new(.66f, .86f, .66f), RuinSize = new(.66f, 1.3f, .66f);

    /// <param name="recipe">"1" to "25", or "dark".</param>
    /// <param name="piece">A piece on the map: its towers are bolder, so that they can be counted, and it is only complete as the player sees it.</param>
    public Castle(string recipe, Material paint, bool piece = false) : base("castle " + recipe)
    {
        body = Add(new Model3D("Body") { Material = paint, Still = true });
        for (var i = 0; i < 3; i++)
        {
            towers[i] = Add(new Model3D($"TOWER{i + 1}") { Material = paint, Still = true });
            ruins[i] = Add(new Model3D($"TOWER{i + 1}_RUIN") { Material = paint, Still = true });
        }
        Show(3);
        (Recipe, Model) = (recipe, Get(recipe, piece));
        Attach(new Arrival { Shapes = Model, Then = Build });
    }

    public string Recipe { get; }
    public Task<CastleModel> Model { get; }
    public int Towers { get; private set; }

    /// <summary>It can be seen now.</summary>
    public bool Built => body.Mesh is not null;

    /// <summary>The colour of its owner.</summary>
    public Vector3 Tint
    {
        get => tint;
        set
        {
            tint = value;
            foreach (var part in (Model3D[])[body, .. towers, .. ruins]) part.Values.Set("tint", value);
        }
    }

    /// <summary>Shows so many towers, and the ruins of the others. The first falls first, the third stands longest.</summary>
    public void Show(int count)
    {
        Towers = count;
        for (var i = 0; i < 3; i++)
        {
            towers[i].SetActive(i >= 3 - count);
            ruins[i].SetActive(i < 3 - count);
        }
    }

    /// <summary>The meshes of a castle, now or when they are finished.</summary>
    public static Task<CastleModel> Get(string recipe, bool piece = false) => Workshop.Order($"castle {recipe} {piece}", () =>
    {
        var meshes = Workshop.Keep((piece ? "piece-" : "castle-") + recipe, Book.Value.Text, () => Shape(recipe, piece));
        var whole = Book.Value.Join(recipe, meshes[..Parts]);
        return piece ? Book.Value.Join(recipe, meshes[Parts..]) with { Whole = whole } : whole;
    }, urgent: piece);

    static Mesh<SolidVertex>[] Shape(string recipe, bool piece)
    {
        var model = Book.Value.Build(recipe, piece ? 1.25f : 1);
        // the towers as they stand darken the corners around them, and ruins those around themselves
        Bake(model.Towers, [model.Body, .. model.Towers]);
        Bake(model.Ruins, [model.Body, .. model.Ruins]);
        Bake([model.Body], [model.Body, .. model.Towers]);
        Bake([model.Fallen], [model.Fallen]);
        Mesh<SolidVertex>[] whole = [model.Body, .. model.Towers, .. model.Ruins, model.Fallen];
        return piece ? [.. whole, .. whole.Select(SeenByPlayer)] : whole;

        // the ruins of towers stand on both: a castle that has lost some, and a fallen one
        static Mesh<SolidVertex> SeenByPlayer(Mesh<SolidVertex> mesh, int part) =>
            part < Ruins ? OneSided.Thin(mesh, MapView.ToPlayer / PieceSize) : OneSided.Thin(mesh, MapView.ToPlayer / PieceSize, MapView.ToPlayer / RuinSize);
    }

    static void Bake(Mesh<SolidVertex>[] meshes, Mesh<SolidVertex>[] around)
    {
        var sky = new SkyVolume(around.Select(mesh => ((Mesh)mesh, Matrix4x4.Identity)), new(-1.2f, 0, -1.2f), new(2.4f, 2.2f, 2.4f));
        foreach (var mesh in meshes) sky.Bake(mesh, Matrix4x4.Identity);
    }

    void Build()
    {
        if (!Model.IsCompletedSuccessfully) return;
        var model = Model.Result;
        (body.Mesh, body.ShadowMesh) = (model.Body, model.Whole?.Body);
        for (var i = 0; i < 3; i++)
        {
            (towers[i].Mesh, towers[i].ShadowMesh) = (model.Towers[i], model.Whole?.Towers[i]);
            (ruins[i].Mesh, ruins[i].ShadowMesh) = (model.Ruins[i], model.Whole?.Ruins[i]);
        }
    }
}
