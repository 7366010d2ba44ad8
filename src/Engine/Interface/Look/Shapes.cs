using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>The outlines that boxes can have.</summary>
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
                path.AddPoly([new(r.Left, r.Top), new(r.Right - tip, r.Top), new(r.Right, r.MidY), new(r.Right - tip, r.Bottom), new(r.Left, r.Bottom), new(r.Left + tip, r.MidY)], true);
                break;
            case "plaque": // corners cut by small quarter circles
                float c = Math.Min(radius, Math.Min(r.Width, r.Height) / 3);
                path.MoveTo(r.Left + c, r.Top);
                path.LineTo(r.Right - c, r.Top); path.ArcTo(new SKRect(r.Right - c, r.Top - c, r.Right + c, r.Top + c), 180, -90, false);
                path.LineTo(r.Right, r.Bottom - c); path.ArcTo(new SKRect(r.Right - c, r.Bottom - c, r.Right + c, r.Bottom + c), 270, -90, false);
                path.LineTo(r.Left + c, r.Bottom); path.ArcTo(new SKRect(r.Left - c, r.Bottom - c, r.Left + c, r.Bottom + c), 0, -90, false);
                path.LineTo(r.Left, r.Top + c); path.ArcTo(new SKRect(r.Left - c, r.Top - c, r.Left + c, r.Top + c), 90, -90, false);
                path.Close(); break;
            default: path.AddRoundRect(r, radius, radius); break;
        }
    }
}
