using SkiaSharp;
using Topten.RichTextKit;

namespace Vexillora.Engine;

/// <summary>Shows a text. If a layout names a key ("@key"), the text comes from the language table and changes with the language.</summary>
public class Text(string name = "") : Element(name)
{
    string value = "", color = "", textStyle = "";
    float size;
    int lines = 1;
    bool hasMarkup;

    /// <summary>Returns the text for a key of the language table. Set by the game.</summary>
    public static Func<string, string> Translate { get; set; } = key => key;

    /// <summary>The text that is shown. If code sets it, it no longer changes with the language.</summary>
    public string Value { get => value; set { Key = ""; SetAndArrange(ref this.value, value ?? ""); } }

    /// <summary>Key of the text in the language table; empty if the text doesn't come from there.</summary>
    public string Key { get; private set; } = "";

    public string Color { get => color; set => SetAndRedraw(ref color, value); }
    public float Size { get => size; set => SetAndArrange(ref size, value); }

    /// <summary>Maximum number of lines.</summary>
    public int Lines { get => lines; set => SetAndArrange(ref lines, value); }

    /// <summary>Whether tags such as &lt;b&gt; format the text. Texts of players must then go through <see cref="Markup.Escape"/>.</summary>
    public bool HasMarkup { get => hasMarkup; set => SetAndArrange(ref hasMarkup, value); }

    /// <summary>Shows the text that the language table contains under this key.</summary>
    public void SetKey(string key)
    {
        Value = Translate(key);
        Key = key;
    }

    /// <summary>Updates the text after a change of the language.</summary>
    public void Retranslate()
    {
        if (Key != "") SetKey(Key);
    }

    protected internal override bool SetAttribute(string attribute, string value)
    {
        switch (attribute)
        {
            case "text" when value.StartsWith('@'): SetKey(value[1..]); break;
            case "text": Value = value.Replace("\\n", "\n"); break;
            case "style": textStyle = value; break;
            case "color": Color = value; break;
            case "size": Size = Theme.Number(value); break;
            case "lines": Lines = (int)Theme.Number(value); break;
            case "styled": HasMarkup = value == "true"; break;
            default: return base.SetAttribute(attribute, value);
        }
        return true;
    }

    /// <summary>Name of the theme's text style.</summary>
    public string TextStyle { get => textStyle; set => SetAndArrange(ref textStyle, value); }

    protected internal override void Check(Painter painter)
    {
        if (textStyle != "") painter.Theme.Text(textStyle);
        if (Color != "") painter.Theme.Color(Color);
    }

    protected override SKSize MeasureContent(Painter painter, float availableWidth, float availableHeight)
    {
        if (Value == "") return new(0, 0);
        var layout = LayOutText(painter, availableWidth, new InheritedLook());
        return new(layout.Width, layout.Height);
    }

    protected override Sides GetInsets(Painter painter) => Padding ?? default;

    Typesetter.TextLayout LayOutText(Painter painter, float width, InheritedLook inherited)
    {
        var theme = painter.Theme;
        var style = theme.Text(textStyle == "" ? "body" : textStyle);
        if (Size > 0) style = style with { Size = Size };
        var shade = Color;
        if (shade == "") shade = inherited.Ink;
        if (string.IsNullOrEmpty(shade)) shade = style.Color;
        var tint = inherited.Tint ?? "";
        var color = theme.Color(shade, tint);
        var alignment = Align switch { "start" => TextAlignment.Left, "end" => TextAlignment.Right, _ => TextAlignment.Center };
        return painter.Typesetter.LayOut(Value, style, Math.Max(1, width), Lines, color, alignment, s => theme.Color(s, tint), HasMarkup, tint);
    }

    protected internal override void Draw(SKCanvas canvas, Painter painter, InheritedLook inherited)
    {
        if (Value == "") return;
        var insets = GetInsets(painter);
        var layout = LayOutText(painter, Bounds.Width - insets.Left - insets.Right, inherited);
        if (layout.IsCutOff) painter.Typesetter.Misfits.Add($"text '{Value}' is cut off");
        if (layout.Height > Bounds.Height + 2) painter.Typesetter.Misfits.Add($"text '{Value}' is {layout.Height:F0} units high, but has room for {Bounds.Height:F0}");
        if (layout.Size < Typesetter.MinReadableSize && Value.Any(char.IsLetter)) painter.Typesetter.Misfits.Add($"text '{Value}' is too small to read (font size {layout.Size:0.#})");
        layout.Paint(canvas, Bounds.Left + insets.Left, Bounds.MidY - layout.Height / 2);
    }

    protected internal override float DrawMargin(Painter painter) => 8;
    protected internal override bool BlocksClicks => false;
}
