using System.Numerics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine.Modelling;

/// <summary>Removes the triangles of a mesh that can't be seen from certain directions.</summary>
public static class HiddenTriangleRemover
{
    /// <summary>Pixels per metre of the image by which visible triangles are found. The game never shows the mesh in more detail.</summary>
    const float PixelsPerMetre = 300;

    /// <summary>Returns the mesh without the triangles that are hidden from all given directions.</summary>
    /// <param name="towardsViewer">Directions from the mesh to the viewer.</param>
    public static Mesh<SolidVertex> Remove(Mesh<SolidVertex> mesh, params ReadOnlySpan<Vector3> towardsViewer)
    {
        var isVisible = new bool[mesh.Triangles.Length / 3];
        if (isVisible.Length == 0) return mesh;
        foreach (var direction in towardsViewer) MarkVisible(mesh, Matrix4x4.CreateLookAt(Vector3.Normalize(direction), Vector3.Zero, Vector3.UnitY), isVisible);
        var newIndices = new Dictionary<int, int>();
        var vertices = new List<SolidVertex>();
        var triangles = new List<int>();
        for (var i = 0; i < mesh.Triangles.Length; i++)
        {
            if (!isVisible[i / 3]) continue;
            var corner = mesh.Triangles[i];
            if (!newIndices.TryGetValue(corner, out var newIndex))
            {
                newIndices[corner] = newIndex = vertices.Count;
                vertices.Add(mesh.Vertices[corner]);
            }
            triangles.Add(newIndex);
        }
        return new([.. vertices], [.. triangles]);
    }

    /// <summary>
    /// Marks the triangles that are visible from one direction: draws the number of each into an image with a depth test, and sees which numbers
    /// remain.
    /// </summary>
    static void MarkVisible(Mesh<SolidVertex> mesh, Matrix4x4 view, bool[] isVisible)
    {
        var p = Array.ConvertAll(mesh.Vertices, v => Vector3.Transform(v.At, view));
        var (low, high) = (p.Aggregate(Vector3.Min), p.Aggregate(Vector3.Max));
        for (var i = 0; i < p.Length; i++) p[i] = new((p[i].X - low.X) * PixelsPerMetre + 1, (p[i].Y - low.Y) * PixelsPerMetre + 1, p[i].Z);

        int width = (int)((high.X - low.X) * PixelsPerMetre) + 4, height = (int)((high.Y - low.Y) * PixelsPerMetre) + 4;
        var depth = new float[width * height];
        var triangleAt = new int[width * height];
        Array.Fill(depth, float.MinValue);
        for (var t = 0; t < isVisible.Length; t++)
        {
            Vector3 a = p[mesh.Triangles[t * 3]], b = p[mesh.Triangles[t * 3 + 1]], c = p[mesh.Triangles[t * 3 + 2]];
            isVisible[t] |= IsMovedByShader(mesh.Vertices[mesh.Triangles[t * 3]]);
            var area = Cross(a, b, c);
            if (area <= 0) continue; // it faces away
            int left = (int)MathF.Min(a.X, MathF.Min(b.X, c.X)), right = (int)MathF.Max(a.X, MathF.Max(b.X, c.X)) + 1;
            int lower = (int)MathF.Min(a.Y, MathF.Min(b.Y, c.Y)), upper = (int)MathF.Max(a.Y, MathF.Max(b.Y, c.Y)) + 1;
            for (var y = lower; y <= upper; y++)
                for (var x = left; x <= right; x++)
                {
                    var q = new Vector3(x, y, 0);
                    float u = Cross(b, c, q) / area, v = Cross(c, a, q) / area, w = 1 - u - v;
                    if (u < 0 || v < 0 || w < 0) continue;
                    var pixelDepth = u * a.Z + v * b.Z + w * c.Z;
                    var point = y * width + x;
                    if (pixelDepth <= depth[point]) continue;
                    (depth[point], triangleAt[point]) = (pixelDepth, t + 1);
                }
        }
        foreach (var t in triangleAt)
            if (t > 0) isVisible[t - 1] = true;
    }

    /// <summary>
    /// Whether a shader moves the vertex while the game runs, as in flags and flames. Triangles with such vertices are kept, because they can become
    /// visible.
    /// </summary>
    static bool IsMovedByShader(SolidVertex v) => (Pattern)(v.Surface >> 24) is Pattern.Cloth or Pattern.Flame;

    static float Cross(Vector3 a, Vector3 b, Vector3 c) => (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
}
