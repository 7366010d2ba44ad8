using System.Numerics;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>
/// Controls of the soldiers' rig, which the animations move. Hands are positioned relative to the chest and feet relative to the ground, so that feet
/// stay on the ground in a transition.
/// </summary>
public enum Handle
{
    Root,                   // shift of the whole figure
    Turn,                   // angles of the whole figure
    Hips,                   // shift of the hips
    Pelvis,                 // angles of the hips
    Chest,                  // angles of the chest against the hips
    Head,                   // angles of the head against the chest
    HandR, GripR, ElbowR,   // position of the wrist; direction of the thumb, and so of a blade; direction in which the elbow points
    HandL, GripL, ElbowL,
    FootR, ToeR, FootL, ToeL, // Foot: position of the sole; Toe: angles of the foot
    Fingers,                // x, y: shape of the right and left hand (a value of Hand); z: how far the right hand draws the bow string, 0 to 1
    Empty,                  // x: 1 if GripR and GripL only suit empty hands, so that sword, shield and bow ignore them; otherwise 0
    Face,                   // x: facial expression (a value of Expression)
}

/// <summary>The shapes that a hand can take.</summary>
public enum Hand { Fist, Open, Pointing, Soft }

/// <summary>A soldier's pose: the value of each control of the rig.</summary>
public readonly struct SoldierPose(IReadOnlyList<Vector3> values)
{
    public Vector3 this[Handle handle] => values[(int)handle];
}

/// <summary>Defines how the values of a soldier's pose are mixed between keyframes and between animations.</summary>
public sealed class SoldierRig : Rig
{
    public override IReadOnlyList<string> Handles { get; } = Enum.GetNames<Handle>();

    /// <summary>Interpolates a value between two keyframes or animations. Facial expressions and hand shapes can't be mixed, so they change at once.</summary>
    /// <param name="handle">Number of the control (see <see cref="Handle"/>) to which the value belongs.</param>
    /// <param name="amount">0 for the first value, 1 for the second.</param>
    public override Vector3 Mix(int handle, Vector3 a, Vector3 b, float amount, Blend blend)
    {
        var nearer = amount < .5f ? a : b;
        return (Handle)handle switch
        {
            Handle.Face => blend == Blend.Fade ? nearer : a,
            Handle.Fingers => nearer with { Z = a.Z + (b.Z - a.Z) * amount },
            Handle.FootL or Handle.FootR when blend != Blend.Gliding => StepFoot(a, b, amount),
            _ => Vector3.Lerp(a, b, amount),
        };
    }

    /// <summary>Removes full turns of 360° from the old pose, so that the soldier doesn't spin back during the transition.</summary>
    public override void PrepareTransition(Vector3[] pose, Clip next)
    {
        ref var turn = ref pose[(int)Handle.Turn];
        turn.Y -= 360 * MathF.Round((turn.Y - next.Stance[(int)Handle.Turn].Y) / 360);
    }

    /// <summary>
    /// Returns a foot's position during a step from a to b, at t from 0 (start) to 1 (end). The foot is lifted on the way if a and b are on the
    /// ground.
    /// </summary>
    static Vector3 StepFoot(Vector3 a, Vector3 b, float t)
    {
        float way = new Vector2(b.X - a.X, b.Z - a.Z).Length(), flat = 1 - Math.Clamp(MathF.Max(a.Y, b.Y) / .04f, 0, 1);
        return Vector3.Lerp(a, b, t) + new Vector3(0, MathF.Min(way * .4f, .07f) * flat * (1 - MathF.Pow(2 * t - 1, 4)), 0);
    }
}
