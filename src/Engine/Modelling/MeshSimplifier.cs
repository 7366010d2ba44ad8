/*
 * Reduces a triangle mesh by repeatedly merging the two ends of an edge into its midpoint. Each
 * point carries a quadric, the sum of the planes of its triangles, which prices a merge; a
 * priority queue hands out the cheapest edge first. A merge updates positions, corners and the
 * triangle lists in place, then queues the edges around the merged point again. At the end, the
 * remaining triangles are copied with new indices. Triangles are connected only by shared indices,
 * not by equal positions.
 */
using System.Numerics;

namespace Vexillora.Engine.Modelling;

/// <summary>
/// Simplifies a mesh where its surface is smooth. It collapses the edge with the lowest quadric error first, as long as the shape hardly changes.
/// </summary>
public static class MeshSimplifier
{
    /// <summary>Quadratic function that gives the sum of the squared distances of a point from several planes.</summary>
    readonly record struct Quadric(double A, double B, double C, double D, double E, double F, double G, double H, double I, double J)
    {
        /// <summary>
        /// Expands (n·v + d)² into its coefficients, so n must have length 1 for At to give squared
        /// distances. For the plane y = 2, n is (0, 1, 0) and d is -2, which gives E = 1, G = -2
        /// and J = 4; at y = 5 the result is 25 - 20 + 4 = 9, or 3².
        /// </summary>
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

    /// <summary>Returns the points and triangles of the simplified mesh.</summary>
    /// <param name="maxError">Distance by which the surface may deviate from the original.</param>
    /// <param name="maxLength">Length above which an edge is kept.</param>
    public static (List<Vector3>, List<int>) Simplify(List<Vector3> points, List<int> triangles, float maxError, float maxLength)
    {
        int n = points.Count, faces = triangles.Count / 3;
        var positions = points.ToArray();
        var corners = triangles.ToArray();
        var isRemoved = new bool[faces];
        // Counts the changes of each point. Queue entries store the counts of both ends, which
        // shows later whether they are out of date.
        var version = new int[n];
        var quadrics = new Quadric[n];
        var trianglesAt = new List<int>[n];
        for (int i = 0; i < n; i++)
            trianglesAt[i] = new(8);
        Vector3 Normal(int a, int b, int c) => Vector3.Cross(positions[b] - positions[a], positions[c] - positions[a]);
        for (int f = 0; f < faces; f++)
        {
            int a = corners[f * 3], b = corners[f * 3 + 1], c = corners[f * 3 + 2];
            var normal = Normal(a, b, c);
            trianglesAt[a].Add(f);
            trianglesAt[b].Add(f);
            trianglesAt[c].Add(f);
            // A triangle without area has no direction; normalizing it would put NaN into the sums
            // of its corners.
            if (normal.LengthSquared() < 1e-20f) continue;
            normal = Vector3.Normalize(normal);
            var q = Quadric.Plane(normal, -Vector3.Dot(normal, positions[a]));
            quadrics[a] += q;
            quadrics[b] += q;
            quadrics[c] += q;
        }
        double limit = (double)maxError * maxError;
        var queue = new PriorityQueue<(int A, int B, int Va, int Vb), double>();
        void AddCandidate(int a, int b)
        {
            float length = (positions[a] - positions[b]).Length();
            if (length > maxLength) return;
            var q = quadrics[a] + quadrics[b];
            // The second term adds at most 2% of the limit, so that on flat ground, where the
            // error is near 0, short edges go first.
            double cost = q.At((positions[a] + positions[b]) * 0.5f) + limit * 0.02 * length / maxLength;
            if (cost < limit)
                queue.Enqueue((a, b, version[a], version[b]), cost);
        }
        for (int f = 0; f < faces; f++)
            for (int e = 0; e < 3; e++)
            {
                int a = corners[f * 3 + e], b = corners[f * 3 + (e + 1) % 3];
                // Neighbouring triangles with the same winding run along their common edge in
                // opposite directions, so this queues it once.
                if (a < b)
                    AddCandidate(a, b);
            }

        var ringA = new HashSet<int>();
        var shared = new HashSet<int>();
        while (queue.TryDequeue(out var edge, out _))
        {
            var (a, b, va, vb) = edge;
            // The queue can't update entries, so those made before either end moved or vanished
            // are dropped here.
            if (version[a] != va || version[b] != vb) continue;
            var middle = (positions[a] + positions[b]) * 0.5f;
            // an edge may only collapse if exactly two triangles vanish and none flips
            ringA.Clear();
            shared.Clear();
            foreach (int f in trianglesAt[a])
                if (!isRemoved[f])
                    for (int e = 0; e < 3; e++)
                        ringA.Add(corners[f * 3 + e]);
            foreach (int f in trianglesAt[b])
                if (!isRemoved[f])
                    for (int e = 0; e < 3; e++)
                        if (ringA.Contains(corners[f * 3 + e]))
                            shared.Add(corners[f * 3 + e]);
            // The shared points must be a, b and the opposite corners of the two triangles at the
            // edge. A border edge with one triangle and no other common neighbour gives 3 and
            // stays.
            if (shared.Count != 4 || WouldFlip(a, b, middle) || WouldFlip(b, a, middle)) continue;
            positions[a] = middle;
            // The sum keeps the planes of earlier merges, so errors are measured against the
            // starting surface and can't creep up unnoticed.
            quadrics[a] += quadrics[b];
            version[a]++;
            // No queued entry holds this value, so every remaining edge to b is ignored.
            version[b] = int.MaxValue;
            foreach (int f in trianglesAt[b])
            {
                if (isRemoved[f]) continue;
                bool both = false;
                for (int e = 0; e < 3; e++)
                    both |= corners[f * 3 + e] == a;
                if (both)
                {
                    isRemoved[f] = true;
                    continue;
                }
                for (int e = 0; e < 3; e++)
                    if (corners[f * 3 + e] == b)
                        corners[f * 3 + e] = a;
                trianglesAt[a].Add(f);
            }
            // The loop below relies on this, as it doesn't check for removed triangles itself.
            trianglesAt[a].RemoveAll(f => isRemoved[f]);
            ringA.Clear();
            foreach (int f in trianglesAt[a])
                for (int e = 0; e < 3; e++)
                    ringA.Add(corners[f * 3 + e]);
            // Only edges that end at a have a new cost; those between two neighbours stay valid in
            // the queue.
            foreach (int other in ringA)
                if (other != a)
                    AddCandidate(Math.Min(a, other), Math.Max(a, other));
        }

        // Tests the triangles that survive at one end, so it has to be called for both ends. It
        // rejects a turn of the normal by more than about 57°, whose cosine is .55, and not just a
        // complete flip.
        bool WouldFlip(int moved, int removed, Vector3 to)
        {
            foreach (int f in trianglesAt[moved])
            {
                if (isRemoved[f]) continue;
                int a = corners[f * 3], b = corners[f * 3 + 1], c = corners[f * 3 + 2];
                if (a == removed || b == removed || c == removed) continue;
                var before = Normal(a, b, c);
                Vector3 newA = a == moved ? to : positions[a], newB = b == moved ? to : positions[b], newC = c == moved ? to : positions[c];
                var after = Vector3.Cross(newB - newA, newC - newA);
                if (Vector3.Dot(before, after) < 0.55f * before.Length() * after.Length()) return true;
            }
            return false;
        }

        // New index of each point, or -1 until a kept triangle uses it. Points that no kept
        // triangle uses are thus left out.
        var index = new int[n];
        Array.Fill(index, -1);
        var keptPoints = new List<Vector3>();
        var keptTriangles = new List<int>();
        for (int f = 0; f < faces; f++)
        {
            if (isRemoved[f]) continue;
            for (int e = 0; e < 3; e++)
            {
                int v = corners[f * 3 + e];
                if (index[v] < 0)
                {
                    index[v] = keptPoints.Count;
                    keptPoints.Add(positions[v]);
                }
                keptTriangles.Add(index[v]);
            }
        }
        return (keptPoints, keptTriangles);
    }
}
