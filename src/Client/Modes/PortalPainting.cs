using SkiaSharp;

namespace Vexillora.Client.Modes;

/// <summary>
/// Paints a stone gate full of light, which stands for a kind of match. In layouts: &lt;art art="portal" data="red"/&gt; for red light.
/// </summary>
[LayoutExtension]
static class PortalPainting
{
    const float StoneThickness = 22;

    static readonly SKColor stone = new(0xffc9bda6), dark = new(0xff6d6152), ink = new(0xff27130f);

    public static void Register() => Art.Register("portal", (canvas, place, painter, art) => Draw(canvas, place, painter.Theme.Color(art.Data)));

    static void Draw(SKCanvas canvas, SKRect place, SKColor light)
    {
        var outer = place with { Bottom = place.Bottom - 14 };
        outer.Inflate(-8, -4);
        var inner = new SKRect(outer.Left + StoneThickness, outer.Top + StoneThickness, outer.Right - StoneThickness, outer.Bottom);
        using var gate = Arch(outer);
        using var opening = Arch(inner);
        using var paint = new SKPaint { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round };

        using (var soft = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 9))
        {
            paint.MaskFilter = soft;
            paint.Color = ink.WithAlpha(120);
            canvas.DrawOval(place.MidX, place.Bottom - 12, outer.Width * .54f, 11, paint);
            paint.MaskFilter = null;
            paint.Color = ink;
        }
        FillGradient(canvas, gate, paint, Theme.Mix(stone, SKColors.White, .35f), Theme.Mix(stone, dark, .45f), outer);
        DrawJoints(canvas, gate, opening, outer, inner, paint);
        DrawLight(canvas, opening, inner, light, paint);

        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = 3;
        paint.Color = ink;
        canvas.DrawPath(gate, paint);
        canvas.DrawPath(opening, paint);
        paint.Style = SKPaintStyle.Fill;
        DrawStep(canvas, outer, paint);
    }

    static SKPath Arch(SKRect r) => Shapes.Path(path =>
    {
        path.MoveTo(r.Left, r.Bottom);
        path.LineTo(r.Left, r.Top + r.Width / 2);
        path.ArcTo(new SKRect(r.Left, r.Top, r.Right, r.Top + r.Width), 180, 180, false);
        path.LineTo(r.Right, r.Bottom);
        path.Close();
    });

    static void FillGradient(SKCanvas canvas, SKPath shape, SKPaint paint, SKColor from, SKColor to, SKRect r)
    {
        using (paint.Shader = SKShader.CreateLinearGradient(new(r.Left, r.Top), new(r.Right, r.Bottom), [from, to], SKShaderTileMode.Clamp))
            canvas.DrawPath(shape, paint);
        paint.Shader = null;
    }

    /// <summary>Draws the gaps between the stones.</summary>
    static void DrawJoints(SKCanvas canvas, SKPath gate, SKPath opening, SKRect outer, SKRect inner, SKPaint paint)
    {
        canvas.Save();
        canvas.ClipPath(gate, antialias: true);
        canvas.ClipPath(opening, SKClipOperation.Difference, true);
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = 2;
        paint.Color = dark.WithAlpha(190);
        var middle = new SKPoint(outer.MidX, outer.Top + outer.Width / 2);
        for (var y = middle.Y + 4; y < outer.Bottom; y += 27)
        {
            canvas.DrawLine(outer.Left, y, inner.Left, y, paint);
            canvas.DrawLine(inner.Right, y + 12, outer.Right, y + 12, paint);
        }
        for (var i = 1; i < 9; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / 9);
            canvas.DrawLine(
                middle.X - cos * inner.Width / 2, middle.Y - sin * inner.Width / 2,
                middle.X - cos * outer.Width / 2, middle.Y - sin * outer.Width / 2, paint);
        }
        paint.Style = SKPaintStyle.Fill;
        canvas.Restore();
    }

    /// <summary>Draws the light in the gate as a spiral.</summary>
    static void DrawLight(SKCanvas canvas, SKPath opening, SKRect inner, SKColor light, SKPaint paint)
    {
        var middle = new SKPoint(inner.MidX, inner.Top + inner.Width * .62f);
        canvas.Save();
        canvas.ClipPath(opening, antialias: true);
        SKColor[] colors = [Theme.Lighten(light, .46f), Theme.Lighten(light, .08f), Theme.Lighten(light, -.42f), Theme.Lighten(light, -.74f)];
        using (paint.Shader = SKShader.CreateRadialGradient(middle, inner.Height * .72f, colors, [0, .34f, .72f, 1], SKShaderTileMode.Clamp))
            canvas.DrawRect(inner, paint);
        paint.Shader = null;
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeCap = SKStrokeCap.Round;
        for (var arm = 0; arm < 7; arm++)
        {
            using var spiral = Shapes.Path(path =>
            {
                for (var i = 0; i <= 26; i++)
                {
                    var t = i / 26f;
                    var (sin, cos) = MathF.SinCos(arm * MathF.Tau / 7 + t * 3.4f);
                    var r = inner.Width * (.16f + t * .78f);
                    var at = new SKPoint(middle.X + cos * r, middle.Y + sin * r * .92f);
                    if (i == 0) path.MoveTo(at); else path.LineTo(at);
                }
            });
            var isWide = arm % 2 == 0;
            paint.StrokeWidth = isWide ? 7 : 3;
            paint.Color = Theme.Lighten(light, .75f).WithAlpha(isWide ? (byte)46 : (byte)100);
            canvas.DrawPath(spiral, paint);
        }
        paint.Style = SKPaintStyle.Fill;
        canvas.Restore();
    }

    static void DrawStep(SKCanvas canvas, SKRect outer, SKPaint paint)
    {
        var step = new SKRect(outer.Left - 7, outer.Bottom - 6, outer.Right + 7, outer.Bottom + 10);
        paint.Color = ink;
        canvas.DrawRoundRect(SKRect.Inflate(step, 1.5f, 1.5f), 6, 6, paint);
        SKColor[] colors = [Theme.Mix(stone, SKColors.White, .4f), dark];
        using (paint.Shader = SKShader.CreateLinearGradient(new(0, step.Top), new(0, step.Bottom), colors, SKShaderTileMode.Clamp))
            canvas.DrawRoundRect(step, 5, 5, paint);
        paint.Shader = null;
    }
}
