using SkiaSharp;

namespace Vexillora.Client.Champ;

/// <summary>What is drawn by code around championships and ranklists.</summary>
[ForLayouts]
static class ChampPaintings
{
    const int Leaves = 260;

    public static void Register()
    {
        Art.Register("chains", (canvas, place, painter, _) => Chains(canvas, place, painter));
        Art.Register("limetree", (canvas, place, _, _) => LimeTree(canvas, place));
    }

    /// <summary>Two chains from corner to corner, before what can't be had yet.</summary>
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

    /// <summary>An old lime tree whose crown reaches over the whole page.</summary>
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
        using (var bark = SKShader.CreateLinearGradient(new(trunk - 70, 0), new(trunk + 80, 0), [new(0xff8a6242), new(0xff5c3d28), new(0xff452c1e)], SKShaderTileMode.Clamp))
        {
            paint.Shader = bark;
            canvas.DrawPath(shape, paint);
            paint.Shader = null;
        }
        for (var i = 0; i < Leaves; i++)
        {
            var share = i / (float)Leaves; // dark ones behind, the sun on those in front
            var x = place.Left + place.Width * (float)chance.NextDouble() * 1.1f - 60;
            var depth = 150 * (1 - MathF.Abs(x - trunk) / place.Width) * (float)chance.NextDouble();
            paint.Color = Theme.Mix(new(0xff3d6b2c), new(0xffa4cc5c), share * .8f + .2f * (float)chance.NextDouble());
            canvas.DrawCircle(x, crown - 40 + depth * (1.1f - share * .6f), 18 + 30 * (float)chance.NextDouble(), paint);
        }
    }
}
