/*
 * Builds furniture and vessels from a few primitives, adding them to the static mesh at the
 * current position. Objects stand on y = 0 of their own space, and most are centred on it, so
 * callers choose the place with At. Slabs and blocks are given by the middle of their base and
 * their size. In a Loft profile each pair is an offset from the outline's radius and a height, so
 * an offset of minus the radius closes the shape at its centre. TableHeight ties the tables to the
 * objects that callers put on them.
 */
using System.Numerics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Places;

/// <summary>Part of PlaceBuilder: tables, seats, shelves and vessels.</summary>
public sealed partial class PlaceBuilder
{
    /// <summary>Height of all tables, in metres.</summary>
    public const float TableHeight = .82f;

    /// <summary>
    /// The lofted top leaves a hole of radius r - .03, which Disc covers with a radius of r - .028;
    /// the 2 mm overlap avoids a gap. The iron band stands 8 mm out from the rim, and the column
    /// widens to meet the underside at TableHeight - .09.
    /// </summary>
    public void RoundTable(float r = .95f, string wood = "table-wood")
    {
        Static.Loft(Outline.Circle(r, 40), Static.Finish(wood), .02f,
            (-r, TableHeight - .09f), (-.03f, TableHeight - .09f), (0, TableHeight - .06f), (0, TableHeight - .02f), (-.03f, TableHeight));
        Disc(wood, r - .028f, TableHeight);
        Static.Loft(Outline.Circle(r, 40), "iron",
            (0, TableHeight - .062f), (.008f, TableHeight - .058f), (.008f, TableHeight - .022f), (0, TableHeight - .018f));
        Static.Loft(Outline.Circle(r * .16f, 18), "dark-wood", (.12f, .06f), (.02f, .2f), (.05f, .38f), (-.02f, .5f), (.14f, TableHeight - .09f));
        for (var i = 0; i < 4; i++) Static.At(0, 0, 0, i * 90 + 45, () => Static.Beam("dark-wood", V(0, .1f, 0), V(0, .05f, r * .62f), .11f, .13f));
    }

    /// <summary>Builds the flat top of a round table, whose wood grain runs straight across.</summary>
    public void Disc(string finish, float r, float y)
    {
        const int around = 40, rings = 5;
        var f = Static.Finish(finish);
        // One column more than there are segments: the last lies at the same place as the first
        // and closes the circle without wrapping the index.
        var ids = new int[around + 1, rings + 1];
        for (var i = 0; i <= around; i++)
            for (var k = 0; k <= rings; k++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / around);
                // For k = 0 all points of the ring fall on the centre, so the innermost quads are
                // really triangles.
                var at = new Vector2(sin, cos) * r * k / rings;
                // The flat position itself serves as surface coordinate, which keeps the grain
                // straight instead of bending it around the centre. The shift by 3r moves its x
                // into the range 2r to 4r.
                ids[i, k] = Static.Point(V(at.X, y, at.Y), Vector3.UnitY, at + new Vector2(r * 3, 0), f);
            }
        for (var i = 0; i < around; i++)
            for (var k = 0; k < rings; k++) Static.Quad(ids[i, k], ids[i + 1, k], ids[i + 1, k + 1], ids[i, k + 1]);
    }

    /// <summary>
    /// Four planks form the top, with gaps of 8 mm; at a depth of .8 their centres lie at z = -.3,
    /// -.1, .1 and .3. Their upper faces end exactly at TableHeight.
    /// </summary>
    public void LongTable(float width = 2, float depth = .8f, string wood = "table-wood")
    {
        for (var i = 0; i < 4; i++) Slab(wood, V(0, TableHeight - .07f, ((i + .5f) / 4 - .5f) * depth), V(width, .07f, depth / 4 - .008f), soft: .015f);
        foreach (var x in sides)
        {
            // Each leg starts on one side and ends on the other (z changes its sign), so the two
            // legs at each end of the table cross. The slab after them ends at TableHeight - .07,
            // directly under the planks.
            foreach (var z in sides)
                Static.Beam("dark-wood", V(x * width * .40f, 0, z * depth * .42f), V(x * width * .38f, TableHeight - .07f, -z * depth * .18f), .09f);
            Slab("dark-wood", V(x * width * .39f, TableHeight - .15f, 0), V(.11f, .08f, depth * .9f));
        }
        Static.Beam("dark-wood", V(-width * .39f, .38f, 0), V(width * .39f, .38f, 0), .08f);
    }

    /// <summary>
    /// The seat's upper face lies at .485. The legs spread outwards to the floor and end at .43, 1
    /// cm inside the seat, so that no gap shows.
    /// </summary>
    public void Bench(float width = 1.6f, string wood = "table-wood")
    {
        Slab(wood, V(0, .42f, 0), V(width, .065f, .32f), soft: .02f);
        foreach (var x in sides) foreach (var z in sides)
            Static.Pole("dark-wood", V(x * width * .42f, 0, z * .15f), V(x * width * .36f, .43f, z * .07f), .035f, .045f, 9);
    }

    public void Stool(string wood = "table-wood")
    {
        // The last point closes the seat at its centre, 1 cm below the edge, which makes it
        // slightly hollow.
        Static.Loft(Outline.Circle(.19f, 20), wood, (-.02f, .42f), (0, .44f), (0, .475f), (-.02f, .49f), (-.19f, .48f));
        for (var i = 0; i < 3; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 3 + .5f);
            Static.Pole("dark-wood", V(sin * .20f, 0, cos * .20f), V(sin * .09f, .44f, cos * .09f), .026f, .032f, 8);
        }
    }

    /// <summary>Builds a chair with armrests and a high back.</summary>
    public void Chair(string cloth = "red-cloth", string wood = "dark-wood")
    {
        foreach (var x in sides)
        {
            Slab(wood, V(x * .25f, 0, -.23f), V(.08f, 1.25f, .08f));
            // The front posts end at .68, inside the armrests, which span .66 to .71; the rear
            // posts run on to 1.25 and carry the knobs.
            Slab(wood, V(x * .25f, 0, .23f), V(.08f, .68f, .08f));
            Slab(wood, V(x * .25f, .66f, .02f), V(.11f, .05f, .58f));
            Static.Ball("gold", V(x * .25f, 1.29f, -.23f), .05f);
        }
        Slab(wood, V(0, .38f, 0), V(.58f, .07f, .54f));
        Slab(cloth, V(0, .45f, .02f), V(.44f, .07f, .44f), soft: .035f);
        Slab(wood, V(0, .62f, -.23f), V(.46f, .56f, .05f));
        // As thick as the wooden back but 3 cm further forward, so the cloth stands out from it
        // and the wood remains visible as a frame.
        Slab(cloth, V(0, .68f, -.20f), V(.38f, .44f, .05f), soft: .025f);
    }

    /// <summary>Builds a standing barrel.</summary>
    public void Barrel(float size = 1, string wood = "frame-wood") => At(0, 0, 0, 0, () =>
    {
        var o = Outline.Circle(.26f, 22);
        // The sides bulge to a radius of .31 at half height. The profile then goes inwards over
        // the rim at .74, down to .70 and to the centre, which leaves a sunken lid.
        Static.Loft(o, wood, (0, 0), (.035f, .18f), (.05f, .36f), (.035f, .56f), (0, .74f), (-.03f, .74f), (-.035f, .70f), (-.26f, .70f));
        // Each hoop's bulge roughly follows the profile of the wood at its height, with 1 cm sunk
        // in and 1 cm standing out. Changing the barrel's profile means adapting these values.
        foreach (var (y, bulge) in new[] { (.08f, .018f), (.24f, .044f), (.50f, .044f), (.66f, .018f) })
            Static.Loft(o, "iron", (bulge - .01f, y - .028f), (bulge + .010f, y - .024f), (bulge + .010f, y + .024f), (bulge - .01f, y + .028f));
    }, size);

    /// <summary>Builds a barrel that lies on its side, with a tap.</summary>
    public void Cask(float size = 1) => At(0, .33f * size, 0, 0, () =>
    {
        // The order matters: the barrel is first moved down by half its height of .74, then turned
        // about its middle, so that its lid faces the viewer (+z). The supports below start at
        // -.33, which the outer At raises to the floor; that offset is multiplied by size there
        // because the scale applies only inside.
        Within(Matrix4x4.CreateTranslation(0, -.37f, 0) * Matrix4x4.CreateRotationX(MathF.PI / 2), () => Barrel());
        foreach (var z in sides) Static.Block("dark-wood", V(0, -.33f, z * .2f), V(.56f, .10f, .09f));
        Static.Pole("copper", V(0, -.12f, .34f), V(0, -.12f, .46f), .020f, sides: 8);
        Static.Pole("copper", V(0, -.18f, .44f), V(0, -.06f, .44f), .014f, sides: 8);
    }, size);

    /// <summary>
    /// Only the front and its two corners get boards. The upright ones are slightly thicker than
    /// the horizontal ones, .03 against .025, so their faces do not coincide where they cross. The
    /// upper board ends at .8 * size, level with the top.
    /// </summary>
    public void Crate(float size = .5f, string wood = "plank")
    {
        Static.Block(wood, default, V(size, size * .8f, size), soft: .01f);
        foreach (var x in sides)
        {
            Static.Block("frame-wood", V(x * size * .46f, 0, size * .5f), V(size * .12f, size * .82f, .03f));
            Static.Block("frame-wood", V(x * size * .5f, 0, size * .46f), V(.03f, size * .82f, size * .12f));
        }
        foreach (var y in (float[])[0, .68f]) Static.Block("frame-wood", V(0, y * size, size * .5f), V(size, size * .12f, .025f));
    }

    /// <summary>
    /// The profile narrows to a radius of .07 at .46, where the sack is tied, and widens again
    /// above it before closing.
    /// </summary>
    public void Sack(string cloth = "linen", float size = 1) => At(0, 0, 0, 0, () =>
        Static.Loft(Outline.Circle(.20f, 16), cloth,
            (-.06f, 0), (.02f, .05f), (.05f, .18f), (.01f, .34f), (-.10f, .43f), (-.13f, .46f), (-.07f, .53f), (-.12f, .54f), (-.2f, .50f)), size);

    /// <summary>
    /// Builds shelves on a wall. The function "buildObject" builds each object on them, from the number of the shelf and a horizontal position.
    /// </summary>
    /// <param name="boards">Number of shelves.</param>
    /// <param name="spacing">Vertical distance between two shelves, in metres.</param>
    /// <param name="room">Width that each object gets, in metres.</param>
    public void Shelf(float width, int boards, float spacing, Action<int, float> buildObject, float room = .22f, string wood = "frame-wood")
    {
        // Objects keep a distance of about half of "room" from the ends, and "room" must be
        // positive because the loop steps by it. Position and angle vary at random, by up to a
        // tenth of "room" and by -12 to 11 degrees, but buildObject gets the regular x, so choices
        // based on it do not vary. The callback captures the loop variable and therefore has to
        // run before x advances.
        for (var row = 0; row < boards; row++)
        {
            // Height of the board's upper face, on which objects stand; the lowest shelf is thus
            // level with the origin.
            var y = row * spacing;
            Slab(wood, V(0, y - .05f, .16f), V(width, .05f, .32f), soft: .012f);
            for (var x = -width / 2 + room * .6f; x < width / 2 - room * .4f; x += room)
                At(x + (Random.NextSingle() - .5f) * room * .2f, y, .17f, Random.Next(-12, 12), () => buildObject(row, x));
        }
        // The side panels reach above the top shelf: with 2 boards and a spacing of .46 they run
        // from -.10 to .88, while that shelf lies at .46.
        foreach (var x in sides) Slab(wood, V(x * width / 2, -.10f, .16f), V(.06f, boards * spacing + .06f, .34f), soft: .012f);
    }

    /// <summary>
    /// Only the heights follow "height"; the radii of body (.045) and neck (.017) stay fixed, so a
    /// taller bottle looks slimmer.
    /// </summary>
    public void Bottle(string glass = "bottle-green", float height = .30f) =>
        Static.Loft(Outline.Circle(.045f, 12), glass, (0, 0), (0, height * .55f), (-.028f, height * .74f), (-.028f, height), (-.045f, height));

    /// <summary>
    /// The profile turns down inside the rim to .17, which gives the mouth some depth. Two straight
    /// poles that meet at x = .125 form the handle.
    /// </summary>
    public void Jug(string finish = "clay-pot", float size = 1) => Static.At(0, 0, 0, 0, () =>
    {
        Static.Loft(Outline.Circle(.07f, 14), finish, (-.02f, 0), (.015f, .06f), (.01f, .13f), (-.025f, .19f), (-.01f, .23f), (-.02f, .23f), (-.04f, .17f));
        Static.Pole(finish, V(.06f, .19f, 0), V(.125f, .14f, 0), .010f, sides: 6);
        Static.Pole(finish, V(.125f, .14f, 0), V(.08f, .07f, 0), .010f, sides: 6);
    }, size);

    /// <summary>Builds a wooden mug with foam on top.</summary>
    public void Mug() => Mug("table-wood");

    /// <summary>
    /// The foam is a ball flattened to half its height around .138, so it rises above the rim at
    /// .14. The handle, on the +x side, consists of three poles.
    /// </summary>
    public void Mug(string wood)
    {
        Static.Loft(Outline.Circle(.055f, 14), wood, (.006f, 0), (-.002f, .07f), (.002f, .14f), (-.012f, .14f));
        foreach (var y in (float[])[.025f, .105f])
            Static.Loft(Outline.Circle(.055f, 14), "iron", (.002f, y), (.010f, y + .003f), (.010f, y + .017f), (.002f, y + .020f));
        Static.Ball("cream-cloth", V(0, .138f, 0), .050f, .5f, 12);
        Static.Pole(wood, V(.055f, .11f, 0), V(.10f, .10f, 0), .010f, sides: 6);
        Static.Pole(wood, V(.10f, .105f, 0), V(.10f, .04f, 0), .010f, sides: 6);
        Static.Pole(wood, V(.10f, .04f, 0), V(.055f, .03f, 0), .010f, sides: 6);
    }

    /// <summary>Builds a standing book with its spine towards the viewer.</summary>
    public void Book(string cover = "red-cloth", float height = .26f, float thickness = .055f)
    {
        Static.Block(cover, default, V(thickness, height, .19f), soft: .012f);
        // The pages are narrower than the cover and rise 1 cm above it. They are flush with it at
        // the back but end 2 cm before the spine at the front, so the spine hides them.
        Static.Block("paper", V(0, .008f, -.01f), V(thickness * .7f, height + .002f, .17f), soft: .004f);
        foreach (var y in (float[])[.2f, .75f]) Static.Block("gold-thread", V(0, height * y, .094f), V(thickness * .96f, .012f, .006f), soft: .002f);
    }
}
