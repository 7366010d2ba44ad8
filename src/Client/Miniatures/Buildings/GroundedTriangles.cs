using System.Numerics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Buildings;

/// <summary>Finds the parts of a broken building that are still connected to the ground.</summary>
public static class GroundedTriangles
{
    /// <summary>
    /// Size in metres of the grid cells with which connected triangles are found. Triangles in neighbouring cells count as connected.
    /// </summary>
    const float CellSize = .014f;

    /// <summary>Returns the triangles that are connected to the ground, directly or through others. "ground" is the ground's height.</summary>
    public static List<int> Find(IReadOnlyList<SolidVertex> points, List<int> triangles, float ground)
    {
        var filled = new HashSet<(int, int, int)>();
        for (var i = 0; i < triangles.Count; i += 3)
            foreach (var cell in Cells(points[triangles[i]].At, points[triangles[i + 1]].At, points[triangles[i + 2]].At)) filled.Add(cell);

        var open = new Stack<(int X, int Y, int Z)>(filled.Where(cell => cell.Item2 * CellSize <= ground));
        filled.ExceptWith(open);
        var held = new HashSet<(int, int, int)>(open);
        while (open.TryPop(out var at))
            for (var side = 0; side < 27; side++)
            {
                var next = (at.X + side % 3 - 1, at.Y + side / 3 % 3 - 1, at.Z + side / 9 - 1);
                if (!filled.Remove(next)) continue;
                held.Add(next);
                open.Push(next);
            }
        return [.. triangles.Chunk(3).Where(t => held.Contains(Cell(points[t[0]].At))).SelectMany(t => t)];
    }

    /// <summary>Returns the cells that a triangle passes through.</summary>
    static IEnumerable<(int, int, int)> Cells(Vector3 a, Vector3 b, Vector3 c)
    {
        var steps = 1 + (int)(MathF.Max((b - a).Length(), MathF.Max((c - a).Length(), (c - b).Length())) / CellSize);
        for (var i = 0; i <= steps; i++)
            for (var k = 0; k <= steps - i; k++)
                yield return Cell(a + (b - a) * i / steps + (c - a) * k / steps);
    }

    static (int, int, int) Cell(Vector3 at) => ((int)MathF.Floor(at.X / CellSize), (int)MathF.Floor(at.Y / CellSize), (int)MathF.Floor(at.Z / CellSize));
}
