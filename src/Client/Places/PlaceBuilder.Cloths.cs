using System.Numerics;
using Vexillora.Client.Miniatures.Buildings;

namespace Vexillora.Client.Places;

/// <summary>Builds banners, rugs and signs.</summary>
public sealed partial class PlaceBuilder
{
    /// <summary>Builds a banner that hangs from a pole on a wall. The function "emblem" builds what the banner shows; without it, that is a star.</summary>
    public void Banner(float wide = .8f, float tall = 1.7f, string cloth = "red-cloth", Action? emblem = null)
    {
        Mason.Pole("dark-wood", V(-wide * .62f, 0, .07f), V(wide * .62f, 0, .07f), .025f, sides: 9);
        foreach (var x in sides) Mason.Ball("gold", V(x * wide * .64f, 0, .07f), .045f);
        Vector2[] Shape(float rim) =>
            [new(-wide / 2 + rim, 0), new(-wide / 2 + rim, -tall + wide * .3f + rim * .6f), new(0, -tall + rim * 1.5f),
             new(wide / 2 - rim, -tall + wide * .3f + rim * .6f), new(wide / 2 - rim, 0)];
        Mason.At(0, 0, .05f, 0, () => Mason.Plate("gold-thread", .014f, Shape(0)));
        Mason.At(0, 0, .062f, 0, () => Mason.Plate(cloth, .014f, Shape(.045f)));
        At(0, -tall * .42f, .080f, 0, emblem ?? (() => Details.Star(Mason, "gold", wide * .24f, .012f)));
    }

    /// <summary>Hangs small flags on a rope between two points.</summary>
    public void Pennants(Vector3 from, Vector3 to, float sag = .3f, float size = .26f, params string[] cloths)
    {
        if (from.X > to.X) (from, to) = (to, from); // from left to right, so that the flags face the viewer
        if (cloths.Length == 0) cloths = ["red-cloth", "cream-cloth", "green-cloth", "cream-cloth", "blue-cloth", "cream-cloth"];
        var count = Math.Max(2, (int)((to - from).Length() / size / 1.1f));
        Vector3 Rope(float t) => Vector3.Lerp(from, to, t) - V(0, 4 * sag * t * (1 - t), 0);
        for (var i = 0; i < count; i++)
        {
            Vector3 a = Rope(i / (float)count), b = Rope((i + 1f) / count), along = b - a;
            Mason.Pole("linen", a, b, .008f, sides: 5);
            var turn = MathF.Atan2(-along.Z, along.X) * 180 / MathF.PI;
            Mason.At(a.X + along.X / 2, a.Y + along.Y / 2, a.Z + along.Z / 2, turn,
                () => Mason.Plate(cloths[i % cloths.Length], .008f, new(-size * .44f, 0), new(size * .44f, 0), new(.01f * (i % 3 - 1), -size * 1.15f)));
        }
    }

    /// <summary>Builds a rug in three colours: border, field and middle.</summary>
    public void Rug(float wide, float deep, string border = "red-cloth", string field = "cream-cloth", string middle = "blue-cloth")
    {
        Slab(border, V(0, 0, 0), V(wide, .018f, deep), soft: .008f);
        Slab("gold-thread", V(0, .003f, 0), V(wide - .16f, .020f, deep - .16f), soft: .004f);
        Slab(field, V(0, .006f, 0), V(wide - .22f, .022f, deep - .22f), soft: .004f);
        Slab(middle, V(0, .010f, 0), V(wide - .48f, .023f, deep - .48f), soft: .004f);
        var signs = (int)((wide - .7f) / .42f);
        for (var i = 0; i < signs; i++)
            foreach (var (size, cloth) in new[] { (.19f, "gold-thread"), (.13f, border), (.06f, field) })
                Mason.Block(cloth, V((i - (signs - 1) / 2f) * .42f, .012f + (.2f - size) * .02f, 0), V(size, .024f, size), 45, soft: .003f);
        for (var i = 0; i < deep / .06f; i++)
            foreach (var x in sides) Mason.Block("cream-cloth", V(x * (wide / 2 + .03f), .002f, (i + .5f) * .06f - deep / 2), V(.07f, .010f, .022f));
    }

    /// <summary>
    /// Builds a carved sign that hangs from the origin on two chains. The function "carving" builds what it shows; without it, that is a star.
    /// </summary>
    public void Sign(float wide, float tall, Action? carving = null, float chain = .25f, string wood = "table-wood")
    {
        foreach (var x in sides) Mason.Pole("iron", V(x * wide * .36f, 0, 0), V(x * wide * .36f, -chain - .02f, 0), .012f, sides: 5);
        At(0, -chain - tall / 2, 0, 0, () =>
        {
            Slab("dark-wood", V(0, -tall / 2, 0), V(wide, tall, .07f), soft: .03f);
            Slab(wood, V(0, -tall / 2 + .05f, .012f), V(wide - .10f, tall - .10f, .07f), soft: .02f);
            foreach (var x in sides) foreach (var y in sides) Mason.Ball("iron", V(x * (wide / 2 - .03f), y * (tall / 2 - .03f), .036f), .018f, 1, 8);
            At(0, 0, .052f, 0, carving ?? (() => Details.Star(Mason, "gold", tall * .3f, .015f)));
        });
    }
}
