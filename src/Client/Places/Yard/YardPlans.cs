using System.Numerics;
using System.Text.Json;
using SkiaSharp;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Places.Yard;

/// <summary>Position and direction of an object in a castle yard, and the radius of the paved ground below it (0 for none).</summary>
/// <param name="Line">Line from yards.json, such as "well x=-3.12 z=.48 turn=28 r=.47".</param>
public sealed record YardPlace(DescriptionLine Line)
{
    public Vector2 At { get; } = new(Line.Number("x", 0), Line.Number("z", 0));
    /// <summary>Rotation of the object around the vertical axis, in degrees.</summary>
    public float Turn => Line.Number("turn", 0);

    /// <summary>Radius of the paved ground below the object, in metres; 0 for none.</summary>
    public float Paved => Line.Number("r", 0);
}

/// <summary>Plan of a castle yard: its radius, the camera, and the positions of everything that stands there.</summary>
public sealed record YardPlan(
    string Name, float Radius, DescriptionLine Camera, YardPlace Soldier, YardPlace? Castle, YardPlace? Statue, YardPlace[] Quests, YardPlace[] Parts)
{
    /// <summary>Positions where the ground is paved.</summary>
    public IEnumerable<YardPlace> Paved => Quests.Append(Soldier).Concat(Statue is null ? [] : [Statue]).Where(place => place.Paved > 0);
}

/// <summary>
/// Colours of ground and landscape in a player's castle yard. They depend on the rank of his account, such as "fox" (guest) or "dragon" (paying
/// player).
/// </summary>
public sealed record YardPalette(
    string Rank, SKColor Grass, SKColor Light, SKColor Shade, SKColor Path, SKColor Flower,
    SKColor[] Sky, SKColor Haze, SKColor Rock, SKColor Wood, SKColor Meadow);

/// <summary>Colours of the painted landscape at a time of day, such as "evening". "Veil" is a tint for rocks, woods and meadows.</summary>
public sealed record YardHour(string Name, SKColor[] Sky, SKColor Sun, SKPoint SunAt, SKColor Haze, SKColor Veil, SKColor CloudLight, SKColor CloudShade);

/// <summary>Plans and colours of all castle yards, as defined in yards.json.</summary>
public sealed class YardPlans
{
    static readonly Lazy<YardPlans> loaded = new(() => new YardPlans(Assets3D.File("Buildings", "yards.json")));

    readonly Dictionary<string, YardPlan> plans = [];
    readonly Dictionary<string, YardPalette> palettes = [];
    readonly Dictionary<string, YardHour> hours = [];

    YardPlans(string file)
    {
        using var json = DataFile.Read(file);
        foreach (var yard in json.RootElement.GetProperty("yards").EnumerateObject()) plans[yard.Name] = Plan(yard.Name, yard.Value);
        foreach (var line in Lines(json.RootElement.GetProperty("palettes"))) palettes[line.Name] = Palette(line);
        foreach (var line in Lines(json.RootElement.GetProperty("hours"))) hours[line.Name] = Hour(line);
    }

    public static YardPlan Plan(string name) => loaded.Value.plans[name];

    /// <summary>
    /// Returns the colours of a castle yard for the rank of its owner's account, such as "fox" (guest) or "dragon" (paying player).
    /// </summary>
    public static YardPalette Palette(string rank) => loaded.Value.palettes.GetValueOrDefault(rank) ?? loaded.Value.palettes["loggedout"];

    /// <summary>
    /// Returns the landscape's colours for a time of day, such as "evening". For "day" it returns null, because then the castle yard's usual colours
    /// apply.
    /// </summary>
    public static YardHour? Hour(string name) => name == "day" ? null : loaded.Value.hours[name];

    static YardPlan Plan(string name, JsonElement yard) => new(name, Line(yard, "stand")!.Number("r", 1), Line(yard, "camera")!,
        new(Line(yard, "soldier")!), Place(yard, "castle"), Place(yard, "statue"), Places(yard, "quests"), Places(yard, "parts"));

    static DescriptionLine? Line(JsonElement yard, string name) => yard.TryGetProperty(name, out var line) ? new(line.GetString()!) : null;
    static YardPlace? Place(JsonElement yard, string name) => Line(yard, name) is { } line ? new(line) : null;
    static YardPlace[] Places(JsonElement yard, string name) =>
        yard.TryGetProperty(name, out var list) ? [.. Lines(list).Select(line => new YardPlace(line))] : [];
    static IEnumerable<DescriptionLine> Lines(JsonElement list) => list.EnumerateArray().Select(line => new DescriptionLine(line.GetString()!));

    static YardPalette Palette(DescriptionLine line)
    {
        return new(line.Name, Colour("grass"), Colour("light"), Colour("shade"), Colour("path"), Colour("flower"),
            Sky(line), Colour("haze"), Colour("rock"), Colour("wood"), Colour("meadow"));
        SKColor Colour(string name) => SKColor.Parse(line.Text(name, ""));
    }

    static YardHour Hour(DescriptionLine line)
    {
        var sunAt = new SKPoint(line.Number("x", .5f), line.Number("y", .5f));
        return new(line.Name, Sky(line), Colour("sun"), sunAt, Colour("haze"), Colour("veil"), Colour("cloud"), Colour("shade"));
        SKColor Colour(string name) => SKColor.Parse(line.Text(name, ""));
    }

    static SKColor[] Sky(DescriptionLine line) => [.. line.Text("sky", "").Split(',').Select(SKColor.Parse)];
}
