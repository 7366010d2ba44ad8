using System.Numerics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Buildings;

/// <summary>Builds details that many building parts share: openings, battlements, roofs and flags.</summary>
static class Details
{
    static Vector3 V(float x, float y, float z) => new(x, y, z);

    /// <summary>Builds a window or door with a round arch. It faces the viewer, and the middle of its lower edge is at the origin.</summary>
    /// <param name="inside">Surface material of the panes or the door.</param>
    /// <param name="frame">Surface material of the frame; null for none.</param>
    /// <param name="rim">Width of the frame.</param>
    public static void BuildOpening(MeshBuilder m, float width, float height, string inside, string? frame = "trim", float rim = .016f)
    {
        Vector2[] Arch(float half, float head, float foot)
        {
            var p = new List<Vector2> { new(-half, foot), new(half, foot) };
            for (int i = 0; i <= 6; i++)
            {
                var (sin, cos) = MathF.SinCos(i / 6f * MathF.PI);
                p.Add(new(cos * half, head + sin * half * 1.15f));
            }
            return [.. p];
        }
        float h = height - width * .575f;
        if (frame != null)
            m.Plate(frame, rim, Arch(width / 2 + rim, h, -rim * .6f));
        m.At(0, 0, frame == null ? 0 : rim * .75f, 0, () => m.Plate(inside, rim * .4f, Arch(width / 2, h, 0)));
    }

    /// <summary>
    /// Builds windows around a round wall, at these angles in degrees from the front. "inside" is the surface material of the panes, such as "lit".
    /// </summary>
    public static void BuildWindowsAround(MeshBuilder m, float r, float y, float width, float height, string inside, params ReadOnlySpan<float> angles)
    {
        foreach (float a in angles)
        {
            var (sin, cos) = MathF.SinCos(a * MathF.PI / 180);
            m.At(sin * r, y, cos * r, a, () => BuildOpening(m, width, height, inside, "trim", MathF.Min(.014f, width * .3f)));
        }
    }

    /// <summary>Builds battlements along a straight wall from point "a" to point "b". "finish" is their surface material, such as "stone".</summary>
    public static void BuildBattlements(MeshBuilder m, string finish, Vector3 a, Vector3 b, float size = .062f, float thickness = .040f)
    {
        float length = (b - a).Length();
        int n = Math.Max(2, (int)MathF.Round(length / (size * 1.75f)));
        float angle = MathF.Atan2(-(b.Z - a.Z), b.X - a.X) * 180 / MathF.PI;
        for (int i = 0; i < n; i++)
            m.Block(finish, Vector3.Lerp(a, b, (i + .5f) / n), V(size, size * 1.05f, thickness), angle);
    }

    public static void BuildRoundBattlements(MeshBuilder m, string finish, float r, float y, float size = .055f, float thickness = .036f)
    {
        int n = Math.Max(6, (int)MathF.Round(r * MathF.Tau / (size * 1.8f)));
        for (int i = 0; i < n; i++)
        {
            var (sin, cos) = MathF.SinCos((i + .5f) * MathF.Tau / n);
            m.Block(finish, V(sin * (r - thickness / 2), y, cos * (r - thickness / 2)), V(size, size, thickness), (i + .5f) * 360 / n);
        }
    }

    /// <summary>Builds a pointed roof over any outline. Its shape is "pyramid", "bell", "dome", or a cone for all other words.</summary>
    /// <param name="y">Height at which the roof begins.</param>
    /// <param name="finish">Surface material, such as "roof" (tiles).</param>
    /// <param name="eaves">How far the roof projects over the outline.</param>
    public static void BuildRoof(MeshBuilder m, Outline o, float y, float height, string shape, string finish = "roof", float eaves = .035f,
        string? tip = "cap")
    {
        float R = o.Inner + eaves;
        const int steps = 9;
        var p = new List<(float, float)> { (-o.Inner * .4f, y + .004f), (eaves, y - .012f) };
        for (int i = 0; i <= steps; i++)
        {
            float t = i / (float)steps;
            float r = shape switch
            {
                "pyramid" => 1 - t,
                "bell" => .62f * MathF.Pow(1 - t, 1.6f) + .38f * MathF.Pow(MathF.Max(0, MathF.Cos(t * MathF.PI / 2)), 1.2f) * (1 - t * .35f),
                "dome" => t < .7f ? .92f * MathF.Sqrt(1 - MathF.Pow(t / .74f, 2.2f)) + .08f * (1 - t) : 1.12f * (1 - t),
                _ => .82f * (1 - t) + .18f * MathF.Pow(1 - t, 3),
            };
            p.Add((MathF.Max(r * R, .009f) - o.Inner, y + .006f + t * height));
        }
        m.Loft(o, m.Finish(finish), .008f, [.. p]);
        if (tip == null) return;
        float s = MathF.Min(.03f, .012f + R * .07f);
        m.Ball(tip, V(0, y + height + s * .5f, 0), s, 1, 8);
        m.Pole(tip, V(0, y + height + s, 0), V(0, y + height + s * 4.2f, 0), s * .34f, 0, 6);
    }

    /// <summary>Builds a flag on a pole; the shader makes the cloth wave.</summary>
    public static void BuildFlag(MeshBuilder m, float height, float size, string pole = "oak", bool forked = true)
    {
        m.Pole(pole, default, V(0, height, 0), .010f + size * .02f, .008f + size * .012f, 6);
        m.Ball("cap", V(0, height + .012f, 0), .016f + size * .03f, 1, 8);
        const int across = 8;
        float width = size * 1.5f;
        (float, float, string)[] bands = [(0, .10f, "cloth-edge"), (.10f, .90f, "cloth"), (.90f, 1, "cloth-edge")];
        foreach (var (low, high, finish) in bands)
            foreach (int side in (ReadOnlySpan<int>)[1, -1])
            {
                var f = m.Finish(finish);
                var ids = new int[across + 1, 2];
                for (int i = 0; i <= across; i++)
                {
                    float t = i / (float)across, narrow = forked ? 1 - .45f * t : 1;
                    for (int k = 0; k < 2; k++)
                    {
                        float v = (k == 0 ? low : high) - .5f;
                        ids[i, k] = m.Point(V(.010f + t * width, height - size * (.52f - v * narrow), side * .002f), V(0, 0, side), new(t, size), f);
                    }
                }
                for (int i = 0; i < across; i++)
                    m.Quad(ids[i, 0], ids[i + 1, 0], ids[i + 1, 1], ids[i, 1]);
            }
    }

    /// <summary>Builds a banner with a star, which hangs on a wall.</summary>
    public static void BuildHangingBanner(MeshBuilder m, float width, float height, string emblem = "cap")
    {
        Vector2[] Shape(float half, float top, float low, float point) =>
            [new(-half, top), new(-half, low), new(0, low - point), new(half, low), new(half, top)];
        m.Plate("cap", .007f, Shape(width / 2, 0, -height * .86f, height * .14f));
        m.At(0, 0, .005f, 0, () => m.Plate("drape", .006f, Shape(width / 2 - .010f, -.004f, -height * .84f, height * .13f)));
        m.At(0, -height * .45f, .010f, 0, () => BuildStar(m, emblem, width * .28f, .005f));
        m.Pole("oak", V(-width * .6f, .006f, .004f), V(width * .6f, .006f, .004f), .008f);
    }

    public static void BuildStar(MeshBuilder m, string finish, float r, float thickness, int points = 5)
    {
        var p = new Vector2[points * 2];
        for (int i = 0; i < p.Length; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / points);
            p[i] = new Vector2(sin, cos) * (i % 2 == 0 ? r : r * .45f);
        }
        m.Plate(finish, thickness, p);
    }
}
