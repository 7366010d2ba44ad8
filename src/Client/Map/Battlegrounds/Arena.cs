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

    /// <summary>Name of the lighting in lightings.json, such as "gloom"; empty if the time of day changes in the course of the match.</summary>
    public string Lighting { get; init; } = "";

    /// <summary>Whether the soldiers on the right are mirrored, so that all archers turn their chests to the middle.</summary>
    public bool Mirrored { get; init; }

    /// <summary>Where each player's soldier waits: x, z, and rotation in degrees.</summary>
    public float[][] Slots { get; init; } = [];
    /// <summary>Where each player's soldier fights: x, z, and rotation in degrees.</summary>
    public float[][] Meet { get; init; } = [];
    /// <summary>Where the enemy soldiers of coop matches (skeletons) wait: x, z, and rotation in degrees.</summary>
    public float[][] Foes { get; init; } = [];
    /// <summary>Where the enemy soldiers of coop matches (skeletons) fight: x, z, and rotation in degrees.</summary>
    public float[][] FoesMeet { get; init; } = [];

    /// <summary>Position (x, z), rotation and size of the wooden sign that shows how many points the contested area is worth.</summary>
    public float[] Sign { get; init; } = [];

    /// <summary>Height of the stone platform for the dark lord, the opponent in coop matches; 0 if there is none.</summary>
    public float Dais { get; init; }

    /// <summary>Camera view while players answer: position, point to look at, and vertical field of view in degrees.</summary>
    public float[] Wait { get; init; } = [];
    /// <summary>Camera view while the result of a question is shown: position, point to look at, and vertical field of view in degrees.</summary>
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
