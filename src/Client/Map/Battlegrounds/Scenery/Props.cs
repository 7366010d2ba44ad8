using System.Numerics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Map.Battlegrounds.Scenery;

/// <summary>Parts that only battlegrounds need, in metres.</summary>
static class Props
{
    public static readonly Dictionary<string, Action<Mason, Words>> All = new()
    {
        ["pebbles"] = Pebbles,
        ["dais"] = Dais,
        ["sign"] = Sign,
        ["scaffold"] = Scaffold,
    };

    static Vector3 V(float x, float y, float z) => new(x, y, z);

    /// <summary>Stones that have been thrown out of the ring.</summary>
    static void Pebbles(Mason m, Words w)
    {
        var random = new Random(4);
        for (int i = 0, n = (int)w.Number("n", 20); i < n; i++)
        {
            var (sin, cos) = MathF.SinCos(random.NextSingle() * MathF.Tau);
            float size = .05f + .07f * random.NextSingle(), away = 1 + .1f * (random.NextSingle() - .5f);
            var shape = Matrix4x4.CreateScale(1.2f, .72f, .95f) * Matrix4x4.CreateRotationY(random.NextSingle() * 6) * Matrix4x4.CreateTranslation(cos * w.Number("r", 3) * away, size * .25f, sin * w.Number("deep", 1) * away);
            m.Within(shape, () => m.Ball(i % 3 == 0 ? "field-stone" : "smooth-stone", default, size, 1, 9));
        }
    }

    /// <summary>The stone on which the dark lord stands, with a bowl of fire on either side.</summary>
    static void Dais(Mason m, Words w)
    {
        var tall = w.Number("h", .6f);
        m.Loft(Outline.Circle(1.05f, 30), "lilac-stone", (0, -.2f), (0, tall * .45f), (-.23f, tall * .45f), (-.23f, tall), (-1.05f, tall));
        foreach (var x in (ReadOnlySpan<float>)[-1.45f, 1.45f])
        {
            m.Pole("iron", V(x, -.1f, 0), V(x, .95f, 0), .05f, .035f);
            m.At(x, .92f, 0, 0, () => m.Loft(Outline.Circle(.10f, 14), "iron", (0, 0), (.15f, .18f), (.12f, .18f), (-.10f, .08f)));
            m.Ball("ember", V(x, 1.04f, 0), .15f, .6f);
        }
    }

    /// <summary>Posts and a frame; the painted board hangs between them.</summary>
    static void Sign(Mason m, Words w)
    {
        m.Pole("log", V(-.86f, -.2f, -.02f), V(-.84f, 1.72f, 0), .062f, .055f);
        m.Pole("log", V(.86f, -.2f, -.02f), V(.85f, 1.66f, 0), .062f, .055f);
        m.Block("oak", V(0, 1.445f, 0), V(1.80f, .11f, .12f), soft: .02f);
        m.Block("oak", V(0, .465f, 0), V(1.80f, .11f, .12f), soft: .02f);
        m.Block("plank", V(0, .53f, -.02f), V(1.64f, .96f, .04f));
        m.Ball("gold", V(-.84f, 1.78f, 0), .075f);
        m.Ball("gold", V(.85f, 1.72f, 0), .075f);
        foreach (var x in (ReadOnlySpan<float>)[-.62f, .62f]) // the owner's colours hang from the beam
            m.At(x, 1.52f, .065f, 0, () => m.Plate("owner-paint", .012f, new(-.09f, .30f), new(.09f, .30f), new(.09f, -.12f), new(0, -.03f), new(-.09f, -.12f)));
    }

    /// <summary>Poles, planks and a ladder where a tower is being built.</summary>
    static void Scaffold(Mason m, Words w)
    {
        var tall = w.Number("h", 2);
        foreach (var x in (ReadOnlySpan<float>)[-.55f, .55f])
            foreach (var z in (ReadOnlySpan<float>)[-.4f, .4f]) m.Pole("log", V(x, -.2f, z), V(x, tall, z), .045f);
        foreach (var y in (ReadOnlySpan<float>)[tall * .45f, tall * .9f])
        {
            m.Block("plank", V(0, y, 0), V(1.3f, .05f, .95f));
            m.Beam("oak", V(-.65f, y - .03f, .42f), V(.65f, y - .03f, .42f), .05f);
        }
        m.Beam("oak", V(-.55f, 0, .43f), V(.55f, tall * .45f, .43f), .04f);
        m.Loft(Outline.Circle(.36f, 16), "grey-stone", (.02f, 0), (0, tall * .38f), (-.36f, tall * .38f)); // the tower that grows
        foreach (var x in (ReadOnlySpan<float>)[.68f, .92f]) m.Pole("plank", V(x, -.1f, .7f), V(x, tall * .95f, .2f), .025f);
        for (var i = 1; i < 8; i++) m.Pole("plank", V(.66f, tall * .12f * i, .7f - .063f * i), V(.94f, tall * .12f * i, .7f - .063f * i), .016f);
    }
}
