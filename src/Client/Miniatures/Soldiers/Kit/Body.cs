using System.Numerics;
using Vexillora.Engine.Modelling;
using static Vexillora.Engine.Modelling.SdfSolid;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>Part of SoldierParts: the body, its hands and its head.</summary>
public static partial class SoldierParts
{
    static readonly Bone[] trunk = [Bone.Hips, Bone.Spine, Bone.Chest];
    static readonly Bone[] skirtBones = [Bone.Hips, Bone.ThighL, Bone.ThighR];
    static readonly Bone[] armL = [Bone.UpperArmL, Bone.ForearmL];
    static readonly Bone[] legL = [Bone.ThighL, Bone.ShinL];

    /// <summary>
    /// Returns the shape of the upper body: a woman's if "f" is true, otherwise a man's. Clothes and armour use a copy that is thicker by "swell" metres.
    /// </summary>
    static SdfSolid Trunk(bool f, float swell = 0) => f
        ? Loft(0.02f, 2.2f, new(0.63f, .118f, .100f), new(0.72f, .138f, .112f, -.004f), new(0.85f, .104f, .086f), new(0.94f, .112f, .094f, .006f),
            new(1.03f, .140f, .122f, .018f), new(1.10f, .146f, .108f, .006f), new(1.16f, .118f, .082f, -.004f), new(1.215f, .058f, .056f, -.008f)).Swell(swell)
        : Loft(0.02f, 2.4f, new(0.63f, .122f, .098f), new(0.72f, .138f, .108f), new(0.83f, .130f, .100f), new(0.94f, .148f, .110f, .004f),
            new(1.05f, .176f, .126f, .010f), new(1.12f, .172f, .112f, .002f), new(1.18f, .120f, .086f, -.004f), new(1.225f, .066f, .062f, -.008f)).Swell(swell);

    /// <summary>
    /// Returns a belt around the upper body from the height "y0" to "y1": for a woman if "f" is true, otherwise for a man. It stands out from the
    /// body by "swell" metres.
    /// </summary>
    static SdfSolid Band(bool f, float y0, float y1, float swell, float round = 0.008f) =>
        Trunk(f, swell).Intersect(Block(V(0, (y0 + y1) / 2, 0), V(.5f, (y1 - y0) / 2, .5f), 0), round);

    /// <summary>
    /// Returns a skirt between the heights "top" and "hem": for a woman if "f" is true, otherwise for a man. "flare" is added to its radius at the
    /// hem, and "swell" everywhere, in metres.
    /// </summary>
    static SdfSolid Skirt(bool f, float top, float hem, float flare, float swell = 0) =>
        Loft(0.012f, 2.2f,
            new(hem, .204f + flare, .180f + flare), new(top - .125f, .194f + flare * .4f, .166f + flare * .4f),
            new(top - .06f, .170f, .148f), new(top, f ? .118f : .134f, f ? .100f : .106f)).Swell(swell);

    static SdfSolid Arm(float upper, float elbow, float wrist) => Union(0.02f,
        Limb(V(.205f, 1.125f, 0), V(.224f, .90f, 0), upper, elbow), Limb(V(.224f, .90f, 0), V(.240f, .68f, 0), elbow, wrist));

    static SdfSolid ForearmCuff(float top, float bottom, float width, float narrow) =>
        Limb(V(.2245f, top, 0), V(.2395f, bottom, 0), width, narrow)
            .Intersect(Block(V(.23f, (top + bottom) / 2, 0), V(.2f, (top - bottom) / 2, .2f), 0), 0.012f);

    static SdfSolid Leg(float thigh, float knee, float ankle) => Union(0.03f,
        Limb(V(.090f, .67f, 0), V(.100f, .39f, .004f), thigh, knee), Limb(V(.100f, .39f, .004f), V(.105f, .10f, -.008f), knee * .98f, ankle));

    /// <summary>
    /// Adds both hands in four shapes: fist, open, pointing and relaxed. "swell" is the thickness of gloves (0 for bare hands), and "cell" the size
    /// of the smallest details, both in metres.
    /// </summary>
    static void BuildHands(Part p, float swell, float cell)
    {
        p.AddPair(0, Fist().Swell(swell), cell, Bone.FistL);
        p.AddPair(0, OpenHand().Swell(swell), cell, Bone.OpenHandL);
        p.AddPair(0, PointingHand().Swell(swell), cell, Bone.PointingHandL);
        p.AddPair(0, SoftHand().Swell(swell), cell, Bone.SoftHandL);
    }

    static SdfSolid CurledFinger(int i)
    {
        float z = -.043f + i * .0285f, big = i is 0 ? .0150f : .0172f;
        return Rope(.004f, (V(.276f, .600f, z), big), (V(.258f, .566f, z), big), (V(.218f, .572f, z), big), (V(.208f, .604f, z), big * .9f));
    }

    static SdfSolid Knuckles(int fingers) => Union(.010f, [Egg(V(.245f, .625f, 0), V(.043f, .058f, .060f)), .. Enumerable.Range(0, fingers).Select(CurledFinger)])
        .And(Rope(.004f, (V(.232f, .655f, .052f), .019f), (V(.206f, .622f, .062f), .0185f), (V(.204f, .592f, .044f), .0165f)), .006f);

    static SdfSolid Fist() => Knuckles(4);

    static SdfSolid PointingHand() => Knuckles(3)
        .And(Rope(.004f, (V(.262f, .602f, .0430f), .0180f), (V(.258f, .545f, .0440f), .0172f), (V(.252f, .492f, .0450f), .0150f)), .008f);

    static SdfSolid OpenHand()
    {
        var palm = Block(V(.243f, .632f, 0), V(.024f, .048f, .047f), .022f);
        var fingers = new List<SdfSolid>();
        float[] length = [.050f, .064f, .070f, .060f];
        for (int i = 0; i < 4; i++)
        {
            float z = -.039f + i * .026f;
            fingers.Add(Limb(V(.243f, .595f, z), V(.236f, .590f - length[i], z * 1.25f), .0160f, .0140f));
        }
        return palm.And(Union(.003f, [.. fingers]), .014f)
            .And(Rope(.01f, (V(.238f, .655f, .035f), .020f), (V(.228f, .618f, .078f), .0165f), (V(.224f, .592f, .090f), .0145f)), .018f);
    }

    /// <summary>Returns a relaxed hand, whose fingers are a little bent.</summary>
    static SdfSolid SoftHand()
    {
        var palm = Egg(V(.244f, .636f, 0), V(.031f, .054f, .052f));
        var fingers = Enumerable.Range(0, 4).Select(i => (Z: -.039f + i * .0262f, Long: i is 0 ? .8f : 1))
            .Select(f => Rope(.004f, (V(.252f, .603f, f.Z), .0165f), (V(.246f, .603f - .040f * f.Long, f.Z), .0160f), (V(.222f, .603f - .066f * f.Long, f.Z * .94f), .0140f)));
        return palm.And(Union(.003f, [.. fingers]), .012f)
            .And(Rope(.008f, (V(.238f, .658f, .038f), .019f), (V(.222f, .622f, .064f), .0165f), (V(.210f, .592f, .066f), .0145f)), .014f);
    }

    /// <summary>Returns the head of a woman (if "f" is true) or a man. Elves have pointed ears.</summary>
    static SdfSolid Head(bool f, bool elf)
    {
        var skull = Egg(V(0, 1.555f, -.014f), V(.176f, .180f, .184f));
        var jaw = f ? Egg(V(0, 1.446f, .026f), V(.146f, .152f, .150f)) : Egg(V(0, 1.440f, .024f), V(.156f, .156f, .152f));
        var chin = f ? Egg(V(0, 1.328f, .098f), V(.040f, .030f, .034f)) : Egg(V(0, 1.322f, .096f), V(.062f, .036f, .042f));
        var cheeks = Egg(V(.070f, 1.412f, .098f), V(.062f, .056f, .060f)).MirrorX();
        var nose = Union(.030f,
            Limb(V(0, 1.500f, .164f), V(0, 1.458f, .178f), .010f, .016f),
            Egg(V(0, 1.446f, .192f), f ? V(.023f, .020f, .025f) : V(.031f, .026f, .030f)));
        var ear = elf
            ? Union(.02f,
                Egg(V(.180f, 1.462f, -.012f), V(.022f, .044f, .036f)),
                Limb(V(.186f, 1.475f, -.024f), V(.270f, 1.575f, -.085f), .027f, .011f)).Cut(Egg(V(.206f, 1.468f, .006f), V(.018f, .030f, .020f)), .012f)
            : Egg(V(.182f, 1.458f, -.012f), V(.024f, .050f, .038f)).Cut(Egg(V(.204f, 1.460f, -.002f), V(.016f, .030f, .022f)), .012f);
        var head = Union(.090f, skull, jaw).And(cheeks, .08f).And(chin, .08f);
        head = head.Cut(Egg(V(.068f, 1.482f, .196f), V(.040f, .030f, .030f)).MirrorX(), .040f);
        if (!f)
            head = head.And(Limb(V(.030f, 1.530f, .160f), V(.098f, 1.528f, .132f), .012f, .010f).MirrorX(), .03f);
        return head.And(nose, .020f).And(ear.MirrorX(), .012f);
    }

    static void BuildPerson(Part p, bool elf)
    {
        bool f = p.Female;
        p.AddFace(0, Head(f, elf), .0125f, Bone.Head);
        var neck = Limb(V(0, 1.15f, -.012f), V(0, 1.34f, .004f), f ? .060f : .074f, f ? .054f : .067f);
        p.Add(0, Trunk(f, -.004f).And(neck, .045f).Intersect(Block(V(0, 1.20f, 0), V(.3f, .14f, .3f), 0)), .0155f, Bone.Chest, Bone.Neck);
        p.AddPair(0, f ? Arm(.050f, .042f, .036f) : Arm(.062f, .051f, .044f), .018f, armL);
        BuildHands(p, 0, .0105f);
    }

    static void BuildSkeleton(Part p)
    {
        var skull = Union(.05f,
            Egg(V(0, 1.555f, -.015f), V(.176f, .176f, .186f)),
            Egg(V(0, 1.43f, .060f), V(.112f, .092f, .100f)),
            Egg(V(.092f, 1.455f, .098f), V(.046f, .026f, .040f)).MirrorX());
        skull = skull.Cut(Egg(V(.068f, 1.488f, .180f), V(.047f, .046f, .070f)).MirrorX(), .018f)
            .Cut(Union(.01f, Limb(V(0, 1.445f, .19f), V(.012f, 1.418f, .19f), .012f, .013f)).MirrorX(), .010f);
        var teeth = new List<SdfSolid>();
        for (int i = 0; i < 3; i++)
            teeth.Add(Block(V(.015f + i * .027f, 1.368f, .146f - i * i * .006f), V(.0115f, .022f, .012f), .007f));
        p.Add(0, skull.And(Union(0, [.. teeth]).MirrorX(), .006f), .011f, Bone.Head);
        p.Add(0, Union(.02f, Rope(.02f,
            (V(0, 1.305f, .125f), .027f), (V(.070f, 1.320f, .095f), .024f), (V(.112f, 1.375f, .030f), .019f), (V(.118f, 1.43f, .0f), .018f))).MirrorX()
            .And(Union(0, [.. teeth]).MirrorX().Place(V(0, -.042f, -.004f)), .006f), .011f, Bone.Head);
        p.Add(1, Egg(V(.066f, 1.486f, .118f), V(.024f, .024f, .02f)).MirrorX(), .012f, Bone.Head);
        var ribs = new List<SdfSolid>();
        for (int i = 0; i < 5; i++)
            ribs.Add(Ring(V(0, 0, 0), .148f - MathF.Abs(i - 2.6f) * .012f, .106f, .014f, .015f).Place(V(0, 1.125f - i * .052f, 0), 14));
        p.Add(0, Union(.012f, [.. ribs]).And(Limb(V(0, 1.13f, .100f), V(0, .96f, .122f), .020f, .014f), .02f), .0135f, Bone.Spine, Bone.Chest);
        var spine = new List<SdfSolid>();
        for (int i = 0; i < 12; i++)
            spine.Add(Egg(V(0, .70f + i * .054f, -.035f + MathF.Sin(i * .5f) * .006f), V(.036f, .021f, .036f)));
        p.Add(0, Union(.012f, [.. spine]), .014f, Bone.Hips, Bone.Spine, Bone.Chest, Bone.Neck, Bone.Head);
        p.Add(0, Rope(.03f, (V(0, 1.15f, .085f), .018f), (V(.10f, 1.165f, .05f), .019f), (V(.19f, 1.135f, 0), .026f)).MirrorX(), .014f, Bone.Chest);
        p.Add(0, Union(.03f,
            Egg(V(.075f, .735f, -.01f), V(.072f, .058f, .060f)),
            Ball(V(.05f, .67f, .01f), .036f)).MirrorX().Cut(Ball(V(0, .745f, .075f), .055f), .02f), .015f, Bone.Hips);
        SdfSolid Bare(Vector3 a, Vector3 b, float r) => Union(.02f, Limb(a, b, r * .62f, r * .55f), Ball(a, r), Ball(b, r * .95f));
        p.AddPair(0, Bare(V(.205f, 1.12f, 0), V(.224f, .915f, 0), .036f), .013f, Bone.UpperArmL);
        p.AddPair(0, Bare(V(.224f, .875f, 0), V(.240f, .70f, 0), .032f), .013f, Bone.ForearmL);
        p.AddPair(0, Bare(V(.092f, .665f, 0), V(.100f, .415f, 0), .043f), .014f, Bone.ThighL);
        p.AddPair(0, Bare(V(.100f, .365f, 0), V(.105f, .10f, 0), .038f), .014f, Bone.ShinL);
        p.AddPair(0, Union(.02f, Egg(V(.108f, .045f, .01f), V(.042f, .040f, .060f)), Egg(V(.112f, .030f, .085f), V(.052f, .028f, .062f))), .014f, Bone.FootL);
        BuildHands(p, 0, .0105f);
    }
}
