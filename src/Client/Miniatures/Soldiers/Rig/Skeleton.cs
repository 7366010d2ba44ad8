using System.Numerics;

namespace Vexillora.Client.Miniatures.Soldiers;

public enum Bone
{
    Hips, Spine, Chest, Neck, Head,
    UpperArmL, ForearmL, FistL, OpenHandL, PointingHandL, SoftHandL, ThighL, ShinL, FootL,
    UpperArmR, ForearmR, FistR, OpenHandR, PointingHandR, SoftHandR, ThighR, ShinR, FootR,
    Cape1, Cape2, Cape3, Tail1, Tail2, Nock, Arrow,
}

/// <summary>The skeleton of all soldiers at rest: upright with hanging arms, facing +z, its left side at +x. All bones have the same axes there.</summary>
public static class Skeleton
{
    public const int Count = (int)Bone.Arrow + 1;

    /// <summary>Start of each bone in the rest pose, in metres.</summary>
    public static readonly Vector3[] Rest = new Vector3[Count];

    /// <summary>End of each bone in the rest pose, in metres.</summary>
    public static readonly Vector3[] End = new Vector3[Count];

    static Skeleton()
    {
        Set(Bone.Hips, 0, 0.70f, 0, 0, 0.80f, 0);
        Set(Bone.Spine, 0, 0.80f, 0, 0, 0.94f, 0);
        Set(Bone.Chest, 0, 0.94f, 0, 0, 1.17f, 0);
        Set(Bone.Neck, 0, 1.18f, -0.01f, 0, 1.26f, 0);
        Set(Bone.Head, 0, 1.27f, 0, 0, 1.62f, 0);
        SetPair(Bone.UpperArmL, 0.205f, 1.125f, 0, 0.225f, 0.895f, 0);
        SetPair(Bone.ForearmL, 0.225f, 0.895f, 0, 0.240f, 0.690f, 0);
        for (var hand = Bone.FistL; hand <= Bone.SoftHandL; hand++)
            SetPair(hand, 0.240f, 0.690f, 0, 0.245f, 0.60f, 0);
        SetPair(Bone.ThighL, 0.092f, 0.68f, 0, 0.100f, 0.385f, 0);
        SetPair(Bone.ShinL, 0.100f, 0.385f, 0, 0.105f, 0.09f, 0);
        SetPair(Bone.FootL, 0.105f, 0.09f, 0, 0.110f, 0.03f, 0.16f);
        Set(Bone.Cape1, 0, 1.15f, -0.135f, 0, 0.84f, -0.19f);
        Set(Bone.Cape2, 0, 0.84f, -0.19f, 0, 0.50f, -0.235f);
        Set(Bone.Cape3, 0, 0.50f, -0.235f, 0, 0.14f, -0.27f);
        Set(Bone.Tail1, 0, 1.62f, -0.20f, 0, 1.42f, -0.27f);
        Set(Bone.Tail2, 0, 1.42f, -0.27f, 0, 1.18f, -0.28f);
        Set(Bone.Nock, 0.245f, 0.80f, 0, 0.245f, 0.62f, 0);
        Set(Bone.Arrow, 0.245f, 0.80f, 0, 0.245f, 0.62f, 0);
    }

    public static Bone MirroredBone(Bone b) => b switch
    {
        >= Bone.UpperArmL and <= Bone.FootL => b + (Bone.UpperArmR - Bone.UpperArmL),
        _ => b,
    };

    /// <summary>Sets where a bone starts (x, y, z) and ends (ex, ey, ez) in the rest pose, in metres.</summary>
    static void Set(Bone b, float x, float y, float z, float ex, float ey, float ez)
    {
        Rest[(int)b] = new(x, y, z);
        End[(int)b] = new(ex, ey, ez);
    }

    /// <summary>Sets the start and end of a bone of the left side, and mirrors them for the same bone of the right side.</summary>
    static void SetPair(Bone b, float x, float y, float z, float ex, float ey, float ez)
    {
        Set(b, x, y, z, ex, ey, ez);
        Set(MirroredBone(b), -x, y, z, -ex, ey, ez);
    }
}
