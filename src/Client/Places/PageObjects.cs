using System.Numerics;
using Vexillora.Client.Places.Yard;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Places;

/// <summary>Adds small objects to the 3D scene behind a page.</summary>
static class PageObjects
{
    static readonly Lazy<Dictionary<string, SurfaceFinish>> finishes = new(() =>
    {
        var all = YardParts.Finishes();
        foreach (var (name, finish) in SurfaceFinish.Load(Assets3D.File("Places", "finishes.json"))) all[name] = finish;
        return all;
    });

    /// <summary>Adds a node at any position of the 3D scene behind a page. It is removed when the page closes.</summary>
    public static Node3D Add(PlaceView page, Vector3 at, float size = 1)
    {
        var node = page.AddNodeAt(Place.Find(page.Place).Spots.Keys.First());
        node.Position = at;
        node.Yaw = 0;
        node.Scale = new(size);
        return node;
    }

    /// <summary>Builds a mesh with the surface materials that all 3D scenes share.</summary>
    /// <param name="lamps">Lights of the scene, in coordinates of the object.</param>
    public static Mesh<SolidVertex> BuildMesh(Action<MeshBuilder> build, params Lamp[] lamps)
    {
        var builder = new MeshBuilder(finishes.Value);
        build(builder);
        var mesh = builder.Build();
        if (lamps.Length > 0) new OcclusionGrid([], new(-3, -1, -3), new(6), 4, 4).Light(mesh, Matrix4x4.Identity, lamps);
        return mesh;
    }
}
