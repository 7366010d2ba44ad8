using System.Globalization;
using System.Numerics;

namespace Vexillora.Engine.Modelling;

/// <summary>What the shader draws on a surface.</summary>
public enum Pattern { Plain, Stone, Tiles, Wood, Thatch, Earth, Cloth, Water, Painted, Window, Flame, Polished }

/// <summary>How a surface looks. Tint is the share of the colour that each object brings itself, such as its owner's.</summary>
public sealed record Finish(Vector3 Colour, Pattern Pattern = Pattern.Plain, float Tint = 0, float Metal = 0, float Gloss = .15f, float Glow = 0)
{
    /// <summary>How strongly its edges are brushed light; skin stays soft.</summary>
    public float Brush { get; init; } = 1;

    internal uint Surface => Packed.Four(Metal, Gloss, Glow, (int)Pattern / 255f);

    /// <summary>Reads finishes by name, such as <c>"log": "#8f6238 pattern=wood"</c>.</summary>
    public static Dictionary<string, Finish> Load(string file)
    {
        using var json = DataFile.Read(file);
        return json.RootElement.EnumerateObject().ToDictionary(f => f.Name, f => Read(f.Value.GetString()!));
    }

    public static Finish Read(string line)
    {
        var w = new Words(line);
        return new(Hex(w.Name), Enum.Parse<Pattern>(w.Text("pattern", "Plain"), true), w.Number("tint", 0), w.Number("metal", 0), w.Number("gloss", .15f), w.Number("glow", 0));
    }

    /// <summary>"#rrggbb" as numbers from 0 to 1.</summary>
    public static Vector3 Hex(string hex)
    {
        var c = uint.Parse(hex.AsSpan(1), NumberStyles.HexNumber);
        return new Vector3(c >> 16 & 255, c >> 8 & 255, c & 255) / 255;
    }
}
