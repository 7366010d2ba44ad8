using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>Creates the outlines of boxes from the names of shapes, such as "pill" or "ribbon".</summary>
public static class Shapes
{
    public static SKPath Path(Action<SKPathBuilder> draw)
    {
        using var builder = new SKPathBuilder();
        draw(builder);
        return builder.Detach();
    }

    public static SKPath Outline(string shape, SKRect r, float radius) => Path(path => Add(path, shape, r, radius));

    static void Add(SKPathBuilder path, string shape, SKRect r, float radius)
    {
        switch (shape)
        {
            case "pill": path.AddRoundRect(r, r.Height / 2, r.Height / 2); break;
            case "circle": path.AddOval(r); break;
            case "ribbon": path.AddRoundRect(r, 4, 4); break;
            case "tab":
                using (var rr = new SKRoundRect())
                {
                    rr.SetRectRadii(r, [new(radius, radius), new(radius, radius), new(0, 0), new(0, 0)]);
                    path.AddRoundRect(rr);
                }
                break;
            case "foot":
                using (var rr = new SKRoundRect())
                {
                    rr.SetRectRadii(r, [new(0, 0), new(0, 0), new(radius, radius), new(radius, radius)]);
                    path.AddRoundRect(rr);
                }
                break;
            case "arrow": // a label that points to the right
                float tip = Math.Min(14, r.Height * .32f);
                path.AddPoly(
                [
                    new(r.Left, r.Top), new(r.Right - tip, r.Top), new(r.Right, r.MidY),
                    new(r.Right - tip, r.Bottom), new(r.Left, r.Bottom), new(r.Left + tip, r.MidY),
                ], true);
                break;
            case "plaque": AddPlaque(path, r, Math.Min(radius, Math.Min(r.Width, r.Height) / 3)); break;
            default: path.AddRoundRect(r, radius, radius); break;
        }
    }

    /// <summary>Adds a rectangle whose corners are cut by quarter circles.</summary>
    static void AddPlaque(SKPathBuilder path, SKRect r, float cut)
    {
        path.MoveTo(r.Left + cut, r.Top);
        path.LineTo(r.Right - cut, r.Top);
        CutCorner(r.Right, r.Top, 180);
        path.LineTo(r.Right, r.Bottom - cut);
        CutCorner(r.Right, r.Bottom, 270);
        path.LineTo(r.Left + cut, r.Bottom);
        CutCorner(r.Left, r.Bottom, 0);
        path.LineTo(r.Left, r.Top + cut);
        CutCorner(r.Left, r.Top, 90);
        path.Close();

        void CutCorner(float x, float y, float startAngle) => path.ArcTo(new SKRect(x - cut, y - cut, x + cut, y + cut), startAngle, -90, false);
    }
}
