using System.Numerics;
using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Places.Yard;

/// <summary>
/// Builds the round platform of a castle yard with the objects and plants on it, and the statue for the login streak (days in a row).
/// </summary>
static class YardParts
{
    /// <summary>Surface materials for the general names that building parts use, such as "stone" or "trim".</summary>
    const string Roles = "stone=grey-stone trim=smooth-stone cap=gold timber=oak door=dark-oak roof2=slate shingles=shingle";

    static Vector3 V(float x, float y, float z) => new(x, y, z);

    public static Dictionary<string, SurfaceFinish> Finishes()
    {
        var finishes = SurfaceFinish.Load(Assets3D.File("Buildings", "finishes.json"));
        foreach (var role in Roles.Split(' ').Select(pair => pair.Split('='))) finishes[role[0]] = finishes[role[1]];
        return finishes;
    }

    /// <summary>Builds the yard's round platform with all objects that never change, but without the painted ground.</summary>
    public static Task<Mesh<SolidVertex>> Stand(YardPlan plan) => AssetBuilder.GetOrCreate("yard " + plan.Name, () =>
    {
        var recipe = File.ReadAllText(Assets3D.File("Buildings", "yards.json")) + File.ReadAllText(Assets3D.File("Buildings", "finishes.json"));
        return Mesh.FreeAfterUpload(AssetBuilder.LoadOrCreate<SolidVertex>("yard " + plan.Name, recipe, () =>
        {
            var m = new MeshBuilder(Finishes());
            BuildWoodenRim(m, plan.Radius);
            foreach (var part in plan.Parts)
            {
                if (!Parts.All.TryGetValue(part.Line.Name, out var make)) throw new InvalidDataException($"yards.json: there is no part \"{part.Line.Name}\".");
                m.At(part.At.X, 0, part.At.Y, part.Turn, () => make(m, part.Line), part.Line.Number("size", 1));
            }
            BuildTufts(m, plan.Radius);
            var mesh = m.Build();
            var reach = plan.Radius + .2f;
            new OcclusionGrid([(mesh, Matrix4x4.Identity)], V(-reach, -.1f, -reach), V(reach * 2, 2.6f, reach * 2), 96, 36).Bake(mesh, Matrix4x4.Identity);
            return [mesh];
        }))[0];
    });

    static void BuildWoodenRim(MeshBuilder m, float radius)
    {
        var o = Outline.Circle(radius, 110);
        m.Loft(o, m.Finish("stand-wood"), .02f, (-.35f, -.66f), (.02f, -.66f), (.06f, -.60f), (.06f, -.50f), (0, -.45f));
        m.Loft(o, m.Finish("stand-dark"), .012f, (0, -.45f), (-.03f, -.40f), (-.03f, -.24f), (0, -.20f));
        m.Loft(o, m.Finish("gold"), .008f, (-.03f, -.35f), (-.012f, -.345f), (-.012f, -.295f), (-.03f, -.29f));
        m.Loft(o, m.Finish("stand-wood"), .02f, (0, -.20f), (.07f, -.16f), (.09f, -.10f), (.07f, -.04f), (0, -.012f), (-.06f, -.012f));
        m.Loft(o, m.Finish("gold"), .006f, (-.035f, -.012f), (-.035f, .004f), (-.060f, .004f));
    }

    /// <summary>Builds tufts of grass along the edge of the yard.</summary>
    static void BuildTufts(MeshBuilder m, float radius)
    {
        for (var i = 0; i < 30 * radius; i++)
        {
            var (sin, cos) = MathF.SinCos(m.Random.NextSingle() * MathF.Tau);
            var r = radius - .32f + m.Random.NextSingle() * .18f;
            m.At(sin * r, .01f, cos * r, m.Random.Next(180), () =>
            {
                for (var k = -1; k <= 1; k++) m.Pole("leaf", default, V(k * .035f, .07f + m.Random.NextSingle() * .06f, k * .012f), .013f, .001f, 4);
            });
        }
    }

    /// <summary>Builds the mesh of a yard's painted ground, which bends down at its edge.</summary>
    public static Mesh<SolidVertex> Ground(float radius)
    {
        const int around = 96;
        var m = new MeshBuilder(Finishes());
        var painted = m.Finish("painted");
        float[] rings = [0, radius * .3f, radius * .65f, radius - .25f, radius - .11f, radius - .05f], lift = [0, 0, 0, 0, -.004f, -.03f];
        var ids = new int[around + 1, rings.Length];
        for (var i = 0; i <= around; i++)
            for (var k = 0; k < rings.Length; k++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / around);
                var lean = k > 3 ? .6f : 0;
                var along = new Vector2(sin, cos) * rings[k] / radius / 2 + new Vector2(.5f);
                ids[i, k] = m.Point(V(sin * rings[k], lift[k] + .02f, cos * rings[k]), Vector3.Normalize(V(sin * lean, 1, cos * lean)), along, painted);
            }
        for (var i = 0; i < around; i++)
            for (var k = 0; k < rings.Length - 1; k++) m.Quad(ids[i, k], ids[i + 1, k], ids[i + 1, k + 1], ids[i, k + 1]);
        return m.Build();
    }

    /// <summary>Heights of the statue's flame and of the middle of its shield, in metres.</summary>
    public const float FlameHeight = 1.03f, ShieldHeight = .44f;

    /// <summary>Builds the statue for the login streak. The higher its tier, 1 to 8, the richer its materials.</summary>
    public static Task<Mesh<SolidVertex>> Statue(int tier) => AssetBuilder.GetOrCreate($"streak {tier}", () =>
    {
        var metal = tier switch { < 3 => "bronze", < 5 => "silver", _ => "gold" };
        var (stone, trim) = tier < 5 ? ("grey-stone", "smooth-stone") : ("marble", "smooth-marble");
        var m = new MeshBuilder(Finishes());
        var block = Outline.Rect(.44f, .40f, .02f);
        m.Loft(Outline.Regular(.36f, 8, .02f), trim, (.06f, 0), (.06f, .07f), (0, .09f), (0, .15f), (-.36f, .15f));
        m.Loft(block, stone, (.02f, .15f), (0, .19f), (-.015f, .66f));
        m.Loft(block, trim, (-.015f, .66f), (.045f, .72f), (.045f, .79f), (-.2f, .79f));
        m.Loft(block, metal, (.045f, .735f), (.056f, .742f), (.056f, .768f), (.045f, .775f));
        m.At(0, ShieldHeight - .01f, .205f, 0, () =>
        {
            m.Plate(metal, .040f, Shield(1));
            m.At(0, .006f, .036f, 0, () => m.Plate("red-paint", .012f, Shield(.84f)));
        });
        if (tier % 2 == 0) foreach (var x in (float[])[-.2f, .2f]) m.Ball(metal, V(x, .83f, .17f), .04f);
        m.Loft(Outline.Circle(.09f, 14), metal,
            (.07f, .79f), (0, .84f), (-.02f, .92f), (.05f, .96f), (.15f, 1.04f), (.17f, 1.10f), (.145f, 1.10f), (.10f, 1.04f), (-.09f, 1.03f));
        var mesh = m.Build();
        new OcclusionGrid([(mesh, Matrix4x4.Identity)], V(-.9f, -.05f, -.9f), V(1.8f, 1.7f, 1.8f), 36, 36).Bake(mesh, Matrix4x4.Identity);
        return mesh;
    });

    static Vector2[] Shield(float size)
    {
        Vector2[] outline =
            [new(-.205f, .185f), new(-.205f, -.06f), new(-.12f, -.17f), new(0, -.235f), new(.12f, -.17f), new(.205f, -.06f), new(.205f, .185f), new(0, .215f)];
        return [.. outline.Select(p => p * size)];
    }

    public static Mesh<SolidVertex> Flame(float size)
    {
        var m = new MeshBuilder(Finishes());
        Flames.BuildFire(m, size);
        return m.Build();
    }
}

/// <summary>Builds flames, which the shader animates.</summary>
static class Flames
{
    public static void BuildTongue(MeshBuilder m, float r, float height, int around = 10, int up = 8)
    {
        var flame = m.Finish("flame");
        var ids = new int[around + 1, up + 1];
        for (var k = 0; k <= up; k++)
        {
            var t = k / (float)up;
            var width = r * (k == 0 ? .35f : MathF.Pow(MathF.Max(0, MathF.Sin(MathF.PI * MathF.Pow(t * .97f + .03f, .62f))), .9f));
            for (var i = 0; i <= around; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / around);
                ids[i, k] = m.Point(new(sin * width, t * height, cos * width), new(sin, .35f, cos), new(t, height), flame);
            }
        }
        for (var k = 0; k < up; k++)
            for (var i = 0; i < around; i++) m.Quad(ids[i, k], ids[i + 1, k], ids[i + 1, k + 1], ids[i, k + 1]);
    }

    public static void BuildFire(MeshBuilder m, float size)
    {
        foreach (var (x, z, s) in new[] { (0f, 0f, 1f), (-.30f, .05f, .62f), (.30f, .02f, .70f), (.06f, .26f, .50f), (-.08f, -.26f, .66f) })
            m.At(x * size * .55f, 0, z * size * .55f, 0, () => BuildTongue(m, size * .30f * (.6f + .4f * s), size * 1.15f * s));
    }
}
