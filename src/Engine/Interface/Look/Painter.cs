using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>Draws boxes, icons and texts of the theme on any canvas, in memory or on the graphics card.</summary>
public sealed class Painter
{
    readonly Theme theme;
    readonly BoxCache boxes;

    public Painter(Theme theme, IconSet icons, Typesetter type)
    {
        this.theme = theme;
        Icons = icons;
        Typesetter = type;
        boxes = new BoxCache(Paint);
    }

    public Theme Theme => theme;
    public IconSet Icons { get; }
    public Typesetter Typesetter { get; }

    /// <summary>Pixels of the window per layout unit.</summary>
    public float Scale { get; set; } = 1;

    internal Sides SafeArea { get; set; }

    readonly Dictionary<string, SKShader> grains = new()
    {
        ["paper"] = Grain.Shader(seed: 3, fx: .022f, fy: .03f, strength: 6, fibre: .6f),
        ["wood"] = Grain.Shader(seed: 9, fx: .006f, fy: .11f, strength: 60, fibre: .1f),
        ["cloth"] = Grain.Shader(seed: 5, fx: .25f, fy: .25f, strength: 20, fibre: .5f),
    };

    /// <summary>Minimum width, in layout units, of plain boxes that are drawn directly instead of being copied from the cache.</summary>
    const float MinDirectWidth = 1280;

    public void DrawBox(SKCanvas canvas, SKRect r, BoxStyle s)
    {
        if (r.Width < 1 || r.Height < 1) return;
        // Drawing a large plain box is faster than copying it from the cache. Small ones are copied, because that keeps their edges sharp.
        var isDrawnDirectly = s.IsIntermediate || s.IsPlain && r.Width >= MinDirectWidth;
        if (!isDrawnDirectly && boxes.Draw(canvas, r, s, Scale)) return;
        canvas.Save();
        canvas.Translate(r.Left, r.Top);
        Paint(canvas, SKRect.Create(r.Width, r.Height), s);
        canvas.Restore();
    }

    public const float FocusRingWidth = 9;

    /// <summary>Draws the ring around the control with the keyboard focus. A light line with a dark outline is visible on any background.</summary>
    /// <param name="around">Style of the control's box, whose shape the ring follows; null for a slightly rounded rectangle.</param>
    public void DrawFocusRing(SKCanvas canvas, SKRect r, BoxStyle? around)
    {
        r.Inflate(5, 5);
        using var ring = Shapes.Outline(around?.Shape is "pill" or "circle" ? around.Shape : "round", r, (around?.Radius ?? 6) + 5);
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 6, Color = theme.Color("wood.deep/85") };
        canvas.DrawPath(ring, paint);
        paint.StrokeWidth = 3;
        paint.Color = theme.Color("focus");
        canvas.DrawPath(ring, paint);
    }

    void Paint(SKCanvas canvas, SKRect r, BoxStyle s)
    {
        if (s.Fade < 1)
        {
            using var fading = new SKPaint { Color = SKColors.White.WithAlpha((byte)(255 * s.Fade)) };
            canvas.SaveLayer(SKRect.Inflate(r, s.DrawMargin + 2, s.DrawMargin + 2), fading); // otherwise the layer would be as large as the canvas
        }
        // A pressed box sinks at the top only, a raised one moves up as a whole.
        if (s.Drop > 0) r.Top += s.Drop;
        else r.Offset(0, s.Drop);
        using var paint = new SKPaint { IsAntialias = true };
        var face = new SKRect(r.Left, r.Top, r.Right, r.Bottom - s.Lip);
        if (s.ShadowAlpha > 0) DrawShadow(canvas, r, s, paint);
        if (s.RingWidth > 0) DrawGlowingRing(canvas, r, s, paint);
        if (s.Shape == "ribbon") DrawRibbonEnds(canvas, ref face, s, paint);
        if (s.Lip > 0) DrawSide(canvas, r, s, paint);
        else if (s.EdgeWidth > 0)
        {
            using var edge = Shapes.Outline(s.Shape, face, s.Radius);
            paint.Color = s.Edge;
            canvas.DrawPath(edge, paint);
        }

        var fill = SKRect.Inflate(face, -s.EdgeWidth, -s.EdgeWidth);
        var radius = Math.Max(0, s.Radius - s.EdgeWidth);
        using var area = Shapes.Outline(s.Shape, fill, radius);
        if (s.Fill.Length == 1)
        {
            paint.Color = s.Fill[0];
            canvas.DrawPath(area, paint);
            paint.Color = SKColors.White;
        }
        else if (s.Fill.Length > 1)
        {
            using var gradient = MakeVerticalGradient(canvas.TotalMatrix, fill, s.Fill);
            paint.Color = SKColors.White;
            paint.Shader = gradient;
            canvas.DrawPath(area, paint);
            paint.Shader = null;
        }
        if (s.Grain != "")
        {
            paint.Shader = grains[s.Grain];
            paint.BlendMode = SKBlendMode.SrcOver;
            canvas.DrawPath(area, paint);
            paint.Shader = null;
        }
        if (s.Gloss > 0) DrawBevel(canvas, fill, radius, s, paint);
        if (s.Sink > 0) DrawInnerShadow(canvas, area, fill, s, paint);
        if (s.RimWidth > 0)
        {
            var rim = SKRect.Inflate(fill, -s.RimInset, -s.RimInset);
            using var line = Shapes.Outline(s.Shape, rim, Math.Max(1, radius - s.RimInset));
            paint.Style = SKPaintStyle.Stroke;
            paint.StrokeWidth = s.RimWidth;
            paint.Color = s.Rim;
            canvas.DrawPath(line, paint);
            paint.Style = SKPaintStyle.Fill;
        }
        if (s.Fade < 1) canvas.Restore();
    }

    static void DrawShadow(SKCanvas canvas, SKRect r, BoxStyle s, SKPaint paint)
    {
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, s.ShadowBlur / 2);
        r.Offset(0, s.ShadowY);
        using var path = Shapes.Outline(s.Shape, r, s.Radius);
        paint.MaskFilter = blur;
        paint.Color = new SKColor(28, 12, 18).WithAlpha((byte)(255 * s.ShadowAlpha));
        DrawBlurred(canvas, path, paint);
        paint.MaskFilter = null;
    }

    static void DrawGlowingRing(SKCanvas canvas, SKRect r, BoxStyle s, SKPaint paint)
    {
        using var glow = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, s.RingWidth * 1.6f);
        r.Inflate(s.RingWidth, s.RingWidth);
        using var path = Shapes.Outline(s.Shape, r, s.Radius + s.RingWidth);
        paint.Color = s.Ring.WithAlpha(150);
        paint.MaskFilter = glow;
        DrawBlurred(canvas, path, paint);
        paint.Color = s.Ring;
        paint.MaskFilter = null;
        canvas.DrawPath(path, paint);
    }

    /// <summary>
    /// Draws the lower side of a raised box, with its outline. The box's front is drawn over it later and leaves only the lowest part visible.
    /// </summary>
    static void DrawSide(SKCanvas canvas, SKRect r, BoxStyle s, SKPaint paint)
    {
        using var body = Shapes.Outline(s.Shape, r, s.Radius);
        paint.Color = s.EdgeWidth > 0 ? s.Edge : s.LipColor;
        canvas.DrawPath(body, paint);
        if (s.EdgeWidth <= 0) return;
        r.Inflate(-s.EdgeWidth, -s.EdgeWidth);
        using var lip = Shapes.Outline(s.Shape, r, s.Radius - s.EdgeWidth);
        paint.Color = s.LipColor;
        canvas.DrawPath(lip, paint);
    }

    /// <summary>
    /// Draws a path with a blurring paint. A rounded rectangle is passed to Skia as such, which then blurs only its corners and is faster.
    /// </summary>
    static void DrawBlurred(SKCanvas canvas, SKPath path, SKPaint paint)
    {
        using var box = path.GetRoundRect();
        if (box is null) canvas.DrawPath(path, paint);
        else canvas.DrawRoundRect(box, paint);
    }

    /// <summary>Creates a vertical gradient. On large areas, colours are computed only once per row of pixels.</summary>
    static SKShader MakeVerticalGradient(SKMatrix toPixels, SKRect area, SKColor[] colours)
    {
        var gradient = SKShader.CreateLinearGradient(new(0, area.Top), new(0, area.Bottom), colours, SKShaderTileMode.Clamp);
        var pixels = toPixels.MapRect(area);
        var isTurned = toPixels.SkewX != 0 || toPixels.SkewY != 0;
        var isSmall = pixels.Width * pixels.Height < 50_000;
        if (isTurned || isSmall || !toPixels.TryInvert(out var inverse)) return gradient;
        var top = MathF.Floor(pixels.Top);
        using var column = new SKBitmap(new SKImageInfo(1, (int)(MathF.Ceiling(pixels.Bottom) - top), SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        using (gradient)
        using (var canvas = new SKCanvas(column))
        using (var paint = new SKPaint { Shader = gradient, BlendMode = SKBlendMode.Src })
        {
            canvas.Translate(0, -top);
            canvas.Concat(toPixels);
            canvas.DrawPaint(paint);
        }
        using var image = SKImage.FromBitmap(column);
        var toArea = inverse.PreConcat(SKMatrix.CreateTranslation(0, top));
        return image.ToShader(SKShaderTileMode.Repeat, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Nearest), toArea);
    }

    /// <summary>Draws a light upper edge and a soft shine, so that the box looks polished.</summary>
    static void DrawBevel(SKCanvas canvas, SKRect r, float radius, BoxStyle s, SKPaint paint)
    {
        var shine = new SKRect(r.Left + 3, r.Top + 3, r.Right - 3, r.Top + r.Height * .48f);
        using var top = Shapes.Outline(s.Shape == "pill" || s.Shape == "circle" ? "pill" : "round", shine, Math.Max(2, radius - 3));
        using (var gradient = SKShader.CreateLinearGradient(new(0, shine.Top), new(0, shine.Bottom),
            [SKColors.White.WithAlpha((byte)(140 * s.Gloss)), SKColors.White.WithAlpha((byte)(18 * s.Gloss))], SKShaderTileMode.Clamp))
        {
            paint.Shader = gradient;
            canvas.DrawPath(top, paint);
        }
        var line = SKRect.Inflate(r, -1, -1);
        using var rim = Shapes.Outline(s.Shape, line, Math.Max(1, radius - 1));
        using (var gradient = SKShader.CreateLinearGradient(new(0, r.Top), new(0, r.Bottom),
            [SKColors.White.WithAlpha((byte)(230 * s.Gloss)), SKColors.White.WithAlpha(0), new SKColor(40, 10, 10, (byte)(90 * s.Gloss))],
            [0, .5f, 1], SKShaderTileMode.Clamp))
        {
            paint.Shader = gradient;
            paint.Style = SKPaintStyle.Stroke;
            paint.StrokeWidth = 2;
            canvas.DrawPath(rim, paint);
        }
        paint.Shader = null;
        paint.Style = SKPaintStyle.Fill;
    }

    static void DrawInnerShadow(SKCanvas canvas, SKPath area, SKRect r, BoxStyle s, SKPaint paint)
    {
        canvas.Save();
        canvas.ClipPath(area, antialias: true);
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 4);
        paint.MaskFilter = blur;
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = 9;
        paint.Color = new SKColor(45, 20, 10).WithAlpha((byte)(255 * s.Sink));
        var rim = new SKRect(r.Left - 3, r.Top - 2, r.Right + 3, r.Bottom + 9);
        using var line = Shapes.Outline(s.Shape, rim, s.Radius + 2);
        canvas.DrawPath(line, paint);
        canvas.Restore();
        paint.MaskFilter = null;
        paint.Style = SKPaintStyle.Fill;
    }

    /// <summary>Draws the folded ends of a ribbon. The caller then draws its middle part.</summary>
    /// <param name="face">Area of the whole ribbon. It is reduced to the area of the middle part.</param>
    static void DrawRibbonEnds(SKCanvas canvas, ref SKRect face, BoxStyle s, SKPaint paint)
    {
        float tail = 34, fold = 16, down = 9;
        var (l, t, r, b) = (face.Left, face.Top, face.Right, face.Bottom);
        foreach (var side in (ReadOnlySpan<float>)[1, -1])
        {
            float x = side > 0 ? l : r, inner = x + side * (tail + fold);
            SKPoint notch = new(x + side * 14, (t + b) / 2 + down);
            using var end = Shapes.Path(p => p.AddPoly([new(x, t + down), new(inner, t + down), new(inner, b + down), new(x, b + down), notch], true));
            using var gradient = SKShader.CreateLinearGradient(new(x, 0), new(inner, 0),
                [Theme.Lighten(s.Fill[^1], -.08f), Theme.Lighten(s.Fill[^1], -.42f)], SKShaderTileMode.Clamp);
            paint.Color = s.Edge;
            paint.Style = SKPaintStyle.StrokeAndFill;
            paint.StrokeWidth = s.EdgeWidth * 2;
            paint.StrokeJoin = SKStrokeJoin.Round;
            canvas.DrawPath(end, paint);
            paint.Style = SKPaintStyle.Fill;
            paint.Color = SKColors.White;
            paint.Shader = gradient;
            canvas.DrawPath(end, paint);
            paint.Shader = null;
            using var crease = Shapes.Path(p => p.AddPoly([new(x + side * tail, b - 1), new(inner, b - 1), new(inner, b + down)], true));
            paint.Color = Theme.Lighten(s.Fill[^1], -.62f);
            canvas.DrawPath(crease, paint);
        }
        face = new SKRect(l + tail, t, r - tail, b);
    }
}
