using System.Numerics;

namespace Vexillora.Client.Miniatures.Land;

/// <summary>Cuts a polygon without holes into triangles (ear clipping).</summary>
static class Triangulator
{
    /// <summary>Returns the triangles of a polygon: three indices of its points for each triangle.</summary>
    public static List<int> Triangulate(Vector2[] ring)
    {
        var triangles = new List<int>(ring.Length * 3);
        var left = Enumerable.Range(0, ring.Length).ToList();
        if (Area(ring) < 0) left.Reverse();
        for (var misses = 0; left.Count > 3 && misses <= left.Count;)
        {
            var i = misses % left.Count;
            int a = left[(i + left.Count - 1) % left.Count], b = left[i], c = left[(i + 1) % left.Count];
            if (!IsEar(ring, left, a, b, c))
            {
                misses++;
                continue;
            }
            triangles.AddRange([a, b, c]);
            left.RemoveAt(i);
            misses = 0;
        }
        if (left.Count == 3) triangles.AddRange(left);
        return triangles;
    }

    /// <summary>Returns twice the polygon's area. It is negative if the points run clockwise (with y pointing up).</summary>
    public static float Area(Vector2[] ring)
    {
        float sum = 0;
        for (var i = 0; i < ring.Length; i++) sum += Cross(ring[i], ring[(i + 1) % ring.Length]);
        return sum;
    }

    static bool IsEar(Vector2[] ring, List<int> left, int a, int b, int c)
    {
        Vector2 p = ring[a], q = ring[b], r = ring[c];
        if (Cross(q - p, r - q) <= 0) return false;
        foreach (var i in left)
        {
            if (i == a || i == b || i == c) continue;
            var s = ring[i];
            var isInside = Cross(q - p, s - p) >= 0 && Cross(r - q, s - q) >= 0 && Cross(p - r, s - r) >= 0;
            if (isInside) return false;
        }
        return true;
    }

    static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;
}
