using System.Numerics;
using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Map.Battlegrounds.Scenery;

/// <summary>
/// Builds the objects on a battleground from descriptions such as "tent x=-5.6 z=-10.5 turn=10 size=1.25". Positions are in metres.
/// </summary>
static class PropBuilder
{
    static readonly Lazy<Dictionary<string, SurfaceFinish>> Finishes = new(() =>
    {
        var all = SurfaceFinish.Load(Assets3D.File("Buildings", "finishes.json"));
        string[] roles = ["roof2=slate", "stone=grey-stone", "trim=smooth-stone", "cap=gold", "timber=oak", "door=dark-oak", "shingles=shingle", "rubble=grey-stone", "charred=dark-oak", "dark-trim=smooth-basalt"];
        foreach (var role in roles.Select(r => r.Split('='))) all[role[0]] = all[role[1]];
        return all;
    });

    public static readonly Material Paint = Materials.Solid(.86f);

    /// <summary>Builds all described objects as one mesh. Their positions are relative to "from".</summary>
    public static Mesh<SolidVertex> Build(IEnumerable<DescriptionLine> descriptions, Terrain land, Vector2 from = default)
    {
        var builder = new MeshBuilder(Finishes.Value);
        foreach (var description in descriptions)
        {
            var make = Props.All.GetValueOrDefault(description.Name) ?? Parts.All.GetValueOrDefault(description.Name) ?? throw new InvalidDataException($"There is no part \"{description.Name}\".");
            // a wall's x and z are its size, and a gate's z is its distance from the middle: their builders read these numbers
            var spans = description.Name is "wall" or "gate";
            float x = from.X + (spans ? 0 : description.Number("x", 0)), z = from.Y + (spans ? 0 : description.Number("z", 0));
            var y = land.HeightAt(x, z) + description.Number("y", 0);
            builder.At(x, y, z, description.Number("turn", 0), () => make(builder, description), description.Number("size", 1));
        }
        var mesh = builder.Build();
        if (mesh.VertexCount > 0) BakeOcclusion(mesh);
        return mesh;
    }

    /// <summary>Bakes ambient occlusion into the mesh. It darkens surfaces by half at most.</summary>
    static void BakeOcclusion(Mesh<SolidVertex> mesh)
    {
        var (low, high) = (mesh.Vertices.Select(v => v.At).Aggregate(Vector3.Min), mesh.Vertices.Select(v => v.At).Aggregate(Vector3.Max));
        low -= new Vector3(.2f, 0, .2f);
        new OcclusionGrid([(mesh, Matrix4x4.Identity)], low, high + new Vector3(.2f) - low, 72, 40).Bake(mesh, Matrix4x4.Identity);
        foreach (ref var v in mesh.Vertices.AsSpan()) v.Shade = v.Shade & 0xFFFFFF00 | Packed.Byte(.5f + .5f * Packed.Part(v.Shade, 0));
    }
}
