using SkiaSharp;

namespace Vexillora.Client.Champ;

/// <summary>Draws the decorations of the tournament and ranking screens, which layouts refer to by name.</summary>
[LayoutExtension]
static class ChampPaintings
{
    const int LeafCount = 260;

    public static void Register()
    {
        Art.Register("chains", (canvas, area, painter, _) => DrawChains(canvas, area, painter));
        Art.Register("pennant", (canvas, area, painter, art) => DrawPennant(canvas, area, painter, art.Data, false));
        Art.Register("pennantlight", (canvas, area, painter, _) => DrawPennant(canvas, area, painter, "gold", true));
        Art.Register("sunbeam", (canvas, area, _, _) => DrawSunbeam(canvas, area));
        Art.Register("rope", (canvas, area, _, _) => DrawRope(canvas, area));
        Art.Register("limetree", (canvas, area, _, _) => DrawLimeTree(canvas, area));
    }

    /// <summary>Draws two crossed chains over a locked panel.</summary>
    static void DrawChains(SKCanvas canvas, SKRect area, Painter painter)
    {
        const float LinkLength = 24;
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke };
        var middle = area.MidY - 52;
        foreach (var side in (int[])[-1, 1])
        {
            var (from, to) = (new SKPoint(area.Left + 10, middle - side * 110), new SKPoint(area.Right - 10, middle + side * 110));
            var length = SKPoint.Distance(from, to);
            canvas.Save();
            canvas.Translate(from);
            canvas.RotateRadians(MathF.Atan2(to.Y - from.Y, to.X - from.X));
            for (var (i, x) = (0, 0f); x < length; i++, x += LinkLength * .72f)
            {
                var isFlat = i % 2 == 0;
                var link = SKRect.Create(x - LinkLength / 2, isFlat ? -8 : -3, LinkLength, isFlat ? 16 : 6);
                (paint.StrokeWidth, paint.Color) = (8, painter.Theme.Color("wood.deep"));
                canvas.DrawRoundRect(link, 8, 8, paint);
                (paint.StrokeWidth, paint.Color) = (4, painter.Theme.Color(isFlat ? "silver+25" : "silver-15"));
                canvas.DrawRoundRect(link, 8, 8, paint);
            }
            canvas.Restore();
        }
    }

    /// <summary>Draws a lime tree as a page decoration: a trunk, and leaves along the top.</summary>
    static void DrawLimeTree(SKCanvas canvas, SKRect area)
    {
        var random = new Random(7);
        using var paint = new SKPaint { IsAntialias = true };
        var trunk = area.Left + area.Width * .62f;
        var crown = area.Top - 20;
        using (var shape = Shapes.Path(path =>
        {
            path.MoveTo(trunk - 70, area.Bottom + 120);
            path.CubicTo(trunk - 30, area.MidY + 40, trunk - 40, area.MidY - 60, trunk - 120, crown);
            path.LineTo(trunk + 130, crown);
            path.CubicTo(trunk + 40, area.MidY - 60, trunk + 36, area.MidY + 40, trunk + 84, area.Bottom + 120);
            path.Close();
        }))
        using (var bark = SKShader.CreateLinearGradient(new(trunk - 70, 0), new(trunk + 80, 0),
            [new(0xff8a6242), new(0xff5c3d28), new(0xff452c1e)], SKShaderTileMode.Clamp))
        {
            paint.Shader = bark;
            canvas.DrawPath(shape, paint);
            paint.Shader = null;
        }
        for (var i = 0; i < LeafCount; i++)
        {
            var progress = i / (float)LeafCount; // later leaves lie in front and are lighter
            var x = area.Left + area.Width * (float)random.NextDouble() * 1.1f - 60;
            var depth = 150 * (1 - MathF.Abs(x - trunk) / area.Width) * (float)random.NextDouble();
            paint.Color = Theme.Mix(new(0xff3d6b2c), new(0xffa4cc5c), progress * .8f + .2f * (float)random.NextDouble());
            canvas.DrawCircle(x, crown - 40 + depth * (1.1f - progress * .6f), 18 + 30 * (float)random.NextDouble(), paint);
        }
    }

    /// <summary>Draws a pennant that hangs from two rings, or flies from a pole.</summary>
    /// <param name="data">Colour of the theme, such as "danger". With ",pole" after it, the pennant flies from a pole.</param>
    /// <param name="isLight">Whether to draw only a golden outline, which highlights the pennant.</param>
    static void DrawPennant(SKCanvas canvas, SKRect area, Painter painter, string data, bool isLight)
    {
        const float SeamDistance = 5;
        var color = data.Split(',')[0];
        var hasPole = data.EndsWith("pole");
        var r = GetClothArea(area, hasPole);
        using var cloth = GetOutline(r);
        using var paint = new SKPaint { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round };
        if (isLight)
        {
            (paint.Style, paint.StrokeWidth, paint.Color) = (SKPaintStyle.Stroke, 5, painter.Theme.Color("gold.hi"));
            canvas.DrawPath(cloth, paint);
            return;
        }
        var clothColor = painter.Theme.Color(color);
        // Light and dark stripes look like folds in the cloth.
        SKColor[] folds =
        [
            Theme.Mix(clothColor, SKColors.White, .16f),
            Theme.Mix(clothColor, SKColors.Black, .12f),
            Theme.Mix(clothColor, SKColors.White, .1f),
            Theme.Mix(clothColor, SKColors.Black, .2f),
            clothColor,
        ];
        using (var shade = SKShader.CreateLinearGradient(new(r.Left, 0), new(r.Right, 0), folds, SKShaderTileMode.Clamp))
        {
            paint.Shader = shade;
            canvas.DrawPath(cloth, paint);
            paint.Shader = null;
        }
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = 3;
        paint.Color = Theme.Mix(clothColor, SKColors.Black, .62f);
        canvas.DrawPath(cloth, paint);
        SKPoint[] inner =
        [
            new(r.Left + SeamDistance, r.Top + SeamDistance),
            new(r.Right - SeamDistance * 2.4f, r.Top + SeamDistance),
            new(r.Right - Notch - SeamDistance, r.MidY),
            new(r.Right - SeamDistance * 2.4f, r.Bottom - SeamDistance),
            new(r.Left + SeamDistance, r.Bottom - SeamDistance),
        ];
        using (var stitches = SKPathEffect.CreateDash([9, 6], 0))
        using (var seam = Shapes.Path(path => path.AddPoly(inner, true)))
        {
            (paint.StrokeWidth, paint.Color, paint.PathEffect) = (1.8f, painter.Theme.Color("gold.hi").WithAlpha(190), stitches);
            canvas.DrawPath(seam, paint);
            paint.PathEffect = null;
        }
        if (hasPole) return;
        foreach (var y in (float[])[r.Top + 12, r.Bottom - 12])
        {
            (paint.StrokeWidth, paint.Color) = (6, painter.Theme.Color("wood.deep"));
            canvas.DrawCircle(r.Left - 6, y, 7, paint);
            (paint.StrokeWidth, paint.Color) = (3, painter.Theme.Color("gold"));
            canvas.DrawCircle(r.Left - 6, y, 7, paint);
        }
    }

    /// <summary>Depth of the notch in the pennant's end.</summary>
    const float Notch = 34;

    static SKRect GetClothArea(SKRect area, bool hasPole)
    {
        var left = area.Left + (hasPole ? 2 : 26);
        return new SKRect(left, area.Top + 2, area.Right - 4, area.Bottom - 4);
    }

    static SKPath GetOutline(SKRect r)
    {
        SKPoint[] corners = [new(r.Left, r.Top), new(r.Right, r.Top), new(r.Right - Notch, r.MidY), new(r.Right, r.Bottom), new(r.Left, r.Bottom)];
        return Shapes.Path(path => path.AddPoly(corners, true));
    }

    /// <summary>Draws a ray of sunlight that falls on a pennant from above.</summary>
    static void DrawSunbeam(SKCanvas canvas, SKRect area)
    {
        var r = GetClothArea(area, hasPole: false);
        using var cloth = GetOutline(r);
        using var paint = new SKPaint { IsAntialias = true, BlendMode = SKBlendMode.ColorDodge };
        paint.Shader = SKShader.CreateRadialGradient(default, 1, [new(0x90c8a868), new(0x60c8a868), new(0x00c8a868)], [0, .5f, 1], SKShaderTileMode.Clamp,
            SKMatrix.CreateScale(r.Width * .62f, r.Height * 2.2f).PostConcat(SKMatrix.CreateTranslation(r.MidX, r.Top - r.Height * .4f)));
        canvas.DrawPath(cloth, paint);
        paint.Shader.Dispose();
    }

    /// <summary>Draws a twisted rope from top to bottom.</summary>
    static void DrawRope(SKCanvas canvas, SKRect area)
    {
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeCap = SKStrokeCap.Round };
        var x = area.Left + 12;
        paint.StrokeWidth = 13;
        paint.Color = new(0xff4a2f1a);
        canvas.DrawLine(x, area.Top, x, area.Bottom, paint);
        paint.StrokeWidth = 9;
        paint.Color = new(0xffc79a5c);
        canvas.DrawLine(x, area.Top, x, area.Bottom, paint);
        paint.StrokeWidth = 2;
        paint.Color = new(0xff8a6232);
        for (var y = area.Top; y < area.Bottom; y += 9) canvas.DrawLine(x - 4, y + 5, x + 4, y, paint);
    }
}
