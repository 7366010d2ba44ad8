using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>
/// Burns an element away in a cloudy pattern with a glowing edge; its children stay. Elements can share one instance to burn together; redraw them
/// after changing <see cref="Cutoff"/>.
/// </summary>
public sealed class Dissolve : LayerEffect
{
    const int Size = 256;
    const float Zoom = 1.7f;

    static readonly Lazy<SKShader> Pattern = new(MakePattern);

    // Converts the pattern's brightness to opacity.
    static readonly SKColorFilter ToAlpha = SKColorFilter.CreateColorMatrix([1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 1, 0, 0, 0, 0]);

    // Colours of the glowing edge, from the fire inwards: white hot, orange, red, charred.
    static readonly (float At, SKColor Color)[] EdgeColours = [(0, new(255, 240, 170)), (.3f, new(255, 150, 24)), (.65f, new(200, 46, 8, 235)), (1, new(50, 14, 6, 0))];

    /// <summary>Fraction of the element that is gone, from 0 to 1.</summary>
    public float Cutoff { get; set; }

    /// <summary>Fraction of the element that glows at the burning edge, from 0 to 1.</summary>
    public float BurnWidth { get; set; } = .12f;

    public override bool ExcludesChildren => true;

    public override void Begin(SKCanvas canvas, SKRect bounds) => canvas.SaveLayer(WithShadow(bounds), null);

    public override void End(SKCanvas canvas, SKRect bounds)
    {
        if (Cutoff > 0)
        {
            // The range is extended by the glowing edge, so that no glow is visible at 0 and at 1.
            var edge = Cutoff * (1 + BurnWidth) - BurnWidth;
            DrawPattern(canvas, bounds, SKBlendMode.SrcATop, depth => EdgeColourAt((depth - edge) / BurnWidth));
            DrawPattern(canvas, bounds, SKBlendMode.DstIn, depth => SKColors.White.WithAlpha((byte)(255 * Math.Clamp((depth - edge) * 60, 0, 1))));
        }
        canvas.Restore();
    }

    static SKRect WithShadow(SKRect bounds)
    {
        bounds.Inflate(50, 50); // includes the shadow
        return bounds;
    }

    static void DrawPattern(SKCanvas canvas, SKRect bounds, SKBlendMode mode, Func<float, SKColor> colourAt)
    {
        var (a, r, g, b) = (new byte[256], new byte[256], new byte[256], new byte[256]);
        for (var i = 0; i < 256; i++)
        {
            var color = colourAt((i + 1) / 256f);
            (a[i], r[i], g[i], b[i]) = (color.Alpha, color.Red, color.Green, color.Blue);
        }
        using var table = SKColorFilter.CreateTable(a, r, g, b);
        using var filter = SKColorFilter.CreateCompose(table, ToAlpha);
        using var paint = new SKPaint { Shader = Pattern.Value, ColorFilter = filter, BlendMode = mode };
        canvas.DrawRect(WithShadow(bounds), paint);
    }

    static SKColor EdgeColourAt(float depth)
    {
        if (depth >= 1) return SKColor.Empty;
        var next = Math.Max(1, Array.FindIndex(EdgeColours, r => r.At > depth));
        var (from, to) = (EdgeColours[next - 1], EdgeColours[next]);
        return Theme.Mix(from.Color, to.Color, Math.Clamp((depth - from.At) / (to.At - from.At), 0, 1));
    }

    /// <summary>
    /// Creates the cloud pattern along which elements burn away. Each shade of grey is equally frequent in it, so that elements burn at a constant
    /// speed.
    /// </summary>
    static SKShader MakePattern()
    {
        using var noise = SKShader.CreatePerlinNoiseFractalNoise(.022f, .022f, 4, 7, new SKPointI(Size, Size));
        using var clouds = new SKBitmap(new SKImageInfo(Size, Size, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        using (var canvas = new SKCanvas(clouds))
        using (var paint = new SKPaint { Shader = noise, BlendMode = SKBlendMode.Src }) canvas.DrawPaint(paint);
        var depths = clouds.Pixels.Select(p => p.Red + p.Green / 256f).ToArray();
        var order = Enumerable.Range(0, depths.Length).ToArray();
        Array.Sort(depths, order);
        var pixels = new SKColor[order.Length];
        for (var rank = 0; rank < order.Length; rank++)
        {
            var shade = (byte)(rank * 256L / order.Length);
            pixels[order[rank]] = new(shade, shade, shade);
        }
        clouds.Pixels = pixels;
        using var image = SKImage.FromBitmap(clouds);
        return image.ToShader(SKShaderTileMode.Repeat, SKShaderTileMode.Repeat, new SKSamplingOptions(SKFilterMode.Linear), SKMatrix.CreateScale(Zoom, Zoom));
    }
}
