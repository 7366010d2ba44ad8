/*
 * Builds hairstyles and beards as solids and adds them to the given Part. Most styles start from
 * Scalp, join further locks with And, open the face with FaceHole and finish with Combed, which
 * cuts grooves over what has been joined so far. The order matters: a lock joined before the face
 * is cut gets trimmed by that cut, while one joined afterwards may hang across it. Hanging hair is
 * added as a separate solid, so that it can follow Tail1 and Tail2 or the chest instead of the
 * head alone.
 */
using Vexillora.Engine.Modelling;
using static Vexillora.Engine.Modelling.SdfSolid;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>Part of SoldierParts: hair and beards.</summary>
public static partial class SoldierParts
{
    /// <summary>Carves grooves into hair, so that it looks combed.</summary>
    static SdfSolid Combed(this SdfSolid hair, float strands = 22, float depth = .007f, float swirl = 3) => hair.Carve(p =>
    {
        // The angle is measured around an upright axis at z = -.03, near the middle of the scalp.
        float around = MathF.Atan2(p.X, p.Z + .03f);
        // The absolute sine gives as many grooves per turn as strands says, 22 by default. Strands
        // must be a whole number, or the pattern would not meet where the angle jumps from pi to
        // -pi. Taking off half the depth centres the result, so it runs from -.0035 to .0035 by
        // default and the hair keeps its overall size. A larger swirl slants the grooves more.
        return depth * MathF.Abs(MathF.Sin(around * strands * .5f + MathF.Sin(p.Y * 14 + around * 2) * .5f + p.Y * swirl)) - depth * .5f;
    }, depth);

    static SdfSolid Scalp(float swell = 0) => Egg(V(0, 1.568f, -.022f), V(.194f + swell, .192f + swell, .200f + swell));
    /// <summary>
    /// The value low is the height of the egg's centre, not of its lower edge: 1.485 opens the hair
    /// from 1.355 to 1.615 at most.
    /// </summary>
    static SdfSolid FaceHole(float low, float width = .150f) => Egg(V(0, low, .206f), V(width, .130f, .150f));

    /// <summary>
    /// The fringe is joined before FaceHole is cut, so the hole shapes its lower edge. The block
    /// then removes hair from 1.395 down to 1.245 to bare the neck, and the mirrored egg clears the
    /// ears.
    /// </summary>
    static void BuildHairShort(Part p) => p.AddHair(0, Scalp().And(Egg(V(0, 1.50f, -.06f), V(.182f, .15f, .155f)), .05f)
        .And(Rope(.03f, (V(-.11f, 1.655f, .115f), .045f), (V(.02f, 1.690f, .150f), .052f), (V(.135f, 1.645f, .105f), .036f)), .05f)
        .Cut(FaceHole(1.485f, .158f), .03f)
        .Cut(Block(V(0, 1.32f, 0), V(.4f, .075f, .4f), 0), .02f)
        .Cut(Egg(V(.205f, 1.430f, .025f), V(.060f, .066f, .050f)).MirrorX(), .02f).Combed(), .0125f, Bone.Head);

    /// <summary>
    /// The rope sweeps from one side over the forehead to the other, thickest near the middle, and
    /// is not mirrored, which makes the style lopsided. Fewer, deeper and more slanted grooves than
    /// the default stress the sweep.
    /// </summary>
    static void BuildHairSwept(Part p) => p.AddHair(0, Scalp(.004f).And(Egg(V(0, 1.48f, -.08f), V(.178f, .16f, .140f)), .05f)
        .And(Rope(.04f, (V(.09f, 1.68f, .13f), .040f), (V(-.02f, 1.735f, .135f), .058f), (V(-.14f, 1.685f, .07f), .050f), (V(-.195f, 1.60f, .0f), .028f)), .05f)
        .And(Limb(V(.12f, 1.67f, .10f), V(.185f, 1.56f, .05f), .04f, .020f), .04f)
        .Cut(FaceHole(1.490f), .03f).Cut(Egg(V(.205f, 1.452f, .03f), V(.06f, .07f, .065f)).MirrorX(), .02f).Combed(18, .009f, 8), .0125f, Bone.Head);

    static void BuildHairLong(Part p)
    {
        // Two locks start from the same point at the parting and fall on either side of the face,
        // thinning to .009 at the ends. They are typed out separately rather than mirrored, and
        // their points differ slightly.
        p.AddHair(0, Scalp(.004f)
            .And(Rope(.04f,
                (V(-.005f, 1.725f, .095f), .026f), (V(.098f, 1.690f, .112f), .030f), (V(.178f, 1.575f, .075f), .032f), (V(.190f, 1.44f, .052f), .030f),
                (V(.178f, 1.335f, .060f), .022f), (V(.160f, 1.25f, .072f), .009f)), .05f)
            .And(Rope(.04f,
                (V(-.005f, 1.725f, .095f), .026f), (V(-.106f, 1.682f, .110f), .029f), (V(-.178f, 1.565f, .075f), .032f), (V(-.190f, 1.44f, .052f), .030f),
                (V(-.178f, 1.325f, .060f), .022f), (V(-.160f, 1.235f, .072f), .009f)), .05f)
            .Cut(FaceHole(1.480f, .146f), .03f).Combed(22, .008f, 5), .0125f, Bone.Head);
        // The back hair overlaps the scalp up to height 1.52 and hangs to 1.10. Its grooves depend
        // mainly on x, so they run downwards, and the inner sine makes them waver.
        p.AddHair(0, Loft(.03f, 2, new(1.10f, .090f, .034f, -.175f), new(1.22f, .160f, .058f, -.155f), new(1.36f, .188f, .085f, -.115f), new(1.52f, .190f, .12f, -.08f))
            .Carve(q => .010f * MathF.Abs(MathF.Sin(q.X * 62 + MathF.Sin(q.Y * 16) * 1.1f)) - .004f, .01f), .0145f, Bone.Head, Bone.Tail1, Bone.Tail2);
    }

    /// <summary>Adds long hair that is seen below a helmet, in front and on the back.</summary>
    static void BuildHairFlow(Part p)
    {
        // three waves that wind around each other
        SdfSolid Wave(float angle) => Rope(.03f, [.. Enumerable.Range(0, 9).Select(i =>
        {
            // Here t runs from 0 to 1 over nine points. The angle grows by 6.5, slightly more than
            // one full turn, while the winding radius halves from .017 to .0085 and the height
            // falls from 1.385 to .985.
            float t = i / 8f, a = angle + t * 6.5f, width = .017f * (1 - t * .5f), y = 1.385f - t * .40f;
            // The clamp holds the lock back until t = .12 and brings it fully forward by about t =
            // .55, from z = .050 to .172, so that it passes in front of the chest. The thickness
            // shrinks to a quarter at the tip.
            return (V(.108f + .046f * MathF.Sin(t * 2.9f) + MathF.Sin(a) * width, y,
                .050f + .122f * Math.Clamp((t - .12f) * 2.3f, 0, 1) + MathF.Cos(a) * width), .0265f * (1 - t * t * .75f));
        })]);
        // The start angles are about a third of a turn apart, which keeps the three waves from
        // running into one another.
        p.Add(0, Union(.006f, Wave(0), Wave(2.1f), Wave(4.2f)).MirrorX(), .0115f, Bone.Head, Bone.Chest);
        p.Add(0, Loft(.03f, 2, new(1.00f, .070f, .030f, -.185f), new(1.14f, .150f, .052f, -.172f), new(1.27f, .172f, .070f, -.140f), new(1.37f, .168f, .080f, -.105f))
            .Carve(q => .010f * MathF.Abs(MathF.Sin(q.X * 62 + MathF.Sin(q.Y * 16) * 1.1f)) - .004f, .01f), .0145f, Bone.Head, Bone.Tail1, Bone.Tail2);
    }

    static void BuildHairTail(Part p)
    {
        // The two loose strands are joined after the face is cut, so the hole does not trim them,
        // but before Combed, so they are grooved as well.
        p.AddHair(0, Scalp().And(Egg(V(0, 1.51f, -.06f), V(.180f, .13f, .145f)), .04f).Cut(FaceHole(1.490f, .148f), .03f)
            .Cut(Egg(V(.205f, 1.445f, .03f), V(.055f, .07f, .065f)).MirrorX(), .02f)
            .And(Limb(V(.06f, 1.70f, .125f), V(.178f, 1.545f, .085f), .030f, .018f), .03f)
            .And(Limb(V(.03f, 1.705f, .125f), V(-.155f, 1.585f, .110f), .034f, .016f), .03f).Combed(26, .007f, 6), .0125f, Bone.Head);
        // The grooves wind around an axis at z = -.28, close to the middle of the tail; if the
        // tail is moved, this offset has to follow. The height term twists them.
        p.AddHair(0, Rope(.03f,
            (V(0, 1.66f, -.20f), .046f), (V(0, 1.58f, -.275f), .064f), (V(0, 1.42f, -.290f), .060f), (V(0, 1.27f, -.270f), .042f), (V(0, 1.15f, -.255f), .012f))
            .Carve(q => .009f * MathF.Abs(MathF.Sin(MathF.Atan2(q.X, q.Z + .28f) * 4 + q.Y * 20)) - .004f, .01f), .0125f, Bone.Tail1, Bone.Tail2);
        p.AddHair(1, Ball(V(0, 1.655f, -.200f), .050f), .014f, Bone.Head);
    }

    static void BuildHairBraids(Part p)
    {
        // The limb lies along the top at height 1.80 with radius .07, so it cuts down to 1.73,
        // about .03 below the top of the scalp, and forms the parting.
        p.AddHair(0, Scalp().And(Egg(V(0, 1.50f, -.06f), V(.180f, .14f, .145f)), .04f).Cut(FaceHole(1.490f, .138f), .03f)
            .Cut(Limb(V(0, 1.80f, .1f), V(0, 1.80f, -.2f), .07f, .07f), .02f).Combed(26, .007f, 2), .0125f, Bone.Head);
        var braid = new List<SdfSolid>();
        // The eggs are .043 apart but .060 high, so neighbours overlap and the union joins them
        // into one braid that narrows downwards. The last is centred at 1.142 and reaches down to
        // 1.112, where it meets the tie added below.
        for (int i = 0; i < 7; i++)
            braid.Add(Egg(V(.178f + MathF.Sin(i * 3.14f) * .01f - i * .006f, 1.40f - i * .043f, .060f + i * .008f), V(.037f - i * .002f, .030f, .036f - i * .002f)));
        p.AddHair(0, Union(.012f, [.. braid]).MirrorX(), .0125f, Bone.Head, Bone.Chest);
        p.AddHair(1, Union(0, Egg(V(.142f, 1.105f, .114f), V(.031f, .016f, .031f))).MirrorX(), .0125f, Bone.Chest);
    }

    static void BuildHairBun(Part p)
    {
        // A swirl of 0 leaves out the slant, and 30 shallow strands make the hair look tightly
        // drawn.
        p.AddHair(0, Scalp(-.002f).And(Egg(V(0, 1.51f, -.06f), V(.178f, .13f, .142f)), .04f).Cut(FaceHole(1.498f, .150f), .03f)
            .Cut(Egg(V(.205f, 1.445f, .03f), V(.055f, .07f, .065f)).MirrorX(), .02f).Combed(30, .006f, 0), .0125f, Bone.Head);
        p.AddHair(0, Egg(V(0, 1.775f, -.085f), V(.072f, .060f, .072f)).Carve(q => .006f * MathF.Sin(q.Y * 160 + q.X * 60), .006f), .0125f, Bone.Head);
        p.AddHair(1, Union(0,
            Ring(V(0, 0, 0), .052f, .052f, .014f, .014f).Place(V(0, 1.735f, -.075f), -14),
            Limb(V(-.13f, 1.80f, -.05f), V(.13f, 1.75f, -.11f), .009f, .009f)), .0115f, Bone.Head);
    }

    static void BuildHairMohawk(Part p)
    {
        var crest = new List<SdfSolid>();
        for (int i = 0; i < 7; i++)
        {
            // The angles go from -20 to 142 degrees in steps of 27, where 0 points straight up and
            // positive values lean backwards, so the spikes fan from the forehead to the back of
            // the head.
            float a = (-20 + i * 27) * MathF.PI / 180;
            var dir = V(0, MathF.Cos(a), -MathF.Sin(a));
            // The third spike, at 34 degrees, is the longest with a reach of .285; the others lose
            // .012 per step away from it, down to .237 for the last.
            crest.Add(Limb(V(0, 1.57f, -.01f) + dir * .17f, V(0, 1.58f, -.03f) + dir * (.285f - MathF.Abs(i - 2) * .012f), .042f, .014f));
        }
        p.AddHair(0, Union(.02f, [.. crest]), .0125f, Bone.Head);
    }

    /// <summary>
    /// The moustache is joined after the mouth area is cut away. Its inner end at height 1.414 lies
    /// inside that cut, so with the order swapped it would be removed. The grooves come last and
    /// run over beard and moustache alike.
    /// </summary>
    static void BuildBeardFull(Part p) => p.AddHair(0, Egg(V(0, 1.375f, .062f), V(.156f, .125f, .128f))
        .And(Limb(V(0, 1.30f, .135f), V(0, 1.155f, .165f), .085f, .030f), .06f)
        .Cut(Egg(V(0, 1.500f, .17f), V(.128f, .098f, .13f)), .03f)
        .And(Rope(.01f, (V(.002f, 1.414f, .198f), .024f), (V(.056f, 1.402f, .180f), .021f), (V(.100f, 1.368f, .150f), .011f)).MirrorX(), .010f)
        .Carve(q => .009f * MathF.Abs(MathF.Sin(q.X * 70 + MathF.Sin(q.Y * 26) * .8f)) - .004f, .01f), .0115f, Bone.Head);

    /// <summary>
    /// Follows the same order as the full beard, for the same reason, with a smaller chin and
    /// grooves about half as deep.
    /// </summary>
    static void BuildBeardShort(Part p) => p.AddHair(0, Egg(V(0, 1.385f, .050f), V(.153f, .118f, .124f))
        .And(Egg(V(0, 1.318f, .120f), V(.060f, .045f, .046f)), .04f)
        .Cut(Egg(V(0, 1.498f, .16f), V(.126f, .094f, .13f)), .025f)
        .And(Rope(.01f, (V(.006f, 1.412f, .192f), .0125f), (V(.052f, 1.398f, .176f), .013f), (V(.076f, 1.365f, .160f), .010f)).MirrorX(), .010f)
        .Carve(q => .005f * MathF.Abs(MathF.Sin(q.X * 80 + q.Y * 12)) - .002f, .006f), .0115f, Bone.Head);

    /// <summary>
    /// The outermost point rises from 1.400 to 1.428 and thins to .005, which turns the tips
    /// upwards.
    /// </summary>
    static void BuildMoustache(Part p) => p.Add(0, Rope(.012f,
        (V(.005f, 1.414f, .196f), .016f), (V(.055f, 1.398f, .184f), .019f), (V(.104f, 1.400f, .158f), .012f),
        (V(.128f, 1.428f, .142f), .005f)).MirrorX(), .0105f, Bone.Head);
}
