using System.Numerics;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>Position, rotation and scale of every bone in a pose.</summary>
public sealed class BoneTransforms
{
    /// <summary>Position of each bone's start, in metres.</summary>
    public readonly Vector3[] At = new Vector3[Skeleton.Count];

    /// <summary>Rotation of each bone from its rest pose.</summary>
    public readonly Quaternion[] Turn = new Quaternion[Skeleton.Count];

    public readonly float[] Size = new float[Skeleton.Count];

    /// <summary>Returns where a point of the body is when its bone has moved. "rest" is the point's position in the rest pose.</summary>
    public Vector3 Transform(Bone b, Vector3 rest) =>
        At[(int)b] + Vector3.Transform((rest - Skeleton.Rest[(int)b]) * Size[(int)b], Turn[(int)b]);

    internal void Set(Bone b, Vector3 at, Quaternion turn, float size = 1)
    {
        At[(int)b] = at;
        Turn[(int)b] = turn;
        Size[(int)b] = size;
    }
}

/// <summary>Calculates the position of every bone from a soldier's pose, with inverse kinematics for arms and legs.</summary>
public static class PoseSolver
{
    /// <summary>Scales of head and hands. They are larger than in life, so that players recognise them from far away.</summary>
    const float HeadSize = 1.18f, HandSize = 1.25f;

    /// <summary>Distance in metres by which the head is always moved towards the chest, which shortens the neck.</summary>
    const float HeadDrop = 0.04f;

    public static void Solve(SoldierPose pose, BoneTransforms transforms, Weapons armed)
    {
        var whole = Angles.ToQuaternion(pose[Handle.Turn]);
        Vector3 Ground(Vector3 p) => pose[Handle.Root] + Vector3.Transform(p, whole);

        var hips = Skeleton.Rest[(int)Bone.Hips];
        var hipsTurn = whole * Angles.ToQuaternion(pose[Handle.Pelvis]);
        transforms.Set(Bone.Hips, Ground(hips + pose[Handle.Hips]), hipsTurn);
        Follow(Bone.Spine, Bone.Hips, pose[Handle.Chest] * 0.45f);
        Follow(Bone.Chest, Bone.Spine, pose[Handle.Chest] * 0.55f);
        Follow(Bone.Neck, Bone.Chest, pose[Handle.Head] * 0.35f);
        Follow(Bone.Head, Bone.Neck, pose[Handle.Head] * 0.65f, HeadSize);
        transforms.At[(int)Bone.Head] -= Vector3.Transform(new(0, HeadDrop, 0), transforms.Turn[(int)Bone.Neck]);
        void Follow(Bone b, Bone parent, Vector3 deg, float size = 1) =>
            transforms.Set(b, transforms.Transform(parent, Skeleton.Rest[(int)b]), transforms.Turn[(int)parent] * Angles.ToQuaternion(deg), size);

        SolveLeg(transforms, Bone.ThighR, Ground(pose[Handle.FootR]), whole * Angles.ToQuaternion(pose[Handle.ToeR]));
        SolveLeg(transforms, Bone.ThighL, Ground(pose[Handle.FootL]), whole * Angles.ToQuaternion(pose[Handle.ToeL]));
        var fingers = pose[Handle.Fingers];
        // a hand that carries something stays closed
        var right = armed is Weapons.SwordAndShield or Weapons.Flag ? Hand.Fist : (Hand)MathF.Round(fingers.X);
        var left = armed is Weapons.SwordAndShield or Weapons.Bow ? Hand.Fist : (Hand)MathF.Round(fingers.Y);
        var (ahead, behind) = armed switch
        {
            Weapons.SwordAndShield => (0.92f, 0),
            Weapons.Flag => (1.0f, 0.5f),
            _ => (0f, 0f)
        };
        var handR = pose[Handle.HandR];
        var gripR = pose[Handle.GripR];
        var gripL = pose[Handle.GripL];
        float empty = pose[Handle.Empty].X;
        if (armed == Weapons.SwordAndShield)
            gripR = Vector3.Lerp(gripR, BladeDirection(handR, (Hand)fingers.X), empty);
        if (armed is Weapons.SwordAndShield or Weapons.Bow)
            gripL = Vector3.Lerp(gripL, new(0.2f, 1, 0.2f), empty);
        if (armed == Weapons.Flag)
            (handR, gripR) = CarryFlag(handR, gripR, Quaternion.Inverse(transforms.Turn[(int)Bone.Chest]));
        SolveArm(transforms, Bone.UpperArmR, handR, gripR, pose[Handle.ElbowR], right, ahead, behind);
        SolveArm(transforms, Bone.UpperArmL, pose[Handle.HandL], gripL, pose[Handle.ElbowL], left, 0, 0);

        // the string rests on the bow or follows the drawing hand; the arrow points at the bow
        var bowHand = Bone.FistL;
        var grip = transforms.Transform(bowHand, new(0.245f, 0.62f, 0));
        var rest = transforms.Transform(bowHand, Skeleton.Rest[(int)Bone.Nock]);
        var fist = transforms.Transform(Bone.FistR, new(-0.245f, 0.60f, 0.045f));
        float drawn = Math.Clamp(fingers.Z, 0, 1);
        var nock = Vector3.Lerp(rest, fist, drawn);
        var along = RotationTowards(grip - nock, Vector3.Transform(Vector3.UnitX, transforms.Turn[(int)bowHand]));
        transforms.Set(Bone.Nock, nock, along, 0); // scale 0, because the string runs to a single point
        transforms.Set(Bone.Arrow, nock, along, drawn > 0.02f ? 1 : 0);
    }

    /// <summary>Returns the direction of a blade during a gesture: forward if the arm hangs down or points, otherwise up and a little outward.</summary>
    static Vector3 BladeDirection(Vector3 hand, Hand shape)
    {
        if (shape == Hand.Pointing) return new(-0.1f, 0.12f, 1);
        var forward = new Vector3(-0.20f, -0.25f, 0.95f);
        var up = new Vector3(-0.45f - MathF.Max(hand.X + 0.3f, 0), 1, 0.20f);
        return Vector3.Lerp(forward, up, Math.Clamp((hand.Y - 0.72f) / 0.12f, 0, 1));
    }

    /// <summary>Corrects the pose of an arm that carries a flag: the flag stays upright, and the hand stays above the belt.</summary>
    /// <param name="hand">Position of the wrist.</param>
    /// <param name="grip">Direction of the thumb, and so of the flagpole.</param>
    static (Vector3 Hand, Vector3 Grip) CarryFlag(Vector3 hand, Vector3 grip, Quaternion toChest)
    {
        float low = Math.Clamp((0.96f - hand.Y) / 0.2f, 0, 1);
        return (Vector3.Lerp(hand, new(-0.33f, 0.95f, 0.15f), low), Vector3.Transform(Vector3.UnitY, toChest) + NormalizeOr(grip, Vector3.UnitY) * 0.16f);
    }

    /// <summary>Calculates the bones of an arm and its hand.</summary>
    /// <param name="hand">Position of the wrist.</param>
    /// <param name="grip">Direction of the thumb, and so of a weapon in the hand.</param>
    /// <param name="elbow">Direction in which the elbow points.</param>
    /// <param name="ahead">Length of the weapon on the thumb's side of the hand, in metres; 0 for none.</param>
    /// <param name="behind">Length of the weapon on the other side of the hand, in metres; 0 for none.</param>
    static void SolveArm(BoneTransforms transforms, Bone upper, Vector3 hand, Vector3 grip, Vector3 elbow, Hand shape, float ahead, float behind)
    {
        Bone fore = upper + 1;
        var rest = Skeleton.Rest;
        var shoulder = rest[(int)upper];
        // a raised or stretched arm moves its shoulder too
        shoulder += new Vector3(0, 0.055f * Math.Clamp((hand.Y - 1.0f) / 0.45f, 0, 1), 0.035f * Math.Clamp(hand.Z / 0.4f, -1, 1));
        var chestTurn = transforms.Turn[(int)Bone.Chest];
        var from = transforms.Transform(Bone.Chest, shoulder);
        var to = transforms.Transform(Bone.Chest, hand);
        var pole = Vector3.Transform(elbow, chestTurn);
        SolveTwoBones(transforms, upper, fore, from, ref to, pole, -1);

        var thumb = NormalizeOr(Vector3.Transform(grip, chestTurn), Vector3.UnitZ);
        if (ahead > 0)
            thumb = WeaponCollision.Avoid(transforms, to, thumb, ahead);
        if (behind > 0)
            thumb = -WeaponCollision.Avoid(transforms, to, -thumb, behind);
        var reach = Vector3.Transform(-Vector3.UnitY, transforms.Turn[(int)fore]) + 0.3f * Vector3.Transform(Vector3.UnitZ, transforms.Turn[(int)fore]);
        var fingersDown = NormalizeOr(reach - thumb * Vector3.Dot(reach, thumb), -Vector3.UnitY);
        var turn = RotationFromAxes(Vector3.Cross(-fingersDown, thumb), -fingersDown, thumb);
        for (var h = Hand.Fist; h <= Hand.Soft; h++)
            transforms.Set(upper + 2 + (int)h, to, turn, h == shape ? HandSize : 0);
    }

    static void SolveLeg(BoneTransforms transforms, Bone thigh, Vector3 sole, Quaternion footTurn)
    {
        Bone shin = thigh + 1, foot = thigh + 2;
        var rest = Skeleton.Rest;
        var ankle = sole + Vector3.Transform(new(0, rest[(int)foot].Y, 0), footTurn);
        var from = transforms.Transform(Bone.Hips, rest[(int)thigh]);
        var side = MathF.Sign(rest[(int)thigh].X) * 0.25f;
        var pole = Vector3.Transform(Vector3.UnitZ, footTurn) * 0.7f + Vector3.Transform(new(side, 0.1f, 1), transforms.Turn[(int)Bone.Hips]);
        SolveTwoBones(transforms, thigh, shin, from, ref ankle, pole, 1);
        transforms.Set(foot, ankle, footTurn);
    }

    /// <summary>Bends two bones so that they reach from a joint to a target, with the middle joint towards the direction "pole" (inverse kinematics).</summary>
    /// <param name="fold">1 for a knee, -1 for an elbow, which bends the other way.</param>
    static void SolveTwoBones(BoneTransforms transforms, Bone first, Bone second, Vector3 from, ref Vector3 to, Vector3 pole, float fold)
    {
        var rest = Skeleton.Rest;
        var end = Skeleton.End;
        float a = (rest[(int)second] - rest[(int)first]).Length(), b = (end[(int)second] - rest[(int)second]).Length();
        var line = to - from;
        float length = line.Length();
        float most = (a + b) * 0.998f;
        if (length > most)
        {
            to = from + line / length * most;
            line = to - from;
            length = most;
        }
        length = MathF.Max(length, 0.05f);
        var dir = NormalizeOr(line, -Vector3.UnitY);
        var outward = NormalizeOr(pole - dir * Vector3.Dot(pole, dir), Vector3.Normalize(new Vector3(dir.Y, -dir.X, 0.01f)));
        float along = (a * a - b * b + length * length) / (2 * length);
        float height = MathF.Sqrt(MathF.Max(a * a - along * along, 0));
        var middle = from + dir * along + outward * height;
        var side = Vector3.Normalize(Vector3.Cross(dir, outward)) * -fold;
        transforms.Set(first, from, BoneRotation(first, middle - from, side));
        transforms.Set(second, middle, BoneRotation(second, to - middle, side));
    }

    static Quaternion BoneRotation(Bone bone, Vector3 dir, Vector3 side)
    {
        var up = -Vector3.Normalize(dir);
        side = Vector3.Normalize(side - up * Vector3.Dot(side, up));
        var turn = RotationFromAxes(side, up, Vector3.Cross(side, up));
        // resting bones are not quite upright
        var lean = Vector3.Normalize(Skeleton.Rest[(int)bone] - Skeleton.End[(int)bone]);
        return turn * Quaternion.Inverse(RotationTowards(-lean, Vector3.UnitX));
    }

    /// <summary>Returns the rotation that turns "down" into the direction "dir" and keeps the x axis as close to "side" as possible.</summary>
    internal static Quaternion RotationTowards(Vector3 dir, Vector3 side)
    {
        var up = -NormalizeOr(dir, -Vector3.UnitY);
        side = NormalizeOr(side - up * Vector3.Dot(side, up), Vector3.UnitX);
        return RotationFromAxes(side, up, Vector3.Cross(side, up));
    }

    static Vector3 NormalizeOr(Vector3 v, Vector3 otherwise) => v.LengthSquared() < 1e-7f ? otherwise : Vector3.Normalize(v);

    static Quaternion RotationFromAxes(Vector3 x, Vector3 y, Vector3 z) => Quaternion.Normalize(Quaternion.CreateFromRotationMatrix(new(
        x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1)));
}
