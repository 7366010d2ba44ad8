using System.Numerics;
using SkiaSharp;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Modes.Islands;

/// <summary>The materials of the islands game (a quiz for one player).</summary>
sealed class IslandMaterials
{
    static readonly IslandMaterials simple = new(false), detailed = new(true);

    IslandMaterials(bool isLitPerPixel)
    {
        Near = Solid(isLitPerPixel, shadow: true);
        Far = Solid(isLitPerPixel);
        Flag = Solid(isLitPerPixel, moves: true);
    }

    /// <summary>The materials for the current graphics quality. At the lowest quality they are simpler: the light is computed per vertex.</summary>
    public static IslandMaterials Current => Quality.Current.Level == 0 ? simple : detailed;

    /// <summary>Material of the islands and bridges on which the soldier runs. They cast shadows.</summary>
    public Material Near { get; }
    /// <summary>Material of objects that cast no shadows, such as those in the background.</summary>
    public Material Far { get; }
    /// <summary>Material of flags, which move in the wind.</summary>
    public Material Flag { get; }

    public static readonly Material Sea = new(new Shading(Assets3D.File("Shaders", "sea.vert"), Assets3D.File("Shaders", "sea.frag"))
    {
        CastsShadow = false,
        IsAnimated = true,
    });

    /// <summary>Material of the shallow water and the foam around a small island.</summary>
    public static readonly Material Shallows = Materials.Picture(new Texture(PaintShallows(), TextureUse.Smooth | TextureUse.Mipmaps));

    public static readonly Material Cloud = Materials.Picture(new Texture(PaintCloud(), TextureUse.Smooth | TextureUse.Mipmaps));

    /// <summary>Creates a material for solid things. The light is computed per pixel for higher graphics quality, otherwise per vertex.</summary>
    static Material Solid(bool isLitPerPixel, bool shadow = false, bool moves = false)
    {
        if (isLitPerPixel) return Materials.Solid(moves: moves, throwsShadows: shadow);
        var paint = new Material(new Shading("solid.vert", "solid.frag") { Defines = ["PER_VERTEX"], CastsShadow = false });
        paint.Uniforms.Set("tint", Vector3.One);
        paint.Uniforms.Set("brightness", 1);
        return paint;
    }

    static SKBitmap PaintShallows()
    {
        const int size = 256;
        var picture = new SKBitmap(size, size, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(picture);
        canvas.Translate(size / 2f, size / 2f);
        using var brush = new SKPaint { IsAntialias = true, MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 13) };
        brush.Color = new SKColor(0xb0a4f4e4);
        using var shore = Ring(86);
        canvas.DrawPath(shore, brush);
        brush.IsStroke = true;
        brush.StrokeCap = SKStrokeCap.Round;
        brush.Color = SKColors.White;
        foreach (var (reach, width, blur, gap, opacity) in new[] { (70f, 7f, 1.2f, 0f, 235), (86f, 3f, 1f, 34f, 190), (101f, 2f, 1f, 26f, 120) })
        {
            using var line = Ring(reach);
            brush.StrokeWidth = width;
            brush.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur);
            brush.PathEffect = gap > 0 ? SKPathEffect.CreateDash([gap * 1.6f, gap, gap * .7f, gap * .8f], gap) : null;
            brush.Color = SKColors.White.WithAlpha((byte)opacity);
            canvas.DrawPath(line, brush);
        }
        return picture;

        static SKPath Ring(float reach)
        {
            using var path = new SKPathBuilder();
            for (var i = 0; i < 72; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / 72);
                var square = MathF.Pow(MathF.Pow(MathF.Abs(cos), 3) + MathF.Pow(MathF.Abs(sin), 3), -1 / 3f);
                var r = reach * square * (1 + .035f * MathF.Sin(i * .7f) + .02f * MathF.Sin(i * 1.9f));
                if (i == 0) path.MoveTo(cos * r, sin * r);
                else path.LineTo(cos * r, sin * r);
            }
            path.Close();
            return path.Detach();
        }
    }

    /// <summary>Paints a cloud with light from the upper left, which fades away at the bottom.</summary>
    static SKBitmap PaintCloud()
    {
        const int width = 512, height = 256;
        var picture = new SKBitmap(width, height, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(picture);
        (float X, float Y, float R)[] puffs =
        [
            (92, 188, 34), (142, 158, 50), (204, 118, 66), (268, 92, 62), (322, 130, 58),
            (376, 164, 46), (424, 190, 32), (250, 168, 60), (180, 184, 46), (320, 186, 44),
        ];
        (float Shift, float Size, float Blur, uint Colour)[] layers =
        [
            (0, 1, 3, 0xffb9d6ec),
            (5, .95f, 5, 0xffd8eaf6),
            (10, .86f, 7, 0xfff6fbfe),
            (15, .70f, 9, 0xffffffff),
        ];
        using var paint = new SKPaint { IsAntialias = true };
        foreach (var (shift, size, blur, colour) in layers)
        {
            using var soft = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur);
            paint.MaskFilter = soft;
            paint.Color = colour;
            foreach (var (x, y, r) in puffs) canvas.DrawCircle(x - shift * .6f, y - shift, r * size, paint);
        }
        paint.MaskFilter = null;
        paint.BlendMode = SKBlendMode.DstIn;
        using var fading = SKShader.CreateLinearGradient(new(0, 150), new(0, 222), [SKColors.White, SKColors.Transparent], SKShaderTileMode.Clamp);
        paint.Shader = fading;
        canvas.DrawRect(0, 0, width, height, paint);
        return picture;
    }
}
