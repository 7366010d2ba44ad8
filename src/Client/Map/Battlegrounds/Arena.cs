using System.Numerics;
using System.Text.Json;

namespace Vexillora.Client.Map.Battlegrounds;

/// <summary>Positions of fighters and cameras on one battleground, read from battlegrounds.json.</summary>
sealed class Arena
{
    static readonly Lazy<Dictionary<string, Arena>> Read = new(() => Load<Dictionary<string, Arena>>("battlegrounds.json"));

    public static IReadOnlyDictionary<string, Arena> All => Read.Value;

    /// <summary>Name of the landscape, an entry in lands.json.</summary>
    public string Land { get; init; } = "";

    /// <summary>Name of the lighting; empty if it changes in the course of the match.</summary>
    public string Lighting { get; init; } = "";

    /// <summary>Whether the soldiers on the right are mirrored, so that all archers turn their chests to the middle.</summary>
    public bool Mirrored { get; init; }

    // Positions as x, z and rotation in degrees: where players wait and fight (Slots, Meet), and skeletons in coop matches (Foes, FoesMeet).
    public float[][] Slots { get; init; } = [];
    public float[][] Meet { get; init; } = [];
    public float[][] Foes { get; init; } = [];
    public float[][] FoesMeet { get; init; } = [];

    /// <summary>Position (x, z), rotation and size of the wooden sign that shows what the players fight for.</summary>
    public float[] Sign { get; init; } = [];

    /// <summary>Height of the stone platform for the dark lord, the opponent in coop matches; 0 if there is none.</summary>
    public float Dais { get; init; }

    // Camera views while players answer, and while they fight: position, point to look at, and vertical field of view in degrees.
    public float[] Wait { get; init; } = [];
    public float[] Fight { get; init; } = [];

    public static T Load<T>(string file) => JsonSerializer.Deserialize<T>(File.ReadAllText(Assets3D.File("Battlegrounds", file)),
        new JsonSerializerOptions { PropertyNameCaseInsensitive = true, ReadCommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true, UnmappedMemberHandling = System.Text.Json.Serialization.JsonUnmappedMemberHandling.Disallow })!;

    /// <summary>
    /// Converts a camera view from battlegrounds.json, which contains a point to look at, to a position, a rotation and a vertical field of view in
    /// degrees.
    /// </summary>
    public static (Vector3 Place, Quaternion Turn, float Angle) ToCamera(float[] view)
    {
        Vector3 from = new(view[0], view[1], view[2]), to = new(view[3], view[4], view[5]);
        Matrix4x4.Invert(Matrix4x4.CreateLookAt(from, to, Vector3.UnitY), out var place);
        return (from, Quaternion.CreateFromRotationMatrix(place), view[6]);
    }
}
