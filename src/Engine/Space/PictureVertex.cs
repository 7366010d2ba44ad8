using System.Numerics;
using System.Runtime.InteropServices;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>A corner of a picture that stands or lies in the world: 0, 0 is the picture's upper left.</summary>
[StructLayout(LayoutKind.Sequential)]
public readonly record struct PictureVertex(Vector3 At, Vector2 Picture) : IVertex
{
    public static IReadOnlyList<VertexPart> Parts { get; } = [new(3, PartType.Float), new(2, PartType.Float)];
    public Vector3 Place => At;
}
