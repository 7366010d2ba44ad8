using System.Numerics;
using System.Runtime.InteropServices;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Miniatures.Land;

/// <summary>A corner of the table or of the land on it.</summary>
[StructLayout(LayoutKind.Sequential)]
public readonly record struct LandVertex(Vector3 At, Vector3 Normal, uint Kind) : IVertex
{
    /// <summary>Painted ground; the cut edge of a slab; a mountain that grows bare with its height.</summary>
    public const uint Ground = 0xFFFF, Edge = 0, Mountain = 0x00FF;

    public static IReadOnlyList<VertexPart> Parts { get; } = [new(3, PartType.Float), new(3, PartType.Float), new(4, PartType.Byte, true)];
    public Vector3 Place => At;
}
