/*
 * Furnishes the room that is seen behind the page on which a clan is founded. Build sets up the
 * shell first (floor, ceiling, back wall and two side walls, with the front left open to the
 * viewer), then the window, shields, paint shelves, bench, easel and loose objects. Its helpers
 * place objects through nested At calls, so coordinates inside a callback are relative to the
 * object that is being built. Pots and shields are chosen by plain numbers, so a fixed number
 * selects the same paint wherever it is used.
 */
using System.Numerics;
using SkiaSharp;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Places;

/// <summary>3D scene behind the page on which a clan is founded: a workshop where coats of arms are painted.</summary>
sealed class PaintersWorkshop : Place
{
    /// <summary>Depth (z) of the room's back wall, and of objects that hang on it.</summary>
    const float Back = -2.9f, HangingZ = Back + PlaceBuilder.Timber;

    /// <summary>Distance of the side walls from the middle, and height of the room, in metres.</summary>
    const float Side = 6.6f, Height = 3.7f;

    static readonly string[] paints = ["red-paint", "blue-paint", "green-paint", "honey", "purple-paint", "white-paint"];

    public override string Lighting => "painters-workshop";
    public override SKColor LoadingColour => new(0xff5a4638);
    /// <summary>
    /// Reaches a little beyond the walls and ceiling. The depth ends at z = 4, just past the front
    /// ends of the side walls, which are 7 m long around z = .4 and so run from -3.1 to 3.9.
    /// </summary>
    public override (Vector3 Low, Vector3 High) Bounds => (new(-Side - .2f, -.1f, Back - .3f), new(Side + .2f, Height + .3f, 4));

    public override (string Name, Viewpoint Look)[] Views => [("bench", new(new(0, 1.95f, 5.9f), new(0, 1.72f, 0), 36))];

    public override IReadOnlyDictionary<string, Spot> Spots { get; } = new Dictionary<string, Spot> { ["painter"] = new(-3.1f, -.4f, 30) };

    public override void Build(PlaceBuilder scene)
    {
        scene.Boards(Side * 2, 7.6f);
        scene.Ceiling(Side * 2, 7, Height, beams: 5);
        scene.At(0, 0, Back, 0, () => scene.TimberWall(Side * 2, Height + .25f, 1.65f, "pale-plaster"));
        // The angle -90 * side turns the front of each wall into the room: the left wall (side -1)
        // turns by +90 degrees and faces +x, the right one faces -x.
        foreach (var side in (float[])[-1, 1]) scene.At(side * Side, 0, .4f, -90 * side, () => scene.TimberWall(7, Height + .25f, 1.75f, "pale-plaster"));
        scene.At(0, 1.25f, HangingZ, 0, () =>
        {
            scene.Window(1.5f, 1.5f, "day");
            scene.Ray(1.4f, 1.4f, new(.5f, -1.3f, 1.9f));
        });
        BuildShields(scene);
        // Each shelf board holds seven pots, because x runs from -.806 in steps of .24 while it is
        // below .854. The pot number mixes row and x to vary the paints: the first pot of row 0
        // gets 0 - 8 + 20 = 12, which is red, and the one above it gets 19, which is blue.
        foreach (var side in (float[])[-1, 1])
            scene.At(side * 3.62f, 1.02f, HangingZ, 0, () => scene.Shelf(1.9f, 2, .46f, (row, x) => BuildPot(scene, row * 7 + (int)(x * 10) + 20), .24f));
        BuildBench(scene);
        BuildEasel(scene);
        scene.At(-4.9f, 0, -1.2f, 24, () => scene.Barrel(1.05f));
        // The height .78 follows from the barrel's rim, .74 * 1.05, so it has to change along with
        // the barrel's size.
        scene.At(-4.9f, .78f, -1.2f, 0, () => BuildPot(scene, 3, 1.7f));
        scene.At(5.2f, 0, -1.6f, -14, () => scene.Crate(.6f));
        // A crate is .8 times as high as it is wide, so the top of this one lies at .6 * .8 = .48.
        scene.At(5.2f, .48f, -1.6f, 10, () => BuildPot(scene, 1, 1.5f));
        scene.At(5.0f, 0, -.5f, 0, () => scene.Sack());
        scene.At(0, 0, .7f, 0, () => scene.Rug(2.6f, 1.2f, "blue-cloth", "cream-cloth", "red-cloth"));
        scene.Lamp(new(0, 2.4f, 3), 9, .5f); // from the door behind the viewer
    }

    /// <summary>Hangs finished shields above the shelves.</summary>
    static void BuildShields(PlaceBuilder scene)
    {
        for (var i = 0; i < 8; i++)
        {
            // Two groups of four, one above each set of shelves: x runs from -4.75 to -2.29 on the
            // left and from 2.3 to 4.76 on the right. Odd shields hang .12 higher.
            var x = (i < 4 ? -4.75f : 2.3f) + i % 4 * .82f;
            scene.At(x, 2.72f + i % 2 * .12f, HangingZ + .05f, 0, () => Heraldry.BuildPaintedShield(scene, .72f, i * 3 + 2));
        }
    }

    /// <summary>Builds an open pot of paint. "number" selects one of the <see cref="paints"/>, which repeat.</summary>
    static void BuildPot(PlaceBuilder scene, int number, float size = 1) => scene.Static.At(0, 0, 0, 0, () =>
    {
        // Abs keeps the index valid for negative numbers, since % keeps the sign in C#. Number 20
        // gives 20 % 6 = 2, green paint.
        var paint = paints[Math.Abs(number) % paints.Length];
        scene.Static.Loft(Outline.Circle(.075f, 14), "clay-pot", (-.01f, 0), (.008f, .05f), (0, .13f), (.012f, .15f), (-.004f, .15f));
        // The paint's surface starts at radius .066 and closes at the centre, where the offset
        // equals the radius. It stays below the pot's rim at .15, so the pot looks open.
        scene.Static.Loft(Outline.Circle(.066f, 14), paint, (0, .135f), (-.066f, .142f));
        scene.Static.Ball(paint, new(.058f, .10f, .05f), .022f, 1.6f, 8);
        scene.Static.Ball(paint, new(.035f, .055f, .068f), .017f, 1.7f, 8);
    }, size);

    /// <summary>
    /// Everything on the table is placed inside the table's own At, so it moves and turns with the
    /// table; the stool is placed separately in the room.
    /// </summary>
    static void BuildBench(PlaceBuilder scene)
    {
        scene.At(3.2f, 0, -1.3f, -6, () =>
        {
            scene.LongTable(2.3f, .85f);
            for (var i = 0; i < 5; i++) scene.At(-.9f + i * .3f, PlaceBuilder.TableHeight, -.22f, i * 30, () => BuildPot(scene, i, 1.15f));
            // Turning by -90 degrees about x lays the shield flat: its front, which faces +z when
            // it hangs, points up, and its top points to the back of the table.
            scene.At(.35f, PlaceBuilder.TableHeight + .02f, .18f, 0,
                () => scene.Within(Matrix4x4.CreateRotationX(-MathF.PI / 2), () => Heraldry.BuildPaintedShield(scene, .5f, 9)));
            foreach (var (x, angle, paint) in new[] { (-.55f, 20f, "red-paint"), (-.35f, -15f, "blue-paint") })
                scene.At(x, PlaceBuilder.TableHeight + .015f, .2f, angle, () => BuildBrush(scene, paint));
            scene.At(.95f, PlaceBuilder.TableHeight, .05f, 0, () => scene.Candle(.2f, 2.4f, .6f));
        });
        scene.At(2.3f, 0, -.35f, 20, () => scene.Stool());
    }

    /// <summary>
    /// Builds a brush lying along z, with handle, ferrule and painted tip joined end to end. Its
    /// thickest radius is .014, which is why the bench raises it by .015.
    /// </summary>
    static void BuildBrush(PlaceBuilder scene, string paint)
    {
        scene.Static.Pole("table-wood", new(0, 0, -.13f), new(0, 0, .08f), .009f, sides: 7);
        scene.Static.Pole("iron", new(0, 0, .08f), new(0, 0, .11f), .013f, sides: 8);
        scene.Static.Pole(paint, new(0, 0, .11f), new(0, 0, .18f), .014f, .004f, 8);
    }

    /// <summary>Builds an easel with a large shield.</summary>
    static void BuildEasel(PlaceBuilder scene) => scene.At(-3.6f, 0, -1.1f, 16, () =>
    {
        // The two front legs lean together and backwards towards the top, where the rear leg,
        // which starts at z = -.75, comes forward to meet them.
        foreach (var side in (float[])[-1, 1]) scene.Static.Pole("frame-wood", new(side * .55f, 0, .1f), new(side * .12f, 2.15f, -.12f), .035f, sides: 8);
        scene.Static.Pole("frame-wood", new(0, 0, -.75f), new(0, 2.0f, -.14f), .032f, sides: 8);
        scene.Static.Block("frame-wood", new(0, .78f, .10f), new(1.15f, .07f, .14f));
        scene.At(0, 1.38f, .10f, 0, () => Heraldry.BuildPaintedShield(scene, 1.12f, 13));
    });
}
