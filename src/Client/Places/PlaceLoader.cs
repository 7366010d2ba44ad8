using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Places;

/// <summary>Builds a 3D scene on a background thread, adds it to a node, and updates it when the graphics quality changes.</summary>
sealed class PlaceLoader(Node3D stage, Light3D light)
{
    static readonly Lazy<Dictionary<string, LightingSettings>> lightings = new(() =>
        Directory.GetFiles(Assets3D.File("Places", "Light"), "*.json").SelectMany(LightingSettings.LoadAll).ToDictionary());

    /// <summary>Material for rooms. Nothing in them casts shadows, because the walls would keep the main light out.</summary>
    static readonly Material indoors = Materials.Solid(throwsShadows: false);

    /// <summary>Material for scenes outdoors.</summary>
    static readonly Material outdoors = Materials.Solid();

    /// <summary>Material for flames, cloth and water, which the shader animates.</summary>
    static readonly Material animated = Materials.Solid(moves: true, throwsShadows: false);

    static readonly Material glow = new(new Shading(Assets3D.File("Shaders", "shine.vert"), Assets3D.File("Shaders", "shine.frag"))
    {
        Mix = Blending.Premultiplied,
        CastsShadow = false,
    });

    Node3D sceneNode = new();
    Mesh<SolidVertex>[]? shapes;
    Quality? shownQuality;

    /// <summary>The current scene, even if it isn't built yet.</summary>
    public Place? Place { get; private set; }

    public bool IsBuilt => shapes is not null;

    /// <summary>Replaces the current scene by the one with this class name. Calls "built" as soon as the new scene can be seen.</summary>
    public void Build(string name, Action built)
    {
        Clear();
        var next = Place.Find(name);
        Place = next;
        light.Lighting = LightOf(next);
        var building = AssetBuilder.GetOrCreate("place " + name, () => PlaceBuilder.BuildMeshes(next), urgent: true);
        var world = World.Current;
        building.ContinueWith(_ => world.RunOnMainThread(() =>
        {
            if (Place != next) return;
            if (!building.IsCompletedSuccessfully) Log.Error($"The 3D scene \"{name}\" couldn't be built.", building.Exception!);
            shapes = building.IsCompletedSuccessfully ? building.Result : []; // after an error, the page shows an empty scene instead of waiting
            AddToStage();
            built();
        }), TaskScheduler.Default);
    }

    /// <summary>Removes the scene and frees its meshes.</summary>
    public void Clear()
    {
        if (Place is not null) AssetBuilder.Release("place " + Place.Name);
        Place = null;
        shapes = null;
        sceneNode.Destroy();
    }

    /// <summary>
    /// Updates the scene after a change of the graphics quality. Returns whether the camera may move: only if the scene is built, and not at the
    /// lowest quality.
    /// </summary>
    public bool Update()
    {
        if (shapes is null) return false;
        if (shownQuality != Quality.Current) AddToStage();
        return shownQuality!.AnimatesDecoration;
    }

    void AddToStage()
    {
        sceneNode.Destroy();
        shownQuality = Quality.Current;
        if (shapes is []) return; // after an error: components that animate the scene would fail if they found its node without the parts
        sceneNode = stage.Add(new Node3D(Place!.Name));
        AddMeshes(sceneNode, shapes!, Place.HasSun, Place.Props);
        if (shownQuality.AnimatesDecoration) Place.Animate(sceneNode);
    }

    /// <summary>Gives a node one model for each mesh from PlaceBuilder.BuildMeshes. "props" must be the same as in that call.</summary>
    /// <param name="hasSun">Whether the scene is outdoors, where objects cast shadows in the sun.</param>
    public static void AddMeshes(Node3D sceneNode, Mesh<SolidVertex>[] shapes, bool hasSun, params Prop[] props)
    {
        Material[] paints = [hasSun ? outdoors : indoors, animated, glow];
        foreach (var (shape, paint) in shapes.Zip(paints))
            if (shape.VertexCount > 0) sceneNode.Add(new Model3D("", shape, paint) { IsStatic = true, ReceivesShadows = paint == paints[0] });
        foreach (var (prop, shape) in props.Zip(shapes.Skip(paints.Length)))
            sceneNode.Add(new Model3D(prop.Name, shape, paints[0]) { Position = prop.At, Yaw = prop.Turn, IsStatic = true });
    }

    /// <summary>Returns the light of a scene, for showing some of its objects elsewhere.</summary>
    public static LightingSettings LightOf(Place place) => lightings.Value[place.Lighting];
}
