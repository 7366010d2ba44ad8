using System.Numerics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Miniatures.Land;

/// <summary>Creates smooth noise that repeats without a seam.</summary>
static class TileableNoise
{
    /// <summary>Width and height of the texture, in pixels.</summary>
    const int Size = 512;

    static readonly Lazy<Texture> paper = new(PaintPaper);

    /// <summary>Texture of painted paper: height (red), slopes in x and y (green, blue), and fibres (alpha).</summary>
    public static Texture Texture => paper.Value;

    /// <summary>Returns noise from 0 to 1 at a point. It repeats after the given numbers of cells.</summary>
    public static float At(Vector2 p, int width, int height, int seed)
    {
        int x = (int)p.X, y = (int)p.Y;
        float u = Ease(p.X - x), v = Ease(p.Y - y);
        return float.Lerp(float.Lerp(Cell(x, y), Cell(x + 1, y), u), float.Lerp(Cell(x, y + 1), Cell(x + 1, y + 1), u), v);

        float Cell(int i, int j)
        {
            var h = unchecked((uint)(i % width * 374761393 + j % height * 668265263 + seed * 974634777));
            h = (h ^ (h >> 13)) * 1274126177;
            return ((h ^ (h >> 16)) & 0xffff) / 65535f;
        }
        static float Ease(float t) => t * t * (3 - 2 * t);
    }

    static Texture PaintPaper()
    {
        var height = new float[Size * Size];
        var points = new uint[Size * Size];
        Parallel.For(0, Size, y =>
        {
            for (var x = 0; x < Size; x++) height[y * Size + x] = BrushHeight(new Vector2(x, y) / Size);
        });
        Parallel.For(0, Size, y =>
        {
            for (var x = 0; x < Size; x++)
            {
                var p = new Vector2(x, y) / Size;
                var fibre = .5f * At(p * new Vector2(128, 40), 128, 40, 5) + .5f * At(p * new Vector2(36, 150), 36, 150, 6);
                var slopeX = .5f + (Height(x + 1, y) - Height(x - 1, y)) * 9;
                var slopeY = .5f + (Height(x, y + 1) - Height(x, y - 1)) * 9;
                points[y * Size + x] = Engine.Modelling.Packed.Four(Height(x, y), slopeX, slopeY, fibre);
            }
        });
        return Texture.From(points, Size, Size, TextureKind.Colour, TextureUse.Smooth | TextureUse.Repeat | TextureUse.Mipmaps);

        float Height(int x, int y) => height[(y & Size - 1) * Size + (x & Size - 1)];
    }

    static float BrushHeight(Vector2 p)
    {
        float sum = 0, weight = .5f;
        for (int i = 0, cells = 4; i < 6; i++, cells *= 2, weight /= 2) sum += weight * At(p * cells, cells, cells, 11 + i);
        return Math.Clamp((sum - .5f) * 1.5f + .5f, 0, 1);
    }
}
