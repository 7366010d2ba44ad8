using System.Numerics;
using System.Runtime.InteropServices;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Map.Battlegrounds.Scenery;

/// <summary>
/// Shape of a battleground's terrain: a flat meadow for the fight, a hill for a town or castle, and gentle waves around them. "LevelWidth" is half
/// the width of the flat part, "LevelDepth" how far it reaches behind the fight.
/// </summary>
sealed record Terrain(Vector2 Hill, float HillHeight, float HillWidth, float LevelWidth, float LevelDepth)
{
    public float HeightAt(float x, float z)
    {
        var away = new Vector2(x / LevelWidth, (z + LevelDepth * .5f - 1.5f) / (LevelDepth * .5f + 1.5f)).Length();
        var waves = .22f * MathF.Sin(x * .42f + 1.1f) * MathF.Cos(z * .31f) + .16f * MathF.Sin(x * .21f - z * .27f + 2) + .05f * MathF.Sin(x * 1.1f + z * .7f);
        var rise = Smooth(1.25f, .55f, new Vector2((x - Hill.X) / HillWidth, (z - Hill.Y) / (HillWidth * .85f)).Length());
        return waves * Smooth(.85f, 1.8f, away) * (1 - rise * .85f) + HillHeight * rise;
    }

    public Vector3 PointAt(float x, float z) => new(x, HeightAt(x, z), z);

    Vector3 Normal(float x, float z)
    {
        const float e = .15f;
        return Vector3.Normalize(new(HeightAt(x - e, z) - HeightAt(x + e, z), 2 * e, HeightAt(x, z - e) - HeightAt(x, z + e)));
    }

    static float Smooth(float from, float to, float v)
    {
        var t = Math.Clamp((v - from) / (to - from), 0, 1);
        return t * t * (3 - 2 * t);
    }

    /// <summary>Builds the ground as two meshes: a near one around the fight, on which the soldiers cast shadows, and a far one.</summary>
    public (Mesh Near, Mesh Far) Build()
    {
        const int across = 70, deep = 76;
        var points = new GroundVertex[(across + 1) * (deep + 1)];
        for (var j = 0; j <= deep; j++)
            for (var i = 0; i <= across; i++)
            {
                float side = i * 2f / across - 1, away = j / (float)deep;
                float x = MathF.Sign(side) * (12 * MathF.Abs(side) + 48 * MathF.Pow(MathF.Abs(side), 4)), z = 9 - 34 * away - 50 * MathF.Pow(away, 4);
                points[j * (across + 1) + i] = new(PointAt(x, z), Normal(x, z));
            }
        List<int> near = [], far = [];
        for (var j = 0; j < deep; j++)
            for (var i = 0; i < across; i++)
            {
                int a = j * (across + 1) + i, b = a + 1, c = b + across + 1, d = c - 1;
                var p = points[a].At;
                (MathF.Abs(p.X) < 7 && p.Z is > -8 and < 4.5f ? near : far).AddRange([a, b, c, a, c, d]);
            }
        return (Part(near), Part(far));

        // each mesh has only the vertices that it uses, so that its bounds are right
        Mesh<GroundVertex> Part(List<int> triangles)
        {
            var used = triangles.Distinct().ToArray();
            var places = used.Select((corner, i) => (corner, i)).ToDictionary(u => u.corner, u => u.i);
            return new([.. used.Select(corner => points[corner])], [.. triangles.Select(corner => places[corner])]);
        }
    }
}

/// <summary>Vertex of a battleground's terrain.</summary>
[StructLayout(LayoutKind.Sequential)]
readonly record struct GroundVertex(Vector3 At, Vector3 Normal) : IVertex
{
    public static IReadOnlyList<VertexAttribute> Attributes { get; } = [new(3, ComponentType.Float), new(3, ComponentType.Float)];
    public Vector3 Position => At;
}
