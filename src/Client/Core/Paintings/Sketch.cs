using SkiaSharp;

namespace Vexillora.Client.Core.Paintings;

/// <summary>Draws shapes with a dark outline, in the style of the game's icons.</summary>
sealed class Sketch(SKCanvas canvas, Theme theme) : IDisposable
{
    readonly SKPaint paint = new() { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round };

    public SKCanvas Canvas => canvas;

    /// <summary>
    /// Registers a drawing that layouts can show by the name in "art". It is drawn at the given size, then scaled to its element. "draw"
    /// receives the element's "data" attribute.
    /// </summary>
    public static void Register(string art, float width, float height, Action<Sketch, string> draw) => Art.Register(art, (canvas, place, painter, element) =>
    {
        using var sketch = new Sketch(canvas, painter.Theme);
        var size = Math.Min(place.Width / width, place.Height / height);
        canvas.Save();
        canvas.Translate(place.MidX - width * size / 2, place.MidY - height * size / 2);
        canvas.Scale(size);
        draw(sketch, element.Data);
        canvas.Restore();
    });

    /// <summary>
    /// Fills a shape with a colour of the theme, lighter at the top and darker at the bottom, and draws its outline, which is "edge" units wide.
    /// </summary>
    public void Fill(string color, Action<SKPathBuilder> shape, float edge = 3)
    {
        using var path = Shapes.Path(shape);
        paint.Style = SKPaintStyle.Fill;
        var bounds = path.Bounds;
        var baseColor = theme.Color(color);
        SKColor[] shades = [Theme.Mix(baseColor, SKColors.White, .15f), Theme.Mix(baseColor, SKColors.Black, .13f)];
        using (paint.Shader = SKShader.CreateLinearGradient(new(0, bounds.Top), new(0, bounds.Bottom), shades, SKShaderTileMode.Clamp))
            canvas.DrawPath(path, paint);
        paint.Shader = null;
        if (edge == 0) return;
        (paint.Style, paint.StrokeWidth, paint.Color) = (SKPaintStyle.Stroke, edge, theme.Color("wood.deep"));
        canvas.DrawPath(path, paint);
    }

    public void Line(string color, float width, float x1, float y1, float x2, float y2)
    {
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = width;
        paint.StrokeCap = SKStrokeCap.Round;
        paint.Color = theme.Color(color);
        canvas.DrawLine(x1, y1, x2, y2, paint);
    }

    /// <summary>Fills a shape with a plain colour of the theme, without an outline.</summary>
    public void FillPlain(string color, Action<SKPathBuilder> shape)
    {
        using var path = Shapes.Path(shape);
        (paint.Style, paint.Color) = (SKPaintStyle.Fill, theme.Color(color));
        canvas.DrawPath(path, paint);
    }

    /// <summary>Returns the shape of a rectangle with rounded corners.</summary>
    public static Action<SKPathBuilder> Round(float x, float y, float w, float h, float r) => path => path.AddRoundRect(SKRect.Create(x, y, w, h), r, r);
    public static Action<SKPathBuilder> Circle(float x, float y, float r) => path => path.AddCircle(x, y, r);
    public static Action<SKPathBuilder> Poly(params SKPoint[] points) => path => path.AddPoly(points, true);

    public void Dispose() => paint.Dispose();
}
