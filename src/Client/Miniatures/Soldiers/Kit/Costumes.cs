/*
 * Shapes clothes and armour as solids and hands them to the Part that the caller passes in, which
 * is the only place a result is kept. A builder usually starts from a body form such as Trunk,
 * grown a little, trims it with Intersect and Cut, and gives it to Add together with the bones it
 * follows. Block takes a centre and half sizes, so a height span is the centre plus and minus the
 * middle half size. Trim shows because it is the same form grown slightly further. Where Female
 * picks a measurement, a change in fit has to be made in both values.
 */
using Vexillora.Engine.Modelling;
using static Vexillora.Engine.Modelling.SdfSolid;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>Part of SoldierParts: clothes that only certain skins wear, such as a space suit.</summary>
public static partial class SoldierParts
{
    static void BuildRobe(Part p)
    {
        bool f = p.Female;
        p.Add(0, Trunk(f, .016f).Intersect(Block(V(0, .95f, 0), V(.3f, .235f, .3f), 0), .02f), .0165f, trunk);
        // The skirt starts at .82, above the lower edge of the trunk piece at .715, so the two
        // overlap and no gap opens at the waist. The sine makes ten folds around the body, and the
        // clamp fades them in: none at height .80 or above, half depth at .55, full depth from .30
        // down.
        p.Add(0, Loft(.012f, 2, new(.075f, .235f, .210f), new(.40f, .185f, .165f), new(.82f, f ? .120f : .134f, f ? .102f : .108f)).Swell(.012f)
            .Carve(q => .012f * MathF.Sin(MathF.Atan2(q.X, q.Z) * 10) * Math.Clamp((.80f - q.Y) * 2, 0, 1), .013f), .0175f, Bone.Hips, Bone.ThighL, Bone.ThighR, Bone.ShinL, Bone.ShinR);
        p.Add(1, Loft(.012f, 2, new(.066f, .266f, .241f), new(.112f, .258f, .233f)), .0145f, Bone.ShinL, Bone.ShinR, Bone.ThighL, Bone.ThighR);
        p.AddPair(0, Loft(.012f, 2, new(.705f, .092f, .100f, 0, .238f), new(.86f, .070f, .072f, 0, .228f),
            new(1.16f, f ? .066f : .078f, f ? .068f : .080f, 0, .205f)), .0165f, armL);
        p.AddPair(1, Loft(.010f, 2, new(.698f, .100f, .108f, 0, .238f), new(.730f, .097f, .104f, 0, .237f)), .0130f, Bone.ForearmL);
        p.Add(1, Loft(.01f, 4, new(.85f, .024f, .012f, f ? .118f : .126f), new(1.03f, .024f, .012f, f ? .160f : .150f), new(1.18f, .026f, .012f, .098f)), .0120f, trunk);
    }

    static void BuildLamellar(Part p)
    {
        bool f = p.Female;
        // Saws the surface into rows 1/26 high, about .038. The offset climbs from -.004 to nearly
        // .008 within a row and then drops back; height 1.00 gives r = 26 and -.004, height 1.03
        // gives r = 26.78 and about .005. It reads the height before any later Place, so rows tilt
        // along with a plate.
        SdfSolid Rows(SdfSolid c) => c.Carve(q => { float r = q.Y * 26; return .012f * (r - MathF.Floor(r)) - .004f; }, .01f);
        p.Add(0, Rows(Trunk(f, .034f)
            .Intersect(Block(V(0, .985f, 0), V(.3f, .165f, .3f), 0), .014f)
            .Cut(Egg(V(.235f, 1.10f, 0), V(.07f, .09f, .15f)).MirrorX(), .01f)), .0120f, trunk);
        p.Add(1, Band(f, 1.128f, 1.156f, .038f).Cut(Egg(V(.235f, 1.10f, 0), V(.07f, .12f, .15f)).MirrorX(), .01f), .0120f, Bone.Chest);
        // Three places on one side, near the front, the side and the back; the angle turns the
        // plate to face outwards there.
        foreach (var (x, z, angle) in new[] { (.078f, .150f, 22f), (.185f, .030f, 80f), (.090f, -.145f, 158f) })
        {
            p.AddPair(0, Rows(Block(V(0, 0, 0), V(.068f, .115f, .014f), .010f).Place(V(x, .675f, z), -9, angle)), .0120f, Bone.Hips, Bone.ThighL);
            // The edge strip is modelled in the plate's own space and placed with the same values,
            // so both must change together. It spans -.120 to -.096 and so reaches just past the
            // plate's lower end at -.115.
            p.AddPair(1, Block(V(0, -.108f, 0), V(.072f, .012f, .018f), .008f).Place(V(x, .675f, z), -9, angle), .0115f, Bone.Hips, Bone.ThighL);
        }
        p.AddPair(0, Rows(Block(V(0, 0, 0), V(.016f, .125f, .098f), .012f).Place(V(.300f, 1.060f, 0), 0, 0, 10)), .0120f, Bone.UpperArmL);
        // The two strips cover the upper and lower ends of the shoulder plate, which lie at plus
        // and minus .125, and are .005 thicker so that they stand out on both faces.
        p.AddPair(1, Union(0,
            Block(V(0, .122f, 0), V(.021f, .014f, .102f), .008f),
            Block(V(0, -.122f, 0), V(.021f, .014f, .102f), .008f)).Place(V(.300f, 1.060f, 0), 0, 0, 10), .0115f, Bone.UpperArmL);
    }

    static void BuildPoncho(Part p)
    {
        // The cloth is kept in a variable because the stripes are cut from it too. Its eight folds
        // are absent at height 1.15 and above and reach full depth at .90.
        var cloth = Loft(.012f, 2.6f, new(.80f, .300f, .205f, .01f), new(.98f, .268f, .185f, .008f), new(1.12f, .215f, .150f, .004f), new(1.21f, .105f, .095f, 0))
            .Carve(q => .010f * MathF.Sin(MathF.Atan2(q.X, q.Z) * 8) * Math.Clamp((1.15f - q.Y) * 4, 0, 1), .01f);
        p.Add(0, cloth, .0160f, Bone.Chest, Bone.Spine);
        // Growing the folded cloth by .005 and keeping thin slices of it makes stripes that follow
        // the folds. These two cover .823 to .847 and .918 to .942; the stripe added next fits
        // between them, from .866 to .898.
        p.Add(1, Union(0,
            cloth.Swell(.005f).Intersect(Block(V(0, .835f, 0), V(.4f, .012f, .4f), 0), .004f),
            cloth.Swell(.005f).Intersect(Block(V(0, .93f, 0), V(.4f, .012f, .4f), 0), .004f)), .0125f, Bone.Chest, Bone.Spine);
        p.Add(2, cloth.Swell(.005f).Intersect(Block(V(0, .882f, 0), V(.4f, .016f, .4f), 0), .004f), .0125f, Bone.Chest, Bone.Spine);
    }

    static void BuildBadge(Part p) =>
        p.Add(0, Plate(.009f, .004f, Star(.038f, .019f, 5)).Place(V(.085f, 1.06f, p.Female ? .160f : .158f), 0, 18), .0090f, Bone.Chest);

    static void BuildJersey(Part p)
    {
        bool f = p.Female;
        p.Add(0, Trunk(f, .016f).Intersect(Block(V(0, .925f, 0), V(.3f, .250f, .3f), 0), .02f), .0145f, trunk);
        // The stripes are centred at x = -.088, 0 and .088. They use the trunk grown by .0215
        // against .016 for the shirt, so they lie .0055 in front of it, and they end inside the
        // shirt's upper and lower edges.
        for (int i = -1; i <= 1; i++)
            p.Add(1, Trunk(f, .0215f).Intersect(Block(V(i * .088f, .915f, 0), V(.020f, .235f, .5f), 0), .003f), .0105f, trunk);
        p.AddPair(0, Limb(V(.190f, 1.125f, 0), V(.220f, .960f, 0), f ? .068f : .082f, f ? .068f : .080f)
            .Intersect(Block(V(.2f, 1.10f, 0), V(.2f, .14f, .2f), 0), .012f), .0160f, Bone.UpperArmL, Bone.Chest);
        // The cuff repeats the sleeve's limb with radii .005 larger, so a change to the sleeve's
        // ends or radii has to be repeated here.
        p.AddPair(1, Limb(V(.190f, 1.125f, 0), V(.220f, .960f, 0), f ? .073f : .087f, f ? .073f : .085f)
            .Intersect(Block(V(.2f, .975f, 0), V(.2f, .014f, .2f), 0), .008f), .0125f, Bone.UpperArmL);
        p.Add(1, Ring(V(0, 1.200f, -.002f), f ? .070f : .082f, f ? .064f : .074f, .013f, .013f), .0125f, Bone.Chest);
    }

    static void BuildSpaceSuit(Part p)
    {
        bool f = p.Female;
        p.Add(0, Trunk(f, .014f), .0170f, trunk);
        p.AddPair(0, Arm(f ? .060f : .072f, f ? .052f : .060f, f ? .048f : .055f), .0170f, armL);
        // The chest plate is the trunk grown by .036, well outside the suit at .014. The mirrored
        // egg clears the arms and the last one clears the neck.
        var plate = Trunk(f, .036f)
            .Intersect(Block(V(0, 1.055f, 0), V(.3f, .110f, .3f), 0), .020f)
            .Cut(Egg(V(.232f, 1.09f, 0), V(.066f, .098f, .15f)).MirrorX(), .014f)
            .Cut(Egg(V(0, 1.235f, .03f), V(.10f, .075f, .14f)), .014f);
        p.Add(1, plate, .0135f, Bone.Chest, Bone.Spine);
        p.Add(2, Union(0,
            Limb(V(-.050f, 1.045f, f ? .166f : .160f), V(.050f, 1.045f, f ? .166f : .160f), .012f, .012f),
            Limb(V(0, 1.000f, f ? .164f : .158f), V(0, 1.09f, f ? .160f : .156f), .012f, .012f)), .0105f, Bone.Chest);
        p.Add(1, Band(f, .80f, .85f, .028f, .012f), .0140f, Bone.Spine, Bone.Hips);
        p.Add(2, Block(V(0, .825f, f ? .126f : .134f), V(.030f, .016f, .012f), .007f), .0105f, Bone.Hips, Bone.Spine);
        p.Add(1, Block(V(0, 1.03f, -.170f), V(.105f, .120f, .050f), .030f), .0160f, Bone.Chest);
        p.AddPair(1, Loft(.012f, 2.4f, new(.700f, .062f, .064f, 0, .240f), new(.84f, .076f, .078f, 0, .229f)), .0140f, Bone.ForearmL);
        // This ring must stay wider than the glove beneath it at heights .762 to .784, or it would
        // sink into it.
        p.AddPair(2, Loft(.006f, 2.4f, new(.762f, .073f, .075f, 0, .235f), new(.784f, .075f, .077f, 0, .234f)), .0115f, Bone.ForearmL);
        p.AddPair(1, Egg(V(.098f, .52f, .030f), V(.084f, .095f, .078f)), .0150f, Bone.ThighL);
    }

    static void BuildDarkPlate(Part p)
    {
        // The ribs lie on top of the breastplate, so that is built first into the same part.
        BuildBreastplate(p);
        var ribs = new List<SdfSolid>();
        float z = p.Female ? .150f : .148f;
        // A rib starts near the middle line and runs outwards, upwards and back, from z + .010 to
        // z - .062, to follow the curve of the chest. Inner ends drop .058 per rib but outer ends
        // only .055, so lower ribs rise more steeply.
        for (int i = 0; i < 3; i++)
            ribs.Add(Rope(.01f, (V(.012f, 1.09f - i * .058f, z + .010f), .010f), (V(.075f, 1.10f - i * .058f, z - .012f), .011f), (V(.130f, 1.125f - i * .055f, z - .062f), .006f)));
        p.Add(1, Union(0, [.. ribs]).MirrorX(), .0110f, Bone.Chest, Bone.Spine);
    }
}
