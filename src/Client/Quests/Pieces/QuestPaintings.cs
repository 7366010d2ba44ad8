using SkiaSharp;

namespace Vexillora.Client.Quests;

/// <summary>What is drawn by code for quests.</summary>
[ForLayouts]
static class QuestPaintings
{
    public static void Register() => Art.Register("pointer", (canvas, place, painter, art) => Pointer(canvas, place, painter, art.Data == "up"));

    /// <summary>A small banner whose tip points up at something, or a label that points down.</summary>
    static void Pointer(SKCanvas canvas, SKRect place, Painter painter, bool up)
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
