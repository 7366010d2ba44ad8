using System.Numerics;
using Vexillora.Client.Map.Battlegrounds.Scenery;

namespace Vexillora.Client.Map.Battlegrounds;

/// <summary>Archery target for questions with a number to guess. It calculates where an arrow hits.</summary>
public sealed class ArcheryTarget : Component
{
    /// <summary>Radius of the target, in metres.</summary>
    public const float Radius = 1.25f;

    /// <summary>Degrees by which the target leans back.</summary>
    const float Lean = 9;

    static readonly Vector3 Middle = new(0, 1.48f, -8.6f);

    /// <summary>
    /// Points where arrows can hit the target, by accuracy of the guess and side: "P_99_75_LEFT" contains those on the left for guesses that are 75
    /// to 99 % accurate. Each point is a distance from the centre (1 at the edge) and an angle in degrees.
    /// </summary>
    static readonly Lazy<Dictionary<string, float[][]>> Points = new(() => Arena.Load<Dictionary<string, float[][]>>("target.json"));

    /// <summary>Creates the target's painted front. Its straw body and legs are part of the landscape.</summary>
    public static Node3D Make()
    {
        var target = new Node3D("ArcheryTarget") { Position = Middle, Rotation = Angles.ToQuaternion(new(-Lean, 0, 0)) };
        target.Add(new Node3D("ArcheryTargetOrigo") { Position = new(0, 0, .16f) });
        target.Add(TargetPainter.CreateBoard(Radius));
        target.Add<ArcheryTarget>();
        return target;
    }

    /// <summary>
    /// Returns the point in the world where an arrow hits the target. The better the guess ("percent"), the closer to the centre.
    /// "position" is the side for this player's arrows: "left", "middle" or "right".
    /// </summary>
    public Vector3 GetTarget(int percent, string position)
    {
        var band = percent switch { >= 100 => "P_100", >= 75 => "P_99_75", >= 50 => "P_74_50", >= 25 => "P_49_25", >= 1 => "P_24_0", _ => "P_Zero" };
        if (position is not ("left" or "middle" or "right")) return ToWorld(Points.Value["P_100"][0]);
        var list = Points.Value[$"{band}_{position.ToUpperInvariant()}"];
        return ToWorld(list[Random.Shared.Next(Math.Max(1, list.Length - 1))]);
    }

    /// <summary>
    /// Converts a point on the target to a position in the world. "point" contains its distance from the centre (1 at the edge) and its angle in
    /// degrees.
    /// </summary>
    Vector3 ToWorld(float[] point)
    {
        var (sin, cos) = MathF.SinCos(point[1] * MathF.PI / 180);
        return ((Node3D)Node).ToWorld(new(point[0] * Radius * cos, point[0] * Radius * sin, .16f));
    }
}
