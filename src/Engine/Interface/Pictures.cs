using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>Shows an icon of the icon set.</summary>
public class Icon(string name = "") : Element(name)
{
    string iconName = "", color = "";
    float fade = 1, size = 32;

    /// <summary>Name of the icon in the <see cref="IconSet"/>, such as "flags/hu".</summary>
    public string IconName { get => iconName; set => SetAndRedraw(ref iconName, value); }

    /// <summary>
    /// A single colour for the whole icon, such as "ink" or "#804020" (see <see cref="Theme.Color"/>). Empty for the icon's original colours.
    /// </summary>
    public string Color { get => color; set => SetAndRedraw(ref color, value); }

    /// <summary>Opacity of the icon, from 0 to 1. It has no effect if <see cref="Color"/> is set.</summary>
    public float Fade { get => fade; set => SetAndRedraw(ref fade, value); }
    public float Size { get => size; set => SetAndArrange(ref size, value); }

    protected internal override bool SetAttribute(string attribute, string value)
    {
        switch (attribute)
        {
            case "icon": IconName = value; break;
            case "flat": Color = value; break;
            case "fade": Fade = Theme.Number(value); break;
            case "size": Size = Theme.Number(value); break;
            default: return base.SetAttribute(attribute, value);
        }
        return true;
    }

    protected internal override void Check(Painter painter)
    {
        if (IconName != "" && !painter.Icons.Has(IconName)) throw new KeyNotFoundException($"there is no icon '{IconName}'");
        if (Color != "") painter.Theme.Color(Color);
    }

    protected override SKSize MeasureContent(Painter painter, float availableWidth, float availableHeight) => new(Size, Size);

    /// <summary>Leaves room for outlines, which can extend beyond the icon's edges.</summary>
    protected internal override float DrawMargin(Painter painter) => 2;

    protected internal override void Draw(SKCanvas canvas, Painter painter, InheritedLook inherited) =>
        painter.Icons.Draw(canvas, IconName, Bounds, Color == "" ? null : painter.Theme.Color(Color, inherited.Tint), Fade);
}

/// <summary>Shows an image that is set by code while the game runs, such as a downloaded one.</summary>
public class Picture(string name = "") : Element(name)
{
    SKImage? image;

    public SKImage? Image { get => image; set { image = value; InvalidateLayout(); } }

    /// <summary>How the image fits the element: "whole" shows all of it, "fill" covers the element and cuts off the rest, "stretch" distorts it.</summary>
    public string Fit { get; set { field = value; Changed(); } } = "whole";

    protected internal override bool SetAttribute(string attribute, string value)
    {
        if (attribute != "fit") return base.SetAttribute(attribute, value);
        Fit = RequireOneOf(value, "whole", "fill", "stretch");
        return true;
    }

    protected override SKSize MeasureContent(Painter painter, float availableWidth, float availableHeight) => image is null ? default : new(image.Width, image.Height);

    protected internal override void Draw(SKCanvas canvas, Painter painter, InheritedLook inherited)
    {
        base.Draw(canvas, painter, inherited);
        if (image is null || image.Width == 0 || image.Height == 0) return;
        float x = Bounds.Width / image.Width, y = Bounds.Height / image.Height;
        if (Fit == "fill") x = y = Math.Max(x, y);
        else if (Fit != "stretch") x = y = Math.Min(x, y);
        var target = SKRect.Create(Bounds.MidX - image.Width * x / 2, Bounds.MidY - image.Height * y / 2, image.Width * x, image.Height * y);
        canvas.Save();
        canvas.ClipRect(Bounds);
        canvas.DrawImage(image, target, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        canvas.Restore();
    }
}

/// <summary>Shows one of the drawings that are made by code, such as a pennant or a playing card. Layouts choose it by its name.</summary>
public class Art(string name = "") : Element(name)
{
    static readonly Dictionary<string, Action<SKCanvas, SKRect, Painter, Art>> Kinds = [];

    /// <summary>Registers the function that makes a drawing, under a name for layouts.</summary>
    public static void Register(string kind, Action<SKCanvas, SKRect, Painter, Art> draw) => Kinds[kind] = draw;

    /// <summary>Name under which the drawing was registered by <see cref="Register"/>, such as "sunbeam".</summary>
    public string Kind { get; set { field = value; Changed(); } } = "";

    /// <summary>Parameters of the drawing, such as a colour. Their format depends on the drawing.</summary>
    public string Data { get; set { field = value; Changed(); } } = "";

    protected internal override bool SetAttribute(string attribute, string value)
    {
        switch (attribute)
        {
            case "art": Kind = Kinds.ContainsKey(value) ? value : throw new KeyNotFoundException($"there is no art '{value}'"); break;
            case "data": Data = value; break;
            default: return base.SetAttribute(attribute, value);
        }
        return true;
    }

    protected internal override void Draw(SKCanvas canvas, Painter painter, InheritedLook inherited)
    {
        base.Draw(canvas, painter, inherited);
        if (Kinds.TryGetValue(Kind, out var draw)) draw(canvas, Bounds, painter, this);
    }

    /// <summary>Leaves room for drawings that extend a little beyond their edges, such as the pole of a banner.</summary>
    protected internal override float DrawMargin(Painter painter) => Math.Max(12, base.DrawMargin(painter));
}

/// <summary>A bar that fills from the left.</summary>
public class Bar(string name = "") : Element(name)
{
    float value;

    /// <summary>Fill level, from 0 to 1.</summary>
    public float Value { get => value; set => SetAndRedraw(ref this.value, Math.Clamp(value, 0, 1)); }

    protected internal override bool SetAttribute(string attribute, string value)
    {
        if (attribute != "value") return base.SetAttribute(attribute, value);
        Value = Theme.Number(value);
        return true;
    }

    protected internal override void Draw(SKCanvas canvas, Painter painter, InheritedLook inherited)
    {
        painter.DrawBox(canvas, Bounds, painter.Theme.Box(Style == "" ? "bar.track" : Style, "", inherited.Tint));
        if (Value <= 0) return;
        var r = Bounds;
        r.Inflate(-3, -3);
        r.Right = MathF.Round(r.Left + Math.Max(r.Height, r.Width * Value));
        painter.DrawBox(canvas, r, painter.Theme.Box("bar.fill", "", inherited.Tint));
    }
}
