using System.Numerics;
using Vexillora.Client.Miniatures.Soldiers;
using Vexillora.Engine.Modelling;
using static Vexillora.Engine.Modelling.SdfSolid;

namespace Vexillora.Advisors;

/// <summary>
/// 3D models of clothes and objects for characters who aren't soldiers. They fit a figure that stands upright, with its hands at x = 0.24
/// and y = 0.61 metres and the thumbs forward (+z).
/// </summary>
static class Props
{
    static readonly Vector3 Grip = V(.240f, .612f, 0);

    public static void RegisterAll()
    {
        SoldierParts.Add("spectacles", Spectacles);
        SoldierParts.Add("scholar-cap", ScholarCap);
        SoldierParts.Add("feather-cap", FeatherCap);
        SoldierParts.Add("turban", Turban);
        SoldierParts.Add("tricorn", Tricorn);
        SoldierParts.Add("strap", Strap);
        SoldierParts.Add("dragonling", Dragonling);
        SoldierParts.Add("scroll", Scroll);
        SoldierParts.Add("book", Book);
        SoldierParts.Add("purse", Purse);
        SoldierParts.Add("coin", Coin);
        SoldierParts.Add("thumb-up", ThumbUp);
        SoldierParts.Add("sceptre", Sceptre);
    }

    static void Spectacles(Part p)
    {
        var rims = Ring(V(0, 0, 0), .046f, .043f, .0055f, .0065f).Place(V(.068f, 1.476f, .190f), 90, 10).MirrorX();
        p.Add(0, rims.And(Limb(V(-.026f, 1.482f, .206f), V(.026f, 1.482f, .206f), .006f, .006f))
            .And(Limb(V(.112f, 1.484f, .178f), V(.176f, 1.488f, .100f), .0055f, .0055f).And(Limb(V(.176f, 1.488f, .100f), V(.196f, 1.492f, .010f), .0055f, .0055f)).MirrorX()), .0070f, Bone.Head);
    }

    /// <summary>Scholar's square cap with a tassel.</summary>
    static void ScholarCap(Part p)
    {
        p.Add(0, Ring(V(0, 1.655f, -.016f), .197f, .205f, .013f, .050f).And(Egg(V(0, 1.665f, -.016f), V(.200f, .080f, .208f)), .01f), .0125f, Bone.Head);
        p.Add(0, Block(V(0, 0, 0), V(.225f, .0135f, .225f), .008f).Place(V(0, 1.752f, -.018f), -5, 45), .0115f, Bone.Head);
        p.Add(1, Rope(.006f, (V(0, 1.770f, -.016f), .014f), (V(.150f, 1.778f, .080f), .010f), (V(.222f, 1.745f, .128f), .010f), (V(.232f, 1.640f, .138f), .011f), (V(.232f, 1.615f, .138f), .021f), (V(.232f, 1.545f, .138f), .027f)), .0090f, Bone.Head);
    }

    static void FeatherCap(Part p)
    {
        p.Add(0, Egg(V(-.010f, 1.675f, -.030f), V(.208f, .105f, .222f)).And(Limb(V(0, 1.70f, -.10f), V(0, 1.745f, -.215f), .07f, .035f), .06f), .0130f, Bone.Head);
        p.Add(1, Ring(V(0, 1.628f, -.018f), .212f, .222f, .013f, .030f).And(Limb(V(0, 1.622f, .190f), V(0, 1.612f, .285f), .055f, .014f).Intersect(Block(V(0, 1.62f, .2f), V(.3f, .020f, .3f), 0), .01f), .03f), .0120f, Bone.Head);
        p.Add(2, Rope(.02f, (V(.205f, 1.640f, .010f), .014f), (V(.262f, 1.745f, -.045f), .036f), (V(.285f, 1.870f, -.125f), .043f), (V(.262f, 1.975f, -.235f), .030f), (V(.225f, 2.020f, -.320f), .008f))
            .Carve(q => .007f * MathF.Abs(MathF.Sin(q.Y * 85 + q.Z * 60)) - .003f, .008f), .0115f, Bone.Head);
    }

    /// <summary>Turban with a jewel at the front.</summary>
    static void Turban(Part p)
    {
        SdfSolid Wound(float y, float grow, float tilt) => Ring(V(0, 0, 0), .205f + grow, .214f + grow, .036f, .046f).Place(V(0, y, -.020f), 0, 0, tilt);
        p.Add(0, Union(.012f, Wound(1.625f, .002f, 9), Wound(1.640f, .004f, -10), Wound(1.705f, -.022f, 12), Wound(1.715f, -.024f, -11), Egg(V(0, 1.735f, -.020f), V(.165f, .085f, .170f))), .0125f, Bone.Head);
        p.Add(1, Egg(V(0, 1.662f, .236f), V(.030f, .036f, .016f)), .0095f, Bone.Head);
        p.Add(2, Ring(V(0, 0, 0), .034f, .040f, .007f, .010f).Place(V(0, 1.662f, .232f), 90)
            .And(Rope(.01f, (V(0, 1.70f, .232f), .010f), (V(0, 1.80f, .225f), .026f), (V(.012f, 1.905f, .175f), .016f), (V(.020f, 1.935f, .120f), .005f)), .01f), .0095f, Bone.Head);
    }

    /// <summary>Hat with a wide brim that is folded up on three sides.</summary>
    static void Tricorn(Part p)
    {
        static float Fold(float x, float z) => .5f - .5f * MathF.Cos(3 * MathF.Atan2(x, z)); // 0 at the three corners of the hat, one of which points forward
        p.Add(0, new SdfSolid(q =>
        {
            float x = q.X, z = q.Z + .02f, r = MathF.Sqrt(x * x + z * z), fold = Fold(x, z), end = .375f - .105f * fold;
            var out01 = Math.Clamp((r - .19f) / (end - .19f), 0, 1);
            var lift = 1.625f + out01 * (.045f + .165f * fold);
            return MathF.Max(MathF.Abs(q.Y - lift) * .55f - .0075f, (r - end) * .6f);
        }, new(V(-.40f, 1.58f, -.42f), V(.40f, 1.90f, .38f))), .0120f, Bone.Head);
        p.Add(0, Egg(V(0, 1.660f, -.018f), V(.200f, .125f, .208f)), .0130f, Bone.Head);
        p.Add(1, new SdfSolid(q =>
        {
            float x = q.X, z = q.Z + .02f, r = MathF.Sqrt(x * x + z * z), fold = Fold(x, z), end = .375f - .105f * fold;
            var edge = V(0, 1.625f + .045f + .165f * fold, 0).Y;
            return (MathF.Sqrt((r - end) * (r - end) + (q.Y - edge) * (q.Y - edge)) - .013f) * .6f;
        }, new(V(-.42f, 1.58f, -.44f), V(.42f, 1.90f, .40f))), .0115f, Bone.Head);
    }

    /// <summary>Strap over one shoulder, with a bag at the hip.</summary>
    static void Strap(Part p)
    {
        var band = Ring(V(0, 0, 0), .222f, .168f, .012f, .024f).Place(V(.010f, .985f, .004f), 0, 0, -47, 1.04f);
        p.Add(0, band, .0120f, Bone.Chest, Bone.Spine, Bone.Hips);
        p.Add(0, Block(V(.215f, .735f, .035f), V(.040f, .075f, .095f), .022f).And(Block(V(.232f, .765f, .035f), V(.036f, .050f, .101f), .018f), .004f), .0120f, Bone.Hips);
        p.Add(1, Ball(V(.272f, .728f, .035f), .016f), .0095f, Bone.Hips);
    }

    /// <summary>A young dragon that sits on the left shoulder and looks where its master looks.</summary>
    static void Dragonling(Part p)
    {
        // Modelled at a smaller size, then enlarged at its position.
        static SdfSolid Grown(SdfSolid dragon) => dragon.Place(V(.255f, 1.165f, -.02f) * (1 - 1.5f), 0, 0, 0, 1.5f);
        var body = Rope(.045f, (V(.250f, 1.215f, -.075f), .050f), (V(.275f, 1.270f, -.010f), .062f), (V(.305f, 1.375f, .035f), .038f), (V(.315f, 1.450f, .055f), .034f));
        var head = Union(.03f, Egg(V(.318f, 1.490f, .075f), V(.052f, .046f, .056f)), Egg(V(.318f, 1.472f, .135f), V(.034f, .028f, .040f)));
        var tail = Rope(.02f, (V(.245f, 1.215f, -.090f), .038f), (V(.205f, 1.160f, -.170f), .028f), (V(.150f, 1.030f, -.200f), .018f), (V(.185f, .930f, -.205f), .007f));
        var legs = Union(.02f, Limb(V(.255f, 1.235f, .045f), V(.245f, 1.185f, .075f), .028f, .020f), Limb(V(.310f, 1.225f, .040f), V(.318f, 1.165f, .060f), .028f, .020f));
        p.Add(0, Grown(Union(.025f, body, head, tail, legs)), .0100f, Bone.Chest);
        p.Add(1, Grown(Union(.004f, Rope(.006f, (V(.300f, 1.525f, .050f), .013f), (V(.290f, 1.575f, .010f), .009f), (V(.288f, 1.600f, -.025f), .003f)), Rope(.006f, (V(.338f, 1.525f, .050f), .013f), (V(.350f, 1.575f, .010f), .009f), (V(.354f, 1.600f, -.025f), .003f)),
            Ball(V(.318f, 1.545f, .035f), .010f), Ball(V(.316f, 1.490f, -.002f), .012f), Ball(V(.308f, 1.420f, -.012f), .013f), Ball(V(.290f, 1.350f, -.050f), .014f))), .0090f, Bone.Chest);
        SdfSolid Wing(float side) => Plate(.0060f, .004f, new(0, 0), new(.045f, .150f), new(.130f, .245f), new(.150f, .165f), new(.205f, .150f), new(.185f, .075f), new(.215f, .020f), new(.120f, .020f))
            .Place(V(.275f + side * .030f, 1.290f, -.060f), 14, side > 0 ? 12 : 168, 0);
        p.Add(2, Grown(Wing(1).And(Wing(-1))), .0100f, Bone.Chest);
        p.Add(3, Grown(Ball(V(.290f, 1.502f, .112f), .0125f).And(Ball(V(.346f, 1.502f, .112f), .0125f))), .0080f, Bone.Chest);
    }

    static void Scroll(Part p)
    {
        p.AddRight(0, Limb(Grip + V(0, 0, -.125f), Grip + V(0, 0, .150f), .030f, .030f).Intersect(Block(Grip + V(0, 0, .012f), V(.1f, .1f, .135f), 0), .004f), .0105f, Bone.FistL);
        p.AddRight(1, Ring(V(0, 0, 0), .031f, .031f, .007f, .012f).Place(Grip + V(0, 0, .075f), 90).And(Egg(Grip + V(-.036f, 0, .075f), V(.012f, .018f, .018f))), .0090f, Bone.FistL);
    }

    /// <summary>Book that the left hand holds against the chest.</summary>
    static void Book(Part p)
    {
        SdfSolid Held(SdfSolid book) => book.Place(Grip + V(-.060f, -.020f, .020f), 0, 90);
        p.Add(0, Held(Block(V(0, 0, .036f), V(.175f, .140f, .0075f), .004f).And(Block(V(0, 0, -.036f), V(.175f, .140f, .0075f), .004f)).And(Block(V(0, .140f, 0), V(.175f, .0085f, .043f), .006f))), .0110f, Bone.FistL);
        p.Add(1, Held(Block(V(0, -.004f, 0), V(.166f, .130f, .032f), .002f)), .0120f, Bone.FistL);
        var studs = new[] { V(.150f, .112f, .043f), V(.150f, -.112f, .043f), V(-.150f, .112f, .043f), V(-.150f, -.112f, .043f) };
        p.Add(2, Held(Union(0, [.. studs.Select(at => Ball(at, .021f)), Plate(.006f, .004f, new(-.045f, 0), new(0, .060f), new(.045f, 0), new(0, -.060f)).Place(V(.085f, .02f, .044f))])), .0095f, Bone.FistL);
    }

    /// <summary>Purse that hangs from the left fist, whose thumb must point up.</summary>
    static void Purse(Part p)
    {
        p.Add(0, Egg(Grip + V(0, 0, -.175f), V(.075f, .075f, .082f)).And(Limb(Grip + V(0, 0, -.10f), Grip + V(0, 0, -.045f), .030f, .046f), .03f)
            .Carve(q => .004f * MathF.Sin(MathF.Atan2(q.X - .24f, q.Y - .612f) * 9), .004f), .0115f, Bone.FistL);
        p.Add(1, Ring(V(0, 0, 0), .034f, .034f, .008f, .008f).Place(Grip + V(0, 0, -.092f), 90).And(Plate(.006f, .004f, [.. Enumerable.Range(0, 16).Select(i => new Vector2(.030f * MathF.Sin(i * MathF.Tau / 16), .030f * MathF.Cos(i * MathF.Tau / 16)))]).Place(Grip + V(-.072f, 0, -.180f), 0, 90)), .0090f, Bone.FistL);
    }

    /// <summary>Coin between finger and thumb of the right hand.</summary>
    static void Coin(Part p)
    {
        static SdfSolid Disc(float r, float half) => Revolve(.003f, new(0, -half), new(r, -half), new(r, half), new(0, half));
        var at = Grip + V(-.010f, .010f, .125f);
        p.AddRight(0, Disc(.062f, .008f).And(Ring(V(0, 0, 0), .060f, .060f, .007f, .013f)).Place(at, 0, 0, 45), .0085f, Bone.FistL);
        p.AddRight(0, Disc(.026f, .013f).Place(at, 0, 0, 45), .0080f, Bone.FistL);
    }

    /// <summary>Raised thumb for a right fist.</summary>
    static void ThumbUp(Part p) => p.AddRight(0, Rope(.006f, (V(.236f, .640f, .040f), .020f), (V(.236f, .640f, .085f), .0185f), (V(.240f, .646f, .120f), .0165f)), .0085f, Bone.FistL);

    static void Sceptre(Part p)
    {
        p.AddRight(0, Limb(Grip + V(0, 0, -.20f), Grip + V(0, 0, .30f), .0140f, .0150f).And(Union(.004f, Ball(Grip + V(0, 0, -.205f), .022f), Ball(Grip + V(0, 0, .12f), .022f), Ball(Grip + V(0, 0, .30f), .026f),
            Limb(Grip + V(-.030f, 0, .425f), Grip + V(.030f, 0, .425f), .009f, .009f), Limb(Grip + V(0, 0, .39f), Grip + V(0, 0, .46f), .009f, .009f)), .006f), .0100f, Bone.FistL);
        p.AddRight(1, Ball(Grip + V(0, 0, .352f), .042f), .0100f, Bone.FistL);
    }
}
