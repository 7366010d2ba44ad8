using System.Numerics;

namespace Vexillora.Engine.Modelling;

/// <summary>Creates the mesh of a thin sheet, such as a flag, from a function that gives the position for each (u, v).</summary>
public static class Cloth
{
    /// <summary>Creates the mesh of a thin sheet, such as a flag.</summary>
    /// <param name="surface">Returns the position for u from -1 to 1 (across) and v from 0 to 1 (down).</param>
    /// <param name="across">Number of columns into which the sheet is divided.</param>
    /// <param name="down">Number of rows into which the sheet is divided.</param>
    /// <param name="thick">Distance of each side from the surface.</param>
    /// <param name="from">Value of v at which the sheet begins.</param>
    /// <param name="to">Value of v at which the sheet ends.</param>
    public static MeshData Build(Func<float, float, Vector3> surface, int across, int down, float thick, float from = 0, float to = 1)
    {
        var points = new List<Vector3>();
        var normals = new List<Vector3>();
        var edge = new List<float>();
        var triangles = new List<int>();
        Vector3 Normal(float u, float v)
        {
            const float e = 0.01f;
            return Vector3.Normalize(Vector3.Cross(surface(u + e, v) - surface(u - e, v), surface(u, v + e) - surface(u, v - e)));
        }
        for (int side = 0; side < 2; side++)
            for (int j = 0; j <= down; j++)
                for (int i = 0; i <= across; i++)
                {
                    float u = i * 2f / across - 1, v = from + (to - from) * j / down;
                    var n = Normal(u, v) * (side == 0 ? 1 : -1);
                    bool rim = i == 0 || i == across || j == 0 || j == down;
                    points.Add(surface(u, v) + n * thick * (rim ? 0.45f : 1));
                    normals.Add(n);
                    edge.Add(rim ? 0.8f : 0);
                }
        int row = across + 1, back = row * (down + 1);
        void Quad(int a, int b, int c, int d) => triangles.AddRange([a, b, c, a, c, d]);
        for (int j = 0; j < down; j++)
            for (int i = 0; i < across; i++)
            {
                int a = j * row + i;
                Quad(a, a + 1, a + row + 1, a + row);
                Quad(back + a, back + a + row, back + a + row + 1, back + a + 1);
            }
        for (int i = 0; i < across; i++)
        {
            Quad(i, back + i, back + i + 1, i + 1);
            int a = down * row + i;
            Quad(a, a + 1, back + a + 1, back + a);
        }
        for (int j = 0; j < down; j++)
        {
            int a = j * row, b = a + across;
            Quad(a, a + row, back + a + row, back + a);
            Quad(b, back + b, back + b + row, b + row);
        }
        return new()
        {
            Points = [.. points],
            Normals = [.. normals],
            Edge = [.. edge],
            Triangles = [.. triangles]
        };
    }
}
