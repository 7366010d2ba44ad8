using SkiaSharp;

namespace Vexillora.Client.Cards;

/// <summary>Draws the patterns of cards: rays on the front, more of them on valuable cards, and a lattice on the back.</summary>
[LayoutExtension]
static class CardPaintings
{
    /// <summary>
    /// Pattern on the front for each tier (colour scheme) of cards: number and opacity of the rays, and whether the corners are decorated.
    /// </summary>
    static readonly Dictionary<string, (int Rays, float Strength, bool HasCorners)> patterns = new()
    {
        ["bronze"] = (12, .10f, false),
        ["silver"] = (16, .16f, true),
        ["gold"] = (20, .26f, true),
        ["emerald"] = (16, .20f, true),
        ["sapphire"] = (16, .20f, true),
        ["ruby"] = (16, .20f, true),
        ["green"] = (12, .14f, false),
    };

    public static void Register()
    {
        Art.Register("cardface", (canvas, place, painter, art) => DrawFront(canvas, place, painter, art.Data));
        Art.Register("cardback", (canvas, place, painter, _) => DrawBack(canvas, place, painter));
    }

    /// <summary>
    /// Draws the rays on a card's front. "tier" is the card's colour scheme, such as "bronze" or "silver", which depends on its value.
    /// </summary>
    static void DrawFront(SKCanvas canvas, SKRect place, Painter painter, string tier)
    {
        if (!patterns.TryGetValue(tier, out var pattern)) return;
        var far = place.Height;
        using var paint = new SKPaint { IsAntialias = true };
        SKColor[] fading = [SKColors.White.WithAlpha((byte)(255 * pattern.Strength)), SKColors.White.WithAlpha(0)];
        using (var light = SKShader.CreateRadialGradient(new(place.MidX, place.MidY), far * .62f, fading, SKShaderTileMode.Clamp))
        using (var rays = Shapes.Path(path =>
        {
            var half = MathF.PI / pattern.Rays / 2;
            for (var i = 0; i < pattern.Rays; i++)
            {
                var turn = i * MathF.Tau / pattern.Rays;
                path.AddPoly([new(place.MidX, place.MidY), At(turn - half), At(turn + half)], true);
            }
        }))
        {
            paint.Shader = light;
            canvas.DrawPath(rays, paint);
            canvas.DrawCircle(place.MidX, place.MidY, far * .4f, paint);
            paint.Shader = null;
        }
        if (!pattern.HasCorners) return;
        // A small arc and a dot in each corner.
        (paint.Style, paint.StrokeWidth, paint.Color) = (SKPaintStyle.Stroke, 1.6f, painter.Theme.Color("cream/75"));
        foreach (var (x, y, start) in new[] { (place.Left, place.Top, 0f), (place.Right, place.Top, 90f), (place.Right, place.Bottom, 180f), (place.Left, place.Bottom, 270f) })
        {
            using var arc = Shapes.Path(path => path.AddArc(new SKRect(x - 20, y - 20, x + 20, y + 20), start + 8, 74));
            canvas.DrawPath(arc, paint);
            var inward = (start + 45) * MathF.PI / 180;
            canvas.DrawCircle(x + 13 * MathF.Cos(inward), y + 13 * MathF.Sin(inward), 1.6f, paint);
        }

        SKPoint At(float turn) => new(place.MidX + far * MathF.Cos(turn), place.MidY + far * MathF.Sin(turn));
    }

    /// <summary>Draws the back of a card: a golden lattice with a round field in the middle.</summary>
    static void DrawBack(SKCanvas canvas, SKRect place, Painter painter)
    {
        var inner = place;
        inner.Inflate(-12, -13);
        inner.Bottom -= 3;
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 1.3f, Color = painter.Theme.Color("gold.hi/26") };
        canvas.Save();
        using (var round = new SKRoundRect(inner, 9, 9)) canvas.ClipRoundRect(round, antialias: true);
        const float Mesh = 20;
        for (var at = -inner.Height; at < inner.Width + inner.Height; at += Mesh)
        {
            canvas.DrawLine(inner.Left + at, inner.Top, inner.Left + at + inner.Height, inner.Bottom, paint);
            canvas.DrawLine(inner.Left + at, inner.Top, inner.Left + at - inner.Height, inner.Bottom, paint);
        }
        canvas.Restore();
        var (x, y) = (place.MidX, place.MidY - 2);
        (paint.Style, paint.Color) = (SKPaintStyle.Fill, painter.Theme.Color("wood.deep/45"));
        canvas.DrawCircle(x, y, 45, paint);
        (paint.Style, paint.StrokeWidth, paint.Color) = (SKPaintStyle.Stroke, 2.5f, painter.Theme.Color("gold.hi/90"));
        canvas.DrawCircle(x, y, 45, paint);
        (paint.StrokeWidth, paint.Color) = (1.2f, painter.Theme.Color("gold/70"));
        canvas.DrawCircle(x, y, 40, paint);
    }
}
