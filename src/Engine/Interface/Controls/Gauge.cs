using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>A circular progress bar that fills clockwise from the top. Children are shown in its middle.</summary>
public class Gauge(string name = "") : Element(name)
{
    float value, thickness = 12;

    /// <summary>Fill level, from 0 to 1.</summary>
    public float Value { get => value; set => SetAndRedraw(ref this.value, Math.Clamp(value, 0, 1)); }

    public float Thickness { get => thickness; set => SetAndRedraw(ref thickness, value); }

    protected internal override bool SetAttribute(string attribute, string value)
    {
        switch (attribute)
        {
            case "value": Value = Theme.Number(value); break;
            case "thickness": Thickness = Theme.Number(value); break;
            default: return base.SetAttribute(attribute, value);
        }
        return true;
    }

    protected internal override void Draw(SKCanvas canvas, Painter painter, InheritedLook inherited)
    {
        base.Draw(canvas, painter, inherited);
        var ring = Bounds;
        ring.Inflate(-thickness / 2 - 1, -thickness / 2 - 1);
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeCap = SKStrokeCap.Round };
        Stroke(ring, 360, thickness + 2, painter.Theme.Color("wood.deep"));
        Stroke(ring, 360, thickness - 3, painter.Theme.Color("wood.lo"));
        if (value <= 0) return;
        var angle = 360 * value;
        SKColor[] colors = [painter.Theme.Color("tint+30", inherited.Tint), painter.Theme.Color("tint-12", inherited.Tint)];
        using (var shade = SKShader.CreateLinearGradient(new(0, Bounds.Top), new(0, Bounds.Bottom), colors, SKShaderTileMode.Clamp))
        {
            paint.Shader = shade;
            Stroke(ring, angle, thickness - 5, SKColors.White);
            paint.Shader = null;
        }
        ring.Inflate(thickness * .16f, thickness * .16f); // highlight on the outer edge
        Stroke(ring, angle, Math.Max(1, thickness * .16f), SKColors.White.WithAlpha(110));

        void Stroke(SKRect r, float sweep, float width, SKColor color)
        {
            paint.StrokeWidth = width;
            paint.Color = color;
            using var arc = Shapes.Path(p => p.AddArc(r, -90, Math.Min(sweep, 359.99f)));
            canvas.DrawPath(arc, paint);
        }
    }
}
