using System.Numerics;
using Vexillora.Client.Places.Yard;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Places;

/// <summary>Part of PlaceBuilder: things that give light, with a visible glow (halo). The light of their lamps is baked into the scene.</summary>
public sealed partial class PlaceBuilder
{
    readonly List<(Vector3 At, float Size, SurfaceFinish Light)> halos = [];

    /// <summary>Adds a soft glow that always faces the camera.</summary>
    /// <param name="light">Surface material of the glow, such as "halo" or "moon-halo".</param>
    public void Halo(Vector3 at, float size, string light = "halo") => halos.Add((Vector3.Transform(at, transform), size, Static.Finish(light)));

    /// <summary>Builds the mesh of all glows and rays. Glows are billboards: their four vertices lie at one point, and the shader moves them apart.</summary>
    Mesh<SolidVertex> BuildGlowMesh()
    {
        var rays = LightRays.Build();
        List<SolidVertex> vertices = [.. rays.Vertices];
        List<int> triangles = [.. rays.Triangles];
        foreach (var (at, size, light) in halos)
        {
            triangles.AddRange(new[] { 0, 1, 2, 0, 2, 3 }.Select(corner => vertices.Count + corner));
            foreach (var (x, y) in new[] { (-1, -1), (1, -1), (1, 1), (-1, 1) })
                vertices.Add(new() { At = at, Along = new Vector2(x, y) * size, Colour = Packed.Colour(light.Colour, light.Tint), Surface = light.Surface });
        }
        return new([.. vertices], [.. triangles]);
    }

    /// <summary>Builds a log fire, which lights everything within "lightRadius" metres.</summary>
    public void Fire(float size = .5f, float lightRadius = 7, float strength = 2.6f)
    {
        for (var i = 0; i < 5; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 5 + .4f);
            Static.Pole("log", V(sin, .1f, cos * .7f) * size, V(-sin * .25f, .32f, -cos * .2f) * size, size * .12f, size * .10f, 9);
        }
        foreach (var (x, z, r) in new[] { (0f, 0f, .42f), (.35f, .12f, .22f), (-.36f, .08f, .25f), (.1f, .28f, .2f) })
            Static.Ball("coal", V(x * size, .02f, z * size), r * size, .45f, 10);
        foreach (var (x, z, s) in new[]
        {
            (0f, 0f, 1f),
            (-.28f, .10f, .66f),
            (.27f, .06f, .74f),
            (.05f, .24f, .46f),
            (-.10f, -.22f, .80f),
            (.15f, -.18f, .62f),
            (-.42f, -.04f, .36f),
            (.44f, .12f, .34f),
        })
            Animated.At(x * size, size * .05f, z * size, 0, () => Flames.BuildTongue(Animated, size * .25f * (.45f + .55f * s), size * 1.6f * s, 18, 16));
        Halo(V(0, size * .6f, -size * 1.6f), size * 2.8f); // behind the flames, because it would make them pale
        Lamp(V(0, size * .9f, size * .3f), lightRadius, strength);
        Lamp(V(0, size * 1.4f, size * 3.4f), lightRadius * .5f, strength * .16f); // light reflected by the floor
    }

    /// <summary>Builds a candle. At strength 0 it glows but lights nothing else.</summary>
    public void Candle(float height = .16f, float lightRadius = 2.2f, float strength = .5f, bool dish = true)
    {
        if (dish) Static.Loft(Outline.Circle(.07f, 14), "copper", (-.02f, 0), (.012f, .012f), (.018f, .03f), (0, .022f), (-.07f, .018f));
        Static.Loft(Outline.Circle(.030f, 12), "wax", (.004f, 0), (0, .02f), (0, height - .012f), (-.008f, height), (-.03f, height - .004f));
        Static.Pole("wax", V(.024f, height * .35f, .014f), V(.022f, height - .01f, .012f), .010f, .012f, 6);
        Flame(height, .075f);
        Halo(V(0, height + .05f, 0), .34f);
        if (strength > 0) Lamp(V(0, height + .10f, 0), lightRadius, strength);
    }

    void Flame(float foot, float height) => Animated.At(0, foot, 0, 0, () => Flames.BuildTongue(Animated, height * .28f, height));

    /// <summary>Builds an iron lantern that hangs from the origin on a chain.</summary>
    public void Lantern(float chain = .5f, float lightRadius = 4, float strength = 1)
    {
        Static.Pole("dark-iron", V(0, 0, 0), V(0, -chain, 0), .012f, sides: 5);
        At(0, -chain - .36f, 0, 0, () =>
        {
            Static.Loft(Outline.Regular(.10f, 6), "dark-iron", (.02f, 0), (.02f, .03f), (-.1f, .03f));
            Static.Loft(Outline.Regular(.085f, 6), "lantern-glass", (0, .03f), (0, .24f));
            for (var i = 0; i < 6; i++)
            {
                var (sin, cos) = MathF.SinCos((i + .5f) * MathF.Tau / 6);
                Static.Pole("dark-iron", V(sin * .105f, .03f, cos * .105f), V(sin * .105f, .24f, cos * .105f), .010f, sides: 5);
            }
            Static.Loft(Outline.Regular(.12f, 6), "dark-iron", (-.02f, .235f), (.02f, .245f), (-.05f, .32f), (-.10f, .36f));
            Halo(V(0, .14f, 0), .62f);
            Lamp(V(0, .1f, 0), lightRadius, strength);
        });
    }

    /// <summary>Builds a lantern on a wall bracket.</summary>
    public void WallLantern(float lightRadius = 4, float strength = 1)
    {
        Static.Block("dark-iron", V(0, -.14f, .015f), V(.07f, .26f, .03f));
        Static.Beam("dark-iron", V(0, .03f, 0), V(0, .05f, .30f), .028f);
        Static.Pole("dark-iron", V(0, -.12f, .02f), V(0, .03f, .20f), .011f, sides: 6);
        At(0, .04f, .27f, 0, () => Lantern(.05f, lightRadius, strength));
    }

    /// <summary>Builds a wheel with candles that hangs on a chain. The origin is the point on the ceiling where the chain is fixed.</summary>
    public void Chandelier(float r = .6f, float chain = 1, int candles = 6, float lightRadius = 5, float strength = 1.6f)
    {
        Static.Pole("iron", V(0, 0, 0), V(0, -chain * .55f, 0), .016f, sides: 6);
        At(0, -chain, 0, 0, () =>
        {
            Static.Loft(Outline.Circle(r, 28), "dark-wood", (-.09f, -.05f), (0, -.05f), (0, .05f), (-.09f, .05f), (-.09f, -.05f));
            Static.Loft(Outline.Circle(r, 28), "iron", (0, -.02f), (.012f, -.016f), (.012f, .016f), (0, .02f));
            foreach (var angle in (float[])[0, 90]) Static.At(0, 0, 0, angle + 20, () => Static.Beam("dark-wood", V(-r + .05f, 0, 0), V(r - .05f, 0, 0), .06f));
            for (var i = 0; i < candles; i++)
            {
                var (sin, cos) = MathF.SinCos((i + .25f) * MathF.Tau / candles);
                if (i % 2 == 0) Static.Pole("iron", V(sin * (r - .06f), .05f, cos * (r - .06f)), V(0, chain * .45f, 0), .010f, sides: 5);
                At(sin * (r - .045f), .05f, cos * (r - .045f), 0, () => Candle(.13f, strength: 0));
            }
            Lamp(V(0, -.25f, 0), lightRadius, strength);
            Lamp(V(0, .35f, 0), lightRadius * .7f, strength * .4f);
        });
    }

    /// <summary>Builds a torch on a wall.</summary>
    public void Torch(float lightRadius = 4.5f, float strength = 1.4f)
    {
        Static.Block("iron", V(0, -.12f, .015f), V(.09f, .24f, .03f));
        Static.Beam("iron", V(0, -.02f, .02f), V(0, .02f, .15f), .03f);
        Static.Pole("log", V(0, -.26f, .09f), V(0, .24f, .20f), .028f, .040f, 9);
        Static.Pole("soot", V(0, .20f, .19f), V(0, .30f, .212f), .055f, .048f, 10);
        At(0, .26f, .21f, 0, () =>
        {
            Animated.At(0, 0, 0, 0, () => Flames.BuildFire(Animated, .22f));
            Halo(V(0, .14f, 0), .8f);
            Lamp(V(0, .2f, .16f), lightRadius, strength);
        });
    }

    /// <summary>Builds a stone fireplace with a chimney, to stand in front of a wall. "opening" is the height of the opening for the fire.</summary>
    public void Hearth(float width = 2.2f, float height = 3.4f, float opening = 1.15f)
    {
        var pillar = (width - opening * 1.15f) / 2;
        Slab("hearth-stone", V(0, 0, .35f), V(width + .5f, .14f, 1.35f), soft: .04f);
        Slab("soot", V(0, .1f, .02f), V(width - .2f, opening + .3f, .08f), soft: .02f);
        foreach (var x in sides)
            for (var row = 0; row < 4; row++)
            {
                var h = opening / 4;
                var size = V(pillar + (row % 2) * .05f, h - .015f, .72f + (row % 2) * .04f);
                Slab("hearth-stone", V(x * (width - pillar) / 2, .14f + row * h, .36f), size, soft: .04f, cell: .25f);
            }
        // the lintel: five stones, the one in the middle is the largest
        for (var i = -2; i <= 2; i++)
        {
            var size = V((width + .12f) / 5 - .015f, .36f + (i == 0 ? .07f : 0), .80f + (i == 0 ? .05f : 0));
            Slab("hearth-stone", V(i * (width + .12f) / 5, opening + .14f - MathF.Abs(i) * .02f, .38f), size, soft: .045f, cell: .25f);
        }
        Slab("dark-wood", V(0, opening + .56f, .42f), V(width + .5f, .13f, .96f), soft: .03f, cell: .3f);
        var foot = opening + .69f;
        var course = 0;
        for (var y = foot; y < height; course++) // the chimney grows narrower, stone by stone
        {
            var rowHeight = MathF.Min(.34f, height - y);
            var across = width * (.92f - .34f * MathF.Min(1, (y - foot) / 1.5f));
            var stones = 3 + course % 2;
            for (var i = 0; i < stones; i++)
            {
                var size = V(across / stones - .018f, rowHeight - .018f, .62f - .04f * course + Random.NextSingle() * .04f);
                Slab("hearth-stone", V(((i + .5f) / stones - .5f) * across, y, .26f), size, soft: .04f, cell: .3f);
            }
            y += rowHeight;
        }
        At(0, .16f, .36f, 0, () => Fire(opening * .50f));
    }
}
