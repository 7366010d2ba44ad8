using System.Numerics;
using SkiaSharp;
using Vexillora.Client.Core.Paintings;

namespace Vexillora.Client.Places;

/// <summary>Painted landscape behind an outdoor 3D scene. Its colours are stored in the vertices, so it needs no texture.</summary>
static class PaintedLandscape
{
    /// <summary>Adds the landscape with its lower edge at the origin, facing the viewer.</summary>
    /// <param name="bend">Distance in metres by which both ends of the landscape are nearer to the viewer than its middle.</param>
    /// <param name="level">Fraction of the painting that is cut off at its lower edge.</param>
    /// <param name="exposure">Exposure of the scene's light, so that the painting keeps its colours.</param>
    /// <param name="gap">Returns true for points where the landscape is left out.</param>
    public static void Add(
        PlaceBuilder scene, LandscapePainter.Palette palette, float width, float height, float cell, float exposure,
        float bend = 0, float level = 0, Func<Vector2, bool>? gap = null)
    {
        int across = (int)(width / cell), up = (int)(height / cell);
        using var picture = Paint(palette, across * 3, up * 3, level);
        var ids = new int[across + 1, up + 1];
        for (var i = 0; i <= across; i++)
            for (var k = 0; k <= up; k++)
            {
                var at = new Vector2((i / (float)across - .5f) * width, k / (float)up * height);
                var side = at.X / width * 2;
                var colour = picture.GetPixel(Math.Clamp(i * 3, 1, across * 3 - 1), Math.Clamp((up - k) * 3, 0, up * 3 - 1));
                ids[i, k] = scene.Static.Point(new(at, bend * side * side), Vector3.UnitZ, default,
                    new(InvertToneMapping(colour, exposure), Gloss: 0, Glow: 1));
                if (i > 0 && k > 0 && gap?.Invoke(at - new Vector2(width / across, height / up) / 2) != true)
                    scene.Static.Quad(ids[i - 1, k - 1], ids[i, k - 1], ids[i, k], ids[i - 1, k]);
            }
    }

    /// <summary>Paints the landscape. "level" is the fraction of its height that is cut off at the lower edge.</summary>
    static SKBitmap Paint(LandscapePainter.Palette palette, int width, int height, float level)
    {
        var picture = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Opaque));
        using var canvas = new SKCanvas(picture);
        using var blur = SKImageFilter.CreateBlur(2.6f, 2.6f, SKShaderTileMode.Clamp);
        using var layer = new SKPaint { ImageFilter = blur };
        canvas.SaveLayer(layer);
        LandscapePainter.Draw(canvas, SKRect.Create(width, height / (1 - level)), palette);
        canvas.Restore();
        return picture;
    }

    /// <summary>Returns the vertex colour that the shader's tone mapping turns into this colour on the screen.</summary>
    static Vector3 InvertToneMapping(SKColor colour, float exposure)
    {
        return new(One(colour.Red), One(colour.Green), One(colour.Blue));

        float One(byte value)
        {
            var t = MathF.Min(MathF.Pow(value / 255f, 2.2f), .93f);
            float a = 2.51f - 2.43f * t, b = .03f - .59f * t;
            var light = (-b + MathF.Sqrt(b * b + .56f * t * a)) / (2 * a) / exposure / 2.2f;
            return MathF.Min(MathF.Pow(light, 1 / 2.2f), 1);
        }
    }
}
