using SkiaSharp;

namespace Vexillora.Client.Home;

/// <summary>Semicircular dial whose needle shows the progress towards a goal.</summary>
public sealed class Dial : Component
{
    /// <summary>Angle of the needle in degrees when the goal is reached. It starts at 0.</summary>
    const float MaxAngle = 180;

    /// <summary>Seconds for turning the needle.</summary>
    const float Seconds = .3f;

    /// <summary>Last angle of each dial's needle in degrees, by the dial's id. The next animation starts there instead of at zero.</summary>
    [ResetOn(ResetEvent.PlayerChange)]
    static Dictionary<string, float> lastAngles = [];

    /// <summary>
    /// Turns the needle to a fraction from 0 to 1. "id" must be unique, so that the needle starts from its last angle when the screen is drawn
    /// again.
    /// </summary>
    public void Draw(string id, float fraction)
    {
        var line = Node.Need<Element>("Line");
        var to = Math.Clamp(float.IsNaN(fraction) ? 0 : fraction, 0, 1) * MaxAngle;
        var from = lastAngles.GetValueOrDefault(id);
        lastAngles[id] = to;
        World.Tweens.Stop(id);
        line.Rotation = from;
        if (from != to) World.Tweens.Number(line, from, to, Seconds, turn => line.Rotation = turn).Id(id);
    }
}

/// <summary>Draws the background of a <see cref="Dial"/>: a semicircular scale for the progress towards a goal.</summary>
[LayoutExtension]
static class DialPainting
{
    /// <summary>Number of equal parts into which marks divide the dial.</summary>
    const int Marks = 6;

    static void Register() => Art.Register("dial", (canvas, place, painter, art) => Draw(canvas, place, painter.Theme, art.Data));

    static void Draw(SKCanvas canvas, SKRect place, Theme theme, string tint)
    {
        var (x, y, r) = (place.MidX, place.Bottom - 9, Math.Min(place.Width / 2, place.Height - 9) - 3);
        using var paint = new SKPaint { IsAntialias = true };
        Face(r + 3, "wood.deep");
        Face(r, "wood.hi");
        Face(r - 5, "gold.lo");
        Face(r - 7, "paper.hi");

        // The ring gets more colour towards the goal.
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = 9;
        var ring = r - 14;
        using (paint.Shader = SKShader.CreateSweepGradient(new(x, y), [theme.Color("paper.lo"), theme.Color(tint)], [.5f, 1]))
            canvas.DrawArc(new(x - ring, y - ring, x + ring, y + ring), 180, 180, false, paint);
        (paint.Shader, paint.StrokeWidth, paint.Color) = (null, 2, theme.Color("ink/65"));
        for (var i = 0; i <= Marks; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.PI * i / Marks);
            canvas.DrawLine(x - cos * (r - 8), y - sin * (r - 8), x - cos * (r - 13), y - sin * (r - 13), paint);
        }

        void Face(float radius, string color)
        {
            paint.Color = theme.Color(color);
            using var half = Shapes.Path(path =>
            {
                path.AddArc(new(x - radius, y - radius, x + radius, y + radius), 180, 180);
                path.LineTo(x + radius, y + 7 - (r - radius) / 3);
                path.LineTo(x - radius, y + 7 - (r - radius) / 3);
                path.Close();
            });
            canvas.DrawPath(half, paint);
        }
    }
}
