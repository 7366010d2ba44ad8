using SkiaSharp;

namespace Vexillora.Client.Core.Paintings;

/// <summary>Paints a landscape: sky, sun, clouds, mountains, woods and a meadow.</summary>
static class LandscapePainter
{
    public sealed record Palette(SKColor[] Sky, SKColor Sun, SKPoint SunAt, SKColor Haze, SKColor Rock, SKColor Wood, SKColor Meadow, SKColor CloudLight, SKColor CloudShade);

    public static readonly Palette Day = new(
        [new(0xFF3A8FCF), new(0xFF8CCDEC), new(0xFFF6F3E4)], new(0xFFFFFAE6), new(.66f, .3f), new(0xFFD6E4DC),
        new(0xFF5F84AE), new(0xFF3F8450), new(0xFF93BF4A), new(0xFFFFFBEF), new(0xFFB4CEDA));

    public static readonly Palette Evening = new(
        [new(0xFF2B2A5A), new(0xFF8A4A78), new(0xFFF9A65A)], new(0xFFFFDC94), new(.5f, .56f), new(0xFFE98E63),
        new(0xFF5B3E72), new(0xFF35325A), new(0xFF2E3350), new(0xFFFFC49A), new(0xFF7C4A7C));

    public static void Draw(SKCanvas canvas, SKRect r, Palette palette)
    {
        using var paint = new SKPaint { IsAntialias = true };
        using (paint.Shader = SKShader.CreateLinearGradient(new(0, r.Top), new(0, r.Bottom * .72f), palette.Sky, [0, .5f, 1], SKShaderTileMode.Clamp))
            canvas.DrawRect(r, paint);
        var sun = new SKPoint(r.Width * palette.SunAt.X, r.Height * palette.SunAt.Y);
        SKColor[] glow = [palette.Sun.WithAlpha(235), palette.Sun.WithAlpha(90), palette.Sun.WithAlpha(0)];
        using (paint.Shader = SKShader.CreateRadialGradient(sun, r.Height * .75f, glow, [0, .22f, 1], SKShaderTileMode.Clamp)) canvas.DrawRect(r, paint);
        paint.Shader = null;

        var random = new Random(11);
        foreach (var (x, y, size) in new[] { (.17f, .3f, 1f), (.35f, .17f, .62f), (.8f, .22f, .8f), (.93f, .38f, .6f), (.63f, .16f, .4f), (.02f, .2f, .7f) })
            DrawCloud(canvas, new(x * r.Width, y * r.Height), size * r.Height / 720, palette, random, paint);

        DrawHills(canvas, r, .50f, .20f, 2.6f, 1.5f, Theme.Mix(palette.Rock, palette.Haze, .62f), palette, random, snow: true);
        DrawHills(canvas, r, .56f, .13f, 4.1f, 7.2f, Theme.Mix(palette.Rock, palette.Haze, .34f), palette, random, snow: false);
        DrawHills(canvas, r, .62f, .075f, 3.2f, 3.9f, Theme.Mix(palette.Wood, palette.Haze, .38f), palette, random, snow: false);
        DrawWoods(canvas, r, .645f, Theme.Mix(palette.Wood, palette.Haze, .2f), random, 110, .8f);
        DrawHills(canvas, r, .69f, .04f, 2.1f, 5.7f, palette.Wood, palette, random, snow: false);
        DrawWoods(canvas, r, .71f, Theme.Mix(palette.Wood, palette.Meadow, .15f), random, 70, 1.35f);
        DrawHills(canvas, r, .76f, .03f, 1.3f, 8.8f, palette.Meadow, palette, random, snow: false);
    }

    /// <summary>Draws a cloud from overlapping circles, dark at the base and bright at the top.</summary>
    static void DrawCloud(SKCanvas canvas, SKPoint at, float size, Palette palette, Random random, SKPaint paint)
    {
        var puffs = Enumerable.Range(0, 11).Select(i =>
        {
            var middle = 1 - Math.Abs(i - 5) / 6f;
            return (X: (i - 5) * 21 * size, Y: -middle * 20 * size * (float)random.NextDouble(), R: (13 + 26 * middle + random.Next(0, 9)) * size);
        }).ToList();
        using var soft = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 2.5f * size);
        paint.MaskFilter = soft;
        var middleShade = Theme.Mix(palette.CloudShade, palette.CloudLight, .6f);
        foreach (var (color, shift, scale) in new[] { (palette.CloudShade, 0f, 1f), (middleShade, -5f, .9f), (palette.CloudLight, -10f, .72f) })
        {
            using var fading = SKShader.CreateLinearGradient(new(0, at.Y - 20 * size), new(0, at.Y + 22 * size), [color, color.WithAlpha(0)], SKShaderTileMode.Clamp);
            paint.Shader = fading; // fades the base into the sky
            foreach (var p in puffs) canvas.DrawCircle(at.X + p.X - shift * size * .5f, at.Y + p.Y + shift * size, p.R * scale, paint);
        }
        paint.Shader = null;
        paint.MaskFilter = null;
    }

    /// <summary>
    /// Draws a range of hills or mountains. "level" is the height of its base in the picture (0 top, 1 bottom), "height" that of its peaks above the
    /// base.
    /// </summary>
    static void DrawHills(SKCanvas canvas, SKRect r, float level, float height, float frequency, float seed, SKColor color, Palette palette, Random random, bool snow)
    {
        float Ridge(float x) => r.Height * (level - height * (.35f + .9f * Noise.At(x / r.Height * frequency + seed, seed, snow ? 5 : 3)));
        using var path = Shapes.Path(b =>
        {
            b.MoveTo(0, r.Bottom);
            for (float x = 0; x <= r.Width + 4; x += 4) b.LineTo(x, Ridge(x));
            b.LineTo(r.Width + 4, r.Bottom); b.Close();
        });
        using var paint = new SKPaint { IsAntialias = true };
        var top = r.Height * (level - height);
        SKColor[] shades = [Theme.Lighten(color, .1f), color, Theme.Mix(color, palette.Haze, .3f)];
        using (paint.Shader = SKShader.CreateLinearGradient(new(0, top), new(0, top + r.Height * .26f), shades, SKShaderTileMode.Clamp))
            canvas.DrawPath(path, paint);
        paint.Shader = null;

        canvas.Save(); canvas.ClipPath(path, antialias: true);
        paint.Style = SKPaintStyle.Stroke; paint.StrokeCap = SKStrokeCap.Round;
        for (var i = 0; i < 900; i++)
        {
            var x = (float)random.NextDouble() * r.Width;
            var depth = (float)Math.Pow(random.NextDouble(), 1.6) * r.Height * .2f;
            float y = Ridge(x), slope = (Ridge(x + 6) - Ridge(x - 6)) / 12;
            var lit = slope < 0 == (x < palette.SunAt.X * r.Width) ? -1 : 1;
            var white = snow && depth < r.Height * .035f && y < r.Height * (level - height * .45f);
            var stroke = white
                ? Theme.Mix(palette.CloudLight, SKColors.White, .25f)
                : Theme.Lighten(color, lit * .22f + ((float)random.NextDouble() - .5f) * .1f);
            var alpha = white ? random.Next(90, 190) : random.Next(25, 75);
            paint.Color = stroke.WithAlpha((byte)alpha);
            paint.StrokeWidth = random.Next(3, 11) * r.Height / 720;
            var length = random.Next(10, 42) * r.Height / 720;
            canvas.DrawLine(x, y + depth, x + length, y + depth + length * slope * 1.1f, paint);
        }
        canvas.Restore();
    }

    static void DrawWoods(SKCanvas canvas, SKRect r, float level, SKColor color, Random random, int count, float size)
    {
        using var paint = new SKPaint { IsAntialias = true };
        var unit = r.Height / 720 * size;
        for (var i = 0; i < count; i++)
        {
            var x = (float)random.NextDouble() * r.Width;
            if (Noise.At(x / r.Height * 3, size * 9, 2) < -.15f) continue;
            var y = r.Height * level + random.Next(-4, 12) * unit;
            var h = random.Next(14, 26) * unit;
            foreach (var (shade, dx, scale) in new[] { (-.3f, 0f, 1f), (0f, -.12f, .82f), (.25f, -.22f, .45f) })
            {
                paint.Color = Theme.Lighten(color, shade + (float)random.NextDouble() * .06f);
                canvas.DrawOval(x + dx * h, y - h * .5f + dx * h, h * .52f * scale, h * .62f * scale, paint);
            }
        }
    }
}
