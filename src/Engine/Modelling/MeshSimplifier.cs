using System.Numerics;

namespace Vexillora.Engine.Modelling;

/// <summary>
/// Simplifies a mesh where its surface is smooth. It collapses the edge with the lowest quadric error first, as long as the shape hardly changes.
/// </summary>
public static class MeshSimplifier
{
    readonly record struct Quadric(double A, double B, double C, double D, double E, double F, double G, double H, double I, double J)
    {
        public static Quadric Plane(Vector3 n, double d) => new(
            n.X * n.X, n.X * n.Y, n.X * n.Z, n.X * d,
            n.Y * n.Y, n.Y * n.Z, n.Y * d,
            n.Z * n.Z, n.Z * d,
            d * d);

        public static Quadric operator +(Quadric p, Quadric q) => new(
            p.A + q.A, p.B + q.B, p.C + q.C, p.D + q.D,
            p.E + q.E, p.F + q.F, p.G + q.G,
            p.H + q.H, p.I + q.I,
            p.J + q.J);

        public double At(Vector3 v) =>
            A * v.X * v.X + 2 * B * v.X * v.Y + 2 * C * v.X * v.Z + 2 * D * v.X
            + E * v.Y * v.Y + 2 * F * v.Y * v.Z + 2 * G * v.Y
            + H * v.Z * v.Z + 2 * I * v.Z
            + J;
    }

    public static (List<Vector3>, List<int>) Simplify(List<Vector3> points, List<int> triangles, float error, float longest)
    {
        int n = points.Count, faces = triangles.Count / 3;
        var at = points.ToArray();
        var tri = triangles.ToArray();
        var dead = new bool[faces];
        var version = new int[n];
        var quadrics = new Quadric[n];
        var around = new List<int>[n];
        for (int i = 0; i < n; i++)
            around[i] = new(8);
        Vector3 Normal(int a, int b, int c) => Vector3.Cross(at[b] - at[a], at[c] - at[a]);
        for (int f = 0; f < faces; f++)
        {
            int a = tri[f * 3], b = tri[f * 3 + 1], c = tri[f * 3 + 2];
            var normal = Normal(a, b, c);
            around[a].Add(f);
            around[b].Add(f);
            around[c].Add(f);
            if (normal.LengthSquared() < 1e-20f) continue;
            normal = Vector3.Normalize(normal);
            var q = Quadric.Plane(normal, -Vector3.Dot(normal, at[a]));
            quadrics[a] += q;
            quadrics[b] += q;
            quadrics[c] += q;
        }
        double limit = (double)error * error;
        var queue = new PriorityQueue<(int A, int B, int Va, int Vb), double>();
        void Offer(int a, int b)
        {
            float length = (at[a] - at[b]).Length();
            if (length > longest) return;
            var q = quadrics[a] + quadrics[b];
            double cost = q.At((at[a] + at[b]) * 0.5f) + limit * 0.02 * length / longest;
            if (cost < limit)
                queue.Enqueue((a, b, version[a], version[b]), cost);
        }
        for (int f = 0; f < faces; f++)
            for (int e = 0; e < 3; e++)
            {
                int a = tri[f * 3 + e], b = tri[f * 3 + (e + 1) % 3];
                if (a < b)
                    Offer(a, b);
            }

        var ringA = new HashSet<int>();
        var shared = new HashSet<int>();
        while (queue.TryDequeue(out var edge, out _))
        {
            var (a, b, va, vb) = edge;
            if (version[a] != va || version[b] != vb) continue;
            var middle = (at[a] + at[b]) * 0.5f;
            // an edge may only collapse if exactly two triangles vanish and none flips
            ringA.Clear();
            shared.Clear();
            foreach (int f in around[a])
                if (!dead[f])
                    for (int e = 0; e < 3; e++)
                        ringA.Add(tri[f * 3 + e]);
            foreach (int f in around[b])
                if (!dead[f])
                    for (int e = 0; e < 3; e++)
                        if (ringA.Contains(tri[f * 3 + e]))
                            shared.Add(tri[f * 3 + e]);
            if (shared.Count != 4 || Turns(a, b, middle) || Turns(b, a, middle)) continue;
            at[a] = middle;
            quadrics[a] += quadrics[b];
            version[a]++;
            version[b] = int.MaxValue;
            foreach (int f in around[b])
            {
                if (dead[f]) continue;
                bool both = false;
                for (int e = 0; e < 3; e++)
                    both |= tri[f * 3 + e] == a;
                if (both)
                {
                    dead[f] = true;
                    continue;
                }
                for (int e = 0; e < 3; e++)
                    if (tri[f * 3 + e] == b)
                        tri[f * 3 + e] = a;
                around[a].Add(f);
            }
            around[a].RemoveAll(f => dead[f]);
            ringA.Clear();
            foreach (int f in around[a])
                for (int e = 0; e < 3; e++)
                    ringA.Add(tri[f * 3 + e]);
            foreach (int other in ringA)
                if (other != a)
                    Offer(Math.Min(a, other), Math.Max(a, other));
        }

        bool Turns(int moved, int gone, Vector3 to)
        {
            foreach (int f in around[moved])
            {
                if (dead[f]) continue;
                int a = tri[f * 3], b = tri[f * 3 + 1], c = tri[f * 3 + 2];
                if (a == gone || b == gone || c == gone) continue;
                var before = Normal(a, b, c);
                Vector3 newA = a == moved ? to : at[a], newB = b == moved ? to : at[b], newC = c == moved ? to : at[c];
                var after = Vector3.Cross(newB - newA, newC - newA);
                if (Vector3.Dot(before, after) < 0.55f * before.Length() * after.Length()) return true;
            }
            return false;
        }

        var index = new int[n];
        Array.Fill(index, -1);
        var keep = new List<Vector3>();
        var left = new List<int>();
        for (int f = 0; f < faces; f++)
        {
            if (dead[f]) continue;
            for (int e = 0; e < 3; e++)
            {
                int v = tri[f * 3 + e];
                if (index[v] < 0)
                {
                    index[v] = keep.Count;
                    keep.Add(at[v]);
                }
                left.Add(index[v]);
            }
        }
        return (keep, left);
    }
}
