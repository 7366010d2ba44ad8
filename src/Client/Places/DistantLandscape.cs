using System.Numerics;
using Vexillora.Client.Core.Paintings;
using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Places;

/// <summary>Builds distant landscapes for outdoor 3D scenes: sky, clouds, fields, rivers, villages and woods.</summary>
static class DistantLandscape
{
    static Vector3 V(float x, float y, float z) => new(x, y, z);

    /// <summary>Builds a flat, upright sky, which the scene's light doesn't change. The function "colour" returns the colour at each point.</summary>
    /// <param name="low">Lower left corner of the sky (x, y).</param>
    /// <param name="high">Upper right corner of the sky (x, y).</param>
    /// <param name="cell">Distance between neighbouring vertices, in metres.</param>
    /// <param name="beside">Width in metres by which the sky continues on both sides, for very wide windows.</param>
    public static void BuildSky(PlaceBuilder scene, Vector2 low, Vector2 high, float z, float cell, Func<Vector2, Vector3> colour, float beside = 0)
    {
        int across = (int)((high.X - low.X) / cell), up = (int)((high.Y - low.Y) / cell);
        var ids = new int[across + 1, up + 1];
        for (var i = 0; i <= across; i++)
            for (var k = 0; k <= up; k++)
            {
                var at = low + (high - low) * new Vector2(i / (float)across, k / (float)up);
                ids[i, k] = scene.Static.Point(new(at, z), Vector3.UnitZ, default,
                    new(Vector3.Clamp(colour(at), Vector3.Zero, Vector3.One), Gloss: 0, Glow: 1));
                if (i > 0 && k > 0) scene.Static.Quad(ids[i - 1, k - 1], ids[i, k - 1], ids[i, k], ids[i - 1, k]);
            }

        // These parts cast no shadows: a larger area would make the shadow map of the scene coarser.
        for (var k = 1; beside > 0 && k <= up; k++)
        {
            scene.Animated.Quad(Beside(low.X, -beside, k - 1), Beside(low.X, 0, k - 1), Beside(low.X, 0, k), Beside(low.X, -beside, k));
            scene.Animated.Quad(Beside(high.X, 0, k - 1), Beside(high.X, beside, k - 1), Beside(high.X, beside, k), Beside(high.X, 0, k));
        }

        int Beside(float edge, float distance, int k)
        {
            var at = new Vector2(edge, float.Lerp(low.Y, high.Y, k / (float)up));
            return scene.Animated.Point(new(at.X + distance, at.Y, z), Vector3.UnitZ, default,
                new(Vector3.Clamp(colour(at), Vector3.Zero, Vector3.One), Gloss: 0, Glow: 1));
        }
    }

    /// <summary>
    /// Builds ground between the corners "low" and "high" (x, z). The function "height" returns its height at each point, and "paint" the surface
    /// material for a position and a normal.
    /// </summary>
    public static void BuildGround(
        PlaceBuilder scene, Vector2 low, Vector2 high, float cell, Func<float, float, float> height, Func<Vector3, Vector3, SurfaceFinish> paint)
    {
        int across = (int)((high.X - low.X) / cell), depth = (int)((high.Y - low.Y) / cell);
        var ids = new int[across + 1, depth + 1];
        for (var i = 0; i <= across; i++)
            for (var k = 0; k <= depth; k++)
            {
                var (at, normal) = SampleGround(height, low + (high - low) * new Vector2(i / (float)across, k / (float)depth), cell * .6f);
                ids[i, k] = scene.Static.Point(at, normal, new(at.X, at.Z), paint(at, normal));
                if (i > 0 && k > 0) scene.Static.Quad(ids[i - 1, k - 1], ids[i, k - 1], ids[i, k], ids[i - 1, k]);
            }
    }

    /// <summary>Builds fields with crooked borders between the corners "low" and "high" (x, z).</summary>
    /// <param name="cell">Width of the squares from which the mesh is built, in metres. Each field consists of several squares.</param>
    /// <param name="height">Returns the ground's height at x and z.</param>
    /// <param name="crops">Names of surface materials, from which each field gets one.</param>
    public static void BuildFields(PlaceBuilder scene, Vector2 low, Vector2 high, float cell, Func<float, float, float> height, params string[] crops)
    {
        int across = (int)((high.X - low.X) / cell), depth = (int)((high.Y - low.Y) / cell);
        for (var i = 0; i < across; i++)
            for (var k = 0; k < depth; k++)
            {
                var column = (i + k / 3 % 2 * 2) / 4;
                var row = k / 3;
                var crop = scene.Static.Finish(crops[(int)(MathF.Abs(MathF.Sin(column * 12.9f + row * 78.2f) * 43758) % crops.Length)]);
                int Corner(int a, int b)
                {
                    var at = low + new Vector2(a, b) * cell;
                    var shift = new Vector2(Noise.At(at.X * .3f, at.Y * .3f, 2), Noise.At(at.Y * .3f + 9, at.X * .3f, 2)) * cell * 1.6f;
                    var (there, normal) = SampleGround(height, at + shift, cell * .5f);
                    return scene.Static.Point(there, normal, default, crop);
                }
                scene.Static.Quad(Corner(i, k), Corner(i + 1, k), Corner(i + 1, k + 1), Corner(i, k + 1));
            }
    }

    /// <summary>
    /// Returns the point of the ground at a horizontal position, and its normal. "e" is the distance to the neighbouring points from which the normal
    /// is calculated.
    /// </summary>
    static (Vector3 At, Vector3 Normal) SampleGround(Func<float, float, float> height, Vector2 p, float e)
    {
        var normal = V(height(p.X - e, p.Y) - height(p.X + e, p.Y), 2 * e, height(p.X, p.Y - e) - height(p.X, p.Y + e));
        return (V(p.X, height(p.X, p.Y), p.Y), Vector3.Normalize(normal));
    }

    /// <summary>Builds a river or road on the ground.</summary>
    /// <param name="finish">Name of its surface material, such as "river".</param>
    /// <param name="height">Returns the ground's height at x and z.</param>
    /// <param name="from">Width at the beginning, in metres; "to" is the width at the end.</param>
    /// <param name="lift">Height above the ground, in metres.</param>
    /// <param name="path">Points (x, z) through which the river or road leads.</param>
    public static void BuildRibbon(PlaceBuilder scene, string finish, Func<float, float, float> height, float from, float to, float lift, params Vector2[] path)
    {
        const int steps = 10;
        var f = scene.Static.Finish(finish);
        int left = -1, right = -1;
        for (var i = 0; i <= (path.Length - 1) * steps; i++)
        {
            var t = i / (float)steps;
            Vector2 at = PointOnCurve(path, t), side = Vector2.Normalize(PointOnCurve(path, t + .05f) - PointOnCurve(path, t - .05f));
            side = new Vector2(-side.Y, side.X) * float.Lerp(from, to, t / (path.Length - 1)) / 2;
            int Edge(Vector2 p) => scene.Static.Point(V(p.X, height(at.X, at.Y) + lift, p.Y), Vector3.UnitY, p, f);
            var (a, b) = (Edge(at - side), Edge(at + side));
            if (i > 0) scene.Static.Quad(left, right, b, a);
            left = a;
            right = b;
        }
    }

    /// <summary>Returns a point on the smooth curve through all points of "path": the first point at t = 0, the second at t = 1.</summary>
    public static Vector2 PointOnCurve(Vector2[] path, float t)
    {
        t = Math.Clamp(t, 0, path.Length - 1);
        var i = Math.Min((int)t, path.Length - 2);
        Vector2 At(int k) => path[Math.Clamp(k, 0, path.Length - 1)];
        Vector2 a = At(i - 1), b = At(i), c = At(i + 1), d = At(i + 2);
        var u = t - i;
        return .5f * (2 * b + (c - a) * u + (2 * a - 5 * b + 4 * c - d) * u * u + (3 * b - a - 3 * c + d) * u * u * u);
    }

    /// <summary>Builds a cloud of soft balls with a flat lower side, about 2 metres wide at size 1.</summary>
    /// <param name="finish">Name of the cloud's surface material, such as "cloud".</param>
    /// <param name="seed">Any number. Each gives the cloud another shape.</param>
    public static void BuildCloud(PlaceBuilder scene, string finish, int seed = 1, float size = 1)
    {
        var random = new Random(seed);
        var puffs = Enumerable.Range(0, 8).Select(i =>
        {
            var middle = 1 - MathF.Abs(i - 3.5f) / 4;
            var at = V((i - 3.5f) * .27f, .08f + middle * .22f * random.NextSingle(), (random.NextSingle() - .5f) * .25f);
            var r = .13f + .22f * middle * (.75f + .4f * random.NextSingle());
            return SdfSolid.Ball(at * size, r * size);
        }).ToArray();
        var foot = SdfSolid.Block(V(0, 1.0f, 0) * size, V(2, 1.0f, 2) * size, 0);
        scene.SoftForm(SdfSolid.Union(.07f * size, puffs).Intersect(foot, .10f * size), _ => finish, .060f * size);
    }

    /// <summary>Builds a village: small houses around a church.</summary>
    public static void BuildVillage(PlaceBuilder scene, Func<float, float, float> height, Vector2 at, float size, int houses)
    {
        string[] roofs = ["town-tiles", "bright-tiles", "new-thatch"];
        for (var i = 0; i < houses; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            var p = at + new Vector2(sin, cos * .6f) * size * (.55f + .28f * MathF.Sqrt(i));
            AddBuildingPart(scene, height, p, i * 47 % 60 - 30, size, $"cottage s=.45 roof={roofs[i % 3]}");
        }
        AddBuildingPart(scene, height, at, 20, size * 1.5f, "steeple h=.5");
    }

    /// <summary>Adds a building or tree at a point on the ground.</summary>
    /// <param name="height">Returns the ground's height at x and z.</param>
    /// <param name="part">
    /// Name from <see cref="Parts.All"/>, followed by settings that depend on the part, such as "fort h=.5" for a watchtower with this height.
    /// </param>
    public static void AddBuildingPart(PlaceBuilder scene, Func<float, float, float> height, Vector2 at, float angle, float size, string part) =>
        scene.Static.At(at.X, height(at.X, at.Y) - .03f * size, at.Y, angle, () => Parts.All[part.Split(' ')[0]](scene.Static, new(part)), size);

    /// <summary>
    /// Plants up to "seeds" firs and round trees in irregular groups, between the corners "low" and "high" (x, z). No tree stands where "bare" returns
    /// true.
    /// </summary>
    public static void BuildWoods(
        PlaceBuilder scene, Func<float, float, float> height, Vector2 low, Vector2 high, int seeds, float size, Func<Vector2, bool>? bare = null)
    {
        var random = new Random(4);
        for (var i = 0; i < seeds; i++)
        {
            var at = low + (high - low) * new Vector2(random.NextSingle(), random.NextSingle());
            var grown = size * (.7f + .6f * random.NextSingle());
            var kind = Noise.At(at.X * .12f + 3, at.Y * .12f, 2);
            if (Noise.At(at.X * .22f, at.Y * .22f + 5, 3) < .05f || bare?.Invoke(at) == true) continue;
            scene.Static.At(at.X, height(at.X, at.Y) - .04f, at.Y, i * 40, () =>
            {
                if (kind > 0) Parts.All["round-tree"](scene.Static, new(FormattableString.Invariant($"round-tree s={grown}")));
                else BuildFir(scene.Static, grown * 1.25f);
            });
        }
    }

    /// <summary>Builds a simple fir of three cones, for trees that are far away.</summary>
    public static void BuildFir(MeshBuilder m, float height, string finish = "far-fir")
    {
        for (var i = 0; i < 3; i++)
        {
            var (r, y) = (height * (.24f - .06f * i), height * (.08f + .27f * i));
            m.Loft(Outline.Circle(r, 7), m.Finish(finish), 0, (0, y), (-r, y + height * .42f));
        }
    }
}
