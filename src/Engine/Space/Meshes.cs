using System.Numerics;
using System.Runtime.InteropServices;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>A corner that is nothing but a place.</summary>
[StructLayout(LayoutKind.Sequential)]
public readonly record struct BareVertex(Vector3 Place) : IVertex
{
    public static IReadOnlyList<VertexPart> Parts { get; } = [new(3, PartType.Float)];
}

/// <summary>Simple meshes that are needed everywhere.</summary>
public static class Meshes
{
    /// <summary>Covers the whole picture; a sky is drawn on it.</summary>
    public static readonly Mesh Screen = new Mesh<BareVertex>([new(new(-1, -1, 0)), new(new(1, -1, 0)), new(new(1, 1, 0)), new(new(-1, 1, 0))], [0, 1, 2, 0, 2, 3], everywhere: true);
}
