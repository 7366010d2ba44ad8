using System.Numerics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Buildings;

/// <summary>Part of Parts: trees, hedges, and other objects around or on buildings.</summary>
static partial class Parts
{
    static void BuildFir(MeshBuilder m, DescriptionLine line)
    {
        float s = line.Number("s", .2f);
        m.Pole("oak", default, V(0, s * .3f, 0), s * .07f);
        for (int i = 0; i < 3; i++)
        {
            float r = s * (.34f - i * .085f), y = s * (.20f + i * .27f);
            m.At(0, 0, 0, i * 25 + s * 900,
                () => m.Loft(Outline.Circle(r, 9), m.Finish("fir"), .01f, (-r * .6f, y + .02f * s), (0, y), (-r * .55f, y + s * .24f), (-r, y + s * .46f)));
        }
    }

    static void BuildTree(MeshBuilder m, DescriptionLine line)
    {
        float s = line.Number("s", .2f);
        string leaf = line.Text("finish", "leaf");
        m.Pole("oak", default, V(0, s * .5f, 0), s * .07f, s * .045f);
        foreach (var (x, y, z, r) in new[]
        {
            (0f, .78f, 0f, .30f),
            (-.17f, .60f, .08f, .21f),
            (.18f, .62f, .05f, .20f),
            (.02f, .62f, .17f, .19f),
            (-.02f, .60f, -.16f, .20f),
        })
            m.Ball(leaf, V(x, y, z) * s, r * s, .92f, 9);
    }

    static void BuildBush(MeshBuilder m, DescriptionLine line)
    {
        float s = line.Number("s", .06f);
        string leaf = line.Text("finish", "hedge");
        m.Ball(leaf, V(0, s * .5f, 0), s, .85f, 8);
        m.Ball(leaf, V(s * .9f, s * .35f, s * .2f), s * .7f, .85f, 8);
        if (line.Has("flowers"))
            for (int i = 0; i < 6; i++)
            {
                var (sin, cos) = MathF.SinCos(i * 1.9f);
                m.Ball(line.Text("flowers", "rose"), V(sin * s * .8f + s * .3f, s * (.7f + .25f * cos), MathF.Abs(cos) * s * .7f), s * .17f, 1, 5);
            }
    }

    static void BuildHedge(MeshBuilder m, DescriptionLine line) =>
        m.Block("hedge", default, V(line.Number("w", .3f), line.Number("h", .05f), line.Number("d", .05f)), 0, .92f, .018f);

    static void BuildFountain(MeshBuilder m, DescriptionLine line)
    {
        float r = line.Number("r", .11f);
        m.Loft(Outline.Regular(r, 8), "trim", (.01f, 0), (.01f, r * .28f), (-r * .2f, r * .28f), (-r * .2f, r * .18f));
        m.Loft(Outline.Circle(r * .82f, 16), "water", (0, r * .2f), (-r * .82f, r * .2f));
        m.Loft(Outline.Circle(r * .14f, 8), "trim", (0, 0), (0, r * .7f), (r * .32f, r * .85f), (r * .32f, r * .92f), (-r * .14f, r * .92f));
        m.Ball("water", V(0, r * 1.05f, 0), r * .17f, 1.2f, 8);
    }

    static void BuildCrates(MeshBuilder m, DescriptionLine line)
    {
        m.Block("plank", default, V(.08f, .07f, .08f), 12);
        m.Block("plank", V(.09f, 0, .02f), V(.065f, .06f, .065f), -20);
        m.Block("plank", V(.02f, .07f, 0), V(.055f, .05f, .055f), 40);
        m.At(-.085f, 0, .03f, 0, () => m.Loft(Outline.Circle(.032f, 10), "oak", (0, 0), (.008f, .04f), (0, .08f), (-.032f, .08f)));
    }

    static void BuildSpikes(MeshBuilder m, DescriptionLine line)
    {
        int n = (int)line.Number("n", 7);
        float r = line.Number("r", .95f), from = line.Number("from", 25), to = line.Number("to", 80), l = line.Number("l", .14f);
        for (int i = 0; i < n; i++)
        {
            var (sin, cos) = MathF.SinCos(float.Lerp(from, to, i / (n - 1f)) * MathF.PI / 180);
            m.Pole(line.Text("finish", "log"), V(sin * r, 0, cos * r), V(sin * (r + l * .6f), l * .8f, cos * (r + l * .6f)), .016f, .001f, 6);
        }
    }

    /// <summary>Builds a curved spike from a description such as "horn s=.26 bend=.4".</summary>
    static void BuildHorn(MeshBuilder m, DescriptionLine line)
    {
        float s = line.Number("s", .2f), bend = line.Number("bend", .5f);
        var p = V(0, 0, 0);
        for (int i = 0; i < 6; i++)
        {
            float a = i / 6f * bend * 2.2f;
            var q = p + V(MathF.Sin(a), MathF.Cos(a), 0) * s / 6;
            m.Pole(line.Text("finish", "dark-trim"), p, q, s * .13f * (1 - i / 6f) + .002f, s * .13f * (1 - (i + 1) / 6f) + .001f, 7);
            p = q;
        }
    }

    static void BuildSun(MeshBuilder m, DescriptionLine line)
    {
        Details.BuildStar(m, "cap", line.Number("s", .08f), .012f, 8);
        m.Ball("cap", V(0, 0, .006f), line.Number("s", .08f) * .42f, 1, 12);
    }

    static void BuildStones(MeshBuilder m, DescriptionLine line)
    {
        int n = (int)line.Number("n", 8);
        float r = line.Number("r", .2f), s = line.Number("s", .06f);
        for (int i = 0; i < n; i++)
        {
            float a = m.Random.NextSingle() * 6.3f, d = MathF.Sqrt(m.Random.NextSingle()) * r, size = s * (.6f + .8f * m.Random.NextSingle());
            m.Within(Matrix4x4.CreateFromYawPitchRoll(a * 3, m.Random.NextSingle() * .6f, m.Random.NextSingle() * .6f) * Matrix4x4.CreateTranslation(MathF.Sin(a) * d, -size * .15f, MathF.Cos(a) * d),
                () => m.Block(m.Finish(line.Text("finish", "stone")), V(size * 1.2f, size * .8f, size), .85f, size * .15f));
        }
    }

    static void BuildStatue(MeshBuilder m, DescriptionLine line)
    {
        float s = line.Number("s", .2f);
        m.Block("trim", default, V(s * .42f, s * .35f, s * .42f), 0, .9f);
        m.At(0, s * .35f, 0, 0, () =>
        {
            m.Loft(Outline.Circle(s * .13f, 10), "cap", (0, 0), (-s * .03f, s * .25f), (s * .01f, s * .42f), (-s * .06f, s * .5f), (-s * .13f, s * .5f));
            m.Ball("cap", V(0, s * .58f, 0), s * .085f, 1.1f, 8);
            m.Pole("cap", V(s * .1f, s * .36f, 0), V(s * .24f, s * .75f, s * .05f), s * .035f, s * .01f, 6);
        });
    }

    static void BuildFire(MeshBuilder m, DescriptionLine line)
    {
        float s = line.Number("s", .08f);
        m.Loft(Outline.Circle(s * .5f, 8), "iron", (-s * .3f, 0), (-s * .1f, s * .4f), (s * .1f, s * .6f), (-s * .5f, s * .6f));
        m.Loft(Outline.Circle(s * .42f, 7), "ember", (0, s * .6f), (.02f * s, s * .8f), (-s * .3f, s * 1.3f), (-s * .42f, s * 1.7f));
    }

    /// <summary>Builds an arched bridge between two towers, from a description such as "arc l=.14" ("l" is its length in model units).</summary>
    static void BuildArchedBridge(MeshBuilder m, DescriptionLine line)
    {
        float l = line.Number("l", .3f);
        m.Block("trim", V(0, 0, 0), V(l, .035f, .07f));
        m.Block("stone", V(0, .03f, .03f), V(l, .035f, .014f));
        m.Block("stone", V(0, .03f, -.03f), V(l, .035f, .014f));
        foreach (int s in (ReadOnlySpan<int>)[-1, 1])
            m.Beam("trim", V(s * l * .5f, -.1f, 0), V(s * l * .18f, 0, 0), .045f);
    }
}
