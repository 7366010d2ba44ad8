using System.Numerics;
using SkiaSharp;
using Vexillora.Client.Core.Paintings;

namespace Vexillora.Client.Places.Yard;

/// <summary>Paints the textures of a castle yard: the ground as seen from above, and the landscape behind it.</summary>
static class YardPainter
{
    /// <summary>Width and height of the ground's texture in pixels. At the lowest graphics quality it is half as large.</summary>
    const int GroundSize = 1536;

    /// <summary>
    /// Size of the landscape in pixels; half of it at the lowest graphics quality. It is larger than a normal page, so that very wide and very high
    /// windows are filled too.
    /// </summary>
    public const int Width = 1720, Height = 960;

    /// <summary>Paints the ground as seen from above.</summary>
    /// <param name="withShade">Whether soft shadows are painted, for the graphics quality that has no real ones.</param>
    public static SKBitmap PaintGround(YardPlan plan, YardPalette palette, bool withShade)
    {
        var size = GroundSize / Quality.Current.TextureReduction;
        var picture = new SKBitmap(new SKImageInfo(size, size, SKColorType.Rgba8888, SKAlphaType.Opaque));
        using var canvas = new SKCanvas(picture);
        canvas.Clear(palette.Grass);
        canvas.Translate(size / 2f, size / 2f);
        canvas.Scale(size / 2f / plan.Radius);
        new GroundBrush(canvas, plan, palette).Paint(withShade);
        return picture;
    }

    /// <summary>Paints the ground of a castle yard as seen from above. Coordinates are in metres from the yard's middle, with y towards the viewer.</summary>
    sealed class GroundBrush(SKCanvas canvas, YardPlan plan, YardPalette palette)
    {
        static readonly SKColor earth = new(0xff3c3226), pale = new(0xffd2c19a), dull = new(0xff93805f), joint = new(0xff4a3c2a);

        readonly SKPaint paint = new() { IsAntialias = true, StrokeCap = SKStrokeCap.Round };
        readonly Random random = new(8);
        readonly float groundRadius = plan.Radius;
        readonly List<SKPoint> road = RoadPoints(plan);

        /// <summary>
        /// Returns points along the road from the castle's gate to the edge of the yard. New players have no castle yet, so their road begins at
        /// their soldier.
        /// </summary>
        static List<SKPoint> RoadPoints(YardPlan plan)
        {
            var start = plan.Castle is { } castle ? castle.At + new Vector2(0, castle.Line.Number("size", 1) * .78f) : plan.Soldier.At;
            var length = plan.Radius + .15f - start.Y;
            return [.. Enumerable.Range(0, 41).Select(i => i / 40f).Select(t => new SKPoint(start.X - MathF.Sin(t * 3) * .2f, start.Y + t * length))];
        }

        float RandomFraction() => random.NextSingle();

        /// <summary>Returns a random coordinate between the edges of the ground, in metres.</summary>
        float RandomCoordinate() => (RandomFraction() * 2 - 1) * groundRadius * 1.02f;

        public void Paint(bool withShade)
        {
            PaintPatches();
            PaintGrass();
            PaintRoad();
            foreach (var place in plan.Paved) PaintPaving(place.At, place.Paved);
            PaintFlowers();
            if (withShade) PaintShadows();
            paint.Dispose();
        }

        void PaintPatches()
        {
            using var soft = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, .16f);
            paint.MaskFilter = soft;
            for (var i = 0; i < 40 * groundRadius; i++)
            {
                paint.Color = (RandomFraction() < .5f ? palette.Light : palette.Shade).WithAlpha((byte)(30 + RandomFraction() * 60));
                canvas.DrawOval(RandomCoordinate(), RandomCoordinate(), .2f + RandomFraction() * .5f, .12f + RandomFraction() * .25f, paint);
            }
            paint.MaskFilter = null;
        }

        void PaintGrass()
        {
            paint.Style = SKPaintStyle.Stroke;
            for (var i = 0; i < 1350 * groundRadius * groundRadius; i++)
            {
                float x = RandomCoordinate(), y = RandomCoordinate();
                paint.StrokeWidth = .010f + RandomFraction() * .014f;
                paint.Color = Theme.Mix(palette.Grass, RandomFraction() < .5f ? palette.Light : palette.Shade,
                    .35f + RandomFraction() * .55f).WithAlpha((byte)(110 + RandomFraction() * 110));
                canvas.DrawLine(x, y, x + (RandomFraction() - .5f) * .035f, y - .035f - RandomFraction() * .055f, paint);
            }
            paint.Style = SKPaintStyle.Fill;
        }

        void PaintRoad()
        {
            using var bed = Shapes.Path(path =>
            {
                path.MoveTo(road[0]);
                foreach (var point in road) path.LineTo(point);
            });
            paint.Style = SKPaintStyle.Stroke;
            paint.StrokeCap = SKStrokeCap.Butt;
            foreach (var (width, colour) in new[] { (.66f, Theme.Mix(palette.Shade, palette.Path, .25f)), (.56f, Theme.Mix(palette.Path, palette.Shade, .35f)) })
            {
                paint.StrokeWidth = width;
                paint.Color = colour;
                canvas.DrawPath(bed, paint);
            }
            paint.Style = SKPaintStyle.Fill;
            for (var i = 0; i < 260; i++)
            {
                var at = road[random.Next(road.Count)];
                PaintStone(at.X + (RandomFraction() - .5f) * .44f, at.Y + (RandomFraction() - .5f) * .12f, .045f + RandomFraction() * .035f);
            }
        }

        /// <summary>Paints rings of paving stones.</summary>
        void PaintPaving(Vector2 at, float r)
        {
            paint.Color = Theme.Mix(palette.Shade, earth, .45f);
            canvas.DrawCircle(at.X, at.Y, r + .045f, paint);
            paint.Color = Theme.Mix(palette.Path, palette.Shade, .30f);
            canvas.DrawCircle(at.X, at.Y, r, paint);
            for (var ring = 0; ring < 3; ring++)
            {
                var radius = r * (.86f - ring * .32f);
                var count = Math.Max(1, (int)(radius * MathF.Tau / .17f));
                for (var i = 0; i < count; i++)
                {
                    var (sin, cos) = MathF.SinCos((i + ring * .5f) * MathF.Tau / count);
                    PaintStone(at.X + sin * radius, at.Y + cos * radius, .070f);
                }
            }
        }

        void PaintStone(float x, float y, float r)
        {
            float angle = RandomFraction() * 180, width = r * (1 + RandomFraction() * .35f);
            var tone = Theme.Mix(palette.Path, RandomFraction() < .5f ? pale : dull, RandomFraction() * .7f);
            canvas.Save();
            canvas.Translate(x, y);
            canvas.RotateDegrees(angle);
            paint.Color = Theme.Mix(tone, joint, .55f);
            canvas.DrawRoundRect(-width, -r * .86f + .010f, width * 2, r * 1.72f, r * .5f, r * .5f, paint);
            paint.Color = tone;
            canvas.DrawRoundRect(-width * .95f, -r * .86f, width * 1.9f, r * 1.62f, r * .5f, r * .5f, paint);
            paint.Color = Theme.Mix(tone, SKColors.White, .28f);
            canvas.DrawRoundRect(-width * .70f, -r * .66f, width * 1.15f, r * .55f, r * .25f, r * .25f, paint);
            canvas.Restore();
        }

        void PaintFlowers()
        {
            for (var i = 0; i < 32 * groundRadius; i++)
            {
                float x = RandomCoordinate(), y = RandomCoordinate();
                if (plan.Paved.Any(place => Vector2.Distance(place.At, new(x, y)) < place.Paved + .1f)) continue;
                if (road.Exists(w => MathF.Abs(w.X - x) < .4f && MathF.Abs(w.Y - y) < .1f)) continue;
                if (i % 5 == 0) paint.Color = new(0xffe9b64a);
                else if (i % 7 == 0) paint.Color = new(0xffd77f8e);
                else paint.Color = palette.Flower;
                for (var k = 0; k < 3; k++)
                    canvas.DrawCircle(x + (RandomFraction() - .5f) * .16f, y + (RandomFraction() - .5f) * .12f, .014f + RandomFraction() * .008f, paint);
            }
        }

        /// <summary>Paints soft shadows. The light comes from the left and the front.</summary>
        void PaintShadows()
        {
            using var soft = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, .07f);
            paint.MaskFilter = soft;
            paint.Color = new(24, 30, 16, 120);
            foreach (var place in plan.Paved) canvas.DrawOval(place.At.X + .16f, place.At.Y - .12f, place.Paved * .85f, place.Paved * .62f, paint);
            foreach (var part in plan.Parts)
            {
                var size = part.Line.Number("s", .1f) * (part.Line.Name is "tree" or "fir" ? .45f : 1.4f);
                canvas.DrawOval(part.At.X + size * .35f, part.At.Y - size * .25f, size, size * .7f, paint);
            }
            if (plan.Castle is { } castle)
            {
                var r = castle.Line.Number("size", 1);
                canvas.DrawOval(castle.At.X + .12f, castle.At.Y, r * 1.06f, r * 1.04f, paint);
            }
            paint.MaskFilter = null;
        }
    }

    public static SKBitmap PaintLandscape(YardPalette palette, YardHour? hour)
    {
        var coarseness = Quality.Current.TextureReduction;
        var picture = new SKBitmap(new SKImageInfo(Width / coarseness, Height / coarseness, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(picture);
        canvas.Scale(1f / coarseness);
        // The landscape is slightly blurred, so that the yard in front of it stands out.
        using (var blur = SKImageFilter.CreateBlur(1.4f, 1.4f, SKShaderTileMode.Clamp))
        using (var layer = new SKPaint { ImageFilter = blur })
        {
            canvas.SaveLayer(layer);
            LandscapePainter.Draw(canvas, SKRect.Create(Width, Height), hour is null
                ? new(palette.Sky, new(0xfffffbe6), new(.27f, .2f), palette.Haze, palette.Rock, palette.Wood, palette.Meadow, new(0xfffffaec), new(0xffb3ccd8))
                : new(hour.Sky, hour.Sun, hour.SunAt, hour.Haze, Veiled(palette.Rock), Veiled(palette.Wood), Veiled(palette.Meadow), hour.CloudLight, hour.CloudShade));
            canvas.Restore();
        }
        using var dark = new SKPaint { IsAntialias = true };
        SKColor[] shades = [new(0x00201408), new(0x00201408), new(0x60201408)];
        using (var rim = SKShader.CreateRadialGradient(new(Width / 2f, Height * .48f), Width * .6f, shades, [0, .6f, 1], SKShaderTileMode.Clamp))
        {
            dark.Shader = rim;
            canvas.DrawRect(0, 0, Width, Height, dark);
        }
        return picture;

        /// <summary>Tints a colour of the landscape for the time of day, for example violet in the evening.</summary>
        SKColor Veiled(SKColor colour) => Theme.Mix(colour, hour.Veil, .55f);
    }
}
