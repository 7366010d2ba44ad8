using System.Numerics;
using Vexillora.Client.Map.Castles;
using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Client.Miniatures.Land;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Map.Areas;

/// <summary>The 3D objects of one map area. They are created immediately, but stay invisible until all meshes of the map are built.</summary>
sealed partial class AreaParts
{
    readonly AreaShape area;
    readonly List<Action<MapLand, MapMeshes>> meshSetters = [];
    readonly List<Model3D> tintedModels = [];

    public AreaParts(AreaShape area, float pieceSize)
    {
        this.area = area;
        Foot = Slab.Top(area.Anchor);
        Root = new Node3D($"{area.Id}") { Position = Foot };
        Ground = AddToTinted(Root.Add(new Model3D("Ground") { Position = -Foot, IsStatic = true, ReceivesShadows = true }));
        meshSetters.Add((land, _) => (Ground.Mesh, Ground.Material) = (land.Slabs[area.Id - 1], land.AreaPaint));
        var woods = AddToTinted(Root.Add(new Model3D("Woods") { Position = -Foot, IsStatic = true, Material = Paint }));
        meshSetters.Add((land, _) => woods.Mesh = land.Woods[area.Id - 1]);

        ClickArea = Hide(Root.Add(new Node3D("MapElementClickArea") { Position = -Foot }));
        ClickArea.Add<TouchZone>(zone => zone.Shape = TouchShape.Ground(area.Outlines, Slab.Height));
        AvailableBorder = Hide(Root.Add(new Node3D("AvailableBorder")));

        Town = Root.Add(new Node3D("Town") { Scale = new(pieceSize) });
        Town0 = AddPlace("Town0");
        Blueprint = Hide(Town0.Add(new Node3D("Blueprint")));
        AddBlueprints();
        (Town200, Town300, Town400) = (AddTown(200), AddTown(300), AddTown(400));
        CastlePlace = AddPlace("Castle");
        CastlePlace.Need<Node3D>("Pillar").Scale = new(1.36f, 1, 1.36f);
        MapCastle = CastlePlace.Add<MapCastle>();
        RuinPlace = AddPlace("Ruin");
        RuinPlace.Need<Node3D>("Pillar").Scale = new(1.36f, 1, 1.36f);
        Places = [Town0, Town200, Town300, Town400, CastlePlace, RuinPlace];
        AddMarks();
    }

    public int Id => area.Id;

    /// <summary>Point on the land at which the town stands.</summary>
    public Vector3 Foot { get; }
    public Node3D Root { get; }
    public Model3D Ground { get; }

    /// <summary>Node that receives clicks on the land.</summary>
    public Node3D ClickArea { get; }
    public Node3D AvailableBorder { get; }

    /// <summary>Parent of the buildings, labels and marks on the land, so that they can be raised together.</summary>
    public Node3D Town { get; }

    /// <summary>Parent of the pale preview that stands on land without an owner. It shows the town or castle that the next owner gets.</summary>
    public Node3D Town0 { get; }
    /// <summary>Parent of the town that is shown if the area is worth 200 points.</summary>
    public Node3D Town200 { get; }
    /// <summary>Parent of the town that is shown if the area is worth 300 points.</summary>
    public Node3D Town300 { get; }
    /// <summary>Parent of the town that is shown if the area is worth 400 points.</summary>
    public Node3D Town400 { get; }
    public Node3D CastlePlace { get; }
    public Node3D RuinPlace { get; }

    /// <summary>
    /// Parents of the six things that can stand on the land: preview of a building, towns of three sizes, castle, and ruin. Only one is shown.
    /// </summary>
    public IReadOnlyList<Node3D> Places { get; }

    /// <summary>Pale preview, on land without an owner, of the town or castle that its next owner gets.</summary>
    public Node3D Blueprint { get; }
    public MapCastle MapCastle { get; }

    /// <summary>Material of the buildings and trees on the land.</summary>
    public static Material Paint { get; } = Materials.Solid(.9f);

    /// <summary>Pale material for previews of buildings.</summary>
    static Material BlueprintMaterial { get; } = MakeBlueprintMaterial();

    /// <summary>Gives the land and its buildings the owner's colour.</summary>
    public void Tint(Vector3 colour)
    {
        foreach (var model in tintedModels) model.Uniforms.Set("tint", colour);
        MapCastle.Tint = colour;
    }

    public void SetMeshes(MapLand land, MapMeshes pieces)
    {
        foreach (var step in meshSetters) step(land, pieces);
    }

    /// <summary>
    /// Creates the parent node for one kind of building, such as "Castle". Adds a hidden rim around the building's base, which can mark the area in a
    /// player's colour.
    /// </summary>
    Node3D AddPlace(string name)
    {
        var place = Hide(Town.Add(new Node3D(name)));
        SetMeshLater(Hide(place.Add(new Node3D("Pillar"))).Add(new Model3D("Rim") { Material = Paint, IsStatic = true }), p => p.Rim);
        return place;
    }

    void AddPlinth(Node3D place) => SetMeshLater(place.Add(new Model3D("Plinth") { Material = Paint, IsStatic = true }), p => p.Plinth);

    /// <summary>Adds the town that is shown if the area is worth this number of points.</summary>
    Node3D AddTown(int value)
    {
        var place = AddPlace($"Town{value}");
        AddPlinth(place);
        var building = place.Add(new Model3D("Building") { Material = Paint, IsStatic = true, Position = new(0, MapMeshes.Floor, 0) });
        SetMeshLater(AddToTinted(building), p => p.Town(value, area.Id));
        return place;
    }

    /// <summary>Adds the pale previews of the three towns that can be built on free land. They are hidden at first.</summary>
    void AddBlueprints()
    {
        foreach (var value in (int[])[200, 300, 400])
        {
            var plan = Blueprint.Add(new Model3D($"{value}") { Material = BlueprintMaterial, IsStatic = true, Position = new(0, MapMeshes.Floor, 0) });
            SetMeshLater(Hide(plan), p => p.Town(value, area.Id));
        }
    }

    /// <summary>Shows, on land without an owner, a pale preview of the town or castle that its next owner gets.</summary>
    /// <param name="plan">Value of the building in points: "200", "300" or "400" for a town, "1000" for a castle; empty for no preview.</param>
    /// <param name="color">Name of the next owner's colour, such as "red".</param>
    /// <param name="castle">The next owner's level, from "1" to "25", which decides what his castle looks like.</param>
    public void ShowBlueprint(string plan, string color, string castle)
    {
        if (plan == "1000" && Blueprint.Find(plan) is null) Blueprint.Add(new Castle(castle, BlueprintMaterial, isForMap: true) { Name = plan, Scale = Castle.PieceSize });
        foreach (var child in Blueprint.Children)
        {
            child.SetActive(child.Name == plan);
            if (child is Castle planned) planned.Tint = MapArea.ColourOf(color);
            else ((Model3D)child).Uniforms.Set("tint", MapArea.ColourOf(color));
        }
    }

    void SetMeshLater(Model3D model, Func<MapMeshes, Mesh> mesh) => meshSetters.Add((_, pieces) => model.Mesh = mesh(pieces));

    Model3D AddToTinted(Model3D model)
    {
        tintedModels.Add(model);
        return model;
    }

    static T Hide<T>(T node) where T : Node
    {
        node.SetActive(false);
        return node;
    }

    static Material MakeBlueprintMaterial()
    {
        var material = new Material(new Shading("solid.vert", Assets3D.File("Shaders", "plan.frag")) { CastsShadow = false });
        material.Uniforms.Set("tint", Vector3.One);
        return material;
    }
}
