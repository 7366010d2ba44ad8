using System.Numerics;
using System.Runtime.InteropServices;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>Vertex of a flat image in the 3D world, with texture coordinates from the upper left corner.</summary>
[StructLayout(LayoutKind.Sequential)]
public readonly record struct PictureVertex(Vector3 At, Vector2 Picture) : IVertex
{
    public static IReadOnlyList<VertexAttribute> Attributes { get; } = [new(3, ComponentType.Float), new(2, ComponentType.Float)];
    public Vector3 Position => At;
}
