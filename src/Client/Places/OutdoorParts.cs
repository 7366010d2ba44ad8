using System.Numerics;
using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Places;

/// <summary>Builds parts that outdoor scenes share: sky, hills, trees, towers and walls.</summary>
static class OutdoorParts
{
    // Distant parts are added to PlaceBuilder.Animated instead of Static, because they don't need the shadows that are baked for Static.

    /// <summary>Length in metres of one unit in the descriptions of castle parts, which is half a castle's width.</summary>
    const float Unit = 6;

    static readonly float[] sides = [-1, 1];

    static Vector3 V(float x, float y, float z) => new(x, y, z);

    static SurfaceFinish GlowingFinish(string colour, float glow = 1) => new(SurfaceFinish.Hex(colour), Gloss: 0, Glow: glow);

    /// <summary>Builds the sky.</summary>
    /// <param name="colours">Colours such as "#54488c", from the horizon upwards.</param>
    public static void BuildSky(PlaceBuilder scene, float distance, params string[] colours)
    {
        const int across = 10;
        var ids = new int[across + 1, colours.Length];
        for (var i = 0; i <= across; i++)
            for (var k = 0; k < colours.Length; k++)
            {
                var at = V((i / (float)across - .5f) * distance * 2.6f, distance * (-.06f + .72f * k / (colours.Length - 1)), -distance);
                ids[i, k] = scene.Animated.Point(at, Vector3.UnitZ, default, GlowingFinish(colours[k]));
            }
        for (var i = 0; i < across; i++)
            for (var k = 1; k < colours.Length; k++) scene.Animated.Quad(ids[i, k - 1], ids[i + 1, k - 1], ids[i + 1, k], ids[i, k]);
    }

    public static void BuildStars(PlaceBuilder scene, float distance, int count = 90)
    {
        for (var i = 0; i < count; i++)
        {
            var x = (scene.Random.NextSingle() - .5f) * distance * 2;
            var y = distance * (.10f + .55f * MathF.Sqrt(scene.Random.NextSingle()));
            var r = distance * (.0010f + .0018f * MathF.Pow(scene.Random.NextSingle(), 3));
            scene.Animated.At(x, y, .3f - distance, 0, () => Details.BuildStar(scene.Animated, "moon", r * 1.5f, .01f, 4));
        }
    }

    public static void BuildMoon(PlaceBuilder scene, Vector3 at, float r, string light = "moon", string halo = "moon-halo")
    {
        scene.Animated.At(at.X, at.Y, at.Z, 0, () => scene.Animated.Plate(light, .01f, CirclePoints(r)));
        scene.Halo(at + V(0, 0, .1f), r * 4.5f, halo);
    }

    public static Vector2[] CirclePoints(float r, int corners = 36) =>
        [.. Enumerable.Range(0, corners).Select(i => MathF.SinCos(i * MathF.Tau / corners)).Select(a => new Vector2(a.Sin, a.Cos) * r)];

    /// <summary>Builds a round cloud of several balls.</summary>
    /// <param name="finish">Name of the surface material, such as "white-cloud".</param>
    public static void BuildCloud(PlaceBuilder scene, Vector3 at, float size, string finish)
    {
        foreach (var (x, y, r) in new[]
        {
            (0f, .12f, .50f),
            (-.55f, 0f, .34f),
            (.55f, .02f, .38f),
            (-.95f, -.08f, .20f),
            (1.0f, -.08f, .22f),
            (.22f, .22f, .36f),
        })
            scene.Animated.Within(Matrix4x4.CreateScale(1, .72f, .3f) * Matrix4x4.CreateTranslation(at + V(x, y, 0) * size),
                () => scene.Animated.Ball(finish, default, r * size, 1, 22));
    }

    /// <summary>Builds distant hills whose colour changes from "crest" at the top to "foot" below, as if in mist.</summary>
    /// <param name="rough">How much the ridge rises and falls, in metres.</param>
    /// <param name="seed">Any number. Hills with different numbers have different shapes.</param>
    public static void BuildHills(PlaceBuilder scene, float distance, float height, float rough, float seed, string crest, string foot)
    {
        const int across = 70;
        var width = distance * 2.6f;
        (SurfaceFinish Top, SurfaceFinish Low) finishAt = (GlowingFinish(crest), GlowingFinish(foot));
        var ids = new int[across + 1, 2];
        for (var i = 0; i <= across; i++)
        {
            var x = (i / (float)across - .5f) * width;
            ids[i, 0] = scene.Animated.Point(V(x, -distance * .08f, -distance), Vector3.UnitZ, default, finishAt.Low);
            ids[i, 1] = scene.Animated.Point(V(x, Ridge(x), -distance), Vector3.UnitZ, default, finishAt.Top);
        }
        for (var i = 0; i < across; i++) scene.Animated.Quad(ids[i, 0], ids[i + 1, 0], ids[i + 1, 1], ids[i, 1]);

        float Ridge(float x)
        {
            var t = x / distance * 7 + seed;
            return height + rough * (MathF.Sin(t) + .5f * MathF.Sin(t * 2.3f + seed) + .22f * MathF.Sin(t * 5.1f));
        }
    }

    /// <summary>Builds ground between the corners "from" and "to" (x, z).</summary>
    /// <param name="finish">Name of the surface material, such as "night-lawn".</param>
    /// <param name="height">Returns the ground's height at a point (x, z).</param>
    /// <param name="cell">Distance between neighbouring vertices, in metres.</param>
    public static void BuildLand(PlaceBuilder scene, string finish, Vector2 from, Vector2 to, Func<float, float, float> height, float cell = .45f)
    {
        var f = scene.Static.Finish(finish);
        int across = (int)((to.X - from.X) / cell), depth = (int)((to.Y - from.Y) / cell);
        var ids = new int[across + 1, depth + 1];
        for (var i = 0; i <= across; i++)
            for (var k = 0; k <= depth; k++)
            {
                float x = float.Lerp(from.X, to.X, i / (float)across), z = float.Lerp(from.Y, to.Y, k / (float)depth), y = height(x, z);
                ids[i, k] = scene.Static.Point(V(x, y, z), Vector3.Normalize(V(y - height(x + .1f, z), .1f, y - height(x, z + .1f))), new(x, z), f);
            }
        for (var i = 0; i < across; i++)
            for (var k = 0; k < depth; k++) scene.Static.Quad(ids[i, k], ids[i + 1, k], ids[i + 1, k + 1], ids[i, k + 1]);
    }

    /// <summary>Builds a fir with five layers of branches. They are covered with snow unless "snow" is empty.</summary>
    public static void BuildFir(MeshBuilder m, float height, string leaf = "fir", string snow = "")
    {
        const int around = 36, pleats = 9;
        var dark = m.Finish(leaf);
        var light = dark with { Colour = dark.Colour * 1.55f };
        m.Pole("oak", default, V(0, height * .2f, 0), height * .035f);
        for (var i = 0; i < 5; i++)
        {
            float r = height * (.265f - i * .043f), y = height * (.10f + i * .165f), h = height * (.30f - i * .005f);
            // Rings of vertices around a layer of branches, from bottom to top: width, height, depth of the pleats, and colour.
            (float Wide, float Y, float Pleat, SurfaceFinish Paint)[] rings = [(.45f, .16f, 0, dark), (1, 0, .13f, light), (.97f, .045f, .12f, light),
            (.66f, .32f, .07f, snow == "" ? dark : Mix(light, m.Finish(snow), .4f)),
            (.33f, .64f, .03f, snow == "" ? dark : m.Finish(snow)), (.01f, 1, 0, snow == "" ? light : m.Finish(snow))];
            var ids = new int[around + 1, rings.Length];
            for (var a = 0; a <= around; a++)
                for (var k = 0; k < rings.Length; k++)
                {
                    var angle = a * MathF.Tau / around + i * .9f;
                    var ((sin, cos), (wave, slope)) = (MathF.SinCos(angle), MathF.SinCos(angle * pleats));
                    var (width, up, pleat, finishAt) = rings[k];
                    var distance = r * width * (1 + pleat * wave);
                    var normal = V(sin - cos * slope * pleat * 4, k == 0 ? -1 : .55f, cos + sin * slope * pleat * 4);
                    ids[a, k] = m.Point(V(sin * distance, y + h * (up - .55f * pleat * wave), cos * distance), Vector3.Normalize(normal), default, finishAt);
                }
            for (var a = 0; a < around; a++)
                for (var k = 1; k < rings.Length; k++) m.Quad(ids[a, k - 1], ids[a + 1, k - 1], ids[a + 1, k], ids[a, k]);
        }
    }

    /// <summary>
    /// Builds a round tree of irregular shape, so that turned copies look different. "light" and "dark" are the surface materials of sunny and shaded
    /// leaves.
    /// </summary>
    public static void BuildTree(PlaceBuilder scene, float height, string light, string dark) => scene.At(0, 0, 0, 0, () =>
    {
        var m = scene.Static;
        m.Pole("log", default, V(.02f, .56f, 0), .052f, .032f, 12);
        foreach (var x in sides) m.Pole("log", V(.01f, .36f, 0), V(x * .20f, .60f, 0), .026f, .014f, 9);
        var ((shape, lit), low, high) = (crown.Value, m.Finish(dark), m.Finish(light));
        var ids = shape.Points.Select((at, i) => m.Point(at, shape.Normals[i], default, Mix(low, high, lit[i]))).ToArray();
        for (var i = 0; i < shape.Triangles.Length; i += 3) m.Triangle(ids[shape.Triangles[i]], ids[shape.Triangles[i + 1]], ids[shape.Triangles[i + 2]]);
    }, height);

    /// <summary>Crown that all trees share, for a tree one metre tall: its shape, and the brightness of each vertex.</summary>
    static readonly Lazy<(MeshData Shape, float[] Light)> crown = new(() =>
    {
        (Vector3 At, float R)[] balls =
        [
            (V(0, .80f, -.05f), .23f),
            (V(-.22f, .68f, 0), .18f),
            (V(.23f, .70f, 0), .17f),
            (V(.05f, .67f, .14f), .17f),
            (V(-.12f, .89f, .06f), .13f),
            (V(.16f, .90f, .04f), .13f),
            (V(-.36f, .59f, .05f), .10f),
            (V(.37f, .60f, .04f), .10f),
        ];
        var core = SdfSolid.Union(.05f, [.. balls.Select(ball => SdfSolid.Ball(ball.At, ball.R))]);
        List<SdfSolid> tufts = [core];
        var random = new Random(5);
        for (var i = 0; i < 250; i++)
        {
            var (at, r) = balls[i % balls.Length];
            var tuft = at + Vector3.Normalize(V(random.NextSingle() - .5f, random.NextSingle() - .45f, random.NextSingle() - .5f)) * r;
            if (!balls.Any(ball => (ball.At - tuft).Length() < ball.R * .95f)) tufts.Add(SdfSolid.Ball(tuft, .037f + .022f * random.NextSingle()));
        }
        var whole = SdfSolid.Union(.022f, [.. tufts]);
        var shape = SurfaceNets.Build(new SdfSolid(Distance, whole.Bounds), .0225f);
        // light on the tufts, dark between them and below
        return (shape, [.. shape.Points.Select(p => (p.Y - .70f) * 2 + core.Distance(p) * 17)]);

        // far from the surface an estimate is enough, which saves measuring the distance to every tuft
        float Distance(Vector3 p)
        {
            var estimate = core.Distance(p);
            if (estimate > .17f) return estimate - .06f;
            return estimate < -.05f ? estimate : whole.Distance(p);
        }
    });

    /// <summary>Builds ivy that climbs a round tower. The function "buildFlower" builds one flower, and gets a different number for each.</summary>
    /// <param name="bend">How far the ivy swings to both sides on its way up, in radians around the tower.</param>
    /// <param name="direction">Side of the tower on which the ivy grows, in radians from the front.</param>
    public static void BuildIvy(PlaceBuilder scene, float r, float direction, float bend, float height, float width, Action<int>? buildFlower = null)
    {
        Vector2[] leaf =
            [new(0, -1.1f), new(.75f, -.25f), new(.8f, .4f), new(.35f, .65f), new(0, .4f), new(-.35f, .65f), new(-.8f, .4f), new(-.75f, -.25f)];
        for (var i = 0; i < height * 62; i++)
        {
            var t = i / (height * 62);
            var angle = direction + bend * MathF.Sin(t * 4) + (scene.Random.NextSingle() - .5f) * width * (1.3f - t) / r;
            var (sin, cos) = MathF.SinCos(angle);
            var size = .075f + .055f * scene.Random.NextSingle();
            var roll = Matrix4x4.CreateRotationZ((scene.Random.NextSingle() - .5f) * 1.6f) * Matrix4x4.CreateRotationX(-.35f * scene.Random.NextSingle());
            var x = sin * (r + .045f + .05f * scene.Random.NextSingle());
            scene.Within(roll * Matrix4x4.CreateRotationY(angle) * Matrix4x4.CreateTranslation(x, t * height, cos * (r + .045f)), () =>
            {
                if (i % 17 == 8 && buildFlower is not null) buildFlower(i);
                else scene.Static.Plate(i % 3 == 0 ? "ivy-light" : "ivy", .014f, [.. leaf.Select(p => p * size)]);
            });
        }
    }

    public static SurfaceFinish Mix(SurfaceFinish a, SurfaceFinish b, float fraction) =>
        a with { Colour = Vector3.Lerp(a.Colour, b.Colour, Math.Clamp(fraction, 0, 1)) };

    /// <summary>Builds a soft form, such as a dragon's body. Unlike in <see cref="PlaceBuilder.SoftForm"/>, its colours can blend into each other.</summary>
    /// <param name="finishAt">Returns the surface material at a point.</param>
    /// <param name="cell">Width in metres of the grid cells from which the mesh is built. Smaller cells give more detail.</param>
    public static void Sculpt(PlaceBuilder scene, SdfSolid form, Func<Vector3, SurfaceFinish> finishAt, float cell)
    {
        var shape = SurfaceNets.Build(form, cell);
        var ids = shape.Points.Select((at, i) => scene.Static.Point(at, shape.Normals[i], new(at.X + at.Z, at.Y), finishAt(at))).ToArray();
        for (var i = 0; i < shape.Triangles.Length; i += 3)
            scene.Static.Triangle(ids[shape.Triangles[i]], ids[shape.Triangles[i + 1]], ids[shape.Triangles[i + 2]]);
    }

    /// <summary>Builds a part of a castle from its description, such as "drum r=.1 h=.5". One unit of length is half a castle's width.</summary>
    public static void BuildCastlePart(PlaceBuilder scene, string line)
    {
        var words = new DescriptionLine(line);
        scene.At(0, 0, 0, 0, () => Parts.All[words.Name](scene.Static, words), Unit);
    }

    /// <summary>Builds a round tower with a pointed roof.</summary>
    /// <param name="windows">Directions of the windows in degrees from the front, such as "0,-45,45".</param>
    public static void BuildTower(PlaceBuilder scene, float r, float height, string roof = "blue-tiles", string windows = "0", bool snow = false,
        float steep = 2.5f)
    {
        var rise = r * steep;
        BuildCastlePart(scene,
            FormattableString.Invariant($"drum r={r / Unit} h={height / Unit} rh={rise / Unit} at={windows} win={r * .34f / Unit} roof={roof} rings"));
        if (!snow) return;
        var width = r + .036f * Unit;
        float Lean(float t) => width * (.82f * (1 - t) + .18f * MathF.Pow(1 - t, 3)) - width;
        var slope = from t in new[] { .4f, .55f, .7f, .85f } select (Lean(t) + .045f, height + rise * t);
        scene.Static.Loft(Outline.Circle(width, 20), scene.Static.Finish("snow"), .02f,
            [(Lean(.30f) - .02f, height + rise * .30f), (Lean(.30f) + .06f, height + rise * .33f), .. slope, (.05f - width, height + rise)]);
    }

    /// <summary>Builds a wall with battlements. The lower edge of its front is at the origin.</summary>
    public static void BuildRampart(PlaceBuilder scene, float width, float height, string finish = "wall-stone", bool snow = false)
    {
        scene.StoneWall(width, height, finish, .7f);
        scene.Slab("smooth-stone", V(0, height - .02f, -.02f), V(width, .13f, .36f), soft: .03f);
        if (snow) scene.Slab("snow", V(0, height + .09f, -.02f), V(width, .07f, .38f), soft: .03f);
        var teeth = (int)(width / .85f);
        for (var i = 0; i < teeth; i++)
        {
            var x = ((i + .5f) / teeth - .5f) * width;
            scene.Slab(finish, V(x, height + .11f, 0), V(.46f, .42f, .26f), soft: .035f);
            if (snow) scene.Slab("snow", V(x, height + .50f, 0), V(.50f, .11f, .32f), soft: .05f);
        }
    }

    /// <summary>Builds an arched gateway in front of a wall, with closed doors or, if "bars" is true, with a raised portcullis.</summary>
    /// <param name="inside">Surface material of the doors, or of the passage behind the portcullis.</param>
    public static void BuildGateway(PlaceBuilder scene, float width, float height, string inside = "dark-oak", bool bars = false)
    {
        scene.At(0, 0, 0, 0, () => Details.BuildOpening(scene.Static, width / Unit, height / Unit, inside, "trim", .035f), Unit);
        const float front = .23f;
        if (bars)
        {
            for (var i = -3; i <= 3; i++)
                scene.Static.Pole("dark-iron", V(i * width * .135f, height * .42f, front), V(i * width * .135f, height * (.97f - .016f * i * i), front),
                    .028f, sides: 7);
            for (var i = 0; i < 3; i++)
                scene.Static.Beam("dark-iron", V(-width * .46f, height * (.52f + .15f * i), front), V(width * .46f, height * (.52f + .15f * i), front), .045f);
            return;
        }
        scene.Slab("soot", V(0, 0, front - .01f), V(.03f, height * .97f, .02f));
        foreach (var y in (float[])[.16f, .58f])
            foreach (var x in sides) scene.Slab("dark-iron", V(x * width * .26f, height * y, front), V(width * .40f, .07f, .03f));
        foreach (var x in sides) scene.Static.Ball("gold", V(x * width * .07f, height * .42f, front + .03f), .045f);
    }

    /// <summary>Returns points on a smooth curve through the given points, "steps" for each section between two of them. Radii are interpolated too.</summary>
    public static (Vector3 At, float R)[] SmoothCurve(int steps, params (Vector3 At, float R)[] points)
    {
        var found = new List<(Vector3, float)>();
        for (var i = 0; i < points.Length - 1; i++)
        {
            var a = points[Math.Max(i - 1, 0)];
            var b = points[i];
            var c = points[i + 1];
            var d = points[Math.Min(i + 2, points.Length - 1)];
            for (var k = 0; k < steps; k++)
            {
                var t = k / (float)steps;
                found.Add((Curve(a.At, b.At, c.At, d.At, t), Curve(new(a.R), new(b.R), new(c.R), new(d.R), t).X));
            }
        }
        return [.. found, points[^1]];

        static Vector3 Curve(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t) =>
            .5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - a - 3 * c + d) * t * t * t);
    }
}
