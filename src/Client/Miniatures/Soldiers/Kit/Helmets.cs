/*
 * Models headgear as solids and adds it to the given Part, nearly always tied to the head bone.
 * Bowl, Brim and Rivets are the shared pieces for helmets: all three are centred at z = -.016 and
 * take a grow value, so pieces with similar values sit on one another. Rings that run over the
 * head are built flat around the origin, stood up by Place and then cut to their upper part with a
 * Block. Other builders fan out feathers, spikes or rays in a loop and join them with one Union.
 * Crests, wings and horns are built without a helmet, so their positions have to suit the dome
 * they are worn on.
 */
using Vexillora.Engine.Modelling;
using static Vexillora.Engine.Modelling.SdfSolid;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>Part of SoldierParts: helmets, hats and crowns.</summary>
public static partial class SoldierParts
{
    /// <summary>
    /// The value low is the height of the rim: the block's centre lies .25 above it and its half
    /// height is .25, so everything below low is cut off. A pointed value of 0 leaves the dome
    /// round; a larger one blends in a cone whose tip centre is at 1.765 plus that value.
    /// </summary>
    static SdfSolid Bowl(float grow, float low, float pointed = 0)
    {
        var dome = Egg(V(0, 1.560f, -.016f), V(.205f + grow, .205f + grow, .214f + grow));
        if (pointed > 0)
            dome = dome.And(Limb(V(0, 1.68f, -.016f), V(0, 1.765f + pointed, -.016f), .10f, .014f), .09f);
        return dome.Intersect(Block(V(0, low + .25f, 0), V(.5f, .25f, .5f), 0), .010f);
    }
    static SdfSolid Brim(float y, float grow = 0, float height = .017f) => Ring(V(0, y, -.016f), .203f + grow, .212f + grow, .013f, height);

    /// <summary>
    /// The half step keeps a rivet from landing exactly at the front. With 14 rivets the nearest
    /// ones are about 13 degrees to either side, which leaves room for a nose guard.
    /// </summary>
    static SdfSolid Rivets(float y, int count, float grow = 0, float size = .0115f) => Union(0, [.. Enumerable.Range(0, count).Select(i =>
    {
        float a = (i + .5f) * MathF.Tau / count;
        return Ball(V(MathF.Sin(a) * (.216f + grow), y, MathF.Cos(a) * (.225f + grow) - .016f), size);
    })]);

    static void BuildHeadband(Part p)
    {
        p.Add(0, Ring(V(0, 1.600f, -.016f), .196f, .200f, .013f, .021f), .0125f, Bone.Head);
        // The loose end of the band starts behind the head near the middle and drifts to one side
        // as it hangs, from x = .012 to .05. It also follows Tail1 so that it can swing.
        p.Add(0, Loft(.008f, 3, new(1.42f, .022f, .009f, -.262f, .05f), new(1.50f, .020f, .009f, -.238f, .038f), new(1.60f, .012f, .01f, -.212f, .012f)), .0105f, Bone.Head, Bone.Tail1);
    }

    static void BuildLeatherCap(Part p)
    {
        p.Add(0, Bowl(-.002f, 1.545f).And(Egg(V(.196f, 1.49f, -.02f), V(.022f, .070f, .052f)).MirrorX(), .02f), .0135f, Bone.Head);
        // Turning the ring 90 degrees about z makes it run from front to back over the head. The
        // block keeps only what is above 1.56, where the brim hides the cut ends.
        var strap = Ring(V(0, 0, 0), .206f, .206f, .011f, .015f).Place(V(0, 1.56f, -.016f), 0, 0, 90).Intersect(Block(V(0, 1.70f, 0), V(.3f, .14f, .3f), 0));
        p.Add(1, Brim(1.560f).And(strap), .0125f, Bone.Head);
    }

    static void BuildNasalHelm(Part p)
    {
        p.Add(0, Bowl(.002f, 1.545f, .03f), .0135f, Bone.Head);
        // The nose guard is a limb from the brim down to 1.465 and is joined to the brim, so both
        // form one solid.
        p.Add(1, Brim(1.562f, .004f, .020f).And(Union(.01f, Limb(V(0, 1.575f, .202f), V(0, 1.465f, .226f), .017f, .020f))), .0115f, Bone.Head);
        // Turned about x instead of z, the ring runs from ear to ear.
        p.Add(1, Ring(V(0, 0, 0), .209f, .212f, .008f, .016f).Place(V(0, 1.56f, -.016f), 90)
            .Intersect(Block(V(0, 1.68f, 0), V(.3f, .12f, .3f), 0)), .0115f, Bone.Head);
        p.Add(0, Rivets(1.562f, 14, .004f), .0095f, Bone.Head);
        p.Add(1, Ball(V(0, 1.800f, -.016f), .021f), .0115f, Bone.Head);
    }

    static void BuildKettleHat(Part p)
    {
        // The revolved outline gives radius and height: it slopes from .198 at 1.600 down to .292
        // at 1.566 and back underneath. It is moved to z = -.016 because it is revolved around the
        // origin, whereas the bowl is not centred there.
        p.Add(0, Bowl(.002f, 1.590f)
            .And(Revolve(.009f, V(.198f, 1.600f), V(.292f, 1.566f), V(.290f, 1.558f), V(.198f, 1.586f)).Place(V(0, 0, -.016f)), .02f), .0135f, Bone.Head);
        p.Add(1, Brim(1.618f, .003f, .013f), .0115f, Bone.Head);
        // The rivets repeat the height and grow value of the band before them; change these
        // together or the rivets leave the band.
        p.Add(0, Rivets(1.618f, 12, .003f, .010f), .0095f, Bone.Head);
        p.Add(1, Ring(V(0, 0, 0), .209f, .212f, .009f, .011f).Place(V(0, 1.56f, -.016f), 90)
            .Intersect(Block(V(0, 1.70f, 0), V(.3f, .09f, .3f), 0)), .0115f, Bone.Head);
    }

    /// <summary>Adds an open helmet with cheek plates. Its opening is wider for women.</summary>
    static void BuildBarbute(Part p)
    {
        // The opening is an egg for the eyes joined to an upright slot below it. Both the hole and
        // its raised edge are made from it, so reshaping it here keeps them matched.
        var open = p.Female
            ? Union(.03f, Egg(V(0, 1.476f, .20f), V(.134f, .072f, .13f)), Loft(.01f, 3, new(1.25f, .088f, .12f, .17f), new(1.46f, .122f, .12f, .17f)))
            : Union(.02f, Egg(V(0, 1.480f, .20f), V(.122f, .060f, .13f)), Loft(.01f, 3, new(1.26f, .040f, .12f, .17f), new(1.46f, .052f, .12f, .17f)));
        // the wall is upright where it meets the dome, so that highlights run on without a break
        var wall = Loft(.006f, 2, new(1.295f, .182f, .200f, -.004f), new(1.40f, .205f, .220f, -.008f), new(1.50f, .2088f, .2205f, -.013f), new(1.566f, .209f, .218f, -.016f));
        // The last cut hollows the helmet for the head. The egg is .181 wide against about .205
        // for the wall at height 1.40, which leaves some .024 of metal there.
        var shell = Bowl(.004f, 1.555f).And(wall, .004f).Cut(Egg(V(0, 1.42f, -.005f), V(.181f, .20f, .184f)), .01f);
        p.Add(0, shell.Cut(open, .014f), .0125f, Bone.Head);
        // The raised edge is what lies between the opening grown by .018 and by .001, taken from
        // the shell grown by .006. That gives a strip about .017 wide which stands slightly out of
        // the surface.
        p.Add(1, shell.Swell(.006f).Intersect(open.Swell(.018f), .005f).Cut(open.Swell(.001f), .005f), .0088f, Bone.Head);
        p.Add(1, Ring(V(0, 0, 0), .213f, .217f, .010f, .012f).Place(V(0, 1.56f, -.016f), 90)
            .Intersect(Block(V(0, 1.69f, -.02f), V(.3f, .13f, .3f), 0)), .0115f, Bone.Head);
    }

    /// <summary>Adds a closed helmet with a slit for the eyes and holes for breathing.</summary>
    static void BuildGreatHelm(Part p)
    {
        var shell = Loft(.022f, 2.4f, new(1.285f, .172f, .190f, .004f), new(1.42f, .198f, .220f, .002f), new(1.60f, .206f, .218f, -.010f), new(1.735f, .172f, .178f, -.014f));
        // Blends an upright ridge into the front. The later pieces are derived from this shell, so
        // the inner one and the trim take over the ridge as well.
        shell = shell.And(Limb(V(0, 1.60f, .205f), V(0, 1.33f, .205f), .012f, .012f), .04f);
        var slit = Block(V(.078f, 1.488f, .20f), V(.064f, .0135f, .12f), .008f).MirrorX();
        var holes = new List<SdfSolid>();
        // Six holes in two rows of three. Remainder and whole division give column and row: i = 4
        // is column 1, row 1, so x = .084, y = 1.369 and z = .198. The depth shrinks outwards to
        // follow the curved front, and the mirroring makes twelve.
        for (int i = 0; i < 6; i++)
            holes.Add(Ball(V(.052f + i % 3 * .032f, 1.405f - i / 3 * .036f, .208f - i % 3 * .010f), .0095f));
        p.Add(0, shell.Cut(slit, .006f).Cut(Union(0, [.. holes]).MirrorX(), .003f), .0105f, Bone.Head);
        // The inner surface comes from the shell before slit and holes are cut, .022 further in.
        // It closes the view behind the openings, so it must not be made from the cut version.
        p.Add(2, shell.Swell(-.022f), .02f, Bone.Head);
        // A band above the eyes and a strip down the front form a cross. The slit, grown by .003,
        // is removed again so that the trim cannot cover it.
        p.Add(1, shell.Swell(.008f).Intersect(Union(0,
            Block(V(0, 1.524f, 0), V(.4f, .013f, .4f), 0),
            Block(V(0, 1.40f, .25f), V(.014f, .135f, .12f), 0)), .005f).Cut(slit.Swell(.003f)), .0105f, Bone.Head);
    }

    /// <summary>
    /// The ridges are carved before mirroring, so both horns carry the same pattern in mirror
    /// image.
    /// </summary>
    static void BuildHorns(Part p) => p.Add(0, Rope(.01f,
        (V(.185f, 1.655f, -.01f), .044f), (V(.262f, 1.690f, -.005f), .038f), (V(.308f, 1.770f, .010f), .027f), (V(.306f, 1.860f, .030f), .007f))
        .Carve(q => .003f * MathF.Sin(q.X * 130 + q.Y * 130), .003f).MirrorX(), .0120f, Bone.Head);

    static void BuildHornsLong(Part p) => p.Add(0, Rope(.01f,
        (V(.165f, 1.675f, -.01f), .046f), (V(.250f, 1.745f, -.03f), .039f), (V(.285f, 1.860f, -.045f), .029f),
        (V(.250f, 1.970f, -.035f), .018f), (V(.200f, 2.040f, -.010f), .004f))
        .Carve(q => .0035f * MathF.Sin(q.Y * 150), .003f).MirrorX(), .0120f, Bone.Head);

    static void BuildHelmWings(Part p)
    {
        var feathers = new List<SdfSolid>();
        for (int i = 0; i < 6; i++)
        {
            // Feathers turn from nearly upright at 2 degrees to 72 degrees backwards and shorten
            // from .275 to .125.
            float a = (2 + i * 14) * MathF.PI / 180, length = .275f - i * .030f;
            // The roots step down and back along the side of the helmet, so the feathers do not
            // all spring from one point.
            var root = V(.208f, 1.590f - i * .006f, .020f - i * .012f);
            feathers.Add(Limb(root, root + V(.100f + .010f * i, MathF.Cos(a) * length, -MathF.Sin(a) * length), .036f, .019f));
        }
        p.Add(0, Union(.014f, [.. feathers]).MirrorX(), .0105f, Bone.Head);
        p.Add(1, Egg(V(.212f, 1.580f, .010f), V(.016f, .034f, .034f)).MirrorX(), .0105f, Bone.Head);
    }

    /// <summary>Adds a crest of horsehair along the top of a helmet.</summary>
    static void BuildCrest(Part p)
    {
        // The ring is stood up from front to back. The first block keeps its upper part and the
        // second lets it run further down behind the head. The grooves are measured around height
        // 1.55 and z = -.03, the ring's own centre, so they point outwards like hair; moving the
        // ring means changing these offsets too.
        p.Add(0, Ring(V(0, 0, 0), .262f, .272f, .058f, .030f).Place(V(0, 1.550f, -.030f), 0, 0, 90).Intersect(Union(0,
            Block(V(0, 1.78f, -.08f), V(.3f, .17f, .24f), 0),
            Block(V(0, 1.60f, -.3f), V(.3f, .22f, .12f), 0)), .02f)
            .Carve(q => .010f * MathF.Abs(MathF.Sin(MathF.Atan2(q.Y - 1.55f, q.Z + .03f) * 26)) - .004f, .01f), .0130f, Bone.Head);
        p.Add(1, Ring(V(0, 0, 0), .211f, .216f, .013f, .020f).Place(V(0, 1.555f, -.022f), 0, 0, 90)
            .Intersect(Block(V(0, 1.74f, -.08f), V(.3f, .17f, .26f), 0)), .0120f, Bone.Head);
    }

    static void BuildPlume(Part p)
    {
        // The grooves use the distance from the middle plane, so they slant symmetrically to both
        // sides like the barbs of a feather. The plume also follows Tail1 and can swing.
        p.Add(0, Rope(.02f,
            (V(0, 1.775f, -.06f), .026f), (V(0, 1.875f, -.085f), .050f), (V(0, 1.915f, -.190f), .062f), (V(0, 1.830f, -.305f), .060f),
            (V(0, 1.690f, -.345f), .044f), (V(0, 1.575f, -.335f), .014f))
            .Carve(q => .009f * MathF.Abs(MathF.Sin(q.Z * 70 + q.Y * 45 + MathF.Abs(q.X) * 60)) - .004f, .01f), .0130f, Bone.Head, Bone.Tail1);
        p.Add(1, Revolve(.005f, V(0, 0), V(.026f, 0), V(.020f, .045f), V(0, .045f)).Place(V(0, 1.755f, -.055f)), .0110f, Bone.Head);
    }

    static void BuildCrown(Part p)
    {
        var band = Ring(V(0, 1.668f, -.018f), .203f, .210f, .012f, .032f);
        // The band is the first entry, so the blended union joins the spikes to it as one solid.
        var points = new List<SdfSolid> { band };
        for (int i = 0; i < 8; i++)
        {
            float a = i * MathF.PI / 4;
            var at = V(MathF.Sin(a) * .206f, 1.690f, MathF.Cos(a) * .213f - .018f);
            // Spikes on even steps, at multiples of 90 degrees and so also at the exact front, are
            // the tall ones; those between are .062 high.
            float height = i % 2 == 0 ? .100f : .062f;
            points.Add(Limb(at, at + V(MathF.Sin(a) * .024f, height, MathF.Cos(a) * .024f), .024f, .008f));
            points.Add(Ball(at + V(MathF.Sin(a) * .021f, height + .008f, MathF.Cos(a) * .021f), .0135f));
        }
        p.Add(0, Union(.012f, [.. points]), .0105f, Bone.Head);
        var gems = new List<SdfSolid>();
        for (int i = 0; i < 8; i++)
        {
            float a = i * MathF.PI / 4;
            // The gems use the same eight angles as the spikes, so they sit below them. They are
            // centred .011 outside the band's centre line and keep the band's height of 1.668, so
            // that they stick out of its surface.
            gems.Add(Egg(V(MathF.Sin(a) * .214f, 1.668f, MathF.Cos(a) * .221f - .018f), V(.016f, .016f, .016f)));
        }
        p.Add(1, Union(0, [.. gems]), .0100f, Bone.Head);
    }

    static void BuildCirclet(Part p)
    {
        // The band is placed before the pointed plate is joined, so its tilt of -8 does not affect
        // the plate, which has its own position and tilt.
        p.Add(0, Ring(V(0, 0, 0), .196f, .202f, .009f, .012f).Place(V(0, 1.605f, -.018f), -8)
            .And(Plate(.008f, .004f, V(-.05f, .0f), V(0, .052f), V(.05f, 0), V(0, -.034f)).Place(V(0, 1.645f, .176f), -16), .01f), .0100f, Bone.Head);
        p.Add(1, Egg(V(0, 1.640f, .186f), V(.017f, .021f, .012f)), .0095f, Bone.Head);
    }

    static void BuildHalo(Part p)
    {
        // Ring and rays are built upright around the origin, where a ray is just a direction times
        // a length. The single Place at the end moves and tilts the whole halo behind the head.
        var rays = new List<SdfSolid> { Ring(V(0, 0, 0), .300f, .300f, .015f, .010f).Rotate(90, 0, 0) };
        for (int i = 0; i < 12; i++)
        {
            float a = i * MathF.PI / 6;
            var d = V(MathF.Sin(a), MathF.Cos(a), 0);
            // Rays start at .305, inside the thickness of the ring at .300, so that they join it.
            // Even ones reach .400 and the others .352.
            rays.Add(Limb(d * .305f, d * (i % 2 == 0 ? .400f : .352f), .020f, .006f));
        }
        p.Add(0, Union(.008f, [.. rays]).Place(V(0, 1.60f, -.215f), -8), .0110f, Bone.Head);
    }

    static void BuildHood(Part p)
    {
        var shell = Scalp(.020f)
            .And(Loft(.03f, 2, new(1.18f, .165f, .150f, -.02f), new(1.32f, .178f, .180f, -.02f), new(1.50f, .206f, .212f, -.02f)), .05f)
            .And(Limb(V(0, 1.72f, -.08f), V(0, 1.77f, -.24f), .09f, .026f), .08f);
        // The first egg opens the face and the second hollows the inside. The hood follows neck
        // and chest as well as the head, so its lower part bends with the body.
        p.Add(0, shell.Cut(Egg(V(0, 1.475f, .150f), V(.150f, .190f, .20f)), .025f)
            .Cut(Egg(V(0, 1.46f, .0f), V(.172f, .2f, .17f))), .0145f, Bone.Head, Bone.Neck, Bone.Chest);
        // The collar reaches from 1.09 to 1.24 and the hood begins at 1.18, so they overlap and no
        // gap shows at the neck.
        p.Add(0, Loft(.02f, 2, new(1.09f, .215f, .155f), new(1.17f, .190f, .145f), new(1.24f, .130f, .120f)), .0155f, Bone.Chest);
    }

    static void BuildWizardHat(Part p)
    {
        // The rope forms the bent cone. Its first ball has radius .172 at height 1.66 and would
        // bulge down to about 1.49, so the final block cuts away everything below 1.575. The
        // creases start above 1.68, which leaves the brim smooth.
        p.Add(0, Revolve(.010f, V(0, 1.620f), V(.335f, 1.585f), V(.335f, 1.592f), V(.185f, 1.650f), V(0, 1.66f)).Place(V(0, 0, -.02f))
            .And(Rope(.03f,
                (V(0, 1.66f, -.02f), .172f), (V(0, 1.80f, -.035f), .112f), (V(.01f, 1.94f, -.075f), .066f),
                (V(.03f, 2.03f, -.145f), .038f), (V(.05f, 2.045f, -.215f), .012f)), .035f)
            .Carve(q => q.Y > 1.68f ? .006f * MathF.Sin(q.Y * 60 + q.X * 14) : 0, .006f)
            .Intersect(Block(V(0, 1.85f, 0), V(.5f, .275f, .5f), 0)), .0150f, Bone.Head);
        p.Add(1, Ring(V(0, 1.672f, -.022f), .172f, .172f, .013f, .022f), .0120f, Bone.Head);
        p.Add(2, Plate(.010f, .004f, Star(.036f, .017f, 5)).Place(V(0, 1.685f, .168f), -10), .0095f, Bone.Head);
    }

    static void BuildStetson(Part p)
    {
        // The curved brim is written directly as a distance function, with x and z scaled so that
        // r = 1 is the edge of an oval.
        p.Add(0, new SdfSolid(q =>
        {
            float x = q.X / .345f, z = (q.Z + .01f) / .285f, r = MathF.Sqrt(x * x + z * z);
            // Lifts the sides and lowers front and back: the middle is at 1.612, the side edge at
            // 1.697 and the front edge at 1.587. Capping x at 1.1 stops the lift from growing
            // further outside the brim.
            float lift = 1.612f + .085f * MathF.Pow(MathF.Min(MathF.Abs(x), 1.1f), 2.4f) - .025f * MathF.Abs(z) * MathF.Abs(z);
            // Combines a thin sheet around that height with the oval edge. The factors .85 and .27
            // make up for the slope of the sheet and for the scaled axes, so the value grows about
            // as fast as real distance. The box after it must enclose the whole brim, so enlarge
            // it when the brim gets wider or higher.
            return MathF.Max(MathF.Abs(q.Y - lift) * .85f - .0105f, (r - 1) * .27f);
        }, new(V(-.36f, 1.55f, -.31f), V(.36f, 1.74f, .29f))), .0135f, Bone.Head);
        // A limb along the top presses the long dent into the crown, and the mirrored egg pinches
        // it at the front on both sides.
        p.Add(0, Loft(.035f, 2.3f, new(1.60f, .192f, .204f, -.012f), new(1.70f, .180f, .192f, -.012f), new(1.830f, .150f, .172f, -.008f))
            .Cut(Limb(V(0, 1.87f, -.14f), V(0, 1.86f, .13f), .045f, .045f), .05f)
            .Cut(Egg(V(.150f, 1.80f, .12f), V(.060f, .08f, .07f)).MirrorX(), .05f), .0135f, Bone.Head);
        p.Add(1, Ring(V(0, 1.645f, -.012f), .186f, .199f, .011f, .019f), .0115f, Bone.Head);
    }

    static void BuildKabuto(Part p)
    {
        // The absolute sine with a factor of 8 gives sixteen ribs around the dome, measured from
        // the dome's own axis at z = -.016.
        p.Add(0, Bowl(.006f, 1.560f).Carve(q => .006f * MathF.Abs(MathF.Sin(MathF.Atan2(q.X, q.Z + .016f) * 8)) - .003f, .006f), .0120f, Bone.Head);
        // Three neck guards, each .050 lower and wider than the one above. The parts alternate
        // between 2, 0 and 2, and the egg cuts them open in front of the face.
        for (int i = 0; i < 3; i++)
            p.Add(i % 2 == 0 ? 2 : 0, Revolve(.008f,
                V(.205f + i * .014f, 1.555f - i * .050f), V(.228f + i * .022f, 1.500f - i * .050f), V(.220f + i * .022f, 1.498f - i * .050f),
                V(.198f + i * .014f, 1.553f - i * .050f)).Place(V(0, 0, -.02f))
                .Cut(Egg(V(0, 1.46f, .26f), V(.200f, .2f, .235f)), .01f), .0120f, Bone.Head);
        p.Add(1, Brim(1.570f, .008f, .016f).And(Egg(V(0, 1.585f, .205f), V(.115f, .022f, .060f)), .02f), .0115f, Bone.Head);
        // The horns are mirrored first and the disc between them is joined afterwards, since it
        // already lies on the middle line.
        p.Add(1, Rope(.008f, (V(0, 1.625f, .205f), .021f), (V(.070f, 1.690f, .205f), .022f), (V(.118f, 1.790f, .195f), .017f), (V(.125f, 1.890f, .185f), .004f)).MirrorX()
            .And(Egg(V(0, 1.632f, .215f), V(.030f, .030f, .014f)), .01f), .0105f, Bone.Head);
    }

    static void BuildVisor(Part p)
    {
        p.Add(0, Union(.03f,
            Egg(V(0, 1.545f, -.012f), V(.212f, .210f, .220f)),
            Loft(.03f, 2.5f, new(1.300f, .150f, .160f, .004f), new(1.42f, .190f, .200f, 0), new(1.55f, .205f, .21f, -.01f)))
            .Cut(Loft(.02f, 2.6f, new(1.395f, .120f, .16f, .18f), new(1.49f, .158f, .16f, .15f), new(1.585f, .150f, .16f, .15f)), .012f), .0125f, Bone.Head);
        // This smaller egg lies inside the shell and fills the opening from behind, so it is what
        // shows through the cut.
        p.Add(1, Union(.02f, Egg(V(0, 1.500f, .0f), V(.193f, .15f, .205f))), .0145f, Bone.Head);
        // The ear pieces are mirrored before the thin rod is joined, so the rod stands on one side
        // only.
        p.Add(2, Egg(V(.212f, 1.520f, -.01f), V(.022f, .050f, .050f)).MirrorX()
            .And(Limb(V(.222f, 1.53f, -.03f), V(.226f, 1.80f, -.085f), .008f, .005f)), .0110f, Bone.Head);
        p.Add(2, Ring(V(0, 0, 0), .212f, .224f, .010f, .026f).Place(V(0, 1.545f, -.012f), 0, 0, 90)
            .Intersect(Block(V(0, 1.72f, -.07f), V(.3f, .12f, .26f), 0)), .0120f, Bone.Head);
    }

    /// <summary>
    /// Nothing is mirrored, so the patch covers one eye. Two strap pieces leave it, one around the
    /// near side of the head and the other up across the forehead to the far side.
    /// </summary>
    static void BuildEyepatch(Part p) => p.Add(0, Egg(V(.068f, 1.482f, .168f), V(.046f, .038f, .020f))
        .And(Rope(.002f, (V(.068f, 1.50f, .180f), .0095f), (V(.135f, 1.520f, .128f), .0095f), (V(.178f, 1.535f, .03f), .0095f)))
        .And(Rope(.002f, (V(.06f, 1.50f, .182f), .0095f), (V(-.01f, 1.555f, .180f), .0095f), (V(-.09f, 1.600f, .152f), .0095f))), .0095f, Bone.Head);
}
