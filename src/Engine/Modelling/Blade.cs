using System.Numerics;

namespace Vexillora.Engine.Modelling;

/// <summary>Creates the mesh of a sword's blade along +y, with its edges towards +z and -z. Both sides have a flat middle between two bevels.</summary>
public static class Blade
{
    /// <param name="from">Height (y) at which the blade begins.</param>
    /// <param name="to">Height (y) at which the blade ends.</param>
    /// <param name="curve">Distance by which the tip is bent towards +z.</param>
    /// <param name="belly">How much wider the blade is in its middle, as a fraction of its width.</param>
    public static MeshData Build(float from, float to, float halfWidth, float halfThickness, float curve, float belly = 0)
    {
        float[] stations = [0, .18f, .36f, .54f, .70f, .84f, .93f, 1];
        float HalfWidth(float t)
        {
            float taper = 1 - .20f * t + belly * MathF.Sin(t * MathF.PI);
            float tip = t > .84f ? MathF.Sqrt(MathF.Max(0, (1 - t) / .16f)) : 1;
            return halfWidth * taper * tip;
        }
        Vector3[] Section(float t)
        {
            float w = MathF.Max(HalfWidth(t), .0015f);
            float x = halfThickness * (1 - .35f * t) * MathF.Min(1, w / (halfWidth * .4f));
            float y = from + (to - from) * t;
            float z = curve * t * t;
            return [new(0, y, z + w), new(x, y, z + w * .42f), new(x, y, z - w * .42f), new(0, y, z - w), new(-x, y, z - w * .42f), new(-x, y, z + w * .42f)];
        }
        var points = new List<Vector3>();
        var normals = new List<Vector3>();
        var edge = new List<float>();
        var triangles = new List<int>();
        for (int i = 1; i < stations.Length; i++)
        {
            var a = Section(stations[i - 1]);
            var b = Section(stations[i]);
            for (int k = 0; k < 6; k++)
            {
                int l = (k + 1) % 6, start = points.Count;
                var normal = Vector3.Normalize(Vector3.Cross(b[k] - a[l], a[k] - a[l]));
                var away = new Vector3((a[k].X + a[l].X) * 4, 0, (a[k].Z + a[l].Z) / 2 - curve * stations[i] * stations[i]);
                if (Vector3.Dot(normal, away) < 0)
                    normal = -normal;
                points.AddRange([a[k], a[l], b[l], b[k]]);
                foreach (int c in (ReadOnlySpan<int>)[k, l, l, k])
                {
                    normals.Add(normal);
                    edge.Add(c is 0 or 3 ? 1 : .12f);
                }
                bool outward = Vector3.Dot(Vector3.Cross(a[l] - a[k], b[l] - a[k]), normal) > 0;
                triangles.AddRange(outward
                    ? [start, start + 1, start + 2, start, start + 2, start + 3]
                    : [start, start + 2, start + 1, start, start + 3, start + 2]);
            }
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
