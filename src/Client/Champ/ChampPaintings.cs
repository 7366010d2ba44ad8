using SkiaSharp;

namespace Vexillora.Client.Champ;

/// <summary>Draws the decorations of the tournament and ranklist screens, which layouts refer to by name.</summary>
[LayoutExtension]
static class ChampPaintings
{
    const int Leaves = 260;

    public static void Register()
    {
        Art.Register("chains", (canvas, place, painter, _) => Chains(canvas, place, painter));
        Art.Register("pennant", (canvas, place, painter, art) => Pennant(canvas, place, painter, art.Data, false));
        Art.Register("pennantlight", (canvas, place, painter, _) => Pennant(canvas, place, painter, "gold", true));
        Art.Register("sunbeam", (canvas, place, _, _) => Sunbeam(canvas, place));
        Art.Register("rope", (canvas, place, _, _) => Rope(canvas, place));
        Art.Register("limetree", (canvas, place, _, _) => LimeTree(canvas, place));
    }

    /// <summary>Draws two crossed chains over a locked panel.</summary>
    static void Chains(SKCanvas canvas, SKRect place, Painter painter)
    {
        const float Link = 24;
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke };
        var middle = place.MidY - 52;
        foreach (var side in (int[])[-1, 1])
        {
            var (from, to) = (new SKPoint(place.Left + 10, middle - side * 110), new SKPoint(place.Right - 10, middle + side * 110));
            var length = SKPoint.Distance(from, to);
            canvas.Save();
            canvas.Translate(from);
            canvas.RotateRadians(MathF.Atan2(to.Y - from.Y, to.X - from.X));
            for (var (i, x) = (0, 0f); x < length; i++, x += Link * .72f)
            {
                var isFlat = i % 2 == 0;
                var link = SKRect.Create(x - Link / 2, isFlat ? -8 : -3, Link, isFlat ? 16 : 6);
                (paint.StrokeWidth, paint.Color) = (8, painter.Theme.Color("wood.deep"));
                canvas.DrawRoundRect(link, 8, 8, paint);
                (paint.StrokeWidth, paint.Color) = (4, painter.Theme.Color(isFlat ? "silver+25" : "silver-15"));
                canvas.DrawRoundRect(link, 8, 8, paint);
            }
            canvas.Restore();
        }
    }

    /// <summary>Draws a lime tree as a page decoration: a trunk, and leaves along the top.</summary>
    static void LimeTree(SKCanvas canvas, SKRect place)
    {
        var chance = new Random(7);
        using var paint = new SKPaint { IsAntialias = true };
        var (trunk, crown) = (place.Left + place.Width * .62f, place.Top - 20);
        using (var shape = Shapes.Path(path =>
        {
            path.MoveTo(trunk - 70, place.Bottom + 120);
            path.CubicTo(trunk - 30, place.MidY + 40, trunk - 40, place.MidY - 60, trunk - 120, crown);
            path.LineTo(trunk + 130, crown);
            path.CubicTo(trunk + 40, place.MidY - 60, trunk + 36, place.MidY + 40, trunk + 84, place.Bottom + 120);
            path.Close();
        }))
        using (var bark = SKShader.CreateLinearGradient(new(trunk - 70, 0), new(trunk + 80, 0),
            [new(0xff8a6242), new(0xff5c3d28), new(0xff452c1e)], SKShaderTileMode.Clamp))
        {
            paint.Shader = bark;
            canvas.DrawPath(shape, paint);
            paint.Shader = null;
        }
        for (var i = 0; i < Leaves; i++)
        {
            var share = i / (float)Leaves; // later leaves lie in front and are lighter
            var x = place.Left + place.Width * (float)chance.NextDouble() * 1.1f - 60;
            var depth = 150 * (1 - MathF.Abs(x - trunk) / place.Width) * (float)chance.NextDouble();
            paint.Color = Theme.Mix(new(0xff3d6b2c), new(0xffa4cc5c), share * .8f + .2f * (float)chance.NextDouble());
            canvas.DrawCircle(x, crown - 40 + depth * (1.1f - share * .6f), 18 + 30 * (float)chance.NextDouble(), paint);
        }
    }

    /// <summary>Draws a pennant that hangs from two rings, or flies from a pole. "data" is its colour, followed by ",pole" for a pole.</summary>
    static void Pennant(SKCanvas canvas, SKRect place, Painter painter, string data, bool isLight)
    {
        const float Rim = 5;
        var (color, hasPole) = (data.Split(',')[0], data.EndsWith("pole"));
        var r = Cloth(place, hasPole);
        using var cloth = Outline(r);
        using var paint = new SKPaint { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round };
        if (isLight)
        {
            (paint.Style, paint.StrokeWidth, paint.Color) = (SKPaintStyle.Stroke, 5, painter.Theme.Color("gold.hi"));
            canvas.DrawPath(cloth, paint);
            return;
        }
        var ground = painter.Theme.Color(color);
        // Light and dark stripes look like folds in the cloth.
        SKColor[] folds =
        [
            Theme.Mix(ground, SKColors.White, .16f),
            Theme.Mix(ground, SKColors.Black, .12f),
            Theme.Mix(ground, SKColors.White, .1f),
            Theme.Mix(ground, SKColors.Black, .2f),
            ground,
        ];
        using (var shade = SKShader.CreateLinearGradient(new(r.Left, 0), new(r.Right, 0), folds, SKShaderTileMode.Clamp))
        {
            paint.Shader = shade;
            canvas.DrawPath(cloth, paint);
            paint.Shader = null;
        }
        (paint.Style, paint.StrokeWidth, paint.Color) = (SKPaintStyle.Stroke, 3, Theme.Mix(ground, SKColors.Black, .62f));
        canvas.DrawPath(cloth, paint);
        SKPoint[] inner =
        [
            new(r.Left + Rim, r.Top + Rim),
            new(r.Right - Rim * 2.4f, r.Top + Rim),
            new(r.Right - Notch - Rim, r.MidY),
            new(r.Right - Rim * 2.4f, r.Bottom - Rim),
            new(r.Left + Rim, r.Bottom - Rim),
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

    static SKRect Cloth(SKRect place, bool hasPole)
    {
        var left = place.Left + (hasPole ? 2 : 26);
        return new SKRect(left, place.Top + 2, place.Right - 4, place.Bottom - 4);
    }

    static SKPath Outline(SKRect r)
    {
        SKPoint[] corners = [new(r.Left, r.Top), new(r.Right, r.Top), new(r.Right - Notch, r.MidY), new(r.Right, r.Bottom), new(r.Left, r.Bottom)];
        return Shapes.Path(path => path.AddPoly(corners, true));
    }

    /// <summary>Draws a ray of sunlight that falls on a pennant from above.</summary>
    static void Sunbeam(SKCanvas canvas, SKRect place)
    {
        var r = Cloth(place, hasPole: false);
        using var cloth = Outline(r);
        using var paint = new SKPaint { IsAntialias = true, BlendMode = SKBlendMode.ColorDodge };
        paint.Shader = SKShader.CreateRadialGradient(default, 1, [new(0x90c8a868), new(0x60c8a868), new(0x00c8a868)], [0, .5f, 1], SKShaderTileMode.Clamp,
            SKMatrix.CreateScale(r.Width * .62f, r.Height * 2.2f).PostConcat(SKMatrix.CreateTranslation(r.MidX, r.Top - r.Height * .4f)));
        canvas.DrawPath(cloth, paint);
        paint.Shader.Dispose();
    }

    /// <summary>Draws a twisted rope from top to bottom.</summary>
    static void Rope(SKCanvas canvas, SKRect place)
    {
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeCap = SKStrokeCap.Round };
        var x = place.Left + 12;
        (paint.StrokeWidth, paint.Color) = (13, new(0xff4a2f1a));
        canvas.DrawLine(x, place.Top, x, place.Bottom, paint);
        (paint.StrokeWidth, paint.Color) = (9, new(0xffc79a5c));
        canvas.DrawLine(x, place.Top, x, place.Bottom, paint);
        (paint.StrokeWidth, paint.Color) = (2, new(0xff8a6232));
        for (var y = place.Top; y < place.Bottom; y += 9) canvas.DrawLine(x - 4, y + 5, x + 4, y, paint);
    }
}
