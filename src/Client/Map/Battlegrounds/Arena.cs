using System.Numerics;
using System.Text.Json;

namespace Vexillora.Client.Map.Battlegrounds;

/// <summary>Where fighters stand and cameras look on one battleground, as read from the data.</summary>
sealed class Arena
{
    static readonly Lazy<Dictionary<string, Arena>> Read = new(() => Load<Dictionary<string, Arena>>("battlegrounds.json"));

    public static IReadOnlyDictionary<string, Arena> All => Read.Value;

    public string Land { get; init; } = "";

    /// <summary>The light of this place, whatever the hour; none for those that follow the war.</summary>
    public string Mood { get; init; } = "";

    public bool Mirrored { get; init; }

    // places are x, z and the turn in degrees
    public float[][] Slots { get; init; } = [];
    public float[][] Meet { get; init; } = [];
    public float[][] Foes { get; init; } = [];
    public float[][] FoesMeet { get; init; } = [];

    /// <summary>x, z, turn and size of the board that tells the stake.</summary>
    public float[] Sign { get; init; } = [];

    /// <summary>Height of the stone on which the third soldier stands.</summary>
    public float Dais { get; init; }

    // from, to, opening
    public float[] Wait { get; init; } = [];
    public float[] Fight { get; init; } = [];

    public static T Load<T>(string file) => JsonSerializer.Deserialize<T>(File.ReadAllText(Assets3D.File("Battlegrounds", file)),
        new JsonSerializerOptions { PropertyNameCaseInsensitive = true, ReadCommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true, UnmappedMemberHandling = System.Text.Json.Serialization.JsonUnmappedMemberHandling.Disallow })!;

    /// <summary>Puts a camera of the arena's own space where a view says.</summary>
    public static (Vector3 Place, Quaternion Turn, float Angle) Look(float[] view)
    {
        Vector3 from = new(view[0], view[1], view[2]), to = new(view[3], view[4], view[5]);
        Matrix4x4.Invert(Matrix4x4.CreateLookAt(from, to, Vector3.UnitY), out var place);
        return (from, Quaternion.CreateFromRotationMatrix(place), view[6]);
    }
}
