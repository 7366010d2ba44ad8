using System.Globalization;
using System.Numerics;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Vexillora.Engine;

/// <summary>
/// One source of particles as read from the data. Every pair is "at birth" and "at death", or "least" and "most"; lengths
/// in metres, times in seconds.
/// </summary>
public sealed class Emitter
{
    public string Sprite { get; init; } = "glow";
    public string Icon { get; init; } = "";               // or a sign of the icon set, on the interface only

    // how many
    public int Count { get; init; }                       // all at once
    public float Rate { get; init; }                      // or so many a second
    public float For { get; init; }                       // how long a rate lasts; 0 without end
    public float After { get; init; }                     // waits before it begins

    // where they are born
    public float[] Area { get; init; } = [0, 0, 0];
    public float[] Share { get; init; } = [0, 1];         // part of the source's path
    public float Round { get; init; }                     // or on a circle of this radius

    // how they move
    public float[] Aim { get; init; } = [0, 1, 0];
    public float Spread { get; init; } = 180;
    public float[] Speed { get; init; } = [0, 0];
    public float[] Life { get; init; } = [1, 1];
    public float Gravity { get; init; }
    public float Drag { get; init; }
    public float[] Wind { get; init; } = [0, 0, 0];
    public float Sway { get; init; }
    public float Orbit { get; init; }                     // turns a second around the upright through the source
    public float Hold { get; init; }                      // how much of its source's own way a particle goes along
    public float Floor { get; init; } = -100;             // height at which it comes to rest

    // how they look
    public float[] Size { get; init; } = [.1f, .1f];
    public string[] Colours { get; init; } = ["#ffffff"]; // "#rrggbbaa" along the life
    public string[] Mix { get; init; } = [];              // or one of these for each particle
    public float Add { get; init; }                       // 1 shines, 0 covers
    public float Stretch { get; init; }                   // length gained by speed
    public float Spin { get; init; }                      // turns a second
    public bool Flutter { get; init; }                    // thin sheets that turn over
    public bool Flat { get; init; }                       // lies on the ground
    public bool Along { get; init; }                      // as long as the blade it sits on
    public bool Lit { get; init; }                        // takes the light of the place, as dust does

    internal Vector4[] LifeColours { get; private set; } = [];
    internal Vector4[] MixColours { get; private set; } = [];
    internal (Vector2 Corner, Vector2 Size) Place { get; private set; }

    /// <summary>Reads effects by name, each a list of emitters. An unknown word is an error.</summary>
    public static Dictionary<string, Emitter[]> LoadAll(string file)
    {
        var form = new JsonSerializerOptions
        {
            PropertyNameCaseInsensitive = true,
            ReadCommentHandling = JsonCommentHandling.Skip,
            AllowTrailingCommas = true,
            UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        };
        try
        {
            var book = JsonSerializer.Deserialize<Dictionary<string, Emitter[]>>(File.ReadAllText(file), form)!;
            foreach (var emitter in book.Values.SelectMany(e => e)) emitter.Prepare();
            return book;
        }
        catch (JsonException e)
        {
            throw DataFile.Fault(file, e);
        }
    }

    void Prepare()
    {
        Place = SpriteSheet.Find(Sprite);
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
