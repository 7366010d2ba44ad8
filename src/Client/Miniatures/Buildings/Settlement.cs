using System.Numerics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Buildings;

/// <summary>Part of Parts: houses, walls and towers of the towns on the match's map. They are seen very small, so they have few triangles.</summary>
static partial class Parts
{
    /// <summary>
    /// Builds a house whose gable faces the viewer, from a description such as "cottage s=.30 roof=new-thatch" ("s" is the length of its walls).
    /// </summary>
    static void BuildCottage(MeshBuilder m, DescriptionLine line)
    {
        float s = line.Number("s", .3f), width = s * .70f, high = s * .56f, rise = s * .52f;
        BuildFlatBlock(m, "town-wall", V(width, high, s));
        var wall = m.Finish("town-wall");
        var roof = m.Finish(line.Text("roof", "thatch"));
        float half = width * .64f, depth = s * .56f, low = high - .02f;
        Vector3 front = V(0, high + rise, depth), back = V(0, high + rise, -depth);
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            BuildFace(m, roof, V(side * half, low, depth), V(side * half, low, -depth), back, front);
            BuildFace(m, wall, V(-width / 2, high, side * s / 2), V(width / 2, high, side * s / 2), V(0, high + rise * .96f, side * s / 2));
        }
        m.At(0, 0, s / 2, 0, () => BuildFlatBlock(m, "town-door", V(s * .2f, s * .36f, .008f)));
    }

    static void BuildSteeple(MeshBuilder m, DescriptionLine line)
    {
        var h = line.Number("h", .5f);
        BuildFlatBlock(m, "town-wall", V(.15f, h, .15f));
        m.At(0, h * .66f, .076f, 0, () => BuildFlatBlock(m, "town-door", V(.04f, .09f, .006f)));
        BuildCone(m, line.Text("roof", "town-slate"), .125f, h, .30f, 4, MathF.PI / 4);
        BuildCone(m, "gold", .022f, h + .27f, .09f, 5);
    }

    /// <summary>
    /// Builds a round town wall with small towers and a gate that faces the viewer, from a description such as "ring r=.43" ("r" is the radius).
    /// </summary>
    static void BuildTownWall(MeshBuilder m, DescriptionLine line)
    {
        const int sides = 10;
        var r = line.Number("r", .43f);
        for (var i = 0; i < sides; i++)
        {
            Vector3 p = Place(i), q = Place(i + 1), middle = (p + q) / 2;
            var angle = MathF.Atan2(p.Z - q.Z, q.X - p.X) * 180 / MathF.PI;
            var isGate = middle.Z > r * .9f;
            m.At(middle.X, 0, middle.Z, angle, () => BuildFlatBlock(m, "town-stone", isGate ? V(.16f, .26f, .10f) : V(Vector3.Distance(p, q), .13f, .05f)));
            if (isGate) m.At(middle.X, 0, middle.Z + .052f, 0, () => BuildFlatBlock(m, "town-door", V(.07f, .13f, .006f)));
            m.At(p.X, 0, p.Z, 0, () => m.Loft(Outline.Circle(.05f, 8), m.Finish("town-stone"), 0, (0, 0), (0, .19f), (-.05f, .19f)));
        }
        Vector3 Place(int i)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / sides);
            return V(cos * r, 0, sin * r);
        }
    }

    /// <summary>
    /// Builds a town's watchtower with a roof in the owner's colour, from a description such as "fort r=.11 h=.44" (radius and height).
    /// </summary>
    static void BuildWatchtower(MeshBuilder m, DescriptionLine line)
    {
        float r = line.Number("r", .11f), h = line.Number("h", .44f);
        m.Loft(Outline.Circle(r, 12), m.Finish("town-stone"), 0, (.025f, 0), (.004f, h * .2f), (0, h * .84f), (.025f, h * .92f), (.025f, h), (-r, h));
        for (var i = 0; i < 8; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 8);
            m.At(sin * r * 1.08f, h, cos * r * 1.08f, i * 45, () => BuildFlatBlock(m, "town-stone", V(.05f, .05f, .035f)));
        }
        m.At(0, 0, r + .012f, 0, () => BuildFlatBlock(m, "town-door", V(.06f, .12f, .01f)));
        BuildCone(m, "owner-roof", r * .82f, h, .2f, 8);
    }

    static void BuildRoundTree(MeshBuilder m, DescriptionLine line)
    {
        var s = line.Number("s", .24f);
        m.Loft(Outline.Circle(s * .1f, 5), m.Finish("timber-pole"), 0, (0, 0), (0, s * .45f));
        m.Loft(Outline.Circle(s * .42f, 8), m.Finish("leaf"), 0,
            (-s * .06f, s * .42f), (0, s * .58f), (-s * .08f, s * .85f), (-s * .25f, s * 1.02f), (-s * .42f, s * 1.07f));
    }

    /// <summary>Builds a cone, such as the roof of a tower.</summary>
    /// <param name="finish">Surface material, such as "gold"; a name in finishes.json.</param>
    /// <param name="foot">Height of the base above the ground.</param>
    /// <param name="angle">Rotation in radians.</param>
    static void BuildCone(MeshBuilder m, string finish, float r, float foot, float height, int sides, float angle = 0)
    {
        var f = m.Finish(finish);
        for (var i = 0; i < sides; i++) BuildFace(m, f, At(i), At(i + 1), V(0, foot + height, 0));

        Vector3 At(int i)
        {
            var (sin, cos) = MathF.SinCos(angle + i * MathF.Tau / sides);
            return V(sin * r, foot, cos * r);
        }
    }

    /// <summary>Builds a block with sharp edges and without an underside, which is never seen.</summary>
    static void BuildFlatBlock(MeshBuilder m, string finish, Vector3 size)
    {
        var f = m.Finish(finish);
        float x = size.X / 2, y = size.Y, z = size.Z / 2;
        BuildFace(m, f, V(-x, 0, z), V(x, 0, z), V(x, y, z), V(-x, y, z));
        BuildFace(m, f, V(x, 0, -z), V(-x, 0, -z), V(-x, y, -z), V(x, y, -z));
        BuildFace(m, f, V(x, 0, z), V(x, 0, -z), V(x, y, -z), V(x, y, z));
        BuildFace(m, f, V(-x, 0, -z), V(-x, 0, z), V(-x, y, z), V(-x, y, -z));
        BuildFace(m, f, V(-x, y, z), V(x, y, z), V(x, y, -z), V(-x, y, -z));
    }

    /// <summary>Builds a triangle or quad that faces away from the building's middle.</summary>
    static void BuildFace(MeshBuilder m, SurfaceFinish f, params ReadOnlySpan<Vector3> corners)
    {
        var normal = Vector3.Normalize(Vector3.Cross(corners[1] - corners[0], corners[2] - corners[0]));
        var middle = (corners[0] + corners[1] + corners[2]) / 3;
        if (normal.Y < -.01f || MathF.Abs(normal.Y) <= .01f && Vector3.Dot(normal, middle with { Y = 0 }) < 0) normal = -normal;
        Span<int> ids = stackalloc int[corners.Length];
        for (var i = 0; i < ids.Length; i++) ids[i] = m.Point(corners[i], normal, new(corners[i].X + corners[i].Z, corners[i].Y), f);
        m.Triangle(ids[0], ids[1], ids[2]);
        if (ids.Length == 4) m.Triangle(ids[0], ids[2], ids[3]);
    }
}
