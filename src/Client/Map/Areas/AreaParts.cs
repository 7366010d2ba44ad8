using System.Numerics;
using Vexillora.Client.Map.Castles;
using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Client.Miniatures.Land;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Map.Areas;

/// <summary>
/// The objects that make up one area. They are there at once; their shapes are filled in when all of them are finished.
/// </summary>
sealed partial class AreaParts
{
    readonly AreaShape area;
    readonly List<Action<MapLand, Pieces>> unfinished = [];
    readonly List<Model3D> owned = [];

    public AreaParts(AreaShape area, float pieceSize)
    {
        this.area = area;
        Foot = Slab.Top(area.Anchor);
        Root = new Node3D($"{area.Id}") { Position = Foot };
        Ground = Owned(Root.Add(new Model3D("Ground") { Position = -Foot, Still = true, CatchesShadows = true }));
        unfinished.Add((land, _) => (Ground.Mesh, Ground.Material) = (land.Slabs[area.Id - 1], land.AreaPaint));
        var woods = Owned(Root.Add(new Model3D("Woods") { Position = -Foot, Still = true, Material = Paint }));
        unfinished.Add((land, _) => woods.Mesh = land.Woods[area.Id - 1]);

        ClickArea = Off(Root.Add(new Node3D("MapElementClickArea") { Position = -Foot }));
        ClickArea.Add<TouchZone>(zone => zone.Shape = TouchShape.Ground(area.Outlines, Slab.Height));
        AvailableBorder = Off(Root.Add(new Node3D("AvailableBorder")));

        Town = Root.Add(new Node3D("Town") { Scale = new(pieceSize) });
        Town0 = Place("Town0");
        Blueprint = Off(Town0.Add(new Node3D("Blueprint")));
        AddBlueprints();
        (Town200, Town300, Town400) = (AddTown(200), AddTown(300), AddTown(400));
        CastlePlace = Place("Castle");
        CastlePlace.Need<Node3D>("Pillar").Scale = new(1.36f, 1, 1.36f);
        MapCastle = CastlePlace.Add<MapCastle>();
        RuinPlace = Place("Ruin");
        RuinPlace.Need<Node3D>("Pillar").Scale = new(1.36f, 1, 1.36f);
        Places = [Town0, Town200, Town300, Town400, CastlePlace, RuinPlace];
        AddMarks();
    }

    public int Id => area.Id;

    public Vector3 Foot { get; }
    public Node3D Root { get; }
    public Model3D Ground { get; }

    /// <summary>The touch zone; it is there only while a tap can do something.</summary>
    public Node3D ClickArea { get; }
    public Node3D AvailableBorder { get; }

    /// <summary>Holds all that stands on the land, and is lifted as a whole.</summary>
    public Node3D Town { get; }

    /// <summary>Where something can stand: on free land, three kinds of towns, a castle, a ruin. One of them is shown.</summary>
    public Node3D Town0 { get; }
    public Node3D Town200 { get; }
    public Node3D Town300 { get; }
    public Node3D Town400 { get; }
    public Node3D CastlePlace { get; }
    public Node3D RuinPlace { get; }
    public IReadOnlyList<Node3D> Places { get; }

    /// <summary>On free land: what may be built.</summary>
    public Node3D Blueprint { get; }
    public MapCastle MapCastle { get; }

    /// <summary>The paint of everything that stands on the land.</summary>
    public static Material Paint { get; } = Materials.Solid(.9f);

    /// <summary>Pale, as drawn on a plan.</summary>
    static Material Plan { get; } = MakePlan();

    /// <summary>Gives everything that belongs to the land's owner his colour.</summary>
    public void Tint(Vector3 colour)
    {
        foreach (var model in owned) model.Values.Set("tint", colour);
        MapCastle.Tint = colour;
    }

    public void Finish(MapLand land, Pieces pieces)
    {
        foreach (var step in unfinished) step(land, pieces);
    }

    /// <summary>A place for a town, with the coloured rim that shows who may have it.</summary>
    Node3D Place(string name)
    {
        var place = Off(Town.Add(new Node3D(name)));
        Shape(Off(place.Add(new Node3D("Pillar"))).Add(new Model3D("Rim") { Material = Paint, Still = true }), p => p.Rim);
        return place;
    }

    void AddPlinth(Node3D place) => Shape(place.Add(new Model3D("Plinth") { Material = Paint, Still = true }), p => p.Plinth);

    Node3D AddTown(int value)
    {
        var place = Place($"Town{value}");
        AddPlinth(place);
        Shape(Owned(place.Add(new Model3D("Building") { Material = Paint, Still = true, Position = new(0, Pieces.Floor, 0) })), p => p.Town(value, area.Id));
        return place;
    }

    void AddBlueprints()
    {
        foreach (var value in (int[])[200, 300, 400])
            Shape(Off(Blueprint.Add(new Model3D($"{value}") { Material = Plan, Still = true, Position = new(0, Pieces.Floor, 0) })), p => p.Town(value, area.Id));
    }

    /// <summary>On free land: shows what will be built, in the colour of the one who may build it.</summary>
    public void ShowPlan(string plan, string color, string castle)
    {
        if (plan == "1000" && Blueprint.Find(plan) is null) Blueprint.Add(new Castle(castle, Plan, piece: true) { Name = plan, Scale = Castle.PieceSize });
        foreach (var child in Blueprint.Children)
        {
            child.SetActive(child.Name == plan);
            if (child is Castle planned) planned.Tint = MapArea.ColourOf(color);
            else ((Model3D)child).Values.Set("tint", MapArea.ColourOf(color));
        }
    }

    void Shape(Model3D model, Func<Pieces, Mesh> mesh) => unfinished.Add((_, pieces) => model.Mesh = mesh(pieces));

    Model3D Owned(Model3D model)
    {
        owned.Add(model);
        return model;
    }

    static T Off<T>(T node) where T : Node
    {
        node.SetActive(false);
        return node;
    }

    static Material MakePlan()
    {
        var material = new Material(new Shading("solid.vert", Assets3D.File("Shaders", "plan.frag")) { CastsShadow = false });
        material.Values.Set("tint", Vector3.One);
        return material;
    }
}
