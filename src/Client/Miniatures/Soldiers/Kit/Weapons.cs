using System.Numerics;
using Vexillora.Engine.Modelling;
using static Vexillora.Engine.Modelling.SdfSolid;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>
/// Part of SoldierParts: weapons and shields, held as in the skeleton's rest pose. Blades point along +z, and shields are on the left forearm.
/// </summary>
public static partial class SoldierParts
{
    /// <summary>Middle of the left fist, in the skeleton's rest pose.</summary>
    static readonly Vector3 grip = new(.238f, .610f, 0);

    /// <summary>Moves an upright weapon into the hand, where its blade points forward.</summary>
    static SdfSolid PlaceInHand(SdfSolid upright) => upright.Rotate(0, BladeTurn, 0).Place(grip, 90);

    /// <summary>
    /// Rotation of a blade around its own length in degrees, so that its flat side is seen when the soldier stands ready to fight.
    /// </summary>
    const float BladeTurn = 15;

    /// <summary>Adds a blade that the soldier holds in his right hand.</summary>
    /// <param name="slot">Index of the blade's paint in the part's list of paints.</param>
    /// <param name="from">Distance from the fist to the beginning of the blade, in metres.</param>
    /// <param name="to">Distance from the fist to the tip of the blade, in metres.</param>
    /// <param name="curve">Distance by which the tip is bent to the side, in metres.</param>
    /// <param name="belly">How much wider the blade is in its middle, as a fraction of its width.</param>
    static void AddBlade(Part p, int slot, float from, float to, float halfWidth, float halfThickness, float curve = 0, float belly = 0)
    {
        var shape = Blade.Build(from, to, halfWidth, halfThickness, curve, belly);
        var turn = Angles.ToQuaternion(new(90, 0, 0)) * Angles.ToQuaternion(new(0, BladeTurn, 0));
        for (int i = 0; i < shape.Points.Length; i++)
        {
            shape.Points[i] = Vector3.Transform(shape.Points[i], turn) + grip;
            shape.Normals[i] = Vector3.Transform(shape.Normals[i], turn);
        }
        p.Pieces.Add(new(shape, Nothing, slot, [Bone.FistL], false));
        p.MirrorLast();
    }

    static void BuildSword(Part p, float length, float width, SdfSolid guard, float pommel)
    {
        AddBlade(p, 0, .075f, length, width * 1.45f, .017f);
        p.AddRight(1, PlaceInHand(guard.And(Ball(V(0, -.125f, 0), pommel), 0)), .0105f, Bone.FistL);
        p.AddRight(2, PlaceInHand(Limb(V(0, .07f, 0), V(0, -.11f, 0), .0185f, .0165f)
            .Carve(q => .003f * MathF.Sin(q.Y * 190 + q.X * 60), .003f)), .0105f, Bone.FistL);
    }

    static void BuildSwordShort(Part p) => BuildSword(p, .50f, .036f, Block(V(0, .072f, 0), V(.018f, .013f, .066f), .010f), .024f);
    static void BuildSwordKnight(Part p) => BuildSword(p, .66f, .040f, Limb(V(0, .075f, -.098f), V(0, .075f, .098f), .016f, .016f)
        .And(Union(0, Ball(V(0, .078f, .104f), .021f), Ball(V(0, .078f, -.104f), .021f))), .029f);
    static void BuildSwordRoyal(Part p)
    {
        BuildSword(p, .76f, .048f, Union(.02f,
            Limb(V(0, .078f, 0), V(0, .112f, .118f), .020f, .011f),
            Limb(V(0, .078f, 0), V(0, .112f, -.118f), .020f, .011f),
            Ball(V(0, .085f, 0), .032f)), .032f);
        p.AddRight(3, PlaceInHand(Union(0, Egg(V(0, .090f, 0), V(.040f, .019f, .019f)), Ball(V(0, -.128f, .022f), .016f))), .0095f, Bone.FistL);
    }
    /// <summary>Builds the royal sword with a strip along its blade, which has its own paint, usually a glowing one.</summary>
    static void BuildSwordLight(Part p)
    {
        BuildSwordRoyal(p);
        AddBlade(p, 3, .10f, .64f, .018f, .0205f);
    }
    static void BuildKatana(Part p)
    {
        AddBlade(p, 0, .075f, .76f, .036f, .014f, -.085f);
        p.AddRight(1, PlaceInHand(Revolve(.005f, V(0, .066f), V(.046f, .066f), V(.046f, .076f), V(0, .076f))), .0105f, Bone.FistL);
        p.AddRight(2, PlaceInHand(Limb(V(0, .07f, 0), V(0, -.16f, 0), .019f, .018f)
            .Carve(q => .004f * MathF.Sin(q.Y * 120) * MathF.Sin(q.Z * 90 + 1), .004f)), .0105f, Bone.FistL);
    }
    static void BuildAxe(Part p)
    {
        p.AddRight(2, PlaceInHand(Limb(V(0, -.20f, 0), V(0, .50f, 0), .0175f, .0195f)), .0115f, Bone.FistL);
        var head = Plate(.020f, .012f, V(0, .05f), V(.05f, .038f), V(.135f, .125f), V(.165f, .02f), V(.135f, -.110f), V(.05f, -.030f), V(0, -.04f));
        p.AddRight(0, PlaceInHand(head.Place(V(0, .42f, 0), 0, -90)), .0115f, Bone.FistL);
        p.AddRight(1, PlaceInHand(Union(0,
            Limb(V(0, .475f, 0), V(0, .365f, 0), .027f, .027f),
            Ball(V(0, .515f, 0), .027f),
            Limb(V(0, .42f, 0), V(0, .42f, -.075f), .022f, .010f))), .0110f, Bone.FistL);
    }
    static void BuildStaff(Part p)
    {
        p.AddRight(2, PlaceInHand(Rope(.01f, (V(0, -.50f, 0), .016f), (V(.006f, -.1f, 0), .020f), (V(-.004f, .30f, 0), .019f), (V(0, .56f, 0), .025f))),
            .0120f, Bone.FistL);
        p.AddRight(1, PlaceInHand(Rope(.01f, (V(0, .54f, 0), .026f), (V(0, .62f, .062f), .020f), (V(0, .72f, .060f), .014f), (V(0, .775f, .020f), .007f))
            .And(Rope(.01f, (V(0, .54f, 0), .026f), (V(0, .62f, -.062f), .020f), (V(0, .72f, -.060f), .014f), (V(0, .775f, -.020f), .007f)))), .0110f, Bone.FistL);
        p.AddRight(0, PlaceInHand(Ball(V(0, .665f, 0), .046f)), .0110f, Bone.FistL);
    }
    static void BuildEnergyBlade(Part p)
    {
        p.AddRight(0, PlaceInHand(Limb(V(0, .10f, 0), V(0, .74f, 0), .020f, .017f)), .0110f, Bone.FistL);
        p.AddRight(1, PlaceInHand(Limb(V(0, -.11f, 0), V(0, .08f, 0), .024f, .026f).Carve(q => .004f * MathF.Sin(q.Y * 150), .004f)), .0105f, Bone.FistL);
    }

    /// <summary>Moves a shield, which faces the viewer, to the left forearm.</summary>
    static SdfSolid PlaceOnForearm(SdfSolid facing) => facing.Place(V(.318f, .640f, .020f), 0, 90, 90, .86f);

    static SdfSolid Curved(SdfSolid plate, float bend) => new(p => plate.Distance(V(p.X, p.Y, p.Z + bend * p.X * p.X)) * .92f, plate.Bounds.Grow(.05f));

    static void BuildShield(Part p, Vector2[] outline, Func<SdfSolid, SdfSolid> bend, SdfSolid emblem)
    {
        var body = Plate(.014f, .010f, outline);
        p.Add(0, PlaceOnForearm(bend(body)), .0125f, Bone.FistL);
        var rim = outline.Append(outline[0]).Select(v => (V(v.X, v.Y, 0), .0175f)).ToArray();
        p.Add(1, PlaceOnForearm(bend(Rope(0, rim))), .0105f, Bone.FistL);
        p.Add(2, PlaceOnForearm(bend(emblem)), .0100f, Bone.FistL);
    }
    static void BuildRoundShield(Part p)
    {
        p.Add(0, PlaceOnForearm(Revolve(.008f, V(0, -.008f), V(.205f, -.022f), V(.205f, -.012f), V(0, .012f)).Place(V(0, 0, 0), 90)
            .Carve(q => MathF.Abs(MathF.Sin(q.X * 52)) < .10f ? .004f : 0, .004f)), .0125f, Bone.FistL);
        p.Add(1, PlaceOnForearm(Ring(V(0, 0, 0), .208f, .208f, .015f, .019f).Place(V(0, 0, -.014f), 90)
            .And(Egg(V(0, 0, .010f), V(.062f, .062f, .042f)))), .0115f, Bone.FistL);
        var studs = new List<SdfSolid>();
        for (int i = 0; i < 8; i++)
            studs.Add(Ball(V(MathF.Sin(i * .785f) * .208f, MathF.Cos(i * .785f) * .208f, .004f), .0145f));
        p.Add(1, PlaceOnForearm(Union(0, [.. studs])), .0105f, Bone.FistL);
    }
    static void BuildHeaterShield(Part p) => BuildShield(p, Heater(.19f, .20f, .30f), c => Curved(c, 1.5f), Union(0,
        Block(V(0, -.02f, .012f), V(.019f, .20f, .010f), .006f),
        Block(V(0, .055f, .012f), V(.155f, .019f, .010f), .006f)));
    static void BuildGrandShield(Part p) => BuildShield(p, Heater(.215f, .235f, .385f), c => Curved(c, 1.4f), Union(0,
        Plate(.012f, .005f, Star(.135f, .050f, 8)).Place(V(0, .03f, .013f)),
        Ball(V(0, .03f, .014f), .050f)));
    static void BuildLightShield(Part p)
    {
        BuildGrandShield(p);
        p.Add(3, PlaceOnForearm(Egg(V(0, .03f, .045f), V(.034f, .034f, .024f))), .0100f, Bone.FistL);
        p.Add(1, PlaceOnForearm(Union(.005f,
            [.. Enumerable.Range(0, 4).Select(i => Limb(V(.205f, .215f - i * .038f, -.045f), V(.270f + i * .030f, .415f - i * .088f, -.075f), .030f,
                .013f))])), .0115f, Bone.FistL);
    }

    /// <summary>
    /// Returns the outline of a heater shield, which is pointed at the bottom. "half" is half its width, "top" its height above the origin, and "low"
    /// its height below.
    /// </summary>
    static Vector2[] Heater(float half, float top, float low)
    {
        var v = new List<Vector2> { V(-half, top), V(-half * .5f, top + .012f), V(0, top + .028f), V(half * .5f, top + .012f), V(half, top) };
        for (int i = 1; i <= 10; i++)
        {
            float a = i / 10f * MathF.PI / 2;
            v.Add(V(half * MathF.Cos(a * .999f), -(low) * MathF.Pow(MathF.Sin(a), 1.25f)));
        }
        for (int i = 9; i >= 1; i--)
        {
            float a = i / 10f * MathF.PI / 2;
            v.Add(V(-half * MathF.Cos(a), -(low) * MathF.Pow(MathF.Sin(a), 1.25f)));
        }
        return [.. v];
    }

    static void BuildFootBall(Part p)
    {
        p.Add(0, PlaceOnForearm(Ball(V(-.10f, .0f, .06f), .125f)), .0140f, Bone.FistL);
        var spots = new List<SdfSolid>();
        float g = 1.618f;
        Vector3[] corners =
        [
            V(0, 1, g), V(0, 1, -g), V(0, -1, g), V(0, -1, -g),
            V(1, g, 0), V(-1, g, 0), V(1, -g, 0), V(-1, -g, 0),
            V(g, 0, 1), V(-g, 0, 1), V(g, 0, -1), V(-g, 0, -1),
        ];
        foreach (var d in corners)
            spots.Add(Ball(V(-.10f, 0, .06f) + Vector3.Normalize(d) * .100f, .044f));
        p.Add(1, PlaceOnForearm(Ball(V(-.10f, 0, .06f), .1275f).Intersect(Union(0, [.. spots]), .003f)), .0105f, Bone.FistL);
    }

    // the bow stands along the thumb of the left hand, with its string towards the soldier
    static void BuildBow(Part p)
    {
        Vector3 At(float z, float y) => V(.240f, .612f + y, z);
        var half = Rope(.012f, (At(0, -.004f), .021f), (At(.13f, -.020f), .020f), (At(.29f, .040f), .0155f), (At(.40f, .135f), .0125f), (At(.455f, .165f), .011f));
        var bow = new SdfSolid(q => half.Distance(V(q.X, q.Y, MathF.Abs(q.Z))), half.Bounds.With(Box3.Around(half.Bounds.Min * V(1, 1, -1), half.Bounds.Max * V(1, 1, -1))));
        p.Add(0, bow, .0110f, Bone.FistL);
        p.Add(1, Limb(At(-.055f, -.006f), At(.055f, -.006f), .026f, .026f)
            .And(Union(0, Ball(At(.44f, .160f), .018f), Ball(At(-.44f, .160f), .018f))), .0110f, Bone.FistL);
        p.Add(2, Union(0,
            Limb(At(.44f, .160f), At(0, .188f), .0050f, .016f),
            Limb(At(-.44f, .160f), At(0, .188f), .0050f, .016f)), .0068f, Bone.FistL, Bone.Nock);
        p.Add(3, Limb(At(0, .188f), At(0, -.34f), .0078f, .0078f).And(Limb(At(0, -.32f), At(0, -.385f), .018f, .002f)), .0080f, Bone.Arrow);
        p.Add(4, Union(0, [.. Enumerable.Range(0, 3).Select(i => Block(V(0, 0, .018f), V(.004f, .042f, .018f), .003f).Place(At(0, .130f), 0, i * 120))]), .0085f, Bone.Arrow);
    }

    /// <summary>Adds a guitar that hangs in front of the belly, with its neck to the soldier's left.</summary>
    static void BuildGuitar(Part p)
    {
        SdfSolid Slung(SdfSolid upright) => upright.Place(V(-.050f, .850f, .235f), 0, 8, -64);
        p.Add(0, Slung(Union(.05f,
            Egg(V(0, -.075f, 0), V(.128f, .108f, .09f)),
            Egg(V(0, .070f, 0), V(.098f, .090f, .09f))).Intersect(Block(V(0, 0, 0), V(.3f, .3f, .030f), 0), .010f)), .0120f, Bone.Hips);
        p.Add(1, Slung(Union(0,
            Limb(V(0, .11f, .026f), V(0, .45f, .026f), .0185f, .0155f),
            Block(V(0, .49f, .022f), V(.030f, .050f, .013f), .008f),
            Block(V(0, -.10f, .034f), V(.046f, .012f, .010f), .005f))), .0105f, Bone.Hips);
        p.Add(2, Slung(Egg(V(0, .015f, .029f), V(.036f, .036f, .006f))), .0080f, Bone.Hips);
        p.Add(3, Slung(Block(V(0, .18f, .0455f), V(.0085f, .285f, .0045f), .003f)), .0080f, Bone.Hips);
    }

    static void BuildFlag(Part p)
    {
        p.AddRight(1, PlaceInHand(Limb(V(0, -.55f, 0), V(0, .98f, 0), .0165f, .0150f)), .0120f, Bone.FistL);
        p.AddRight(2, PlaceInHand(Egg(V(0, 1.03f, 0), V(.020f, .060f, .034f)).And(Ball(V(0, .975f, 0), .026f))), .0105f, Bone.FistL);
        Vector3 Sheet(float u, float v) =>
            grip + V(.026f * MathF.Sin(v * 7.5f + u) * MathF.Min(v * 2.5f, 1), .015f + (.46f - .075f * (1 - MathF.Abs(u))) * v, .76f - u * (.185f + .012f * MathF.Sin(v * 5)));
        p.AddCloth(0, Sheet, 10, 18, .007f, 0, 1, Bone.FistL);
        p.MirrorLast();
    }

    /// <summary>Adds a pole on the back, with a flag above the head.</summary>
    static void BuildStandard(Part p)
    {
        p.Add(1, Limb(V(-.16f, .98f, -.235f), V(-.24f, 2.56f, -.30f), .0165f, .0150f), .0120f, Bone.Chest);
        p.Add(2, Ball(V(-.242f, 2.59f, -.30f), .034f), .0105f, Bone.Chest);
        Vector3 Sheet(float u, float v) => V(-.225f + .50f * v, 2.33f + u * (.185f - .045f * v) - .02f * v, -.30f + .030f * MathF.Sin(v * 7 + u) * MathF.Min(v * 2.5f, 1));
        p.AddCloth(0, Sheet, 8, 14, .007f, 0, 1, Bone.Chest);
    }
}
