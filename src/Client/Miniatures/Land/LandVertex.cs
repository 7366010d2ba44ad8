using System.Numerics;
using System.Runtime.InteropServices;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Miniatures.Land;

/// <summary>
/// A vertex of a map's land, or of the table on which the map lies. "Kind" is <see cref="Ground"/>, <see cref="Edge"/> or <see cref="Mountain"/>.
/// </summary>
[StructLayout(LayoutKind.Sequential)]
public readonly record struct LandVertex(Vector3 At, Vector3 Normal, uint Kind) : IVertex
{
    /// <summary>Kinds of surface: painted ground, the edge of an area's wooden slab, and a mountain with bare rock and snow.</summary>
    public const uint Ground = 0xFFFF, Edge = 0, Mountain = 0x00FF;

    public static IReadOnlyList<VertexAttribute> Attributes { get; } =
        [new(3, ComponentType.Float), new(3, ComponentType.Float), new(4, ComponentType.Byte, true)];
    public Vector3 Position => At;
}
