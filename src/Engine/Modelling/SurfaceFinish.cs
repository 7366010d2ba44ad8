using System.Globalization;
using System.Numerics;

namespace Vexillora.Engine.Modelling;

/// <summary>Pattern that the shader draws on a surface.</summary>
public enum Pattern { Plain, Stone, Tiles, Wood, Thatch, Earth, Cloth, Water, Painted, Window, Flame, Polished }

/// <summary>
/// Look of a surface. "Tint" is how far an object's own colour, such as that of its owner, replaces the colour of the surface (0 to 1).
/// </summary>
public sealed record SurfaceFinish(Vector3 Colour, Pattern Pattern = Pattern.Plain, float Tint = 0, float Metal = 0, float Gloss = .15f, float Glow = 0)
{
    /// <summary>How much lighter a soldier's sharp edges are drawn, from 0 to 1. Skin has a low value.</summary>
    public float EdgeHighlight { get; init; } = 1;

    /// <summary>Metal, gloss, glow and pattern, packed as vertices store them.</summary>
    public uint Surface => Packed.Four(Metal, Gloss, Glow, (int)Pattern / 255f);

    /// <summary>Loads a JSON file of surfaces by name, such as <c>"log": "#8f6238 pattern=wood"</c>.</summary>
    public static Dictionary<string, SurfaceFinish> Load(string file)
    {
        using var json = DataFile.Read(file);
        return json.RootElement.EnumerateObject().ToDictionary(f => f.Name, f => Read(f.Value.GetString()!));
    }

    /// <summary>Reads a surface from a line such as "#8f6238 pattern=wood gloss=.3". Settings that the line leaves out have default values.</summary>
    public static SurfaceFinish Read(string line)
    {
        var w = new DescriptionLine(line);
        return new(
            Colour: Hex(w.Name),
            Pattern: Enum.Parse<Pattern>(w.Text("pattern", "Plain"), true),
            Tint: w.Number("tint", 0),
            Metal: w.Number("metal", 0),
            Gloss: w.Number("gloss", .15f),
            Glow: w.Number("glow", 0));
    }

    /// <summary>Converts "#rrggbb" to red, green and blue from 0 to 1.</summary>
    public static Vector3 Hex(string hex)
    {
        var c = uint.Parse(hex.AsSpan(1), NumberStyles.HexNumber);
        return new Vector3(c >> 16 & 255, c >> 8 & 255, c & 255) / 255;
    }
}
