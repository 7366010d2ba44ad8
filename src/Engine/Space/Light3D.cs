using System.Globalization;
using System.Numerics;
using System.Text.Json;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>
/// The light of one hour: every colour and number that shaders ask for, by name, and where the light comes from.
/// </summary>
public sealed class Mood
{
    /// <summary>Points towards the light that throws the shadows.</summary>
    public Vector3 Key { get; init; } = Vector3.UnitY;
    public ShaderValues Values { get; } = Neutral();
    public IReadOnlyList<string> Weather { get; private set; } = [];

    /// <summary>For scenes without a light.</summary>
    public static readonly Mood Plain = new();

    /// <summary>
    /// Reads moods by name. Colours are "#rrggbb strength", directions [degrees to the right of straight ahead, degrees
    /// above the horizon].
    /// </summary>
    public static Dictionary<string, Mood> LoadAll(string file)
    {
        using var json = DataFile.Read(file);
        return json.RootElement.EnumerateObject().ToDictionary(m => m.Name, m => Read(m.Value, $"{Path.GetFileName(file)}: {m.Name}"));
    }

    static Mood Read(JsonElement entry, string where)
    {
        var mood = new Mood { Key = Direction(entry.GetProperty("key")) };
        mood.Values.Set("keyDirection", mood.Key);
        foreach (var p in entry.EnumerateObject())
            switch (p.Value.ValueKind)
            {
                case JsonValueKind.Number: mood.Values.Set(p.Name, p.Value.GetSingle()); break;
                case JsonValueKind.String: mood.Values.Set(p.Name, Colour(p.Value.GetString()!)); break;
                case JsonValueKind.Array when p.Name == "weather": mood.Weather = [.. p.Value.EnumerateArray().Select(w => w.GetString()!)]; break;
                case JsonValueKind.Array when p.Name == "key": break;
                case JsonValueKind.Array: mood.Values.Set(p.Name == "sun" ? "sunSpot" : p.Name, Direction(p.Value)); break;
                default: throw new InvalidDataException($"{where}: \"{p.Name}\" is no colour, number or direction.");
            }
        return mood;
    }

    /// <summary>Every shader finds all of these, whatever a mood leaves out.</summary>
    static ShaderValues Neutral()
    {
        var v = new ShaderValues();
        v.Set("keyDirection", Vector3.UnitY);
        v.Set("keyLight", Vector3.One);
        foreach (var name in (string[])["fillLight", "skyLight", "groundLight"]) v.Set(name, new Vector3(.3f));
        foreach (var name in (string[])["rimLight", "hazeColour", "hazeGlow", "shadeTint", "edgeTint"]) v.Set(name, Vector3.Zero);
        v.Set("sunSpot", Vector3.UnitY);
        foreach (var name in (string[])["hazeDensity", "lamps", "edgeDepth", "glowing", "contrast"]) v.Set(name, 0);
        v.Set("shadeDepth", .5f);
        v.Set("exposure", 1);
        return v;
    }

    static Vector3 Colour(string text)
    {
        var words = text.Split(' ');
        var c = Modelling.Finish.Hex(words[0]);
        return c * c * (words.Length > 1 ? float.Parse(words[1], CultureInfo.InvariantCulture) : 1);
    }

    static Vector3 Direction(JsonElement e)
    {
        float side = e[0].GetSingle() * MathF.PI / 180, up = e[1].GetSingle() * MathF.PI / 180;
        return new(MathF.Sin(side) * MathF.Cos(up), MathF.Sin(up), -MathF.Cos(side) * MathF.Cos(up));
    }
}

/// <summary>The light of a place; the camera beside it sees everything in it.</summary>
public sealed class Light3D : Node3D
{
    public Light3D(string name = "") : base(name)
    {
    }

    public Mood Mood { get; set; } = new();

    /// <summary>Makes the light that throws shadows weaker or stronger.</summary>
    public float Intensity { get; set; } = 1;
}
