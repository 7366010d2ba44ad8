/*
 * Paints white ink on a black, one-channel bitmap, which the land's shaders receive as "ink". Draw
 * creates a painter for one bitmap, lets it scatter waves, hills and trees, then has it find a
 * place for the compass and draw that on top. Places are chosen by looking up distances to land
 * and coasts in the DistanceFields. The canvas is set to metres with the map's middle at 0, so its
 * coordinates match those lookups.
 */
using System.Numerics;
using SkiaSharp;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Miniatures.Land;

/// <summary>Draws the ink decorations around a map's playable land: a compass, waves on the sea, and hills and trees in foreign countries.</summary>
sealed class MapDecorations : IDisposable
{
    /// <summary>Width of the painted texture, in pixels.</summary>
    const int Width = 2048;

    /// <summary>Pixels of the texture per metre of the 3D map.</summary>
    const float Scale = Width / 16.6f;

    readonly DistanceFields map;
    readonly SKCanvas canvas;
    readonly SKPaint pen = new() { Color = SKColors.White, IsAntialias = true, IsStroke = true, StrokeWidth = 1.6f / Scale, StrokeCap = SKStrokeCap.Round };

    MapDecorations(DistanceFields map, SKBitmap bitmap)
    {
        this.map = map;
        canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Black);
        // Scaling must come before moving, so that the shift counts in metres: the point (0, 0)
        // lands near pixel (1024, 876).
        canvas.Scale(Scale);
        canvas.Translate(DistanceFields.Size.X / 2, DistanceFields.Size.Y / 2);
    }

    public static Texture Draw(DistanceFields map)
    {
        var bitmap = new SKBitmap(new SKImageInfo(Width, (int)(DistanceFields.Size.Y * Scale), SKColorType.Gray8, SKAlphaType.Opaque));
        using (var chart = new MapDecorations(map, bitmap))
        {
            chart.DrawLandscape();
            chart.DrawCompass(chart.FindRoomForCompass());
        }
        return new Texture(bitmap, TextureUse.Smooth | TextureUse.Mipmaps);
    }

    public void Dispose()
    {
        canvas.Dispose();
        pen.Dispose();
    }

    void DrawLandscape()
    {
        // The fixed seed gives a map the same decorations each time. Hills and trees draw further
        // numbers from it, so an extra call to random moves all later places.
        var random = new Random(3);
        var drawn = new List<Vector2>();
        for (var i = 0; i < 6000; i++)
        {
            var p = new Vector2(random.NextSingle() - .5f, random.NextSingle() - .5f) * DistanceFields.Size;
            if (map.ToOutline(p) < .35f || drawn.Any(q => Vector2.DistanceSquared(p, q) < .34f * .34f)) continue;
            var coast = map.ToCoast(p);
            // Negative distances to the coast are on land. The gap is wider at sea, because a wave
            // reaches .17 m to each side of its point.
            if (coast is > -.2f and < .55f || coast < 0 && MathF.Abs(map.ToInnerLine(p)) < .14f) continue;
            var cluster = TileableNoise.At(p + new Vector2(20, 20), 99, 99, 8);
            if (coast > 0)
            {
                // Waves need noise above .5 and more than .85 m to anything drawn. On land, noise
                // from .33 to .62 leaves the place empty and unrecorded, so hills and trees form
                // separate groups.
                if (cluster <= .5f || drawn.Any(q => Vector2.DistanceSquared(p, q) < .85f * .85f)) continue;
                DrawWave(p);
            }
            else if (cluster > .62f) DrawHill(p, .10f + .08f * random.NextSingle());
            else if (cluster < .33f) DrawTrees(p, random);
            else continue;
            drawn.Add(p);
        }
    }

    /// <summary>
    /// Tries a grid of points .1 m apart and takes the highest score. Distance from the playable
    /// land counts most, then distance from a coast, on land or at sea; the small last term prefers
    /// the map's rim. For example, 1.2 m from both and 5 m from the middle gives 1.2 + .36 + .1 =
    /// 1.66.
    /// </summary>
    Vector2 FindRoomForCompass()
    {
        var places = from x in Enumerable.Range(-62, 125) from y in Enumerable.Range(-38, 77) select new Vector2(x, y) * .1f;
        return places.MaxBy(p => MathF.Min(map.ToOutline(p), 1.2f) + .3f * MathF.Min(MathF.Abs(map.ToCoast(p)), 1.2f) + .02f * p.Length());
    }

    void DrawWave(Vector2 p)
    {
        using var lines = new SKPathBuilder();
        lines.MoveTo(p.X - .17f, p.Y);
        lines.QuadTo(p.X - .10f, p.Y - .07f, p.X - .03f, p.Y);
        lines.QuadTo(p.X + .03f, p.Y + .06f, p.X + .10f, p.Y);
        lines.QuadTo(p.X + .13f, p.Y - .04f, p.X + .17f, p.Y - .03f);
        DrawLines(lines);
    }

    void DrawHill(Vector2 p, float size)
    {
        using var lines = new SKPathBuilder();
        lines.MoveTo(p.X - size, p.Y + size * .5f);
        lines.QuadTo(p.X - size * .4f, p.Y - size * .2f, p.X, p.Y - size);
        lines.QuadTo(p.X + size * .45f, p.Y - size * .25f, p.X + size, p.Y + size * .5f);
        for (var i = 0; i < 4; i++)
        {
            lines.MoveTo(p.X + size * (.12f + i * .17f), p.Y - size * (.72f - i * .27f));
            lines.LineTo(p.X + size * (.02f + i * .17f), p.Y + size * (.1f + i * .1f));
        }
        DrawLines(lines);
    }

    void DrawTrees(Vector2 p, Random random)
    {
        for (var i = 0; i < 3; i++)
        {
            var q = p + new Vector2((i - 1) * .09f, random.NextSingle() * .05f);
            canvas.DrawOval(q.X, q.Y - .05f, .034f, .045f, pen);
            canvas.DrawLine(q.X, q.Y - .005f, q.X, q.Y + .035f, pen);
        }
    }

    void DrawLines(SKPathBuilder lines)
    {
        using var path = lines.Detach();
        canvas.DrawPath(path, pen);
    }

    void DrawCompass(Vector2 at)
    {
        using var fill = new SKPaint { Color = SKColors.White, IsAntialias = true };
        using var faint = pen.Clone();
        faint.Color = new SKColor(70, 70, 70);
        canvas.Save();
        canvas.Translate(at.X, at.Y);
        // Nearly equals MapView.DepthStretch (about 1.21), so the circles look round from the
        // tilted camera.
        canvas.Scale(1, 1.2f);
        for (var i = 0; i < 16; i++)
        {
            // From the outermost places, a corner of the picture is about 18 m away, so rays of 20
            // m cross it entirely.
            canvas.DrawLine(0, -.62f, 0, -20, faint);
            canvas.RotateDegrees(22.5f);
        }
        foreach (var radius in (float[])[.60f, .55f, .30f]) canvas.DrawCircle(0, 0, radius, pen);
        for (var i = 0; i < 8; i++)
        {
            // Even steps make the four long needles, odd ones the short diagonals. Eight turns of
            // 45 degrees complete the circle.
            var length = i % 2 == 0 ? .72f : .46f;
            using SKPath left = Needle(-.085f, length), right = Needle(.085f, length);
            canvas.DrawPath(left, fill);
            canvas.DrawPath(right, pen);
            canvas.RotateDegrees(45);
        }
        canvas.Restore();

        static SKPath Needle(float side, float length)
        {
            using var path = new SKPathBuilder();
            path.MoveTo(0, 0);
            path.LineTo(side, -.12f);
            path.LineTo(0, -length);
            path.Close();
            return path.Detach();
        }
    }
}
