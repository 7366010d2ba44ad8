using SkiaSharp;

namespace Vexillora.Client.Quests;

/// <summary>Draws artwork for the quest screens: boards, chains, nails and labels. Layouts refer to it by names such as "oak".</summary>
[LayoutExtension]
static class QuestPaintings
{
    public static void Register()
    {
        Art.Register("pointer", (canvas, place, painter, art) => DrawPointer(canvas, place, painter, art.Data == "up"));
        Art.Register("chain", (canvas, place, painter, _) => DrawChain(canvas, new(place.MidX, place.Top), new(place.MidX, place.Bottom), place.Width, painter));
        Art.Register("oak", (canvas, place, painter, _) => DrawOak(canvas, place, painter));
        Art.Register("nail", (canvas, place, painter, _) => DrawNail(canvas, new(place.MidX, place.MidY), place.Width / 2 - 6));
        Art.Register("chains", (canvas, place, painter, _) =>
        {
            DrawChain(canvas, place.Location, new(place.Right, place.Bottom), 20, painter);
            DrawChain(canvas, new(place.Right, place.Top), new(place.Left, place.Bottom), 20, painter);
        });
    }

    /// <summary>Draws a board of dark oak planks in a dark frame with a golden line.</summary>
    static void DrawOak(SKCanvas canvas, SKRect place, Painter painter)
    {
        const float Plank = 84, Radius = 20;
        var random = new Random(7); // the same board each time
        using var paint = new SKPaint { IsAntialias = true };
        canvas.Save();
        using (var round = new SKRoundRect(place, Radius, Radius)) canvas.ClipRoundRect(round, antialias: true);
        for (var top = place.Top; top < place.Bottom; top += Plank)
        {
            var shade = random.NextSingle() * .14f;
            paint.Color = SKColors.Black;
            var light = Blend(new(0xff6b4630), shade);
            var dark = Blend(new(0xff4a2d1e), shade);
            using (paint.Shader = SKShader.CreateLinearGradient(new(0, top), new(0, top + Plank), [light, dark], SKShaderTileMode.Clamp))
                canvas.DrawRect(place.Left, top, place.Width, Plank, paint);
            paint.Shader = null;
            paint.Style = SKPaintStyle.Stroke;
            paint.StrokeWidth = 1.3f;
            for (var line = 0; line < 7; line++)
            {
                var y = top + 8 + line * (Plank - 16) / 6 + random.Next(-3, 4);
                var bend = random.Next(-9, 10);
                paint.Color = new SKColor(0xff2a160e).WithAlpha((byte)random.Next(26, 62));
                using var grain = Shapes.Path(path =>
                {
                    path.MoveTo(place.Left, y);
                    path.CubicTo(place.Left + place.Width * .3f, y + bend, place.Left + place.Width * .6f, y - bend, place.Right, y + bend / 2f);
                });
                canvas.DrawPath(grain, paint);
            }
            paint.StrokeWidth = 3;
            paint.Color = new SKColor(0xff1f100a);
            canvas.DrawLine(place.Left, top, place.Right, top, paint);
            paint.StrokeWidth = 1.2f;
            paint.Color = new SKColor(0x30ffe0b0);
            canvas.DrawLine(place.Left, top + 2.2f, place.Right, top + 2.2f, paint);
            paint.Style = SKPaintStyle.Fill;
        }
        canvas.Restore();

        paint.Style = SKPaintStyle.Stroke;
        foreach (var (inset, thick, colour) in new[] { (3f, 7f, painter.Theme.Color("wood.deep")), (7.5f, 2.5f, painter.Theme.Color("gold.lo/80")) })
        {
            var frame = place;
            frame.Inflate(-inset, -inset);
            paint.StrokeWidth = thick;
            paint.Color = colour;
            canvas.DrawRoundRect(frame, Radius - inset, Radius - inset, paint);
        }

        static SKColor Blend(SKColor colour, float dark) => new((byte)(colour.Red * (1 - dark)), (byte)(colour.Green * (1 - dark)), (byte)(colour.Blue * (1 - dark)));
    }

    /// <summary>Draws an empty place for a quest's shield on the board: a nail in paler wood.</summary>
    static void DrawNail(SKCanvas canvas, SKPoint center, float radius)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = new(0x14ffe9c0) };
        canvas.DrawCircle(center, radius, paint);
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = 4;
        paint.Color = new(0x30ffe9c0);
        canvas.DrawCircle(center, radius, paint);
        paint.Style = SKPaintStyle.Fill;
        foreach (var (x, y, size, colour) in new[] { (2f, 3f, 8f, 0x70000000u), (0, 0, 7.5f, 0xff57504au), (0, 0, 6, 0xff8f867cu), (-1.8f, -2, 2.2f, 0xffded6caU) })
        {
            paint.Color = new(colour);
            canvas.DrawCircle(center.X + x, center.Y + y, size, paint);
        }
    }

    /// <summary>Draws an iron chain between two points. Its links are turned alternately to the front and to the side.</summary>
    static void DrawChain(SKCanvas canvas, SKPoint from, SKPoint to, float wide, Painter painter)
    {
        var length = SKPoint.Distance(from, to);
        var link = wide * 1.15f;
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke };
        canvas.Save();
        canvas.Translate(from.X, from.Y);
        canvas.RotateRadians(MathF.Atan2(to.Y - from.Y, to.X - from.X) - MathF.PI / 2);
        for (var (i, y) = (0, 0f); y < length; i++, y += link)
        {
            var half = i % 2 == 0 ? wide * .36f : wide * .08f;
            var shape = new SKRect(-half, y - link * .22f, half, Math.Min(length, y + link * 1.22f));
            foreach (var (thick, colour) in new[] { (wide * .30f, painter.Theme.Color("wood.deep")), (wide * .19f, new SKColor(0xff8b8f99)), (wide * .07f, new SKColor(0xffd5d9e2)) })
            {
                paint.StrokeWidth = thick;
                paint.Color = colour;
                canvas.DrawRoundRect(shape, half, wide * .4f, paint);
            }
        }
        canvas.Restore();
    }

    /// <summary>Draws the background of a label: a rounded box with a small arrow that points up (on a red box) or down (on a brown one).</summary>
    static void DrawPointer(SKCanvas canvas, SKRect place, Painter painter, bool up)
    {
        const float Tip = 7, Radius = 8;
        var body = up ? place with { Top = place.Top + Tip } : place with { Bottom = place.Bottom - Tip };
        var (edge, tip) = up ? (body.Top, place.Top) : (body.Bottom, place.Bottom);
        using var shape = Shapes.Path(path =>
        {
            path.AddRoundRect(body, Radius, Radius);
            path.AddPoly([new(place.MidX - Tip, edge), new(place.MidX, tip), new(place.MidX + Tip, edge)], true);
        });
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 4, StrokeJoin = SKStrokeJoin.Round, Color = painter.Theme.Color("wood.deep") };
        canvas.DrawPath(shape, paint);
        (paint.Style, paint.Color) = (SKPaintStyle.Fill, painter.Theme.Color(up ? "danger" : "wood.hi"));
        canvas.DrawPath(shape, paint);
    }
}
