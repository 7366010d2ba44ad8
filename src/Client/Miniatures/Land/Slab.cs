using System.Numerics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Miniatures.Land;

/// <summary>Builds the mesh of one area of the map: a wooden slab with hills on it.</summary>
sealed class Slab
{
    /// <summary>Thickness of the wooden slab that represents an area of the map, in metres.</summary>
    public const float Height = .24f;

    readonly List<LandVertex> corners = [];
    readonly List<int> triangles = [];

    public Slab(AreaShape area)
    {
        foreach (var ring in area.Outlines)
        {
            var first = corners.Count;
            corners.AddRange(ring.Select(p => new LandVertex(Top(p), Vector3.UnitY, LandVertex.Ground)));
            var cut = Triangulator.Triangulate(ring);
            for (var i = 0; i < cut.Count; i += 3) triangles.AddRange([first + cut[i], first + cut[i + 2], first + cut[i + 1]]);
            AddEdge(Triangulator.Area(ring) < 0 ? [.. ring.Reverse()] : ring);
        }
    }

    public Mesh<LandVertex> Build() => new([.. corners], [.. triangles]);

    /// <summary>Converts a point of the flat map to a 3D position on top of the wooden slab that represents an area.</summary>
    public static Vector3 Top(Vector2 p) => new(p.X, Height, p.Y);

    void AddEdge(Vector2[] ring)
    {
        var first = corners.Count;
        var n = ring.Length;
        for (var i = 0; i < n; i++)
        {
            var along = ring[(i + 1) % n] - ring[(i + n - 1) % n];
            var outward = Vector3.Normalize(new(along.Y, 0, -along.X));
            corners.Add(new(Top(ring[i]), outward, LandVertex.Edge));
            corners.Add(new(new(ring[i].X, 0, ring[i].Y), outward, LandVertex.Edge));
        }
        for (var i = 0; i < n; i++)
        {
            int p = first + i * 2, q = first + (i + 1) % n * 2;
            triangles.AddRange([q + 1, p + 1, p, q + 1, p, q]);
        }
    }

    /// <summary>
    /// Adds a hill or, if "sharp" is true, a rocky peak. "angle" (in radians) varies the hill's shape, so that not all look the same.
    /// </summary>
    public void AddHill(Vector2 foot, float radius, float height, bool sharp, float angle)
    {
        const int rings = 6;
        var sides = sharp ? 11 : 16;
        var kind = sharp ? LandVertex.Mountain : LandVertex.Ground;
        var first = corners.Count;
        for (var ring = 0; ring <= rings; ring++)
            for (var i = 0; i < sides; i++) corners.Add(new(At(i, ring), Normal(i, ring), kind));
        for (var ring = 0; ring < rings; ring++)
            for (var i = 0; i < sides; i++)
            {
                int a = first + ring * sides + i, b = first + ring * sides + (i + 1) % sides, c = b + sides, d = a + sides;
                if (ring > 0) Add(a, b, c);
                Add(a, c, d);
            }

        Vector3 At(int i, int ring)
        {
            float a = i % sides * MathF.Tau / sides, r = ring / (float)rings;
            var ridge = MathF.Sin(a * 2 + angle) * .16f + MathF.Sin(a * 5 + angle * 3) * (sharp ? .10f : .04f);
            var rise = sharp ? MathF.Pow(1 - r, 1.35f) * (1 + ridge * r) : .5f + .5f * MathF.Cos(MathF.PI * r);
            return Top(foot) + new Vector3(MathF.Cos(a) * r * radius * (1 + ridge), rise * height - .003f, MathF.Sin(a) * r * radius * (1 + ridge));
        }
        Vector3 Normal(int i, int ring) => ring is 0 or rings ? Vector3.UnitY
            : -Vector3.Normalize(Vector3.Cross(At(i + 1, ring) - At(i + sides - 1, ring), At(i, ring - 1) - At(i, ring + 1)));

        // each triangle of a peak has its own normal, for hard edges
        void Add(int a, int b, int c)
        {
            if (!sharp)
            {
                triangles.AddRange([a, b, c]);
                return;
            }
            var normal = Vector3.Normalize(Vector3.Cross(corners[b].At - corners[a].At, corners[c].At - corners[a].At));
            foreach (var corner in (int[])[a, b, c])
            {
                triangles.Add(corners.Count);
                corners.Add(corners[corner] with { Normal = normal });
            }
        }
    }
}
