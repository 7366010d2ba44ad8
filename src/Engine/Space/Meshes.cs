using System.Numerics;
using System.Runtime.InteropServices;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>Vertex that has only a position.</summary>
[StructLayout(LayoutKind.Sequential)]
public readonly record struct BareVertex(Vector3 Position) : IVertex
{
    public static IReadOnlyList<VertexAttribute> Attributes { get; } = [new(3, ComponentType.Float)];
}

public static class Meshes
{
    /// <summary>Rectangle that covers the whole render target, for skies and full-screen effects.</summary>
    public static readonly Mesh Screen = new Mesh<BareVertex>(
        [new(new(-1, -1, 0)), new(new(1, -1, 0)), new(new(1, 1, 0)), new(new(-1, 1, 0))], [0, 1, 2, 0, 2, 3], isAlwaysVisible: true);

    /// <summary>Creates an upright rectangle for a texture, centred at the origin and facing +z.</summary>
    public static Mesh Upright(float width, float height) => Picture(new(width / 2, 0, 0), new(0, height / 2, 0));

    /// <summary>Creates a horizontal rectangle for a texture. The upper edge of the texture points to -z.</summary>
    /// <param name="lift">Height of the rectangle above the origin.</param>
    public static Mesh Flat(float width, float depth, float lift = 0) => Picture(new(width / 2, 0, 0), new(0, 0, -depth / 2), new(0, lift, 0));

    /// <summary>
    /// Creates an upright background image that fills even a very wide or tall window. Mirrored copies continue the texture sideways, and its edge
    /// colours continue it above and below.
    /// </summary>
    public static Mesh Panorama(float width, float height)
    {
        var vertices = new List<PictureVertex>();
        for (var i = 0; i < 4; i++)
        {
            foreach (var down in (ReadOnlySpan<int>)[2, -1])
            {
                var at = new Vector3((i - 1.5f) * width, (.5f - down) * height, 0);
                vertices.Add(new(at, new((i + 1) % 2, down)));
            }
        }
        return new Mesh<PictureVertex>([.. vertices], [0, 2, 3, 0, 3, 1, 2, 4, 5, 2, 5, 3, 4, 6, 7, 4, 7, 5]);
    }

    static Mesh<PictureVertex> Picture(Vector3 right, Vector3 up, Vector3 middle = default) => new(
        [
            new(middle - right - up, new(0, 1)),
            new(middle + right - up, new(1, 1)),
            new(middle + right + up, new(1, 0)),
            new(middle - right + up, new(0, 0)),
        ],
        [0, 1, 2, 0, 2, 3]);
}
