using System.Numerics;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>Simulates a cape or a ponytail as a chain of bones that swings behind the body without entering it.</summary>
/// <param name="holder">Bone from which the chain hangs.</param>
/// <param name="first">First bone of the chain.</param>
/// <param name="behind">Distance that the chain keeps behind chest and hips, in metres.</param>
/// <param name="stiff">Strength that pulls the chain back to its rest pose, from 0 (hangs freely) to 1 (rigid).</param>
public sealed class SpringBones(Bone holder, Bone first, int bones, float behind, float stiff)
{
    readonly Vector3[] positions = new Vector3[bones + 1], previousPositions = new Vector3[bones + 1];

    /// <summary>Whether the chain has been put into its first position, from which it can swing.</summary>
    bool isPlaced;

    public void Step(BoneTransforms transforms, float dt)
    {
        Vector3 Rest(int i) => transforms.Transform(holder, i < bones ? Skeleton.Rest[(int)first + i] : Skeleton.End[(int)first + bones - 1]);
        if (!isPlaced)
        {
            for (int i = 0; i <= bones; i++)
                positions[i] = previousPositions[i] = Rest(i);
            isPlaced = true;
        }
        positions[0] = Rest(0);
        var back = Vector3.Transform(-Vector3.UnitZ, transforms.Turn[(int)Bone.Chest]);
        var hipsBack = Vector3.Transform(-Vector3.UnitZ, transforms.Turn[(int)Bone.Hips]);
        for (int i = 1; i <= bones; i++)
        {
            var moved = (positions[i] - previousPositions[i]) * 0.93f;
            previousPositions[i] = positions[i];
            positions[i] += moved + new Vector3(0, -7f, 0) * dt * dt;
            positions[i] = Vector3.Lerp(positions[i], Rest(i), stiff);
        }
        for (int pass = 0; pass < 4; pass++)
            for (int i = 1; i <= bones; i++)
            {
                float length = (Skeleton.End[(int)first + i - 1] - Skeleton.Rest[(int)first + i - 1]).Length();
                positions[i] = positions[i - 1] + Vector3.Normalize(positions[i] - positions[i - 1]) * length;
                Push(transforms.At[(int)Bone.Chest], back);
                Push(transforms.At[(int)Bone.Hips], hipsBack);
                void Push(Vector3 at, Vector3 dir)
                {
                    float inside = behind + 0.02f * i - Vector3.Dot(positions[i] - at, dir);
                    if (inside > 0)
                        positions[i] += dir * inside;
                }
                if (positions[i].Y < 0.03f)
                    positions[i].Y = 0.03f;
            }
        var side = Vector3.Transform(Vector3.UnitX, transforms.Turn[(int)holder]);
        for (int i = 0; i < bones; i++)
        {
            int b = (int)first + i;
            var lean = PoseSolver.RotationTowards(Skeleton.End[b] - Skeleton.Rest[b], Vector3.UnitX);
            transforms.Set((Bone)b, positions[i], PoseSolver.RotationTowards(positions[i + 1] - positions[i], side) * Quaternion.Inverse(lean));
        }
    }
}
