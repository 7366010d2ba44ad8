using System.Globalization;
using System.Numerics;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Map.Buildings;

/// <summary>
/// A castle that can be seen, with any of its towers; half its width is one metre. It appears as soon as it has been shaped.
/// </summary>
public sealed class Castle : Node3D
{
    static readonly Lazy<CastleBook> Book = new(() => new CastleBook(MapAssets.File("Buildings")));

    readonly Model3D body;
    readonly Model3D[] towers = new Model3D[3], ruins = new Model3D[3];
    Vector3 tint = Vector3.One;

    /// <param name="recipe">"1" to "25", or "dark".</param>
    /// <param name="bold">Above 1 for small pictures: the outer towers are built bolder so that they can be counted.</param>
    public Castle(string recipe, Material paint, float bold = 1) : base("castle " + recipe)
    {
        body = Add(new Model3D("Body") { Material = paint, Still = true });
        for (var i = 0; i < 3; i++)
        {
            towers[i] = Add(new Model3D($"TOWER{i + 1}") { Material = paint, Still = true });
            ruins[i] = Add(new Model3D($"TOWER{i + 1}_RUIN") { Material = paint, Still = true });
        }
        Show(3);
        (Recipe, Model) = (recipe, Get(recipe, bold));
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
    public static Task<CastleModel> Get(string recipe, float bold = 1) => Workshop.Order($"castle {recipe} {bold}", () =>
        Book.Value.Join(recipe, Workshop.Keep(string.Create(CultureInfo.InvariantCulture, $"castle-{recipe}-{bold}"), Book.Value.Text, () => Shape(recipe, bold))));

    static Mesh<SolidVertex>[] Shape(string recipe, float bold)
    {
        var model = Book.Value.Build(recipe, bold);
        // the towers as they stand darken the corners around them, and ruins those around themselves
        Bake(model.Towers, [model.Body, .. model.Towers]);
        Bake(model.Ruins, [model.Body, .. model.Ruins]);
        Bake([model.Body], [model.Body, .. model.Towers]);
        Bake([model.Fallen], [model.Fallen]);
        return [model.Body, .. model.Towers, .. model.Ruins, model.Fallen];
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
        body.Mesh = model.Body;
        for (var i = 0; i < 3; i++) (towers[i].Mesh, ruins[i].Mesh) = (model.Towers[i], model.Ruins[i]);
    }
}
