using System.Numerics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine.Modelling;

/// <summary>Computes ambient occlusion: how much of the sky is visible from each point around a model, on a coarse grid of cells.</summary>
public sealed partial class OcclusionGrid
{
    /// <summary>Length of a ray in cells.</summary>
    const int RayLength = 11;

    /// <summary>Rays towards the sky: the cells that each ray passes, relative to its start, and the ray's weight.</summary>
    static readonly ((int X, int Y, int Z)[] Cells, float Weight)[] Rays = [.. MakeRays().Select(ray => (CellsAlong(ray.Step), ray.Weight))];

    readonly int width, height;
    readonly Vector3 origin, size;
    readonly bool[] isSolid;

    /// <summary>Fraction of the sky that is visible from each cell; NaN until it is computed.</summary>
    readonly float[] skyFromCell;

    /// <summary>
    /// Fraction of the sky that is visible from the surfaces in each cell; NaN until it is computed. Solid cells have the average of their open
    /// neighbours.
    /// </summary>
    readonly float[] skyFromSurface;

    /// <summary>Marks the grid cells that contain a part of the meshes' surfaces.</summary>
    /// <param name="pieces">Meshes of the model, each with its transformation.</param>
    /// <param name="origin">Lowest corner of the grid.</param>
    /// <param name="size">Size of the grid in metres.</param>
    /// <param name="width">Number of cells along x and z.</param>
    /// <param name="height">Number of cells along y.</param>
    public OcclusionGrid(IEnumerable<(Mesh Mesh, Matrix4x4 Place)> pieces, Vector3 origin, Vector3 size, int width = 48, int height = 48)
    {
        this.width = width;
        this.height = height;
        this.origin = origin;
        this.size = size;
        isSolid = new bool[width * height * width];
        skyFromCell = new float[isSolid.Length];
        skyFromSurface = new float[isSolid.Length];
        Array.Fill(skyFromCell, float.NaN);
        Array.Fill(skyFromSurface, float.NaN);
        foreach (var (mesh, transform) in pieces) MarkSolidCells(mesh, transform);
    }

    /// <summary>Stores in the vertices of a mesh how much of the sky is visible from them.</summary>
    public void Bake(Mesh<SolidVertex> mesh, Matrix4x4 transform) => Parallel.For(0, mesh.VertexCount, i =>
    {
        ref var v = ref mesh.Vertices[i];
        var normal = Vector3.Normalize(Vector3.TransformNormal(v.Normal, transform));
        // a vertical wall sees half of the sky at best
        var sky = InterpolateSky(Vector3.Transform(v.At, transform) + normal * .075f) / (.56f + .44f * MathF.Max(normal.Y, 0));
        v.Shade = v.Shade & 0xFFFFFF00 | Packed.Byte(sky);
    });

    int IndexOf(int x, int y, int z) => (y * width + z) * width + x;
    bool Contains(int x, int y, int z) => x >= 0 && y >= 0 && z >= 0 && x < width && y < height && z < width;
    Vector3 ToCells(Vector3 point) => (point - origin) / size * (new Vector3(width, height, width) - Vector3.One);

    void MarkSolidCells(Mesh mesh, Matrix4x4 transform)
    {
        var p = new Vector3[mesh.VertexCount];
        for (var i = 0; i < p.Length; i++) p[i] = ToCells(Vector3.Transform(mesh.GetPosition(i), transform));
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
                    if (Contains(x, y, z)) isSolid[IndexOf(x, y, z)] = true;
                }
        }
    }

    /// <summary>Visible fraction of the sky from a cell. Threads may compute the same cell twice, with the same result.</summary>
    float GetCellSky(int x, int y, int z)
    {
        ref var sky = ref skyFromCell[IndexOf(x, y, z)];
        if (float.IsNaN(sky)) sky = ComputeSky(x, y, z);
        return sky;
    }

    /// <summary>
    /// Visible fraction of the sky for a surface in a cell. Solid cells use the average of their open neighbours, or the surface would be too dark.
    /// </summary>
    float GetSurfaceSky(int x, int y, int z)
    {
        ref var sky = ref skyFromSurface[IndexOf(x, y, z)];
        if (float.IsNaN(sky)) sky = isSolid[IndexOf(x, y, z)] ? AverageOfNeighbours(x, y, z) : GetCellSky(x, y, z);
        return sky;
    }

    float ComputeSky(int x, int y, int z)
    {
        float sky = 0, total = 0;
        foreach (var (ray, weight) in Rays)
        {
            var free = CountFreeCells(x, y, z, ray);
            sky += weight * (free == RayLength ? 1 : .55f * free / RayLength);
            total += weight;
        }
        return sky / total;
    }

    /// <summary>Returns how many cells a ray passes before it hits something solid; <see cref="RayLength"/> if it hits nothing.</summary>
    int CountFreeCells(int x, int y, int z, (int X, int Y, int Z)[] ray)
    {
        for (var i = 0; i < ray.Length; i++)
        {
            int a = x + ray[i].X, b = y + ray[i].Y, c = z + ray[i].Z;
            if (!Contains(a, b, c)) break;
            if (isSolid[IndexOf(a, b, c)]) return i;
        }
        return RayLength;
    }

    float AverageOfNeighbours(int x, int y, int z)
    {
        float sum = 0;
        var count = 0;
        for (var d = 0; d < 27; d++)
        {
            int a = x + d % 3 - 1, b = y + d / 3 % 3 - 1, c = z + d / 9 - 1;
            if (!Contains(a, b, c) || isSolid[IndexOf(a, b, c)]) continue;
            sum += GetCellSky(a, b, c);
            count++;
        }
        return count > 0 ? sum / count : 0;
    }

    float InterpolateSky(Vector3 point)
    {
        var p = Vector3.Clamp(ToCells(point), Vector3.Zero, new Vector3(width, height, width) - Vector3.One);
        int x = (int)p.X, y = (int)p.Y, z = (int)p.Z;
        float sum = 0;
        for (var corner = 0; corner < 8; corner++)
        {
            int dx = corner & 1, dy = corner >> 1 & 1, dz = corner >> 2;
            var weight = Weight(p.X - x, dx) * Weight(p.Y - y, dy) * Weight(p.Z - z, dz);
            if (weight > 0) sum += weight * GetSurfaceSky(Math.Min(x + dx, width - 1), Math.Min(y + dy, height - 1), Math.Min(z + dz, width - 1));
        }
        return sum;
        static float Weight(float part, int side) => side == 0 ? 1 - part : part;
    }

    static (int, int, int)[] CellsAlong(Vector3 step) =>
        [.. Enumerable.Range(1, RayLength).Select(i => step * i).Select(at => ((int)MathF.Round(at.X), (int)MathF.Round(at.Y), (int)MathF.Round(at.Z)))];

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
