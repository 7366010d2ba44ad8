using System.Numerics;
using System.Runtime.InteropServices;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Map.Battlegrounds.Scenery;

/// <summary>Thousands of thin blades and leaves, lit at their corners.</summary>
sealed class Foliage
{
    readonly List<LeafVertex> corners = [];

    /// <summary>Of grass, which is too low to throw shadows, and of all that is higher.</summary>
    public static readonly Material Low = Paint(false), High = Paint(true);

    static Material Paint(bool shadow) => new(new Shading(Assets3D.File("Shaders", "leaf.vert"), Assets3D.File("Shaders", "leaf.frag")) { BothSides = true, CastsShadow = shadow });

    public Mesh<LeafVertex> Build() => new([.. corners], [.. Enumerable.Range(0, corners.Count)]);

    /// <summary>From two corners below to one above; "open" tells how much sky they see.</summary>
    public void Leaf(Vector3 a, Vector3 b, Vector3 tip, Vector3 normal, Vector3 low, Vector3 high, float openLow, float openHigh)
    {
        var facing = Packed.Colour(normal * .5f + new Vector3(.5f), 0);
        uint below = Packed.Colour(low, openLow), above = Packed.Colour(high, openHigh);
        corners.AddRange([new(a, facing, below), new(b, facing, below), new(tip, facing, above)]);
    }
}

/// <summary>The normal lies between 0 and 1; the last part of the colour is how much sky the corner sees.</summary>
[StructLayout(LayoutKind.Sequential)]
readonly record struct LeafVertex(Vector3 At, uint Normal, uint Colour) : IVertex
{
    public static IReadOnlyList<VertexPart> Parts { get; } = [new(3, PartType.Float), new(4, PartType.Byte, true), new(4, PartType.Byte, true)];
    public Vector3 Place => At;
}
