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

    /// <summary>A picture that faces the viewer, its middle at the origin.</summary>
    public static Mesh Upright(float width, float height) => Picture(new(width / 2, 0, 0), new(0, height / 2, 0));

    /// <summary>A picture on the ground, its upper edge away from the viewer.</summary>
    public static Mesh Flat(float width, float depth, float lift = 0) => Picture(new(width / 2, 0, 0), new(0, 0, -depth / 2), new(0, lift, 0));

    /// <summary>A picture that faces the viewer, and its mirror image on either side; its colours go on above and below. No window is too wide or too tall for it.</summary>
    public static Mesh Panorama(float width, float height) => new Mesh<PictureVertex>(
        [.. Enumerable.Range(0, 4).SelectMany(i => new[] { 2, -1 }.Select(down => new PictureVertex(new((i - 1.5f) * width, (.5f - down) * height, 0), new((i + 1) % 2, down))))],
        [0, 2, 3, 0, 3, 1, 2, 4, 5, 2, 5, 3, 4, 6, 7, 4, 7, 5]);

    static Mesh<PictureVertex> Picture(Vector3 right, Vector3 up, Vector3 middle = default) => new(
        [new(middle - right - up, new(0, 1)), new(middle + right - up, new(1, 1)), new(middle + right + up, new(1, 0)), new(middle - right + up, new(0, 0))], [0, 1, 2, 0, 2, 3]);
}
