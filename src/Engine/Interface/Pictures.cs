using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>A drawn sign of the icon set.</summary>
public class Icon(string name = "") : Element(name)
{
    string picture = "", flat = "";
    float fade = 1, size = 32;

    public string Picture { get => picture; set => Repaint(ref picture, value); }

    /// <summary>One colour for the whole sign; as drawn when empty.</summary>
    public string Flat { get => flat; set => Repaint(ref flat, value); }

    public float Fade { get => fade; set => Repaint(ref fade, value); }
    public float Size { get => size; set => Reform(ref size, value); }

    protected internal override bool Set(string attribute, string value)
    {
        switch (attribute)
        {
            case "icon": Picture = value; break;
            case "flat": Flat = value; break;
            case "fade": Fade = Theme.Number(value); break;
            case "size": Size = Theme.Number(value); break;
            default: return base.Set(attribute, value);
        }
        return true;
    }

    protected internal override void Check(Painter painter)
    {
        if (Picture != "" && !painter.Icons.Has(Picture)) throw new KeyNotFoundException($"there is no icon '{Picture}'");
        if (Flat != "") painter.Theme.Color(Flat);
    }

    protected override SKSize MeasureContent(Painter painter, float roomX, float roomY) => new(Size, Size);

    /// <summary>Outlines may lie on its edge.</summary>
    protected internal override float Reach(Painter painter) => 2;

    protected internal override void Draw(SKCanvas canvas, Painter painter, Surroundings around) =>
        painter.Icons.Draw(canvas, Picture, Bounds, Flat == "" ? null : painter.Theme.Color(Flat, around.Tint), Fade);
}

/// <summary>A picture that comes from elsewhere: downloaded, rendered from models, or a live 3D view.</summary>
public class Picture(string name = "") : Element(name)
{
    SKImage? image;

    public SKImage? Image { get => image; set { image = value; Arranging(); } }

    /// <summary>"whole" shows all of it, "fill" covers the element, "stretch" bends it to its form.</summary>
    public string Fit { get; set { field = value; Changed(); } } = "whole";

    protected internal override bool Set(string attribute, string value)
    {
        if (attribute != "fit") return base.Set(attribute, value);
        Fit = Known(value, "whole", "fill", "stretch");
        return true;
    }

    protected override SKSize MeasureContent(Painter painter, float roomX, float roomY) => image is null ? default : new(image.Width, image.Height);

    protected internal override void Draw(SKCanvas canvas, Painter painter, Surroundings around)
    {
        base.Draw(canvas, painter, around);
        if (image is null || image.Width == 0 || image.Height == 0) return;
        float x = Bounds.Width / image.Width, y = Bounds.Height / image.Height;
        if (Fit != "stretch") x = y = Fit == "fill" ? Math.Max(x, y) : Math.Min(x, y);
        var place = SKRect.Create(Bounds.MidX - image.Width * x / 2, Bounds.MidY - image.Height * y / 2, image.Width * x, image.Height * y);
        canvas.Save();
        canvas.ClipRect(Bounds);
        canvas.DrawImage(image, place, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        canvas.Restore();
    }
}

/// <summary>Something drawn by code, known by a name: backdrops, shields, charts.</summary>
public class Art(string name = "") : Element(name)
{
    static readonly Dictionary<string, Action<SKCanvas, SKRect, Painter, Art>> Kinds = [];

    /// <summary>Makes a drawing known to layouts.</summary>
    public static void Register(string kind, Action<SKCanvas, SKRect, Painter, Art> draw) => Kinds[kind] = draw;

    public string Kind { get; set { field = value; Changed(); } } = "";

    /// <summary>What it is to show, as its drawing understands it.</summary>
    public string Data { get; set { field = value; Changed(); } } = "";

    protected internal override bool Set(string attribute, string value)
    {
        switch (attribute)
        {
            case "art": Kind = Kinds.ContainsKey(value) ? value : throw new KeyNotFoundException($"there is no art '{value}'"); break;
            case "data": Data = value; break;
            default: return base.Set(attribute, value);
        }
        return true;
    }

    protected internal override void Draw(SKCanvas canvas, Painter painter, Surroundings around)
    {
        base.Draw(canvas, painter, around);
        if (Kinds.TryGetValue(Kind, out var draw)) draw(canvas, Bounds, painter, this);
    }

    /// <summary>Drawings step a little over their edges: the pole of a banner, the glow of a gate.</summary>
    protected internal override float Reach(Painter painter) => Math.Max(12, base.Reach(painter));
}

/// <summary>A bar that fills from the left.</summary>
public class Bar(string name = "") : Element(name)
{
    float value;

    /// <summary>From 0 to 1.</summary>
    public float Value { get => value; set => Repaint(ref this.value, Math.Clamp(value, 0, 1)); }

    protected internal override bool Set(string attribute, string value)
    {
        if (attribute != "value") return base.Set(attribute, value);
        Value = Theme.Number(value);
        return true;
    }

    protected internal override void Draw(SKCanvas canvas, Painter painter, Surroundings around)
    {
        painter.Box(canvas, Bounds, painter.Theme.Box(Style == "" ? "bar.track" : Style, "", around.Tint));
        if (Value <= 0) return;
        var r = Bounds;
        r.Inflate(-3, -3);
        r.Right = MathF.Round(r.Left + Math.Max(r.Height, r.Width * Value));
        painter.Box(canvas, r, painter.Theme.Box("bar.fill", "", around.Tint));
    }
}
