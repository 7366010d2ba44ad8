using System.Numerics;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Buildings;

/// <summary>Makes the ruin of a conquered castle by cutting off the castle's mesh above a jagged line.</summary>
static class RuinBuilder
{
    /// <summary>Greatest thickness of a ruin's walls, in metres. The castles are miniatures, only 2 metres wide.</summary>
    const float Thickness = .024f;

    /// <summary>Returns the ruin of a castle. "floor" is the height of the ground on which the castle's buildings stand.</summary>
    public static Mesh<SolidVertex> Build(Mesh<SolidVertex> castle, Dictionary<string, SurfaceFinish> finishes, float floor)
    {
        static float Line(Vector3 p)
        {
            var waves = .13f + .10f * MathF.Sin(p.X * 7.3f + 1.2f) * MathF.Sin(p.Z * 6.1f + .4f) + .05f * MathF.Sin(p.X * 23 + p.Z * 17);
            var corner = Math.Clamp(1.1f * (.45f - new Vector2(p.X + .26f, p.Z + .26f).Length()), 0, .28f); // one corner stands higher
            return waves + corner;
        }
        var (points, triangles) = BreakOff(castle, floor, Line);
        triangles = GroundedTriangles.Find(points, triangles, floor);
        var rubble = new MeshBuilder(finishes);
        rubble.At(-.1f, floor, -.08f, 0, () => rubble.Loft(Outline.Circle(.36f, 16), rubble.Finish("rubble"), .03f, (0, 0), (-.10f, .07f), (-.36f, .12f)));
        rubble.At(-.1f, floor + .05f, 0, 0, () => Parts.All["stones"](rubble, new("stones n=26 r=.42 s=.075")));
        rubble.At(.1f, floor, .2f, 0, () => Parts.All["stones"](rubble, new("stones n=18 r=.6 s=.05")));
        foreach (var (x, z, angle) in new[] { (-.2f, .1f, 20f), (.22f, -.1f, 75f), (.05f, -.25f, 130f) })
            rubble.At(x, floor + .06f, z, angle, () => rubble.Beam("charred", new(-.14f, 0, 0), new(.14f, .15f, .03f), .034f));
        foreach (var (x, z) in new[] { (.38f, .12f), (-.46f, .22f), (.1f, -.42f) })
            rubble.At(x, floor, z, 0, () => Parts.All["bush"](rubble, new("bush s=.045 finish=leaf")));
        var extra = rubble.Build();
        int start = points.Count;
        points.AddRange(extra.Vertices);
        triangles.AddRange(extra.Triangles.Select(v => v + start));
        return new([.. points], [.. triangles]);
    }

    /// <summary>
    /// Removes everything above a jagged line, and gives the remaining walls an inner side. "line" returns the height of the jagged line above the
    /// floor.
    /// </summary>
    static (List<SolidVertex> Points, List<int> Triangles) BreakOff(Mesh<SolidVertex> castle, float floor, Func<Vector3, float> line)
    {
        // a ruin's windows are dark
        var points = castle.Vertices.Select(v => (v.Surface >> 16 & 255) > 0 ? v with { Colour = 0x1c202c, Surface = 0 } : v).ToList();
        var triangles = new List<int>();
        var cut = castle.Vertices.Select(v => v.At.Y - floor - line(v.At)).ToArray();
        var thick = new float[cut.Length];
        foreach (var (members, low, high) in GroupVertices(castle))
        {
            var size = high - low;
            if (size.Length() < .16f && low.Y - floor > line((low + high) / 2) - .02f)
                foreach (int v in members) cut[v] = 1; // small stones vanish as a whole instead of being cut
            else if (members.Any(v => cut[v] > 0))
                foreach (int v in members) thick[v] = MathF.Min(Thickness, MathF.Min(size.X, size.Z) * .3f);
        }
        var ring = new List<int>();
        for (int i = 0; i < castle.Triangles.Length; i += 3)
        {
            ring.Clear();
            int leaves = -1, returns = -1;
            for (int k = 0; k < 3; k++)
            {
                int a = castle.Triangles[i + k], b = castle.Triangles[i + (k + 1) % 3];
                if (cut[a] <= 0) ring.Add(a);
                if (cut[a] <= 0 == cut[b] <= 0) continue;
                float s = cut[a] / (cut[a] - cut[b]);
                var (p, q) = (points[a], points[b]);
                ring.Add(Add(p with
                {
                    At = Vector3.Lerp(p.At, q.At, s),
                    Normal = Vector3.Normalize(Vector3.Lerp(p.Normal, q.Normal, s)),
                    Along = Vector2.Lerp(p.Along, q.Along, s),
                }));
                if (cut[a] <= 0) leaves = ring[^1];
                else returns = ring[^1];
            }
            if (ring.Count == 0) continue;
            Fill(ring);
            var depth = thick[castle.Triangles[i]];
            if (depth == 0) continue;
            // the mesh only has the outer side of walls
            Fill([.. ring.AsEnumerable().Reverse().Select(v => Add(points[v] with { At = Inside(v), Normal = -points[v].Normal }))]);
            if (leaves >= 0) Fill([Add(Top(points[leaves].At)), Add(Top(Inside(leaves))), Add(Top(Inside(returns))), Add(Top(points[returns].At))]);

            Vector3 Inside(int v) => points[v].At - points[v].Normal * depth;
            SolidVertex Top(Vector3 at) => points[leaves] with { At = at, Normal = Vector3.UnitY };
        }
        return (points, triangles);

        int Add(SolidVertex point)
        {
            points.Add(point);
            return points.Count - 1;
        }

        void Fill(List<int> corners)
        {
            for (int k = 2; k < corners.Count; k++) triangles.AddRange([corners[0], corners[k - 1], corners[k]]);
        }
    }

    /// <summary>Groups the vertices of connected triangles, each group with its bounding box.</summary>
    static IEnumerable<(List<int> Members, Vector3 Low, Vector3 High)> GroupVertices(Mesh<SolidVertex> mesh)
    {
        var parent = Enumerable.Range(0, mesh.Vertices.Length).ToArray();
        int Root(int v)
        {
            while (parent[v] != v)
                v = parent[v] = parent[parent[v]];
            return v;
        }
        for (int i = 0; i < mesh.Triangles.Length; i += 3)
        {
            int a = Root(mesh.Triangles[i]);
            parent[Root(mesh.Triangles[i + 1])] = a;
            parent[Root(mesh.Triangles[i + 2])] = a;
        }
        return Enumerable.Range(0, parent.Length).GroupBy(Root).Select(WithBounds);

        (List<int>, Vector3, Vector3) WithBounds(IEnumerable<int> group)
        {
            Vector3 low = new(99), high = new(-99);
            foreach (var v in group)
            {
                low = Vector3.Min(low, mesh.Vertices[v].At);
                high = Vector3.Max(high, mesh.Vertices[v].At);
            }
            return (group.ToList(), low, high);
        }
    }
}
