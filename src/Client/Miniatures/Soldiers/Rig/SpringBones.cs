using System.Numerics;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>Simulates a cape or a ponytail as a chain of bones that swings behind the body without entering it.</summary>
public sealed class SpringBones(Bone holder, Bone first, int bones, float behind, float stiff)
{
    readonly Vector3[] now = new Vector3[bones + 1], before = new Vector3[bones + 1];
    bool placed;

    public void Step(BoneTransforms places, float dt)
    {
        Vector3 Rest(int i) => places.Transform(holder, i < bones ? Skeleton.Rest[(int)first + i] : Skeleton.End[(int)first + bones - 1]);
        if (!placed)
        {
            for (int i = 0; i <= bones; i++)
                now[i] = before[i] = Rest(i);
            placed = true;
        }
        now[0] = Rest(0);
        var back = Vector3.Transform(-Vector3.UnitZ, places.Turn[(int)Bone.Chest]);
        var hipsBack = Vector3.Transform(-Vector3.UnitZ, places.Turn[(int)Bone.Hips]);
        for (int i = 1; i <= bones; i++)
        {
            var moved = (now[i] - before[i]) * 0.93f;
            before[i] = now[i];
            now[i] += moved + new Vector3(0, -7f, 0) * dt * dt;
            now[i] = Vector3.Lerp(now[i], Rest(i), stiff);
        }
        for (int pass = 0; pass < 4; pass++)
            for (int i = 1; i <= bones; i++)
            {
                float length = (Skeleton.End[(int)first + i - 1] - Skeleton.Rest[(int)first + i - 1]).Length();
                now[i] = now[i - 1] + Vector3.Normalize(now[i] - now[i - 1]) * length;
                Push(places.At[(int)Bone.Chest], back);
                Push(places.At[(int)Bone.Hips], hipsBack);
                void Push(Vector3 at, Vector3 dir)
                {
                    float inside = behind + 0.02f * i - Vector3.Dot(now[i] - at, dir);
                    if (inside > 0)
                        now[i] += dir * inside;
                }
                if (now[i].Y < 0.03f)
                    now[i].Y = 0.03f;
            }
        var side = Vector3.Transform(Vector3.UnitX, places.Turn[(int)holder]);
        for (int i = 0; i < bones; i++)
        {
            int b = (int)first + i;
            var lean = PoseSolver.Frame(Skeleton.End[b] - Skeleton.Rest[b], Vector3.UnitX);
            places.Set((Bone)b, now[i], PoseSolver.Frame(now[i + 1] - now[i], side) * Quaternion.Inverse(lean));
        }
    }
}
