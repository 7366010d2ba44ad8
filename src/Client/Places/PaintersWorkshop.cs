using System.Numerics;
using SkiaSharp;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Places;

/// <summary>3D scene behind the page on which a clan is founded: a workshop where coats of arms are painted.</summary>
sealed class PaintersWorkshop : Place
{
    const float Back = -2.9f, Side = 6.6f, High = 3.7f, Hung = Back + PlaceBuilder.Timber;

    static readonly string[] paints = ["red-paint", "blue-paint", "green-paint", "honey", "purple-paint", "white-paint"];

    public override string Mood => "painters-workshop";
    public override SKColor LoadingColour => new(0xff5a4638);
    public override (Vector3 Low, Vector3 High) Bounds => (new(-Side - .2f, -.1f, Back - .3f), new(Side + .2f, High + .3f, 4));

    public override (string Name, Viewpoint Look)[] Views => [("bench", new(new(0, 1.95f, 5.9f), new(0, 1.72f, 0), 36))];

    public override IReadOnlyDictionary<string, Spot> Spots { get; } = new Dictionary<string, Spot> { ["painter"] = new(-3.1f, -.4f, 30) };

    public override void Build(PlaceBuilder s)
    {
        s.Boards(Side * 2, 7.6f);
        s.Ceiling(Side * 2, 7, High, beams: 5);
        s.At(0, 0, Back, 0, () => s.TimberWall(Side * 2, High + .25f, 1.65f, "pale-plaster"));
        foreach (var side in (float[])[-1, 1]) s.At(side * Side, 0, .4f, -90 * side, () => s.TimberWall(7, High + .25f, 1.75f, "pale-plaster"));
        s.At(0, 1.25f, Hung, 0, () =>
        {
            s.Window(1.5f, 1.5f, "day");
            s.Ray(1.4f, 1.4f, new(.5f, -1.3f, 1.9f));
        });
        Shields(s);
        foreach (var side in (float[])[-1, 1])
            s.At(side * 3.62f, 1.02f, Hung, 0, () => s.Shelf(1.9f, 2, .46f, (row, x) => Pot(s, row * 7 + (int)(x * 10) + 20), .24f));
        Bench(s);
        Easel(s);
        s.At(-4.9f, 0, -1.2f, 24, () => s.Barrel(1.05f));
        s.At(-4.9f, .78f, -1.2f, 0, () => Pot(s, 3, 1.7f));
        s.At(5.2f, 0, -1.6f, -14, () => s.Crate(.6f));
        s.At(5.2f, .48f, -1.6f, 10, () => Pot(s, 1, 1.5f));
        s.At(5.0f, 0, -.5f, 0, () => s.Sack());
        s.At(0, 0, .7f, 0, () => s.Rug(2.6f, 1.2f, "blue-cloth", "cream-cloth", "red-cloth"));
        s.Lamp(new(0, 2.4f, 3), 9, .5f); // from the door behind the viewer
    }

    /// <summary>Hangs finished shields above the shelves.</summary>
    static void Shields(PlaceBuilder s)
    {
        for (var i = 0; i < 8; i++)
        {
            var x = (i < 4 ? -4.75f : 2.3f) + i % 4 * .82f;
            s.At(x, 2.72f + i % 2 * .12f, Hung + .05f, 0, () => Heraldry.Painted(s, .72f, i * 3 + 2));
        }
    }

    /// <summary>Builds an open pot of paint. Some paint has run down its side.</summary>
    static void Pot(PlaceBuilder s, int number, float size = 1) => s.Mason.At(0, 0, 0, 0, () =>
    {
        var paint = paints[Math.Abs(number) % paints.Length];
        s.Mason.Loft(Outline.Circle(.075f, 14), "clay-pot", (-.01f, 0), (.008f, .05f), (0, .13f), (.012f, .15f), (-.004f, .15f));
        s.Mason.Loft(Outline.Circle(.066f, 14), paint, (0, .135f), (-.066f, .142f));
        s.Mason.Ball(paint, new(.058f, .10f, .05f), .022f, 1.6f, 8);
        s.Mason.Ball(paint, new(.035f, .055f, .068f), .017f, 1.7f, 8);
    }, size);

    static void Bench(PlaceBuilder s)
    {
        s.At(3.2f, 0, -1.3f, -6, () =>
        {
            s.LongTable(2.3f, .85f);
            for (var i = 0; i < 5; i++) s.At(-.9f + i * .3f, PlaceBuilder.TableHeight, -.22f, i * 30, () => Pot(s, i, 1.15f));
            s.At(.35f, PlaceBuilder.TableHeight + .02f, .18f, 0, () => s.Within(Matrix4x4.CreateRotationX(-MathF.PI / 2), () => Heraldry.Painted(s, .5f, 9)));
            foreach (var (x, turn, paint) in new[] { (-.55f, 20f, "red-paint"), (-.35f, -15f, "blue-paint") })
                s.At(x, PlaceBuilder.TableHeight + .015f, .2f, turn, () => Brush(s, paint));
            s.At(.95f, PlaceBuilder.TableHeight, .05f, 0, () => s.Candle(.2f, 2.4f, .6f));
        });
        s.At(2.3f, 0, -.35f, 20, () => s.Stool());
    }

    static void Brush(PlaceBuilder s, string paint)
    {
        s.Mason.Pole("table-wood", new(0, 0, -.13f), new(0, 0, .08f), .009f, sides: 7);
        s.Mason.Pole("iron", new(0, 0, .08f), new(0, 0, .11f), .013f, sides: 8);
        s.Mason.Pole(paint, new(0, 0, .11f), new(0, 0, .18f), .014f, .004f, 8);
    }

    /// <summary>Builds an easel with a large shield.</summary>
    static void Easel(PlaceBuilder s) => s.At(-3.6f, 0, -1.1f, 16, () =>
    {
        foreach (var side in (float[])[-1, 1]) s.Mason.Pole("frame-wood", new(side * .55f, 0, .1f), new(side * .12f, 2.15f, -.12f), .035f, sides: 8);
        s.Mason.Pole("frame-wood", new(0, 0, -.75f), new(0, 2.0f, -.14f), .032f, sides: 8);
        s.Mason.Block("frame-wood", new(0, .78f, .10f), new(1.15f, .07f, .14f));
        s.At(0, 1.38f, .10f, 0, () => Heraldry.Painted(s, 1.12f, 13));
    });
}
