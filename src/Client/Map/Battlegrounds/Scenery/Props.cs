using System.Numerics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Map.Battlegrounds.Scenery;

/// <summary>Builds the objects that exist only on battlegrounds, from descriptions such as "tent x=5 z=-10". Sizes are in metres.</summary>
static class Props
{
    public static readonly Dictionary<string, Action<MeshBuilder, DescriptionLine>> All = new()
    {
        ["pebbles"] = BuildPebbles,
        ["dais"] = BuildDais,
        ["sign"] = BuildSign,
        ["scaffold"] = BuildScaffold,
        ["remains"] = BuildRemains,
        ["target"] = BuildTarget,
        ["bale"] = BuildBale,
        ["tent"] = BuildTent,
        ["pennants"] = BuildPennants,
    };

    static Vector3 V(float x, float y, float z) => new(x, y, z);

    /// <summary>
    /// Builds "n" small stones around the ellipse in which soldiers fight. "r" is half the ellipse's width, and "deep" half its depth.
    /// </summary>
    static void BuildPebbles(MeshBuilder m, DescriptionLine description)
    {
        var random = new Random(4);
        for (int i = 0, n = (int)description.Number("n", 20); i < n; i++)
        {
            var (sin, cos) = MathF.SinCos(random.NextSingle() * MathF.Tau);
            float size = .05f + .07f * random.NextSingle(), away = 1 + .1f * (random.NextSingle() - .5f);
            var turn = Matrix4x4.CreateRotationY(random.NextSingle() * 6);
            var position = new Vector3(cos * description.Number("r", 3) * away, size * .25f, sin * description.Number("deep", 1) * away);
            var shape = Matrix4x4.CreateScale(1.2f, .72f, .95f) * turn * Matrix4x4.CreateTranslation(position);
            m.Within(shape, () => m.Ball(i % 3 == 0 ? "cast" : "smooth-stone", default, size, 1, 9));
        }
    }

    /// <summary>Builds the stone platform for the dark lord (the opponent in coop matches), with a fire bowl on each side.</summary>
    static void BuildDais(MeshBuilder m, DescriptionLine description)
    {
        var tall = description.Number("h", .6f);
        m.Loft(Outline.Circle(1.05f, 30), "lilac-stone", (0, -.2f), (0, tall * .45f), (-.23f, tall * .45f), (-.23f, tall), (-1.05f, tall));
        foreach (var x in (ReadOnlySpan<float>)[-1.45f, 1.45f])
        {
            m.Pole("iron", V(x, -.1f, 0), V(x, .95f, 0), .05f, .035f);
            m.At(x, .92f, 0, 0, () => m.Loft(Outline.Circle(.10f, 14), "iron", (0, 0), (.15f, .18f), (.12f, .18f), (-.10f, .08f)));
            m.Ball("ember", V(x, 1.04f, 0), .15f, .6f);
        }
    }

    /// <summary>
    /// Builds posts and frame of the wooden sign that shows the contested area's value. The painted board between them is created separately.
    /// </summary>
    static void BuildSign(MeshBuilder m, DescriptionLine description)
    {
        m.Pole("log", V(-.86f, -.2f, -.02f), V(-.84f, 1.72f, 0), .062f, .055f);
        m.Pole("log", V(.86f, -.2f, -.02f), V(.85f, 1.66f, 0), .062f, .055f);
        m.Block("oak", V(0, 1.445f, 0), V(1.80f, .11f, .12f), soft: .02f);
        m.Block("oak", V(0, .465f, 0), V(1.80f, .11f, .12f), soft: .02f);
        m.Block("plank", V(0, .53f, -.02f), V(1.64f, .96f, .04f));
        m.Ball("gold", V(-.84f, 1.78f, 0), .075f);
        m.Ball("gold", V(.85f, 1.72f, 0), .075f);
        foreach (var x in (ReadOnlySpan<float>)[-.62f, .62f]) // cloths in the owner's colour
            m.At(x, 1.52f, .065f, 0, () => m.Plate("owner-paint", .012f, new(-.09f, .30f), new(.09f, .30f), new(.09f, -.12f), new(0, -.03f), new(-.09f, -.12f)));
    }

    /// <summary>Builds the crumbled remains of a wall ("w" is its width) or of a round tower ("r" is its radius).</summary>
    static void BuildRemains(MeshBuilder m, DescriptionLine description)
    {
        const float coarse = 3; // built at a third of the size and scaled up, so that the stones look larger
        float wide = description.Number("w", 0) / coarse, r = description.Number("r", 0) / coarse;
        float tall = description.Number("h", 1) / coarse, low = description.Number("low", .35f);
        var random = new Random((int)(description.Number("x", 0) * 10 + wide * 20 + r * 9 + 50));
        var pieces = wide > 0 ? (int)(wide / .08f) : 16;
        m.At(0, 0, 0, 0, () =>
        {
            for (var i = 0; i < pieces; i++)
            {
                var share = i / (float)pieces;
                // a wall gets lower towards its ends, a tower is highest on one side
                var left = wide > 0 ? MathF.Sin((share + .08f) * MathF.PI) : .5f + .5f * MathF.Cos(share * MathF.Tau);
                var height = tall * Math.Clamp(low + (1 - low) * left + .30f * (random.NextSingle() - .5f), .12f, 1.05f) + .1f;
                var (sin, cos) = MathF.SinCos(share * MathF.Tau);
                if (wide > 0) m.Block("stone", V((share - .5f) * wide + .04f, -.1f, 0), V(wide / pieces, height, .10f), soft: .003f);
                else m.Block("stone", V(sin * r, -.1f, cos * r), V(r * MathF.Tau / pieces * 1.1f, height, .075f), share * 360, soft: .003f);
            }
        }, coarse);
    }

    /// <summary>Builds a scaffold with a ladder, around an unfinished tower.</summary>
    static void BuildScaffold(MeshBuilder m, DescriptionLine description)
    {
        var tall = description.Number("h", 2);
        foreach (var x in (ReadOnlySpan<float>)[-.55f, .55f])
            foreach (var z in (ReadOnlySpan<float>)[-.4f, .4f]) m.Pole("log", V(x, -.2f, z), V(x, tall, z), .045f);
        foreach (var y in (ReadOnlySpan<float>)[tall * .45f, tall * .9f])
        {
            m.Block("plank", V(0, y, 0), V(1.3f, .05f, .95f));
            m.Beam("oak", V(-.65f, y - .03f, .42f), V(.65f, y - .03f, .42f), .05f);
        }
        m.Beam("oak", V(-.55f, 0, .43f), V(.55f, tall * .45f, .43f), .04f);
        m.Loft(Outline.Circle(.36f, 16), "grey-stone", (.02f, 0), (0, tall * .38f), (-.36f, tall * .38f)); // the unfinished tower
        foreach (var x in (ReadOnlySpan<float>)[.68f, .92f]) m.Pole("plank", V(x, -.1f, .7f), V(x, tall * .95f, .2f), .025f);
        for (var i = 1; i < 8; i++) m.Pole("plank", V(.66f, tall * .12f * i, .7f - .063f * i), V(.94f, tall * .12f * i, .7f - .063f * i), .016f);
    }

    /// <summary>Builds the straw body of the archery target, on three legs. Its painted front is created separately.</summary>
    static void BuildTarget(MeshBuilder m, DescriptionLine description)
    {
        const float r = ArcheryTarget.Radius, middle = 1.48f;
        m.Within(Matrix4x4.CreateRotationX(MathF.PI / 2) * Matrix4x4.CreateRotationX(-9 * MathF.PI / 180) * Matrix4x4.CreateTranslation(0, middle, 0), () =>
        {
            m.Loft(Outline.Circle(r * .985f, 56), "straw", (-r, -.10f), (-.03f, -.10f), (0, -.05f), (0, .11f), (-.03f, .155f), (-r, .155f));
            for (var i = 0; i < 10; i++)
            {
                var (sin, cos) = MathF.SinCos((i + .5f) * MathF.Tau / 10);
                m.Block("leather", V(sin * r, -.11f, cos * r), V(.07f, .27f, .05f), (i + .5f) * 36, soft: .015f);
            }
        });
        foreach (var x in (ReadOnlySpan<float>)[-1, 1]) m.Pole("log", V(x * 1.02f, -.3f, .12f), V(x * .16f, 2.98f, -.40f), .070f, .055f);
        m.Pole("log", V(0, -.3f, -1.35f), V(0, 2.9f, -.44f), .065f, .055f);
        m.Pole("log", V(-.95f, .42f, .14f), V(.95f, .42f, .14f), .06f);
        m.Pole("linen", V(-.2f, 2.86f, -.38f), V(.2f, 2.86f, -.38f), .065f);
    }

    static void BuildBale(MeshBuilder m, DescriptionLine description) =>
        m.Within(Matrix4x4.CreateRotationZ(MathF.PI / 2) * Matrix4x4.CreateTranslation(.42f, .47f + (description.Has("on") ? .88f : 0), 0), () =>
        {
            m.Loft(Outline.Circle(.46f, 22), "straw", (-.46f, 0), (-.04f, 0), (0, .05f), (0, .79f), (-.04f, .84f), (-.46f, .84f));
            foreach (var y in (ReadOnlySpan<float>)[.22f, .62f]) m.Loft(Outline.Circle(.46f, 22), "leather", (0, y - .03f), (.016f, y - .015f), (.016f, y + .015f), (0, y + .03f));
        });

    /// <summary>
    /// Builds a round, striped tent with a golden ball and a pennant. "cloth" is the material of the coloured stripes, such as "red-paint".
    /// </summary>
    static void BuildTent(MeshBuilder m, DescriptionLine description)
    {
        const int stripes = 18;
        var cloth = description.Text("cloth", "red-paint");
        (float Radius, float Height)[] profile = [(1, -.1f), (.92f, 1.12f), (1.12f, 1.08f), (.50f, 1.72f), (0, 2.45f)];
        for (var i = 0; i < stripes; i++)
        {
            var finish = m.Finish(i % 2 == 0 ? "white-paint" : cloth) with { Gloss = .05f };
            for (var k = 1; k < profile.Length; k++)
            {
                if (k == 2) continue; // the eaves have no underside
                var ((r0, y0), (r1, y1)) = (profile[k - 1], profile[k]);
                int Corner(float r, float y, int side)
                {
                    var (sin, cos) = MathF.SinCos((i + side) * MathF.Tau / stripes);
                    return m.Point(V(sin * r, y, cos * r), Vector3.Normalize(V(sin, (r0 - r1) / (y1 - y0), cos)), new(side * .3f, y), finish);
                }
                m.Quad(Corner(r0, y0, 0), Corner(r0, y0, 1), Corner(r1, y1, 1), Corner(r1, y1, 0));
            }
        }
        m.Ball("gold", V(0, 2.5f, 0), .075f);
        m.Pole("oak", V(0, 2.4f, 0), V(0, 2.95f, 0), .018f);
        m.At(.01f, 2.58f, 0, 0, () => m.Plate(cloth, .014f, new(0, .26f), new(.51f, .14f), new(0, 0)));
    }

    /// <summary>Builds posts along the archery range, connected by ropes with small flags.</summary>
    static void BuildPennants(MeshBuilder m, DescriptionLine description)
    {
        string[] cloths = ["red-paint", "white-paint", "blue-paint", "white-paint", "green-paint", "white-paint"];
        var side = description.Number("side", 1);
        Vector3 Post(int i) => V(side * i * .12f, 0, -i * 2);
        for (var i = 0; i < 5; i++)
        {
            m.Pole("log", Post(i) - V(0, .3f, 0), Post(i) + V(0, 1.25f, 0), .045f, .036f);
            m.Ball("log", Post(i) + V(0, 1.29f, 0), .055f);
            if (i == 0) continue;
            Vector3 Rope(float t) => Vector3.Lerp(Post(i - 1), Post(i), t) + V(0, 1.18f - .5f * t * (1 - t), 0);
            for (var k = 0; k < 7; k++)
            {
                Vector3 a = Rope(k / 7f), b = Rope((k + 1) / 7f), low = (a + b) / 2 - V(side * .04f, .24f, 0), normal = Vector3.Normalize(V(-side, .3f, .5f));
                m.Pole("linen", a, b, .008f, sides: 4);
                var cloth = m.Finish(cloths[(i * 7 + k) % 6]);
                m.Triangle(m.Point(a, normal, default, cloth), m.Point(b, normal, default, cloth), m.Point(low, normal, default, cloth));
            }
        }
    }
}
