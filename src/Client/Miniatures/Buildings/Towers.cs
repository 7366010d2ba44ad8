/*
 * Turns one "towers" description of a castle into the meshes of its three outer towers or of their
 * ruins, adding all shapes to the caller's MeshBuilder. Build reads the sizes and style, scales
 * the height by the tower's index, passes plain numbers to the method for that kind, and then adds
 * a flag or drape. BuildRuin reads the same description but uses shapes of its own. Walls are
 * mostly lofts: an outline with pairs of outward offset and height, listed from the foot up.
 * Directions are (sin, cos) on x and z, so angle 0 points along +z, where the drape hangs. No
 * state is kept between calls.
 */
using System.Numerics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Buildings;

/// <summary>Builds the three outer towers of a castle and their ruins.</summary>
static class Towers
{
    static Vector3 V(float x, float y, float z) => new(x, y, z);

    /// <summary>
    /// Builds one of the three outer towers of a castle: number 0, 1 or 2 ("index"). "line" describes all three, such as "towers h=.68".
    /// </summary>
    public static void Build(MeshBuilder m, DescriptionLine line, int index)
    {
        var r = line.Number("r", .13f);
        // The index makes the three towers unequal: h=.68 gives .68, .734 and .830 for 0, 1 and 2.
        // The methods below express most heights as shares of this scaled h, so storeys and
        // windows stretch with it.
        var h = line.Number("h", .6f) * index switch { 2 => 1.22f, 1 => 1.08f, _ => 1 };
        // The roof's height follows the radius and not h, so without "rh" a radius of .13 gives
        // .338 for all three towers.
        var roof = line.Number("rh", r * 2.6f);
        string top = line.Text("top", "cone"), light = line.Text("light", "lit");
        // A missing or unknown kind ends in the default case and gives a round tower, without an
        // error.
        switch (line.Text("kind", "round"))
        {
            case "watch":
                BuildWatchtower(m, r, h, roof);
                break;
            case "log":
                BuildLogTower(m, r, h, roof);
                break;
            case "square":
                BuildSquareTower(m, r, h, roof, line.Has("hoarding"), top);
                break;
            case "grand":
                BuildGrandTower(m, r, h, roof, top, light);
                break;
            case "royal":
                BuildRoyalTower(m, r, h, roof, top, light);
                break;
            case "dark":
                // This kind takes only radius and height, so "rh", "top" and "light" don't change
                // its shape or windows.
                BuildDarkTower(m, r, h);
                break;
            default:
                BuildRoundTower(m, r, h, roof, top, light);
                break;
        }
        if (line.Has("flag"))
            m.At(0, h + roof, 0, 0, () => Details.BuildFlag(m, line.Number("flag", .16f), .10f, "cap"));
        // The extra .004 holds the cloth just in front of a wall of radius r; at r itself the two
        // surfaces would coincide.
        if (line.Has("drape"))
            m.At(0, h * .80f, r + .004f, 0, () => Details.BuildHangingBanner(m, r * .85f, h * .36f));
    }

    /// <summary>Builds a wooden watchtower: four posts, a platform with a rail, and a roof of the height "roof".</summary>
    static void BuildWatchtower(MeshBuilder m, float r, float h, float roof)
    {
        // The four posts lean inwards, from 1.05 r at the foot to .78 r at the top. The platform
        // and roof outlines below are sized to reach beyond them.
        foreach (int x in (ReadOnlySpan<int>)[-1, 1])
            foreach (int z in (ReadOnlySpan<int>)[-1, 1])
                m.Pole("log", V(x * r * 1.05f, 0, z * r * 1.05f), V(x * r * .78f, h, z * r * .78f), .024f, .020f);
        // Crossed braces stand only at the front and back (z = -1 and 1). They end at .52 h, just
        // below the platform at .56 h.
        foreach (int z in (ReadOnlySpan<int>)[-1, 1])
        {
            m.Beam("oak", V(-r, h * .10f, z * r), V(r * .86f, h * .52f, z * r * .9f), .018f);
            m.Beam("oak", V(r, h * .10f, z * r), V(-r * .86f, h * .52f, z * r * .9f), .018f);
        }
        m.Block("plank", V(0, h * .56f, 0), V(r * 2.3f, .03f, r * 2.3f));
        // The profile climbs the outside of the rail, steps .02 inwards and goes down again, so
        // the rail has thickness and an inner face and the platform stays open in the middle.
        m.Loft(Outline.Rect(r * 2.15f, r * 2.15f), "plank", (0, h * .58f), (0, h * .76f), (-.02f, h * .76f), (-.02f, h * .6f));
        Details.BuildRoof(m, Outline.Rect(r * 1.9f, r * 1.9f), h, roof, "pyramid", eaves: .05f, tip: null);
    }

    /// <summary>
    /// Builds a tower of logs with a wider plank storey on top. The log part ends at .6 h, where
    /// the plank part starts with the same outline and no offset, so the walls meet without a gap;
    /// change both heights together.
    /// </summary>
    static void BuildLogTower(MeshBuilder m, float r, float h, float roof)
    {
        m.Loft(Outline.Rect(r * 2, r * 2, .02f), "log", (.012f, 0), (0, h * .6f));
        foreach (int x in (ReadOnlySpan<int>)[-1, 1])
            foreach (int z in (ReadOnlySpan<int>)[-1, 1])
                m.Pole("log", V(x * r, 0, z * r), V(x * r, h, z * r), .026f);
        // The storey juts out by .035. The last pair moves inwards by r, half the outline's width,
        // which closes the top at the middle.
        m.Loft(Outline.Rect(r * 2, r * 2, .02f), "plank", (0, h * .6f), (.035f, h * .64f), (.035f, h * .98f), (-r, h * .98f));
        foreach (float a in (ReadOnlySpan<float>)[0, 90, -90])
        {
            // Openings go on the front and the two sides but not on the back. The distance r +
            // .036 is .001 more than the wall's r + .035, so the opening isn't buried in the
            // planks.
            var (sin, cos) = MathF.SinCos(a * MathF.PI / 180);
            m.At(sin * (r + .036f), h * .74f, cos * (r + .036f), a, () => m.Block("opening", V(0, 0, 0), V(r * .9f, .045f, .006f)));
        }
        Details.BuildRoof(m, Outline.Rect(r * 2, r * 2), h, roof, "pyramid", eaves: .065f, tip: null);
    }

    /// <summary>
    /// Builds a square stone tower. "roof" is the height of its roof, and "top" the roof's shape, such as "pyramid", or "teeth" for battlements. With
    /// "hoarding", its upper part is of wood.
    /// </summary>
    static void BuildSquareTower(MeshBuilder m, float r, float h, float roof, bool hoarding, string top)
    {
        var o = Outline.Rect(r * 2, r * 2);
        m.Loft(o, "stone", (.03f, 0), (.006f, h * .2f), (0, h * .74f));
        // Both lofts share the height .74 h, so the upper part continues the wall whichever
        // material is chosen. Its face lies at r + .035, which the upper slits and the battlements
        // below rely on.
        m.Loft(o, hoarding ? "plank" : "trim", (0, h * .74f), (.035f, h * .79f), (.035f, h), (-r, h));
        // The angles are -90, 0 and 90, so the back has no openings.
        for (int a = -90; a <= 90; a += 90)
        {
            var (sin, cos) = MathF.SinCos(a * MathF.PI / 180);
            m.At(sin * r, h * .42f, cos * r, a, () => Details.BuildOpening(m, .038f, .09f, "opening"));
            m.At(sin * (r + .036f), h * .86f, cos * (r + .036f), a, () => m.Block("opening", default, V(r * .8f, .04f, .006f)));
        }
        if (top == "teeth")
        {
            // The battlements run .018 inside the outer edge at r + .035, so they stand on the
            // wall's top. Each pass of the loop adds one run along x and one along z, four in all.
            float e = r + .017f;
            foreach (int s in (ReadOnlySpan<int>)[-1, 1])
            {
                Details.BuildBattlements(m, "stone", V(-e, h, s * e), V(e, h, s * e), .05f, .034f);
                Details.BuildBattlements(m, "stone", V(s * e, h, -e), V(s * e, h, e), .05f, .034f);
            }
        }
        else
            Details.BuildRoof(m, o, h, roof, top == "cone" ? "pyramid" : top, eaves: .062f);
    }

    /// <summary>Builds a round stone tower.</summary>
    /// <param name="roof">Height of the roof.</param>
    /// <param name="top">Shape of the roof: "cone", "pyramid", "bell" or "dome"; "teeth" for battlements instead of a roof.</param>
    /// <param name="light">Surface material of the upper windows, such as "lit".</param>
    static void BuildRoundTower(MeshBuilder m, float r, float h, float roof, string top, string light)
    {
        var o = Outline.Circle(r, 20);
        m.Loft(o, "stone", (.034f, 0), (.006f, h * .20f), (0, h * .78f));
        // The head widens by .24 r. The slits, battlements and eaves below repeat this number, so
        // change them together.
        m.Loft(o, "trim", (0, h * .78f), (r * .24f, h * .85f), (r * .24f, h * .98f), (-r, h * .98f));
        m.Loft(o, "trim", (.002f, h * .42f), (.012f, h * .43f), (.012f, h * .455f), (0, h * .465f));
        Details.BuildWindowsAround(m, r, h * .54f, r * .30f, r * .72f, light, 8, 90, -80);
        Details.BuildWindowsAround(m, r, h * .22f, r * .22f, r * .6f, "opening", -20, 60);
        for (int i = 0; i < 12; i++)
        {
            // Half a step moves the twelve slits to 15, 45, 75 degrees and so on. The height .895
            // h lies between .85 h and .98 h, where the head has its full width.
            var (sin, cos) = MathF.SinCos((i + .5f) * MathF.Tau / 12);
            m.Block("opening", V(sin * r * 1.225f, h * .895f, cos * r * 1.225f), V(r * .22f, h * .04f, .008f), (i + .5f) * 30, soft: .003f);
        }
        if (top == "teeth")
            Details.BuildRoundBattlements(m, "stone", r * 1.24f, h * .98f);
        else
            Details.BuildRoof(m, o, h * .98f, roof, top, eaves: r * .24f + .030f);
    }

    /// <summary>Builds an eight-sided tower with a gallery below the roof and a wide foot.</summary>
    /// <param name="roof">Height of the roof.</param>
    /// <param name="top">Shape of the roof: "cone", "pyramid", "bell" or "dome".</param>
    /// <param name="light">Surface material of the windows.</param>
    static void BuildGrandTower(MeshBuilder m, float r, float h, float roof, string top, string light)
    {
        var o = Outline.Regular(r, 8);
        m.Loft(o, "stone", (.05f, 0), (.05f, h * .08f), (.008f, h * .22f), (0, h * .70f));
        m.Loft(o, "trim", (0, h * .70f), (.034f, h * .75f), (.034f, h * .79f), (-r * .1f, h * .79f));
        // The gallery's inner wall stands back by .14 r, which leaves a walkway behind the
        // columns. Its windows use the matching radius of .86 r.
        m.Loft(o, "stone", (-r * .14f, h * .79f), (-r * .14f, h));
        m.Loft(o, "cap", (.036f, h * .765f), (.042f, h * .772f), (.036f, h * .78f));
        for (int i = 0; i < 8; i++)
        {
            // Half a step puts the columns at 22.5, 67.5 degrees and so on, between the gallery
            // windows at multiples of 45. They rise from the floor at .79 h to the roof at h.
            var (sin, cos) = MathF.SinCos((i + .5f) * MathF.Tau / 8);
            m.Pole("trim", V(sin * r * 1.04f, h * .79f, cos * r * 1.04f), V(sin * r * 1.04f, h, cos * r * 1.04f), .011f, .011f, 6);
        }
        Details.BuildWindowsAround(m, r * .86f, h * .82f, r * .30f, h * .14f, light, 0, 45, -45, 90, -90);
        Details.BuildWindowsAround(m, r, h * .46f, r * .32f, r * .80f, light, 0, 90, -90);
        Details.BuildWindowsAround(m, r * 1.02f, h * .24f, r * .24f, r * .6f, "opening", 0, 45, -45);
        Details.BuildRoof(m, o, h, roof, top, eaves: .050f);
    }

    /// <summary>Builds a slender tower with two storeys, golden edges and four small turrets.</summary>
    /// <param name="roof">Height of the roof.</param>
    /// <param name="top">Shape of the roof: "cone", "pyramid", "bell" or "dome".</param>
    /// <param name="light">Surface material of the windows.</param>
    static void BuildRoyalTower(MeshBuilder m, float r, float h, float roof, string top, string light)
    {
        var o = Outline.Circle(r, 20);
        var upper = Outline.Circle(r * .66f, 16);
        // The height where the wide lower storey ends and the narrow upper one, of .66 r, begins.
        // With h=.6 it is .42, which leaves .18 for the upper storey; the upper windows are placed
        // as shares of that rest.
        float mid = h * .70f;
        m.Loft(o, "stone", (.045f, 0), (.045f, h * .06f), (.006f, h * .16f), (0, mid * .90f));
        m.Loft(o, "trim", (0, mid * .90f), (r * .22f, mid * .97f), (r * .22f, mid), (-r * .3f, mid));
        m.Loft(o, "cap", (r * .22f, mid - .014f), (r * .22f + .008f, mid - .007f), (r * .22f, mid));
        m.Loft(o, "cap", (.004f, h * .30f), (.012f, h * .305f), (.012f, h * .318f), (.002f, h * .325f));
        Details.BuildWindowsAround(m, r, h * .38f, r * .36f, r * 1.0f, light, 0, 62, -62);
        Details.BuildWindowsAround(m, r, h * .19f, r * .24f, r * .55f, "opening", 30, -30);
        // The radius of 1.21 r sits just inside the ledge, which reaches 1.22 r.
        Details.BuildRoundBattlements(m, "trim", r * 1.21f, mid, .034f, .022f);
        m.Loft(upper, "stone", (0, mid), (0, h * .96f));
        m.Loft(upper, "trim", (0, h * .93f), (.018f, h * .97f), (.018f, h), (-r * .6f, h));
        Details.BuildWindowsAround(m, r * .66f, mid + (h - mid) * .30f, r * .26f, (h - mid) * .46f, light, 0, 60, -60);
        Details.BuildRoof(m, upper, h, roof, top, eaves: .034f);
        for (int i = 0; i < 4; i++)
        {
            // The turrets stand on the diagonals, at 45, 135, 225 and 315 degrees.
            var (sin, cos) = MathF.SinCos((i + .5f) * MathF.Tau / 4);
            m.At(sin * r * 1.02f, mid - .05f, cos * r * 1.02f, 0, () =>
            {
                var t = Outline.Circle(.024f, 8);
                // Heights here count from mid - .05, the origin set by At. The foot tapers to a
                // radius of .002 at mid - .10, so the turret seems to grow out of the wall, and
                // its wall ends at mid + .05, where the roof starts.
                m.Loft(t, "trim", (-.022f, -.05f), (0, 0), (0, .10f));
                Details.BuildRoof(m, t, .10f, .095f, "cone", eaves: .010f, tip: null);
            });
        }
    }

    /// <summary>
    /// Builds a six-sided tower that narrows at two thirds of its height and flares again below the
    /// roof, with horns and sloping buttresses. The roof's height comes from the radius alone.
    /// </summary>
    static void BuildDarkTower(MeshBuilder m, float r, float h)
    {
        var o = Outline.Regular(r, 6);
        m.Loft(o, "stone", (.07f, 0), (.014f, h * .24f), (-.012f, h * .66f), (.04f, h * .84f), (.04f, h * .90f), (-r, h * .90f));
        Details.BuildWindowsAround(m, r * .97f, h * .42f, r * .30f, r * 1.05f, "ember", 0, 60, -60);
        Details.BuildWindowsAround(m, r + .04f, h * .835f, r * .34f, h * .055f, "ember", 0, 60, -60);
        for (int i = 0; i < 6; i++)
        {
            float a = (i + .5f) * 60;
            var (sin, cos) = MathF.SinCos(a * MathF.PI / 180);
            // The horn is a shared part, found by name and given a description like those in the
            // data. Horns and buttresses share the angles 30, 90, 150 and so on.
            m.At(sin * (r + .03f), h * .88f, cos * (r + .03f), a - 90, () => Parts.All["horn"](m, new("horn s=.19 bend=-.42")));
            m.Beam("dark-trim", V(sin * (r + .075f), 0, cos * (r + .075f)), V(sin * (r + .01f), h * .5f, cos * (r + .01f)), .035f);
        }
        Details.BuildRoof(m, Outline.Regular(r * .78f, 6), h * .90f, r * 3.4f, "cone", eaves: .004f, tip: null);
        // The spike starts .2 r below the roof's tip at .9 h + 3.4 r, so the joint is hidden
        // inside the cone. With r=.13 it starts .026 below and ends .094 above.
        m.Pole("dark-trim", V(0, h * .9f + r * 3.2f, 0), V(0, h * .9f + r * 3.2f + .12f, 0), .012f, .001f);
    }

    /// <summary>
    /// Builds the ruin of a castle's outer tower: number 0, 1 or 2 ("index"). "line" describes the intact towers, such as "towers h=.68".
    /// </summary>
    public static void BuildRuin(MeshBuilder m, DescriptionLine line, int index)
    {
        // The height isn't scaled by index here, so the three ruins are equally tall. For stone
        // towers, index only turns the ring of walls and the fallen roof; wooden ruins are alike.
        float r = line.Number("r", .13f), h = line.Number("h", .6f);
        bool wood = line.Text("kind", "round") is "watch" or "log";
        if (wood)
        {
            // The third number is the share of h that is left of each post, so with h=.6 the
            // tallest stump is .312 high.
            foreach (var (x, z, t) in new[] { (-1, -1, .52f), (1, -1, .34f), (-1, 1, .22f), (1, 1, .40f) })
                m.Pole("charred", V(x * r, 0, z * r), V(x * r * .9f, h * t, z * r * .86f), .026f, .010f);
            m.Beam("charred", V(-r * 1.4f, .02f, r * 1.2f), V(r * 1.1f, .10f, r * .5f), .030f);
            m.Beam("log", V(-r * .6f, .02f, r * 1.5f), V(r * 1.6f, .03f, r * .9f), .026f);
            m.Beam("charred", V(r * .3f, .0f, -r), V(-r * .8f, h * .28f, r * .2f), .022f);
            m.At(r * .2f, .03f, r * .4f, 24, () => m.Block("plank", default, V(r * 1.2f, .014f, r * .6f)));
            return;
        }
        // the wall stands in pieces of different height
        const int n = 9;
        // Shares of the height for neighbouring pieces, one for each of the n pieces; a change of
        // n needs a list of the same length. They fall and rise again, so the ring has one broken
        // side.
        float[] tall = [.40f, .27f, .17f, .12f, .15f, .30f, .46f, .54f, .50f];
        for (int i = 0; i < n; i++)
        {
            // Each index turns the ring by two pieces, or 80 degrees. For index 1, the lowest
            // piece (i = 3) comes to 8 * 40 = 320 degrees, next to the front.
            float a = (i + 4 + index * 2) * 360f / n;
            var (sin, cos) = MathF.SinCos(a * MathF.PI / 180);
            // A piece is 12 % wider than its share of the circle, so neighbours overlap and no
            // gaps show between them.
            float y = h * tall[i] * .8f, width = r * MathF.Tau / n * 1.12f;
            m.Block("stone", V(sin * r * .86f, 0, cos * r * .86f), V(width, y, r * .34f), a, .97f, .008f);
            // A smaller stone lies on top, moved along the wall by a fifth of the width, since
            // (cos, -sin) is the direction along the ring, and turned by 8 more degrees. This
            // breaks up the flat top.
            m.Block("stone", V(sin * r * .86f + cos * width * .2f, y, cos * r * .86f - sin * width * .2f), V(width * .5f, r * .22f, r * .30f), a + 8, .9f,
                .008f);
        }
        m.At(0, 0, 0, 0, () => m.Loft(Outline.Circle(r * .9f, 12), m.Finish("rubble"), .02f, (.03f, 0), (-r * .3f, h * .09f), (-r * .9f, h * .13f)));
        Parts.All["stones"](m, new($"stones n=9 r={F(r * 1.5f)} s={F(r * .42f)}"));
        // the roof has slid down and lies on its side
        m.At(r * .35f, r * .42f, r * 1.25f, index == 0 ? 25 : -35, () => m.Within(Matrix4x4.CreateRotationZ(-1.87f),
            () => Details.BuildRoof(m, Outline.Circle(r * .50f, 12), 0, r * 1.9f, "cone", eaves: .02f, tip: null)));
        // Numbers in descriptions use a point. In a culture with decimal commas, plain formatting
        // would write "1,5" instead of "1.5".
        static string F(float v) => v.ToString(System.Globalization.CultureInfo.InvariantCulture);
    }
}
