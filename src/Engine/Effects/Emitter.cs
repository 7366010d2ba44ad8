using System.Globalization;
using System.Numerics;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Vexillora.Engine;

/// <summary>
/// Settings of a particle source, as read from JSON. Times are in seconds, lengths in metres (most 3D scenes) or layout units (user interface).
/// </summary>
public sealed class Emitter
{
    public string Sprite { get; init; } = "glow";
    public string Icon { get; init; } = "";               // icon instead of the sprite, for the user interface only

    // how many
    public int Count { get; init; }                       // number of particles that appear at the same time
    public float Rate { get; init; }                      // particles per second, if Count is 0
    public float For { get; init; }                       // seconds for which the rate lasts; 0 for endless
    public float After { get; init; }                     // delay before the first particle

    // where they appear
    public float[] Area { get; init; } = [0, 0, 0];       // greatest distance from the source in each direction
    public float[] Share { get; init; } = [0, 1];         // section of the effect's line (such as a blade) where particles appear, from 0 to 1
    public float Round { get; init; }                     // radius of a horizontal circle around the line, on which they appear

    // how they move
    public float[] Aim { get; init; } = [0, 1, 0];        // main direction
    public float Spread { get; init; } = 180;             // greatest angle to the main direction, in degrees
    public float[] Speed { get; init; } = [0, 0];         // least and greatest initial speed, in metres per second
    public float[] Life { get; init; } = [1, 1];          // least and greatest lifetime of a particle, in seconds
    public float Gravity { get; init; }                   // acceleration upwards; negative for falling
    public float Drag { get; init; }                      // how quickly particles lose their speed
    public float[] Wind { get; init; } = [0, 0, 0];       // constant acceleration in each direction
    public float Sway { get; init; }                      // strength of a random movement to and fro
    public float Orbit { get; init; }                     // turns per second around the vertical axis through the source
    public float Hold { get; init; }                      // how far particles follow a moving source, from 0 to 1
    public float Floor { get; init; } = -100;             // height in the world at which particles land

    // how they look
    public float[] Size { get; init; } = [.1f, .1f];      // at the start and at the end
    public string[] Colours { get; init; } = ["#ffffff"]; // "#rrggbbaa", from the start to the end
    public string[] Mix { get; init; } = [];              // colours of which each particle takes one at random
    public float Add { get; init; }                       // 1 adds light, 0 covers the background
    public float Stretch { get; init; }                   // metres of length added per m/s of speed
    public float Spin { get; init; }                      // turns per second, at most
    public bool Flutter { get; init; }                    // turns over while falling, like paper
    public bool Flat { get; init; }                       // lies on the ground
    public bool Along { get; init; }                      // one long strip on the effect's line, such as a blade
    public bool Lit { get; init; }                        // lit by the scene, like dust

    internal Vector4[] LifeColours { get; private set; } = [];
    internal Vector4[] MixColours { get; private set; } = [];
    internal (Vector2 Corner, Vector2 Size) SpriteArea { get; private set; }

    /// <summary>Loads a JSON file of effects by name, each with a list of emitters. Unknown properties are an error.</summary>
    public static Dictionary<string, Emitter[]> LoadAll(string file)
    {
        var options = new JsonSerializerOptions
        {
            PropertyNameCaseInsensitive = true,
            ReadCommentHandling = JsonCommentHandling.Skip,
            AllowTrailingCommas = true,
            UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        };
        try
        {
            var effects = JsonSerializer.Deserialize<Dictionary<string, Emitter[]>>(File.ReadAllText(file), options)!;
            foreach (var emitter in effects.Values.SelectMany(e => e)) emitter.Prepare();
            return effects;
        }
        catch (JsonException e)
        {
            throw DataFile.CreateSyntaxError(file, e);
        }
    }

    void Prepare()
    {
        SpriteArea = SpriteSheet.Find(Sprite);
        LifeColours = [.. Colours.Select(Colour)];
        MixColours = [.. Mix.Select(Colour)];
    }

    static Vector4 Colour(string hex)
    {
        var v = uint.Parse(hex.AsSpan(1), NumberStyles.HexNumber);
        if (hex.Length == 7) v = v << 8 | 255;
        return new Vector4(v >> 24, v >> 16 & 255, v >> 8 & 255, v & 255) / 255;
    }
}
