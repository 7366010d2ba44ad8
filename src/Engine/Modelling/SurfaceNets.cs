using System.Numerics;

namespace Vexillora.Engine.Modelling;

/// <summary>Triangle mesh of a solid.</summary>
public sealed class MeshData
{
    public required Vector3[] Points;
    public required Vector3[] Normals;

    /// <summary>How sharp the outer edge at each vertex is, from 0 (smooth surface) to 1. Sharp edges are drawn lighter.</summary>
    public required float[] Edge;

    public required int[] Triangles;
}

/// <summary>Converts a solid to a mesh by the surface nets method: one vertex for each grid cell that the surface crosses.</summary>
public static class SurfaceNets
{
    /// <summary>
    /// Width, in cells, of the blocks into which the grid is divided. In blocks far from the surface, the distance to it is computed only once.
    /// </summary>
    const int BlockCells = 4;

    /// <summary>Converts a solid to a mesh and simplifies it.</summary>
    /// <param name="cell">Width of the grid's cells, in metres.</param>
    /// <param name="simplification">Allowed error of the simplified mesh, as a fraction of a cell; see <see cref="MeshSimplifier"/>.</param>
    public static MeshData Build(SdfSolid solid, float cell, float simplification = 0.4f)
    {
        var origin = solid.Bounds.Min - new Vector3(cell * 1.5f);
        var size = solid.Bounds.Max - solid.Bounds.Min;
        int nx = Count(size.X), ny = Count(size.Y), nz = Count(size.Z);
        var field = new float[nx * ny * nz];
        int Count(float s) => (int)MathF.Ceiling(s / cell / BlockCells + 1) * BlockCells + 1;
        int At(int x, int y, int z) => (z * ny + y) * nx + x;
        Vector3 Point(float x, float y, float z) => origin + new Vector3(x, y, z) * cell;

        // far from the surface, one sample is enough for a whole block of cells
        float reach = cell * BlockCells * 1.9f;
        for (int bz = 0; bz < nz; bz += BlockCells)
            for (int by = 0; by < ny; by += BlockCells)
                for (int bx = 0; bx < nx; bx += BlockCells)
                {
                    float half = BlockCells * 0.5f;
                    float centreDistance = solid.Distance(Point(bx + half, by + half, bz + half));
                    bool isFar = MathF.Abs(centreDistance) > reach;
                    for (int z = bz; z < Math.Min(bz + BlockCells, nz); z++)
                        for (int y = by; y < Math.Min(by + BlockCells, ny); y++)
                            for (int x = bx; x < Math.Min(bx + BlockCells, nx); x++)
                                field[At(x, y, z)] = isFar ? centreDistance : solid.Distance(Point(x, y, z));
                }

        var points = new List<Vector3>();
        var vertexOf = new int[nx * ny * nz];
        Array.Fill(vertexOf, -1);
        for (int z = 0; z < nz - 1; z++)
            for (int y = 0; y < ny - 1; y++)
                for (int x = 0; x < nx - 1; x++)
                {
                    int inside = 0;
                    for (int c = 0; c < 8; c++)
                        if (field[At(x + (c & 1), y + (c >> 1 & 1), z + (c >> 2))] < 0)
                            inside++;
                    if (inside is 0 or 8) continue;
                    var sum = Vector3.Zero;
                    int crossings = 0;
                    for (int c = 0; c < 8; c++)
                        for (int axis = 0; axis < 3; axis++)
                        {
                            if ((c >> axis & 1) != 0) continue;
                            int d = c | 1 << axis;
                            float a = field[At(x + (c & 1), y + (c >> 1 & 1), z + (c >> 2))], b = field[At(x + (d & 1), y + (d >> 1 & 1), z + (d >> 2))];
                            if (a < 0 == b < 0) continue;
                            var from = new Vector3(c & 1, c >> 1 & 1, c >> 2);
                            var to = new Vector3(d & 1, d >> 1 & 1, d >> 2);
                            sum += Vector3.Lerp(from, to, a / (a - b));
                            crossings++;
                        }
                    vertexOf[At(x, y, z)] = points.Count;
                    points.Add(Point(x, y, z) + sum / crossings * cell);
                }

        var triangles = new List<int>();
        for (int z = 1; z < nz - 1; z++)
            for (int y = 1; y < ny - 1; y++)
                for (int x = 1; x < nx - 1; x++)
                {
                    bool isInside = field[At(x, y, z)] < 0;
                    if (isInside != field[At(x + 1, y, z)] < 0)
                        Quad(At(x, y - 1, z - 1), At(x, y, z - 1), At(x, y, z), At(x, y - 1, z), isInside);
                    if (isInside != field[At(x, y + 1, z)] < 0)
                        Quad(At(x - 1, y, z - 1), At(x - 1, y, z), At(x, y, z), At(x, y, z - 1), isInside);
                    if (isInside != field[At(x, y, z + 1)] < 0)
                        Quad(At(x - 1, y - 1, z), At(x, y - 1, z), At(x, y, z), At(x - 1, y, z), isInside);
                }
        void Quad(int a, int b, int c, int d, bool outward)
        {
            int i = vertexOf[a], j = vertexOf[b], k = vertexOf[c], l = vertexOf[d];
            if (i < 0 || j < 0 || k < 0 || l < 0) return;
            if (!outward)
                (j, l) = (l, j);
            if ((points[i] - points[k]).LengthSquared() <= (points[j] - points[l]).LengthSquared())
                triangles.AddRange([i, j, k, i, k, l]);
            else
                triangles.AddRange([i, j, l, j, k, l]);
        }

        for (int i = 0; i < points.Count; i++)
            points[i] = MoveOntoSurface(solid, points[i], cell);
        (points, triangles) = MeshSimplifier.Simplify(points, triangles, cell * simplification, MathF.Min(cell * 5f, 0.055f));
        var normals = new Vector3[points.Count];
        var edge = new float[points.Count];
        for (int i = 0; i < points.Count; i++)
        {
            var p = points[i] = MoveOntoSurface(solid, points[i], cell);
            var n = Gradient(solid, p, cell * 0.45f);
            normals[i] = n.LengthSquared() < 1e-9f ? Vector3.UnitY : Vector3.Normalize(n);
            edge[i] = Sharpness(solid, p, normals[i]);
        }
        return new()
        {
            Points = [.. points],
            Normals = normals,
            Edge = edge,
            Triangles = [.. triangles]
        };
    }

    /// <summary>Moves a point onto the surface of the solid. If the surface is more than a cell away, the point stays where it is.</summary>
    static Vector3 MoveOntoSurface(SdfSolid solid, Vector3 start, float cell)
    {
        var p = start;
        for (int step = 0; step < 3; step++)
        {
            var g = Gradient(solid, p, cell * 0.25f);
            float slope = g.Length();
            if (slope < 1e-4f) break;
            float d = solid.Distance(p);
            p -= g * (Math.Clamp(d, -cell, cell) / (slope * slope));
            if (MathF.Abs(d) < cell * 0.01f) break;
        }
        return (p - start).Length() > cell ? start : p;
    }

    /// <summary>Returns the gradient of the distance to the solid at the point p. "e" is the step in metres with which it is measured.</summary>
    static Vector3 Gradient(SdfSolid solid, Vector3 p, float e)
    {
        var k = new Vector3(1, -1, -1);
        var l = new Vector3(-1, -1, 1);
        var m = new Vector3(-1, 1, -1);
        var n = Vector3.One;
        return (k * solid.Distance(p + k * e) + l * solid.Distance(p + l * e) + m * solid.Distance(p + m * e) + n * solid.Distance(p + n * e)) / (4 * e);
    }

    /// <summary>Returns how sharp the solid's edge is at a point of its surface, from 0 (smooth) to 1.</summary>
    static float Sharpness(SdfSolid solid, Vector3 p, Vector3 n)
    {
        const float h = 0.016f;
        var a = Vector3.Normalize(Vector3.Cross(n, MathF.Abs(n.Y) < 0.8f ? Vector3.UnitY : Vector3.UnitX)) * h;
        var b = Vector3.Cross(n, a);
        float bend = solid.Distance(p + a) + solid.Distance(p - a) + solid.Distance(p + b) + solid.Distance(p - b);
        return Math.Clamp((bend * 0.25f / h - 0.10f) / 0.32f, 0, 1);
    }
}
