using System.Numerics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine.Modelling;

/// <summary>Computes ambient occlusion: how much of the sky is visible from each point around a model, on a coarse grid of cells.</summary>
public sealed partial class OcclusionGrid
{
    /// <summary>Length of a ray in cells.</summary>
    const int Reach = 11;

    /// <summary>Cells that each ray passes, relative to its start, and the ray's weight.</summary>
    static readonly ((int X, int Y, int Z)[] Way, float Weight)[] Rays = [.. MakeRays().Select(ray => (Way(ray.Step), ray.Weight))];

    readonly int wide, high;
    readonly Vector3 from, size;
    readonly bool[] solid;

    /// <summary>Visible fraction of the sky for each cell, and for surfaces in each cell. NaN until it is needed and computed.</summary>
    readonly float[] open, seen;

    public OcclusionGrid(IEnumerable<(Mesh Mesh, Matrix4x4 Place)> pieces, Vector3 from, Vector3 size, int wide = 48, int high = 48)
    {
        this.wide = wide;
        this.high = high;
        this.from = from;
        this.size = size;
        solid = new bool[wide * high * wide];
        open = new float[solid.Length];
        seen = new float[solid.Length];
        Array.Fill(open, float.NaN);
        Array.Fill(seen, float.NaN);
        foreach (var (mesh, place) in pieces) Fill(mesh, place);
    }

    /// <summary>Stores in the vertices of a mesh how much of the sky is visible from them.</summary>
    public void Bake(Mesh<SolidVertex> mesh, Matrix4x4 place) => Parallel.For(0, mesh.VertexCount, i =>
    {
        ref var v = ref mesh.Vertices[i];
        var normal = Vector3.Normalize(Vector3.TransformNormal(v.Normal, place));
        // a vertical wall sees half of the sky at best
        var sky = At(Vector3.Transform(v.At, place) + normal * .075f) / (.56f + .44f * MathF.Max(normal.Y, 0));
        v.Shade = v.Shade & 0xFFFFFF00 | Packed.Byte(sky);
    });

    int Cell(int x, int y, int z) => (y * wide + z) * wide + x;
    bool Holds(int x, int y, int z) => x >= 0 && y >= 0 && z >= 0 && x < wide && y < high && z < wide;
    Vector3 ToCells(Vector3 point) => (point - from) / size * (new Vector3(wide, high, wide) - Vector3.One);

    void Fill(Mesh mesh, Matrix4x4 place)
    {
        var p = new Vector3[mesh.VertexCount];
        for (var i = 0; i < p.Length; i++) p[i] = ToCells(Vector3.Transform(mesh.Point(i), place));
        var triangles = mesh.Triangles;
        for (var i = 0; i < triangles.Count; i += 3)
        {
            Vector3 a = p[triangles[i]], u = p[triangles[i + 1]] - a, w = p[triangles[i + 2]] - a;
            var steps = (int)MathF.Ceiling(MathF.Max(u.Length(), MathF.Max(w.Length(), (u - w).Length())) * 1.5f) + 1;
            for (var s = 0; s <= steps; s++)
                for (var t = 0; t <= steps - s; t++)
                {
                    var q = a + u * s / steps + w * t / steps;
                    int x = (int)MathF.Round(q.X), y = (int)MathF.Round(q.Y), z = (int)MathF.Round(q.Z);
                    if (Holds(x, y, z)) solid[Cell(x, y, z)] = true;
                }
        }
    }

    /// <summary>Visible fraction of the sky from a cell. Threads may compute the same cell twice, with the same result.</summary>
    float Open(int x, int y, int z)
    {
        ref var known = ref open[Cell(x, y, z)];
        if (float.IsNaN(known)) known = Look(x, y, z);
        return known;
    }

    /// <summary>
    /// Visible fraction of the sky for a surface in a cell. Solid cells use the average of their open neighbours, or the surface would be too dark.
    /// </summary>
    float Seen(int x, int y, int z)
    {
        ref var known = ref seen[Cell(x, y, z)];
        if (float.IsNaN(known)) known = solid[Cell(x, y, z)] ? Neighbours(x, y, z) : Open(x, y, z);
        return known;
    }

    float Look(int x, int y, int z)
    {
        float sky = 0, total = 0;
        foreach (var (way, weight) in Rays)
        {
            var free = FreeCells(x, y, z, way);
            sky += weight * (free == Reach ? 1 : .55f * free / Reach);
            total += weight;
        }
        return sky / total;
    }

    /// <summary>Returns how many cells a ray passes before it hits something solid; <see cref="Reach"/> if it hits nothing.</summary>
    int FreeCells(int x, int y, int z, (int X, int Y, int Z)[] way)
    {
        for (var i = 0; i < way.Length; i++)
        {
            int a = x + way[i].X, b = y + way[i].Y, c = z + way[i].Z;
            if (!Holds(a, b, c)) break;
            if (solid[Cell(a, b, c)]) return i;
        }
        return Reach;
    }

    float Neighbours(int x, int y, int z)
    {
        float sum = 0;
        var count = 0;
        for (var d = 0; d < 27; d++)
        {
            int a = x + d % 3 - 1, b = y + d / 3 % 3 - 1, c = z + d / 9 - 1;
            if (!Holds(a, b, c) || solid[Cell(a, b, c)]) continue;
            sum += Open(a, b, c);
            count++;
        }
        return count > 0 ? sum / count : 0;
    }

    float At(Vector3 point)
    {
        var p = Vector3.Clamp(ToCells(point), Vector3.Zero, new Vector3(wide, high, wide) - Vector3.One);
        int x = (int)p.X, y = (int)p.Y, z = (int)p.Z;
        float sum = 0;
        for (var corner = 0; corner < 8; corner++)
        {
            int dx = corner & 1, dy = corner >> 1 & 1, dz = corner >> 2;
            var weight = Share(p.X - x, dx) * Share(p.Y - y, dy) * Share(p.Z - z, dz);
            if (weight > 0) sum += weight * Seen(Math.Min(x + dx, wide - 1), Math.Min(y + dy, high - 1), Math.Min(z + dz, wide - 1));
        }
        return sum;
        static float Share(float part, int side) => side == 0 ? 1 - part : part;
    }

    static (int, int, int)[] Way(Vector3 step) =>
        [.. Enumerable.Range(1, Reach).Select(i => step * i).Select(at => ((int)MathF.Round(at.X), (int)MathF.Round(at.Y), (int)MathF.Round(at.Z)))];

    static IEnumerable<(Vector3 Step, float Weight)> MakeRays()
    {
        yield return (Vector3.UnitY, 1.2f);
        foreach (var (lift, count, weight) in new[] { (58f, 6, 1f), (32f, 8, .9f), (8f, 8, .6f) })
            for (var i = 0; i < count; i++)
            {
                var (up, flat) = MathF.SinCos(lift * MathF.PI / 180);
                var (sin, cos) = MathF.SinCos((i + lift) * MathF.Tau / count);
                yield return (new(sin * flat, up, cos * flat), weight);
            }
    }
}
