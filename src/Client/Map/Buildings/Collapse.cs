/*
 * Cuts a castle mesh along an uneven line above the floor and adds debris. Fallen gives each
 * vertex a signed height over that line, marks small loose blocks from Blocks as gone, then keeps,
 * drops or clips each triangle by its corners. The debris is built as a separate mesh and
 * appended, and the result is a new mesh.
 */
using System.Numerics;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Map.Buildings;

/// <summary>Makes the ruin of a conquered castle out of the castle itself: everything above a jagged line is gone.</summary>
static class Collapse
{
    public static Mesh<SolidVertex> Fallen(Mesh<SolidVertex> castle, Dictionary<string, Finish> finishes, float floor)
    {
        // Height of the line over the floor, which depends only on X and Z. The waves keep it
        // between -.02 and .28; the last term adds up to .495 at (-.26, -.26) and fades out .45
        // away from there, so that one corner stays taller.
        static float Line(Vector3 p) => .13f + .10f * MathF.Sin(p.X * 7.3f + 1.2f) * MathF.Sin(p.Z * 6.1f + .4f) + .05f * MathF.Sin(p.X * 23 + p.Z * 17) + 1.1f * MathF.Max(0, .45f - new Vector2(p.X + .26f, p.Z + .26f).Length());
        // nobody is at home: the windows are dark
        var points = castle.Vertices.Select(v => (v.Surface >> 16 & 255) > 0 ? v with { Colour = 0x1c202c, Surface = 0 } : v).ToList();
        var triangles = new List<int>();
        // Above 0 means gone, otherwise kept. Indices are the castle's, which also hold for the
        // first entries of "points".
        var cut = castle.Vertices.Select(v => v.At.Y - floor - Line(v.At)).ToArray();
        foreach (var (members, low, high) in Blocks(castle))
            if ((high - low).Length() < .16f && low.Y - floor > Line((low + high) / 2) - .02f)
                foreach (int v in members)
                    cut[v] = 1;      // no stone hangs in the air
        for (int i = 0; i < castle.Triangles.Length; i += 3)
        {
            int[] t = [castle.Triangles[i], castle.Triangles[i + 1], castle.Triangles[i + 2]];
            int above = t.Count(v => cut[v] > 0);
            if (above == 0)
            {
                triangles.AddRange(t);
                continue;
            }
            if (above == 3) continue;
            // Collects the outline of the kept piece in edge order: three corners if two were
            // above the line, four if one was.
            var ring = new List<int>();
            for (int k = 0; k < 3; k++)
            {
                int a = t[k], b = t[(k + 1) % 3];
                if (cut[a] <= 0)
                    ring.Add(a);
                if (cut[a] <= 0 == cut[b] <= 0) continue;
                // Share of the way from a to b at which the height is 0: -.03 and .09 give -.03 /
                // -.12 = .25. Only one of them is above 0 here, so the divisor can't be 0.
                float s = cut[a] / (cut[a] - cut[b]);
                var (p, q) = (castle.Vertices[a], castle.Vertices[b]);
                points.Add(p with
                {
                    At = Vector3.Lerp(p.At, q.At, s),
                    Normal = Vector3.Normalize(Vector3.Lerp(p.Normal, q.Normal, s)),
                    Along = Vector2.Lerp(p.Along, q.Along, s)
                });
                ring.Add(points.Count - 1);
            }
            for (int k = 2; k < ring.Count; k++)
                triangles.AddRange([ring[0], ring[k - 1], ring[k]]);
        }
        var rubble = new Mason(finishes);
        rubble.At(-.1f, floor, -.08f, 0, () => rubble.Loft(Outline.Circle(.36f, 16), rubble.Finish("rubble"), .03f, (0, 0), (-.10f, .07f), (-.36f, .12f)));
        rubble.At(-.1f, floor + .05f, 0, 0, () => Parts.All["stones"](rubble, new("stones n=26 r=.42 s=.075")));
        rubble.At(.1f, floor, .2f, 0, () => Parts.All["stones"](rubble, new("stones n=18 r=.6 s=.05")));
        foreach (var (x, z, turn) in new[] { (-.2f, .1f, 20f), (.22f, -.1f, 75f), (.05f, -.25f, 130f) })
            rubble.At(x, floor + .06f, z, turn, () => rubble.Beam("charred", new(-.14f, 0, 0), new(.14f, .15f, .03f), .034f));
        foreach (var (x, z) in new[] { (.38f, .12f), (-.46f, .22f), (.1f, -.42f) })
            rubble.At(x, floor, z, 0, () => Parts.All["bush"](rubble, new("bush s=.045 finish=leaf")));
        var extra = rubble.Build();
        // The debris counts its vertices from 0, so its indices are shifted by the count before
        // they are appended.
        int start = points.Count;
        points.AddRange(extra.Vertices);
        triangles.AddRange(extra.Triangles.Select(v => v + start));
        return new([.. points], [.. triangles]);
    }

    /// <summary>Vertices that belong together, with the space they take.</summary>
    static IEnumerable<(List<int> Members, Vector3 Low, Vector3 High)> Blocks(Mesh<SolidVertex> mesh)
    {
        // Union-find: each triangle joins the groups of its corners. Vertices at the same place
        // but with different indices aren't joined by that.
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
        return Enumerable.Range(0, parent.Length).GroupBy(Root).Select(g => (g.ToList(), g.Aggregate(new Vector3(99), (m, v) => Vector3.Min(m, mesh.Vertices[v].At)), g.Aggregate(new Vector3(-99), (m, v) => Vector3.Max(m, mesh.Vertices[v].At))));
    }
}
