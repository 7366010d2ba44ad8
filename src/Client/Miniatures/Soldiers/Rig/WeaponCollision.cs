using System.Numerics;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>Keeps a weapon from cutting through the body of the soldier who holds it.</summary>
static class WeaponCollision
{
    /// <summary>Returns the direction in which the weapon must point so that it doesn't touch the body. "along" is its current direction.</summary>
    public static Vector3 Avoid(BoneTransforms transforms, Vector3 hand, Vector3 along, float length)
    {
        Vector3 At(Bone b, float x, float y) => transforms.Transform(b, new(x, y, 0));
        ReadOnlySpan<(Vector3 A, Vector3 B, float Thick)> body =
        [
            (At(Bone.Head, 0, 1.42f), At(Bone.Head, 0, 1.60f), 0.275f),
            (At(Bone.Hips, 0, 0.74f), At(Bone.Chest, 0, 1.10f), 0.205f),
            (At(Bone.ThighL, 0.092f, 0.66f), At(Bone.ShinL, 0.1f, 0.385f), 0.115f), (At(Bone.ShinL, 0.1f, 0.385f), At(Bone.FootL, 0.105f, 0.07f), 0.095f),
            (At(Bone.ThighR, -0.092f, 0.66f), At(Bone.ShinR, -0.1f, 0.385f), 0.115f), (At(Bone.ShinR, -0.1f, 0.385f), At(Bone.FootR, -0.105f, 0.07f), 0.095f),
        ];
        for (int pass = 0; pass < 5; pass++)
        {
            foreach (var (a, b, thickness) in body)
            {
                var (onBlade, onBody) = Nearest(hand, hand + along * length, a, b);
                float reach = (onBlade - hand).Length(), gap = (onBlade - onBody).Length();
                if (gap >= thickness || reach < 0.1f || gap < 1e-4f) continue;
                along = Vector3.Normalize(along + (onBlade - onBody) / gap * ((thickness - gap) / reach));
            }
            float low = 0.03f - (hand.Y + along.Y * length);
            if (low > 0)
                along = Vector3.Normalize(along + new Vector3(0, low / length, 0));
        }
        return along;
    }

    /// <summary>Returns the points at which two line segments are nearest to each other. One reaches from p to q, the other from a to b.</summary>
    static (Vector3, Vector3) Nearest(Vector3 p, Vector3 q, Vector3 a, Vector3 b)
    {
        Vector3 d = q - p, e = b - a, r = p - a;
        float dd = d.LengthSquared(), ee = e.LengthSquared(), de = Vector3.Dot(d, e), dr = Vector3.Dot(d, r), er = Vector3.Dot(e, r);
        float bottom = dd * ee - de * de, s = bottom > 1e-6f ? Math.Clamp((de * er - dr * ee) / bottom, 0, 1) : 0;
        float t = Math.Clamp((de * s + er) / ee, 0, 1);
        s = Math.Clamp((de * t - dr) / dd, 0, 1);
        return (p + d * s, a + e * t);
    }
}
