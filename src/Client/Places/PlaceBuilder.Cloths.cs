using System.Numerics;
using Vexillora.Client.Miniatures.Buildings;

namespace Vexillora.Client.Places;

/// <summary>Part of PlaceBuilder: banners, rugs and signs.</summary>
public sealed partial class PlaceBuilder
{
    /// <summary>Builds a banner that hangs from a pole on a wall. By default it shows a star.</summary>
    public void Banner(float width = .8f, float height = 1.7f, string cloth = "red-cloth", Action? buildEmblem = null)
    {
        Static.Pole("dark-wood", V(-width * .62f, 0, .07f), V(width * .62f, 0, .07f), .025f, sides: 9);
        foreach (var x in sides) Static.Ball("gold", V(x * width * .64f, 0, .07f), .045f);
        Vector2[] Shape(float rim) =>
            [new(-width / 2 + rim, 0), new(-width / 2 + rim, -height + width * .3f + rim * .6f), new(0, -height + rim * 1.5f),
             new(width / 2 - rim, -height + width * .3f + rim * .6f), new(width / 2 - rim, 0)];
        Static.At(0, 0, .05f, 0, () => Static.Plate("gold-thread", .014f, Shape(0)));
        Static.At(0, 0, .062f, 0, () => Static.Plate(cloth, .014f, Shape(.045f)));
        At(0, -height * .42f, .080f, 0, buildEmblem ?? (() => Details.BuildStar(Static, "gold", width * .24f, .012f)));
    }

    /// <summary>Hangs small flags on a rope between two points.</summary>
    /// <param name="cloths">Surface materials of the flags, such as "red-cloth", which repeat. Without any, the flags get a mix of colours.</param>
    public void Pennants(Vector3 from, Vector3 to, float sag = .3f, float size = .26f, params string[] cloths)
    {
        if (from.X > to.X) (from, to) = (to, from); // from left to right, so that the flags face the viewer
        if (cloths.Length == 0) cloths = ["red-cloth", "cream-cloth", "green-cloth", "cream-cloth", "blue-cloth", "cream-cloth"];
        var count = Math.Max(2, (int)((to - from).Length() / size / 1.1f));
        Vector3 Rope(float t) => Vector3.Lerp(from, to, t) - V(0, 4 * sag * t * (1 - t), 0);
        for (var i = 0; i < count; i++)
        {
            Vector3 a = Rope(i / (float)count), b = Rope((i + 1f) / count), along = b - a;
            Static.Pole("linen", a, b, .008f, sides: 5);
            var angle = MathF.Atan2(-along.Z, along.X) * 180 / MathF.PI;
            Static.At(a.X + along.X / 2, a.Y + along.Y / 2, a.Z + along.Z / 2, angle,
                () => Static.Plate(cloths[i % cloths.Length], .008f, new(-size * .44f, 0), new(size * .44f, 0), new(.01f * (i % 3 - 1), -size * 1.15f)));
        }
    }

    /// <summary>Builds a rug in three colours: border, field and middle.</summary>
    public void Rug(float width, float depth, string border = "red-cloth", string field = "cream-cloth", string middle = "blue-cloth")
    {
        Slab(border, V(0, 0, 0), V(width, .018f, depth), soft: .008f);
        Slab("gold-thread", V(0, .003f, 0), V(width - .16f, .020f, depth - .16f), soft: .004f);
        Slab(field, V(0, .006f, 0), V(width - .22f, .022f, depth - .22f), soft: .004f);
        Slab(middle, V(0, .010f, 0), V(width - .48f, .023f, depth - .48f), soft: .004f);
        var signs = (int)((width - .7f) / .42f);
        for (var i = 0; i < signs; i++)
            foreach (var (size, cloth) in new[] { (.19f, "gold-thread"), (.13f, border), (.06f, field) })
                Static.Block(cloth, V((i - (signs - 1) / 2f) * .42f, .012f + (.2f - size) * .02f, 0), V(size, .024f, size), 45, soft: .003f);
        for (var i = 0; i < depth / .06f; i++)
            foreach (var x in sides) Static.Block("cream-cloth", V(x * (width / 2 + .03f), .002f, (i + .5f) * .06f - depth / 2), V(.07f, .010f, .022f));
    }

    /// <summary>Builds a carved sign that hangs from the origin on two chains. By default it shows a star.</summary>
    public void Sign(float width, float height, Action? buildPicture = null, float chain = .25f, string wood = "table-wood")
    {
        foreach (var x in sides) Static.Pole("iron", V(x * width * .36f, 0, 0), V(x * width * .36f, -chain - .02f, 0), .012f, sides: 5);
        At(0, -chain - height / 2, 0, 0, () =>
        {
            Slab("dark-wood", V(0, -height / 2, 0), V(width, height, .07f), soft: .03f);
            Slab(wood, V(0, -height / 2 + .05f, .012f), V(width - .10f, height - .10f, .07f), soft: .02f);
            foreach (var x in sides) foreach (var y in sides) Static.Ball("iron", V(x * (width / 2 - .03f), y * (height / 2 - .03f), .036f), .018f, 1, 8);
            At(0, 0, .052f, 0, buildPicture ?? (() => Details.BuildStar(Static, "gold", height * .3f, .015f)));
        });
    }
}
