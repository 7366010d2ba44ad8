using System.Numerics;
using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Places.Yard;

/// <summary>Part of QuestProps: the shapes of the objects that stand for quests.</summary>
static partial class QuestProps
{
    /// <summary>Factors for x that put an object on the left and on the right side.</summary>
    static readonly int[] sides = [-1, 1];

    /// <summary>Builds a solid by extruding a shape along the x axis.</summary>
    /// <param name="finish">Surface material, such as "grey-stone".</param>
    /// <param name="soft">Distance from each corner of the shape at which its bevel begins, in metres.</param>
    /// <param name="side">Corners of the shape as seen from the side: (z, y).</param>
    static void Extrude(MeshBuilder m, string finish, float length, float soft, params Vector2[] side) =>
        m.Within(Matrix4x4.CreateTranslation(0, -length / 2, 0) * new Matrix4x4(0, 1, 0, 0, 1, 0, 0, 0, 0, 0, -1, 0, 0, 0, 0, 1), () =>
        {
            var o = Outline.Polygon(soft, [.. side.Select(p => new Vector2(p.Y, -p.X))]);
            m.Loft(o, m.Finish(finish), .012f, (-o.Inner, 0), (0, 0), (0, length), (-o.Inner, length));
        });

    /// <summary>Builds an upright disc with the radius "r". "finish" is its surface material, such as "grey-stone".</summary>
    static void BuildDisc(MeshBuilder m, string finish, float r, float thickness)
    {
        var points = new Vector2[18];
        for (var i = 0; i < points.Length; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / points.Length);
            points[i] = new Vector2(sin, cos) * r;
        }
        m.Plate(finish, thickness, points);
    }

    static void BuildWell(MeshBuilder m)
    {
        m.Loft(Outline.Circle(.33f, 20), "grey-stone", (.02f, 0), (0, .06f), (0, .30f));
        m.Loft(Outline.Circle(.33f, 20), "smooth-stone", (0, .30f), (.035f, .31f), (.035f, .37f), (-.07f, .37f), (-.07f, .2f));
        m.Loft(Outline.Circle(.27f, 16), "water", (0, .26f), (-.27f, .26f));
        foreach (var s in sides) m.Beam("oak", V(s * .30f, .1f, 0), V(s * .30f, .92f, 0), .055f);
        m.Pole("log", V(-.36f, .74f, 0), V(.36f, .74f, 0), .035f);
        m.Pole("tier", V(.36f, .74f, 0), V(.44f, .74f, 0), .012f);
        m.Pole("tier", V(.44f, .74f, 0), V(.44f, .62f, .05f), .012f);
        m.Pole("straw", V(.04f, .56f, 0), V(.04f, .74f, 0), .010f);
        m.At(.04f, .42f, 0, 0, () =>
        {
            m.Loft(Outline.Circle(.065f, 12), "plank", (-.01f, 0), (.012f, .13f), (0, .13f), (-.01f, .05f), (-.065f, .05f));
            m.Loft(Outline.Circle(.066f, 12), "tier", (0, .03f), (.004f, .03f), (.006f, .05f), (0, .05f));
        });
        foreach (var s in sides)
        {
            var half = Matrix4x4.CreateTranslation(0, 0, .19f) * Matrix4x4.CreateRotationX(.72f) * Matrix4x4.CreateRotationY(s > 0 ? 0 : MathF.PI);
            m.At(0, 1.10f, 0, 0, () => m.Within(half, () => m.Block(m.Finish("tint-tiles"), V(.86f, .035f, .42f))));
        }
        m.Beam("oak", V(-.46f, 1.125f, 0), V(.46f, 1.125f, 0), .04f);
    }

    static void BuildTrainingDummy(MeshBuilder m)
    {
        m.Beam("oak", V(-.22f, .03f, 0), V(.22f, .03f, 0), .06f);
        m.Beam("oak", V(0, .03f, -.22f), V(0, .03f, .22f), .06f);
        m.Pole("log", default, V(0, 1.0f, 0), .035f);
        m.Pole("log", V(-.42f, .80f, 0), V(.42f, .80f, 0), .032f);
        m.Loft(Outline.Circle(.10f, 14), "straw", (-.02f, .38f), (.06f, .46f), (.075f, .66f), (.05f, .84f), (-.04f, .90f));
        foreach (var y in (float[])[.50f, .80f])
            m.Loft(Outline.Circle(.165f, 14), "leather", (-.005f, y), (.014f, y + .01f), (.014f, y + .035f), (-.005f, y + .045f));
        foreach (var s in sides)
        {
            m.Pole("straw", V(s * .14f, .80f, 0), V(s * .36f, .80f, 0), .055f, .045f, 10);
            m.Pole("leather", V(s * .34f, .80f, 0), V(s * .37f, .80f, 0), .052f);
        }
        m.Ball("linen", V(0, 1.03f, 0), .125f, 1.08f, 14);
        m.Loft(Outline.Circle(.10f, 14), "leather", (-.02f, .915f), (.01f, .925f), (.01f, .945f), (-.02f, .955f));
        // an old pot as a helmet, and a target on the chest
        m.Loft(Outline.Circle(.13f, 14), "tier", (.035f, 1.06f), (.035f, 1.075f), (0, 1.085f), (-.01f, 1.14f), (-.05f, 1.19f), (-.13f, 1.20f));
        foreach (var (ring, (finish, r)) in new[] { ("white-paint", .135f), ("red-paint", .100f), ("white-paint", .062f), ("red-paint", .030f) }.Index())
            m.At(0, .65f, .165f + ring * .012f, 0, () => BuildDisc(m, finish, r, .03f - ring * .003f));
        m.Pole("log", V(.03f, .69f, .2f), V(.13f, .80f, .48f), .009f);
        m.Ball("red-paint", V(.13f, .80f, .48f), .022f);
    }

    static void BuildChest(MeshBuilder m)
    {
        const float width = .62f, depth = .40f, height = .27f;
        m.Block("tint-wood", default, V(width, height, depth), soft: .02f);
        m.At(0, height + .012f, 0, 0, () => Extrude(m, "tint-wood", width + .01f, .006f, Lid(depth / 2, 0)));
        foreach (var x in (float[])[-.25f, .25f])
        {
            m.At(x, height + .012f, 0, 0, () => Extrude(m, "tier", .065f, .006f, Lid(depth / 2 + .014f, -.002f)));
            m.Block("tier", V(x, 0, 0), V(.065f, height, depth + .028f), soft: .010f);
        }
        m.Block("tier", V(0, height - .03f, 0), V(width + .024f, .034f, depth + .024f), soft: .008f);
        m.Block("tier", default, V(width + .024f, .034f, depth + .024f), soft: .008f);
        m.At(0, height - .01f, depth / 2 + .012f, 0, () =>
        {
            m.Plate("tier", .03f, new(-.055f, .06f), new(-.055f, -.05f), new(0, -.09f), new(.055f, -.05f), new(.055f, .06f));
            m.At(0, -.005f, .024f, 0, () => BuildDisc(m, "opening", .018f, .012f));
        });
        foreach (var (x, y, z) in new[] { (.40f, 0f, .16f), (.46f, 0f, .05f), (.37f, 0f, .24f), (-.40f, 0f, .20f), (.43f, .02f, .14f) })
            m.At(x, y, z, x * 50, () => m.Loft(Outline.Circle(.045f, 12), "gold", (0, 0), (0, .018f), (-.045f, .018f)));

        static Vector2[] Lid(float r, float lift) => [.. Enumerable.Range(0, 9).Select(i => MathF.SinCos(i / 8f * MathF.PI)).Select(a => new Vector2(-a.Cos * r, lift + a.Sin * r * .85f))];
    }

    static void BuildCart(MeshBuilder m)
    {
        foreach (var s in sides) m.At(s * .33f, .24f, -.02f, 0, () => BuildWheel(m, .24f));
        m.Pole("iron", V(-.36f, .24f, -.02f), V(.36f, .24f, -.02f), .02f);
        m.At(0, .30f, 0, 0, () =>
        {
            m.Block("plank", default, V(.54f, .035f, .86f));
            foreach (var s in sides)
            {
                m.Block("tint-wood", V(s * .265f, .03f, 0), V(.03f, .17f, .86f));
                m.Block("tint-wood", V(0, .03f, s * .42f), V(.54f, .17f, .03f));
                foreach (var f in sides) m.Beam("tier", V(s * .28f, -.02f, f * .40f), V(s * .29f, .25f, f * .41f), .035f);
                m.Beam("oak", V(s * .20f, .01f, .42f), V(s * .17f, -.24f, 1.0f), .04f);
            }
            BuildCartLoad(m);
        });
    }

    static void BuildWheel(MeshBuilder m, float r)
    {
        m.Within(Matrix4x4.CreateRotationZ(MathF.PI / 2), () =>
        {
            m.Loft(Outline.Circle(r, 18), "oak", (-.05f, -.025f), (0, -.025f), (0, .025f), (-.05f, .025f), (-.05f, -.025f));
            m.Loft(Outline.Circle(r, 18), "tier", (0, -.018f), (.010f, -.016f), (.010f, .016f), (0, .018f));
            m.Loft(Outline.Circle(.05f, 10), "oak", (-.05f, -.05f), (0, -.05f), (0, .05f), (-.05f, .05f));
        });
        for (var i = 0; i < 4; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / 4 + .2f);
            m.Beam("plank", V(0, -sin, -cos) * (r - .03f), V(0, sin, cos) * (r - .03f), .026f);
        }
    }

    /// <summary>Builds the load of the cart: apples, a sack and a barrel.</summary>
    static void BuildCartLoad(MeshBuilder m)
    {
        for (var i = 0; i < 17; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            var r = .19f * MathF.Sqrt(i / 17f);
            m.Ball(i % 4 == 3 ? "leaf" : "red-paint", V(sin * r * .95f, .20f - r * .2f, .20f + cos * r), .062f, 1, 9);
        }
        m.At(-.10f, .03f, -.20f, 0,
            () => m.Loft(Outline.Circle(.12f, 14), "linen", (-.02f, 0), (.02f, .08f), (0, .22f), (-.075f, .30f), (-.04f, .36f), (-.12f, .35f)));
        m.At(.12f, .03f, -.22f, 0, () =>
        {
            m.Loft(Outline.Circle(.10f, 14), "log", (0, 0), (.022f, .14f), (0, .28f), (-.015f, .28f), (-.015f, .26f), (-.1f, .26f));
            foreach (var y in (float[])[.05f, .21f])
                m.Loft(Outline.Circle(.113f, 14), "iron", (-.005f, y), (.008f, y + .004f), (.008f, y + .024f), (-.005f, y + .028f));
        });
    }

    static void BuildBeehive(MeshBuilder m)
    {
        foreach (var x in sides)
            foreach (var z in sides) m.Beam("oak", V(x * .21f, 0, z * .17f), V(x * .17f, .27f, z * .14f), .045f);
        m.Block("tint-wood", V(0, .26f, .02f), V(.56f, .04f, .50f));
        BuildBasket(m);
        m.Ball("tier", V(0, .735f, 0), .038f);
        m.At(0, .30f, .228f, 0, () => Details.BuildOpening(m, .085f, .085f, "opening", "tier", .018f));
        m.At(.10f, .60f, .165f, 0, () => m.Loft(Outline.Circle(.030f, 8), "honey", (-.028f, -.14f), (-.008f, -.11f), (-.014f, 0), (-.030f, .02f)));
        foreach (var (x, y, z) in new[] { (.28f, .74f, .20f), (-.30f, .60f, .22f), (.06f, .88f, .16f), (-.12f, .42f, .40f) })
            m.At(x, y, z, x * 200, () => BuildBee(m));
    }

    /// <summary>Builds the beehive's basket of coiled straw.</summary>
    static void BuildBasket(MeshBuilder m)
    {
        const int rings = 9;
        const float r = .235f, high = .42f;
        var profile = new List<(float, float)>();
        for (var i = 0; i < rings; i++)
        {
            float low = Narrower(i / (float)rings), middle = Narrower((i + .5f) / rings), y = .30f + high * i / rings;
            profile.AddRange([(low - .010f, y + .002f), (middle + .010f, y + high / rings * .3f), (middle + .010f, y + high / rings * .7f)]);
        }
        m.Loft(Outline.Circle(r, 20), m.Finish("straw"), .003f, [.. profile, (-r, .725f)]);

        static float Narrower(float up) => r * MathF.Sqrt(MathF.Max(0, 1 - MathF.Pow(up, 2.5f))) - r;
    }

    static void BuildBee(MeshBuilder m)
    {
        m.Ball("honey", default, .024f, .85f, 8);
        m.Ball("opening", V(.022f, .002f, 0), .017f, .9f, 7);
        m.Ball("opening", V(-.012f, 0, 0), .0225f, .85f, 7);
        foreach (var s in sides) m.Block("foam", V(0, .02f, s * .016f), V(.024f, .005f, .034f), s * 20);
    }

    static void BuildAnvil(MeshBuilder m)
    {
        m.Loft(Outline.Circle(.23f, 16), "log", (.03f, 0), (0, .08f), (0, .36f), (-.23f, .36f));
        m.Loft(Outline.Circle(.232f, 16), "tier", (0, .27f), (.008f, .275f), (.008f, .305f), (0, .31f));
        m.At(0, .36f, 0, 18, () =>
        {
            m.Loft(Outline.Rect(.30f, .19f), "anvil", (0, 0), (0, .035f), (-.045f, .085f), (-.045f, .13f), (.015f, .18f), (.015f, .27f), (-.095f, .27f));
            m.Pole("anvil", V(.15f, .225f, 0), V(.37f, .25f, 0), .048f, .008f, 10);
            m.Block("anvil", V(-.20f, .19f, 0), V(.13f, .078f, .17f));
            m.At(-.05f, .285f, .02f, 40, () =>
            {
                m.Pole("plank", V(-.06f, 0, 0), V(.22f, .01f, 0), .014f);
                m.Block("tier", V(-.06f, -.02f, 0), V(.065f, .062f, .135f));
            });
            m.At(.06f, .275f, -.03f, -25, () => m.Block("ember", default, V(.17f, .014f, .03f)));
        });
        m.At(.34f, 0, .12f, 0, () =>
        {
            m.Loft(Outline.Circle(.10f, 12), "plank", (-.01f, 0), (.012f, .17f), (0, .17f), (-.012f, .12f), (-.1f, .12f));
            m.Loft(Outline.Circle(.09f, 12), "water", (0, .135f), (-.09f, .135f));
        });
    }

    static void BuildBooks(MeshBuilder m)
    {
        m.Loft(Outline.Regular(.17f, 8), "tint-wood", (.04f, 0), (.04f, .04f), (-.03f, .07f));
        m.Loft(Outline.Regular(.05f, 8), "oak", (.05f, .06f), (0, .12f), (-.008f, .34f), (.02f, .38f), (0, .42f), (.03f, .60f), (.07f, .66f), (-.05f, .66f));
        m.Within(Matrix4x4.CreateRotationX(.50f) * Matrix4x4.CreateTranslation(0, .70f, .02f), () =>
        {
            m.Block("plank", V(0, -.035f, 0), V(.56f, .035f, .42f));
            m.Block("tier", V(0, -.03f, .21f), V(.58f, .065f, .03f));
            m.Block("tint", V(0, 0, -.01f), V(.50f, .016f, .34f));
            foreach (var s in sides)
            {
                m.At(s * .006f, .014f, -.01f, 0, () => BuildPages(m, s));
                for (var line = 0; line < 5; line++) m.Block("ink", V(s * .118f, .0555f, -.11f + line * .046f), V(line == 4 ? .09f : .145f, .003f, .010f));
            }
            m.Block("red-paint", V(.03f, .058f, .05f), V(.026f, .004f, .31f));
        });
        m.At(-.30f, 0, .10f, 14, () =>
        {
            m.Block("red-leather", default, V(.24f, .06f, .17f));
            m.Block("blue-leather", V(.01f, .06f, 0), V(.21f, .05f, .155f), 14);
            m.Block("leather", V(0, .11f, 0), V(.18f, .045f, .14f), -12);
        });
        m.Pole("white-paint", V(.25f, .70f, -.14f), V(.25f, .84f, -.14f), .022f);
        m.At(.25f, .84f, -.14f, 0, () => Flames.BuildTongue(m, .022f, .075f));
    }

    /// <summary>Builds the left half (side -1) or the right half (side 1) of an open book. Its pages curve up from the middle.</summary>
    static void BuildPages(MeshBuilder m, int side)
    {
        float[] rise = [.018f, .040f, .046f, .040f, .026f];
        var paper = m.Finish("paper");
        var ids = new int[rise.Length, 2];
        for (var i = 0; i < rise.Length; i++)
            for (var k = 0; k < 2; k++)
                ids[i, k] = m.Point(V(side * i * .058f, rise[i], k == 0 ? .155f : -.155f), Vector3.Normalize(V(side * (i - 1.8f) * .16f, 1, 0)), default, paper);
        for (var i = 0; i < rise.Length - 1; i++)
        {
            m.Quad(ids[i, 0], ids[i + 1, 0], ids[i + 1, 1], ids[i, 1]);
            m.Quad(Cut(i, rise[i]), Cut(i + 1, rise[i + 1]), Cut(i + 1, 0), Cut(i, 0));
        }

        int Cut(int i, float y) => m.Point(V(side * i * .058f, y, .155f), Vector3.UnitZ, default, paper);
    }
}
