using System.Globalization;
using System.Xml;
using System.Xml.Linq;
using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>
/// Colours, text styles and box styles of the user interface. General ones are in the theme file, those for certain screens in the folder Styles
/// beside it.
/// </summary>
public sealed class Theme
{
    readonly Dictionary<string, SKColor> colors = [];
    /// <summary>Attributes of the text styles, by style name.</summary>
    readonly Dictionary<string, Dictionary<string, string>> texts = [];
    /// <summary>Attributes of the box styles, by style name.</summary>
    readonly Dictionary<string, Dictionary<string, string>> boxes = [];
    /// <summary>Box styles by name, visual state and tint.</summary>
    readonly Dictionary<(string, string, string), BoxStyle> boxCache = [];
    readonly Dictionary<string, TextStyle> textCache = [];
    readonly Dictionary<string, float> drawMargins = [];
    readonly List<Exception> faults = [];

    /// <summary>Errors in the theme's files. The rest of the theme can still be used.</summary>
    public IReadOnlyList<Exception> Faults => faults;

    /// <summary>Particle effects by name, from the file Particles.json.</summary>
    public IReadOnlyDictionary<string, Emitter[]> Particles { get; private set; } = new Dictionary<string, Emitter[]>();

    public static Theme Load(string path)
    {
        var theme = new Theme();
        try
        {
            var particles = Path.Combine(Path.GetDirectoryName(path)!, "Particles.json");
            if (File.Exists(particles)) theme.Particles = Emitter.LoadAll(particles);
        }
        catch (InvalidDataException fault)
        {
            theme.faults.Add(fault);
        }
        theme.ReadFile(path, isMainFile: true);
        var styles = Path.Combine(Path.GetDirectoryName(path)!, "Styles");
        if (Directory.Exists(styles))
            foreach (var file in Directory.GetFiles(styles, "*.xml").Order(StringComparer.Ordinal)) theme.ReadFile(file, isMainFile: false);
        return theme;
    }

    /// <summary>Reads a theme file. Only the main file (<paramref name="isMainFile"/>) can define colours; the others can only add new styles.</summary>
    void ReadFile(string path, bool isMainFile)
    {
        var file = Path.GetFileName(path);
        XElement root;
        try
        {
            root = XDocument.Load(path, LoadOptions.SetLineInfo).Root!;
        }
        catch (XmlException e)
        {
            throw new LayoutException(file, e.LineNumber, e.Message);
        }
        foreach (var e in root.Elements())
        {
            try
            {
                if (!isMainFile)
                {
                    if (e.Name == "color") throw new FormatException("colours can only be defined in the main theme file");
                    var styles = e.Name == "text" ? texts : boxes;
                    var name = (string?)e.Attribute("name") ?? "";
                    if (styles.ContainsKey(name)) throw new FormatException($"there is a style '{name}' already");
                }
                Read(e);
            }
            catch (Exception fault) when (fault is KeyNotFoundException or FormatException or ArgumentException)
            {
                faults.Add(new LayoutException(file, ((IXmlLineInfo)e).LineNumber, fault.Message));
            }
        }
    }

    void Read(XElement e)
    {
        var name = (string?)e.Attribute("name") ?? throw new FormatException($"a {e.Name.LocalName} without a name");
        switch (e.Name.LocalName)
        {
            case "color": colors[name] = SKColor.Parse((string?)e.Attribute("value")); break;
            case "text":
                texts[name] = Merge(texts, e);
                Text(name);
                break;
            case "box":
                boxes[name] = Merge(boxes, e);
                foreach (var state in e.Elements().Select(s => s.Name.LocalName).Prepend("")) Box(name, state);
                break;
            default: throw new FormatException($"unknown entry '{e.Name.LocalName}'");
        }
    }

    /// <summary>
    /// Returns the attributes of a style, including those of its base style. Attributes for a state have names such as "pressed:fill".
    /// </summary>
    /// <param name="known">Attributes of the styles that were read before, by style name.</param>
    static Dictionary<string, string> Merge(Dictionary<string, Dictionary<string, string>> known, XElement e)
    {
        var result = new Dictionary<string, string>();
        if ((string?)e.Attribute("base") is { } baseName)
            result = known.TryGetValue(baseName, out var b) ? new(b) : throw new KeyNotFoundException($"there is no style '{baseName}' before this one");
        foreach (var a in e.Attributes()) result[a.Name.LocalName] = a.Value;
        foreach (var state in e.Elements())
            foreach (var a in state.Attributes()) result[$"{state.Name.LocalName}:{a.Name.LocalName}"] = a.Value;
        return result;
    }

    /// <summary>
    /// Returns a colour from its name or #hex value. "+n" or "-n" behind it makes it lighter or darker by n percent; "/n" sets its opacity in
    /// percent.
    /// </summary>
    /// <param name="tint">Accent colour of the element being drawn, for which the name "tint" stands.</param>
    public SKColor Color(string shade, string tint = "")
    {
        float alpha = 1, shift = 0;
        var slash = shade.IndexOf('/');
        if (slash > 0)
        {
            alpha = Number(shade[(slash + 1)..]) / 100;
            shade = shade[..slash];
        }
        var signIndex = shade.IndexOfAny(['+', '-']);
        if (signIndex > 0)
        {
            shift = Number(shade[signIndex..]) / 100;
            shade = shade[..signIndex];
        }
        var c = Lighten(FindColor(shade, tint), shift);
        return c.WithAlpha((byte)(c.Alpha * alpha));
    }

    /// <summary>
    /// Returns a colour from its name or #hex value. The name "tint" stands for the accent colour in the second parameter (gold if empty).
    /// </summary>
    SKColor FindColor(string shade, string tint)
    {
        if (shade == "tint") return Color(tint == "" ? "gold" : tint);
        if (shade.StartsWith('#')) return SKColor.Parse(shade);
        return colors.TryGetValue(shade, out var known) ? known : throw new KeyNotFoundException($"there is no colour '{shade}'");
    }

    /// <summary>
    /// Makes a colour lighter (by up to 1) or darker (by down to -1). Lighter colours stay saturated, and darker ones become warm instead of
    /// grey.
    /// </summary>
    public static SKColor Lighten(SKColor c, float by)
    {
        if (by <= 0) return by == 0 ? c : Mix(c, new SKColor(38, 16, 30), -by);
        c.ToHsl(out var hue, out var strength, out var light);
        var lighter = SKColor.FromHsl(hue, Math.Min(100, strength * (1 + by * .3f)), light + (100 - light) * by, c.Alpha);
        return Mix(lighter, new SKColor(255, 246, 214), by * .25f);
    }

    public static SKColor Mix(SKColor a, SKColor b, float t) => new(
        (byte)(a.Red + (b.Red - a.Red) * t), (byte)(a.Green + (b.Green - a.Green) * t),
        (byte)(a.Blue + (b.Blue - a.Blue) * t), (byte)(a.Alpha + (b.Alpha - a.Alpha) * t));

    public TextStyle Text(string name)
    {
        if (textCache.TryGetValue(name, out var style)) return style;
        var a = texts.TryGetValue(name, out var known) ? known : throw new KeyNotFoundException($"there is no text style '{name}'");
        return textCache[name] = new TextStyle(
            Size: Number(a.GetValueOrDefault("size", "18")),
            Weight: (int)Number(a.GetValueOrDefault("weight", "600")),
            Color: a.GetValueOrDefault("color", "ink"),
            Halo: a.GetValueOrDefault("halo", ""),
            HaloWidth: Number(a.GetValueOrDefault("halowidth", "0")),
            Spacing: Number(a.GetValueOrDefault("spacing", "0")),
            Line: Number(a.GetValueOrDefault("line", "1")),
            Shadow: a.GetValueOrDefault("shadow", ""));
    }

    public BoxStyle Box(string name, string state = "", string tint = "")
    {
        if (boxCache.TryGetValue((name, state, tint), out var style)) return style;
        if (!boxes.TryGetValue(name, out var known)) throw new KeyNotFoundException($"there is no box style '{name}'");
        // States for which the style has no attributes are left out.
        var states = state.Split(' ', StringSplitOptions.RemoveEmptyEntries).Where(one => known.Keys.Any(key => key.StartsWith(one + ":"))).ToList();
        var shownState = string.Join(' ', states);
        if (shownState != state) return boxCache[(name, state, tint)] = Box(name, shownState, tint);
        var a = new Dictionary<string, string>(known);
        foreach (var one in states)
            foreach (var (key, value) in known)
                if (key.StartsWith(one + ":")) a[key[(one.Length + 1)..]] = value;
        return boxCache[(name, state, tint)] = BoxStyle.Parse(a, this, tint);
    }

    /// <summary>Returns how far a box of this style is drawn beyond its edges, in any state.</summary>
    public float DrawMargin(string name)
    {
        if (drawMargins.TryGetValue(name, out var margin)) return margin;
        var states = boxes.GetValueOrDefault(name)?.Keys.Where(k => k.Contains(':')).Select(k => k[..k.IndexOf(':')]).Distinct() ?? [];
        return drawMargins[name] = states.Prepend("").Max(state => Box(name, state).DrawMargin);
    }

    /// <summary>Parses a number with a decimal point.</summary>
    public static float Number(string s) =>
        float.TryParse(s, NumberStyles.Float, CultureInfo.InvariantCulture, out var n) ? n : throw new FormatException($"'{s}' is no number");
}

/// <summary>Appearance of a text, as defined in the theme. Colours are names or #hex values.</summary>
/// <param name="Weight">Boldness, such as 400 for normal and 700 for bold.</param>
/// <param name="Halo">Colour of the outline; empty for none.</param>
/// <param name="Spacing">Additional distance between letters.</param>
/// <param name="Line">Line height, as a factor of the normal one.</param>
/// <param name="Shadow">Colour of the shadow; empty for none.</param>
public sealed record TextStyle(float Size, int Weight, string Color, string Halo, float HaloWidth, float Spacing, float Line, string Shadow);

/// <summary>An error in a layout or theme, with its file and line.</summary>
public sealed class LayoutException(string file, int line, string what) : Exception($"{file}, line {line}: {what}");
