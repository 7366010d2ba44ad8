using System.Numerics;
using System.Runtime.InteropServices;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Map.Battlegrounds.Scenery;

/// <summary>Builds a mesh of plants from small triangles, which are lit per vertex.</summary>
sealed class Foliage
{
    readonly List<LeafVertex> vertices = [];

    /// <summary>Material for grass and flowers, which are too low to cast shadows.</summary>
    public static readonly Material Low = Paint(false);
    /// <summary>Material for trees, bushes and firs, which cast shadows.</summary>
    public static readonly Material High = Paint(true);

    static Material Paint(bool shadow) =>
        new(new Shading(Assets3D.File("Shaders", "leaf.vert"), Assets3D.File("Shaders", "leaf.frag")) { DoubleSided = true, CastsShadow = shadow });

    public Mesh<LeafVertex> Build() => new([.. vertices], [.. Enumerable.Range(0, vertices.Count)]);

    /// <summary>
    /// Adds a leaf: a triangle with its base from "a" to "b". Base and tip have the colours "low" and "high", and the ambient light "openLow" and
    /// "openHigh" (0 to 1).
    /// </summary>
    public void AddLeaf(Vector3 a, Vector3 b, Vector3 tip, Vector3 normal, Vector3 low, Vector3 high, float openLow, float openHigh)
    {
        var facing = Packed.Colour(normal * .5f + new Vector3(.5f), 0);
        uint below = Packed.Colour(low, openLow), above = Packed.Colour(high, openHigh);
        vertices.AddRange([new(a, facing, below), new(b, facing, below), new(tip, facing, above)]);
    }
}

/// <summary>Vertex of a leaf. The normal is stored in the range 0 to 1, and the colour's alpha is the ambient light that reaches the vertex.</summary>
[StructLayout(LayoutKind.Sequential)]
readonly record struct LeafVertex(Vector3 At, uint Normal, uint Colour) : IVertex
{
    public static IReadOnlyList<VertexAttribute> Attributes { get; } = [new(3, ComponentType.Float), new(4, ComponentType.Byte, true), new(4, ComponentType.Byte, true)];
    public Vector3 Position => At;
}
