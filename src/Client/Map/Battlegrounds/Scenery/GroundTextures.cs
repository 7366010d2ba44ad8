using System.Numerics;
using SkiaSharp;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Map.Battlegrounds.Scenery;

/// <summary>
/// Textures for the ground of battlegrounds: grass and earth, painted with many small strokes, and a mask that shows where the ground is bare.
/// </summary>
static class GroundTextures
{
    /// <summary>Width and height of the textures of grass and earth, in pixels.</summary>
    const int Size = 1024;

    /// <summary>Side length, in metres, of the square that the mask of bare ground covers.</summary>
    const float MaskSize = 40;

    static readonly Lazy<Texture> PaintedGrass = new(() => PaintStrokes(new(0x62, 0x8e, 0x40), 26000, 26, 2.6f, [0x527e38, 0x609042, 0x709e4a, 0x84ac54, 0x447236, 0x98b860, 0x5a883e]));
    static readonly Lazy<Texture> PaintedEarth = new(() => PaintStrokes(new(0xb8, 0x98, 0x6c), 9000, 12, 4.5f, [0xa98a60, 0xc4a678, 0xb39368, 0xcfb489, 0x9c7d56, 0xbfa073]));

    /// <summary>Seamless texture of grass. The first call takes a moment, because it paints the texture.</summary>
    public static Texture Grass => PaintedGrass.Value;

    /// <summary>Seamless texture of bare earth. The first call takes a moment, because it paints the texture.</summary>
    public static Texture Earth => PaintedEarth.Value;

    /// <summary>
    /// Paints a seamless texture: "count" strokes in random colours from "paints", on the colour "ground". "length" and "width" are in pixels.
    /// </summary>
    static Texture PaintStrokes(SKColor ground, int count, float length, float width, uint[] paints)
    {
        var bitmap = new SKBitmap(Size, Size, SKColorType.Rgba8888, SKAlphaType.Opaque);
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(ground);
        var random = new Random(7);
        using var brush = new SKPaint { IsAntialias = true, IsStroke = true, StrokeCap = SKStrokeCap.Round };
        for (var i = 0; i < count; i++)
        {
            float x = random.NextSingle() * Size, y = random.NextSingle() * Size, l = length * (.4f + random.NextSingle());
            var (dy, dx) = MathF.SinCos(random.NextSingle() * MathF.Tau);
            brush.Color = new SKColor(paints[random.Next(paints.Length)] | 0xFF000000).WithAlpha((byte)(70 + random.Next(90)));
            brush.StrokeWidth = width * (.5f + random.NextSingle());
            foreach (var ox in Around(x))
                foreach (var oy in Around(y)) canvas.DrawLine(x + ox, y + oy, x + ox + dx * l, y + oy + dy * l, brush);
        }
        return new Texture(bitmap, TextureUse.Smooth | TextureUse.Repeat | TextureUse.Mipmaps);

        static float[] Around(float v) => v < 50 ? [0, Size] : v > Size - 50 ? [0, -Size] : [0];
    }

    /// <summary>
    /// Paints a mask that is white where a battleground's ground is bare: on the road, where soldiers fight, and below each waiting soldier.
    /// </summary>
    /// <param name="road">Points of the road (x and z), in metres.</param>
    /// <param name="roadWidth">Width of the road in metres.</param>
    /// <param name="ring">Half the width and half the depth of the ellipse in which soldiers fight, in metres.</param>
    /// <param name="stands">Positions of the waiting soldiers.</param>
    public static SKBitmap PaintBareGroundMask(Vector2[] road, float roadWidth, Vector2 ring, IEnumerable<Vector2> stands)
    {
        const int size = 512;
        var bitmap = new SKBitmap(size, size, SKColorType.Rgba8888, SKAlphaType.Opaque);
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Black);
        canvas.Translate(size * .5f, size * .75f); // the fight is in the middle of the mask's width, at three quarters of its height
        canvas.Scale(size / MaskSize);
        using var brush = new SKPaint { IsAntialias = true, Color = SKColors.White, MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, .30f) };
        canvas.DrawOval(0, 0, ring.X, ring.Y, brush);
        foreach (var stand in stands) canvas.DrawOval(stand.X, stand.Y, .95f, .72f, brush);
        using var track = new SKPathBuilder();
        track.MoveTo(road[0].X, road[0].Y);
        for (var i = 1; i < road.Length - 1; i++)
        {
            var middle = (road[i] + road[i + 1]) / 2;
            track.QuadTo(road[i].X, road[i].Y, middle.X, middle.Y);
        }
        track.LineTo(road[^1].X, road[^1].Y);
        brush.IsStroke = true;
        brush.StrokeWidth = roadWidth;
        brush.StrokeCap = SKStrokeCap.Round;
        using var path = track.Detach();
        canvas.DrawPath(path, brush);
        return bitmap;
    }

    public static bool IsBare(SKBitmap mask, float x, float z)
    {
        int u = (int)((x / MaskSize + .5f) * mask.Width), v = (int)((z / MaskSize + .75f) * mask.Height);
        return u >= 0 && v >= 0 && u < mask.Width && v < mask.Height && mask.GetPixel(u, v).Red > 76;
    }
}
