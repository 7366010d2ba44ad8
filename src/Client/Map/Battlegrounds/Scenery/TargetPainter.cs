/*
 * Makes the target's front from a flat disc mesh and a picture drawn in code. CreateBoard maps the
 * disc onto the square picture so that their middles meet, and uses a material that is created
 * once, on first use, with Draw running as a task. Mesh and picture both measure in shares of the
 * radius, so the rings keep their proportions at any board size.
 */
using System.Numerics;
using SkiaSharp;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Map.Battlegrounds.Scenery;

/// <summary>Paints the front of the archery target: coloured rings on coiled straw rope.</summary>
static class TargetPainter
{
    /// <summary>Width and height of the texture, in pixels.</summary>
    const int Size = 1024;

    /// <summary>
    /// Must run from large to small, because each circle is painted over the middle of the one
    /// before.
    /// </summary>
    static readonly (float Radius, uint Colour)[] Rings = [(.98f, 0xffe2c07a), (.80f, 0xfff6ead0), (.62f, 0xff3f6f8f), (.44f, 0xfff6ead0), (.27f, 0xffc8442f), (.125f, 0xfff3bd3e)];

    static readonly Lazy<Material> Paint = new(() => Materials.Solid(.95f, Texture.Painted(Task.Run(Draw), TextureUse.Smooth | TextureUse.Mipmaps | TextureUse.Anisotropic)));

    /// <summary>Creates the painted disc, on which arrows cast shadows.</summary>
    public static Model3D CreateBoard(float radius)
    {
        var straw = new SurfaceFinish(Vector3.One, Pattern.Painted, Gloss: .02f);
        var builder = new MeshBuilder(new Dictionary<string, SurfaceFinish>());
        int Corner(float x, float y) => builder.Point(new(x * radius, y * radius, .16f), Vector3.UnitZ, new(.5f + x / 2, .5f - y / 2), straw);
        var middle = Corner(0, 0);
        // The rim lies just outside the outer ring's outline, which ends at .98 * 512 + 2 = 503.8
        // pixels, while .985 reaches 504.3.
        var rim = Enumerable.Range(0, 64).Select(i => Corner(.985f * MathF.Cos(i * MathF.Tau / 64), .985f * MathF.Sin(i * MathF.Tau / 64))).ToArray();
        for (var i = 0; i < 64; i++) builder.Triangle(middle, rim[i], rim[(i + 1) % 64]);
        return new Model3D("Board", builder.Build(), Paint.Value) { IsStatic = true, ReceivesShadows = true };
    }

    static SKBitmap Draw()
    {
        const float half = Size / 2f;
        var bitmap = new SKBitmap(Size, Size, SKColorType.Rgba8888, SKAlphaType.Opaque);
        using var c = new SKCanvas(bitmap);
        c.Clear(new SKColor(0xd9, 0xb4, 0x6c));
        c.Translate(half, half);
        using var p = new SKPaint { IsAntialias = true };
        foreach (var (radius, colour) in Rings)
        {
            p.Color = new SKColor(colour);
            c.DrawCircle(0, 0, radius * half, p);
        }
        p.IsStroke = true;
        // The fixed seed gives the same strokes on every run.
        var random = new Random(3);
        for (float r = 6; r < half; r += 15) // coils of the straw rope, with light and dark strokes
        {
            p.StrokeWidth = 3.2f;
            p.Color = new SKColor(60, 34, 14, 70);
            c.DrawCircle(0, 0, r, p);
            for (int i = 0, n = (int)(r * .62f); i < n; i++)
            {
                var isLight = random.Next(2) == 1;
                // The angle shrinks outwards, where a degree covers more rope: about 40 to 44
                // degrees at r = 6, but 7 to 11 at r = 501.
                float from = random.NextSingle() * 360, length = 5 + 900 / (r + 20) + random.NextSingle() * 4, at = r + 3 + random.NextSingle() * 9;
                p.StrokeWidth = 1.6f + random.NextSingle() * 2;
                p.Color = isLight ? new SKColor(255, 230, 178, 46) : new SKColor(0, 0, 0, 26);
                c.DrawArc(new(-at, -at, at, at), from, length, false, p);
            }
        }
        p.StrokeWidth = 4;
        p.Color = new SKColor(0x4a, 0x2c, 0x18, 150);
        foreach (var (radius, _) in Rings) c.DrawCircle(0, 0, radius * half, p);
        return bitmap;
    }
}
