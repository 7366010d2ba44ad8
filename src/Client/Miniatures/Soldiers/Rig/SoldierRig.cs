using System.Numerics;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>
/// What the animations of a soldier move. Hands are placed in the space of the chest, feet on the ground, so that a
/// half-faded pose still has its feet planted and its hands on the path.
/// </summary>
public enum Handle
{
    Root,                   // shift of the whole figure
    Turn,                   // angles of the whole figure
    Hips,                   // shift of the hips
    Pelvis,                 // angles of the hips
    Chest,                  // angles of the chest against the hips
    Head,                   // angles of the head against the chest
    HandR, GripR, ElbowR,   // wrist, direction of the thumb (and so of a blade), where the elbow points
    HandL, GripL, ElbowL,
    FootR, ToeR, FootL, ToeL, // sole, angles of the foot
    Fingers,                // x, y: shape of the right, left hand; z: bow string drawn to the right hand
    Empty,                  // x: 1 when the grips are meant for empty hands; a weapon is then held in its own way
    Face,                   // x: expression
}

/// <summary>The shapes that a hand can take.</summary>
public enum Hand { Fist, Open, Pointing, Soft }

/// <summary>A pose, read by the names of the handles.</summary>
public readonly struct SoldierPose(IReadOnlyList<Vector3> values)
{
    public Vector3 this[Handle handle] => values[(int)handle];
}

public sealed class SoldierRig : Rig
{
    public override IReadOnlyList<string> Handles { get; } = Enum.GetNames<Handle>();

    /// <summary>Faces change with their key, or half-way between two clips, like hands; all else glides.</summary>
    public override Vector3 Mix(int handle, Vector3 a, Vector3 b, float amount, Blend blend)
    {
        var nearer = amount < .5f ? a : b;
        return (Handle)handle switch
        {
            Handle.Face => blend == Blend.Fade ? nearer : a,
            Handle.Fingers => nearer with { Z = a.Z + (b.Z - a.Z) * amount },
            Handle.FootL or Handle.FootR when blend != Blend.Gliding => Step(a, b, amount),
            _ => Vector3.Lerp(a, b, amount),
        };
    }

    /// <summary>Whole turns do not unwind while fading.</summary>
    public override void Leave(Vector3[] pose, Clip next)
    {
        ref var turn = ref pose[(int)Handle.Turn];
        turn.Y -= 360 * MathF.Round((turn.Y - next.Stance[(int)Handle.Turn].Y) / 360);
    }

    /// <summary>A foot on the ground is lifted to get elsewhere.</summary>
    static Vector3 Step(Vector3 a, Vector3 b, float t)
    {
        float way = new Vector2(b.X - a.X, b.Z - a.Z).Length(), flat = 1 - Math.Clamp(MathF.Max(a.Y, b.Y) / .04f, 0, 1);
        return Vector3.Lerp(a, b, t) + new Vector3(0, MathF.Min(way * .4f, .07f) * flat * (1 - MathF.Pow(2 * t - 1, 4)), 0);
    }
}
