using System.Numerics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Map.Battlegrounds.Scenery;

/// <summary>
/// Adds grass, flowers, trees and firs to a landscape, but no grass and flowers where "isBare" returns true for x and z. On machines without a
/// graphics card there are fewer leaves, but larger ones.
/// </summary>
sealed class PlantBuilder(Foliage foliage, Terrain land, Func<float, float, bool> isBare)
{
    static readonly Vector3[] Greens = [SurfaceFinish.Hex("#4a753c"), SurfaceFinish.Hex("#578440"), SurfaceFinish.Hex("#6a9448"), SurfaceFinish.Hex("#80a552")];
    static readonly Vector3[] Petals = [SurfaceFinish.Hex("#f6efe0"), SurfaceFinish.Hex("#f2c94f"), SurfaceFinish.Hex("#d9584a"), SurfaceFinish.Hex("#8f7fd0")];

    /// <summary>Divides the number of leaves, and multiplies the area of each, on machines without a graphics card.</summary>
    readonly float thinning = Quality.Current.Level == 0 ? 2.2f : 1;

    /// <summary>
    /// Adds up to "seeds" tufts of grass between the z coordinates "near" and "far", most of them near the camera. "wide" is half the width of the
    /// meadow at "near", and "tall" scales the height of the grass.
    /// </summary>
    public void AddGrass(int seeds, float near, float far, float wide, float tall)
    {
        var random = new Random(1);
        for (var i = 0; i < seeds / thinning; i++)
        {
            float t = random.NextSingle(), z = near - (near - far) * t * t, x = (random.NextSingle() * 2 - 1) * (wide + (near - z) * .42f);
            if (isBare(x, z)) continue;
            var clump = .5f + .5f * MathF.Sin(x * 1.7f + MathF.Sin(z * 2.3f)) * MathF.Cos(z * 1.9f + x);
            if (random.NextSingle() > .35f + clump) continue;
            AddTuft(random, land.PointAt(x, z), clump, tall * (.07f + .10f * clump + .05f * random.NextSingle()));
        }
    }

    void AddTuft(Random random, Vector3 foot, float clump, float size)
    {
        var low = Greens[random.Next(2)] * (.92f + .2f * random.NextSingle());
        var high = Greens[1 + random.Next(3)] * 1.06f + new Vector3(.05f, .03f, 0) * clump;
        for (var b = 0; b < 3; b++)
        {
            float turn = random.NextSingle() * MathF.Tau, lean = .35f * random.NextSingle();
            var side = new Vector3(MathF.Cos(turn), 0, MathF.Sin(turn) * .4f) * (.010f + size * .05f) * MathF.Sqrt(thinning);
            var root = foot + new Vector3(random.NextSingle() - .5f, 0, random.NextSingle() - .5f) * .10f * thinning;
            var tip = root + new Vector3(MathF.Sin(turn * 2) * lean, 1 - lean * .3f, MathF.Cos(turn * 3) * lean) * size * (.7f + .5f * random.NextSingle());
            foliage.AddLeaf(root - side, root + side, tip, Vector3.Normalize(new(MathF.Sin(turn) * .25f, 1, .25f)), low, high, .35f, 1);
        }
    }

    /// <summary>Adds patches of flowers between the z coordinates "near" and "far". "wide" is half the width of the meadow at "near".</summary>
    public void AddFlowers(int patches, float near, float far, float wide)
    {
        var random = new Random(2);
        for (var p = 0; p < patches; p++)
        {
            float z0 = near - (near - far) * random.NextSingle(), x0 = (random.NextSingle() * 2 - 1) * (wide + (near - z0) * .4f);
            var colour = Petals[random.Next(Petals.Length)];
            for (int i = 0, n = 4 + random.Next(9); i < n; i++)
            {
                float x = x0 + (random.NextSingle() - .5f) * 1.1f, z = z0 + (random.NextSingle() - .5f) * .8f;
                if (!isBare(x, z)) AddFlower(land.PointAt(x, z), .13f + .10f * random.NextSingle(), .020f + .012f * random.NextSingle(), colour);
            }
        }
    }

    void AddFlower(Vector3 foot, float tall, float size, Vector3 colour)
    {
        var head = foot + new Vector3(0, tall, 0);
        foliage.AddLeaf(foot - new Vector3(.006f, 0, 0), foot + new Vector3(.006f, 0, 0), head, Vector3.UnitY, Greens[0], Greens[1], .4f, 1);
        for (var k = 0; k < 5; k++)
        {
            Vector3 At(float angle) => head + new Vector3(MathF.Cos(angle) * size, MathF.Sin(angle) * size * .75f, .01f);
            var a = k * MathF.Tau / 5;
            foliage.AddLeaf(head, At(a), At(a + .95f), Vector3.Normalize(new(0, .8f, .5f)), colour * .9f, colour, 1, 1);
        }
        var heart = head + new Vector3(0, 0, .015f);
        foliage.AddLeaf(heart + new Vector3(-.008f, -.005f, 0), heart + new Vector3(.008f, -.005f, 0), heart + new Vector3(0, .010f, 0), Vector3.UnitY, SurfaceFinish.Hex("#e0a030"), SurfaceFinish.Hex("#f0c050"), 1, 1);
    }

    /// <summary>Adds a tree, bush or fir from a description such as "tree x=-7.6 z=-6.5 s=3". Its position is relative to "from".</summary>
    public void AddPlant(DescriptionLine plant, Vector2 from = default)
    {
        var at = land.PointAt(from.X + plant.Number("x", 0), from.Y + plant.Number("z", 0));
        var size = plant.Number("s", 1);
        var random = new Random((int)(at.X * 31 + at.Z * 7));
        switch (plant.Name)
        {
            case "tree": AddTree(random, at, size, "#3f6233", "#86a548", 2600, .42f); break;
            case "bush": AddTree(random, at, size, "#4c6f36", "#90ab4c", 1500, .05f); break;
            case "fir": AddFir(random, at, size); break;
            default: throw new InvalidDataException($"There is no plant \"{plant.Name}\".");
        }
    }

    /// <summary>
    /// Builds a tree or bush: a few overlapping balls, covered with leaves. Each leaf is lit like the surface of its ball, which avoids flickering.
    /// </summary>
    /// <param name="dark">Colour of leaves in the shade, such as "#3f6233".</param>
    /// <param name="light">Colour of leaves in the light.</param>
    /// <param name="trunk">Height of the trunk for the size 1. Below 0.1, a bush without a visible trunk is built.</param>
    void AddTree(Random random, Vector3 foot, float size, string dark, string light, int leaves, float trunk)
    {
        var (low, high) = (SurfaceFinish.Hex(dark), SurfaceFinish.Hex(light));
        var isBush = trunk < .1f;
        var crowns = new List<(Vector3 At, float Radius)> { (new(0, trunk + .34f, 0), .32f) };
        for (var i = 0; i < 7; i++)
        {
            float a = i * 2.4f + random.NextSingle(), away = .20f + .09f * random.NextSingle();
            crowns.Add((new(MathF.Cos(a) * away, trunk + .16f + .42f * (i / 7f) + .05f * random.NextSingle(), MathF.Sin(a) * away), .17f + .08f * random.NextSingle()));
        }
        if (!isBush) AddTrunk(foot, size, trunk);
        foreach (var (c, r) in crowns) // dark leaves inside, so that no sky shows between the outer ones
            for (var i = 0; i < 60; i++)
            {
                Vector3 Point() => foot + (c + RandomDirection(random) * r * .86f) * size;
                foliage.AddLeaf(Point(), Point(), Point(), Vector3.UnitY, low * .75f, low * .8f, .35f, .4f);
            }
        var all = crowns.Sum(c => c.Radius * c.Radius);
        foreach (var (c, r) in crowns)
            for (int i = 0, n = (int)(leaves * r * r / all / thinning); i < n; i++)
            {
                var d = RandomDirection(random);
                var p = c + d * r * (.93f + .12f * random.NextSingle());
                if (crowns.Exists(o => o.At != c && (o.At - p).Length() < o.Radius * .88f)) continue;
                float above = Math.Clamp((p.Y - trunk) / .85f, 0, 1), open = Math.Clamp(.30f + .5f * above + .35f * d.Y, .12f, 1);
                var paint = Vector3.Lerp(low, high, Math.Clamp(.25f + .55f * above + .25f * d.Y + .3f * (random.NextSingle() - .5f), 0, 1));
                var normal = Vector3.Normalize(d + Vector3.Normalize(p - new Vector3(0, trunk + .25f, 0)) * .7f + new Vector3(0, .2f, 0));
                var side = Vector3.Normalize(Vector3.Cross(d, RandomDirection(random)));
                var down = Vector3.Normalize(Vector3.Cross(side, d) - new Vector3(0, .5f, 0));
                var leaf = .042f * (.7f + .6f * random.NextSingle()) * (isBush ? 1.2f : 1) * MathF.Sqrt(thinning);
                Vector3 At(Vector3 v) => foot + (p + v * leaf) * size;
                foliage.AddLeaf(At(side * .6f), At(-side * .6f), At(down * 1.1f), normal, paint, paint * .94f, open, open);
                foliage.AddLeaf(At(side * .6f), At(-side * .6f), At(-down * .8f + d * .2f), normal, paint, paint * 1.06f, open, open);
            }
    }

    /// <summary>Adds the trunk of a tree. "size" is the scale of the whole tree, "tall" the height of the trunk at scale 1.</summary>
    void AddTrunk(Vector3 foot, float size, float tall)
    {
        Vector3 dark = SurfaceFinish.Hex("#5c3f2c"), light = SurfaceFinish.Hex("#7d583e");
        for (var i = 0; i < 8; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 8);
            var (sin2, cos2) = MathF.SinCos((i + 1) * MathF.Tau / 8);
            Vector3 At(float s, float c, float r, float y) => foot + new Vector3(s * r, y, c * r) * size;
            var normal = Vector3.Normalize(new(sin + sin2, .1f, cos + cos2));
            Vector3 a = At(sin, cos, .075f, -.05f), b = At(sin2, cos2, .075f, -.05f), c = At(sin2, cos2, .042f, tall + .2f), d = At(sin, cos, .042f, tall + .2f);
            foliage.AddLeaf(a, b, c, normal, dark, light, .6f, .5f);
            foliage.AddLeaf(a, d, c, normal, dark, light, .6f, .5f);
        }
    }

    /// <summary>Builds a slender fir from rings of needles.</summary>
    void AddFir(Random random, Vector3 foot, float size)
    {
        var (low, high) = (SurfaceFinish.Hex("#2f5038"), SurfaceFinish.Hex("#64894a"));
        for (var ring = 0; ring < 13; ring++)
        {
            float t = ring / 13f, y = .12f + .86f * t, r = .30f * MathF.Pow(1 - t, .85f) + .015f;
            for (int i = 0, n = (int)(58 * (1.1f - t)); i < n; i++)
            {
                var a = random.NextSingle() * MathF.Tau;
                var way = new Vector3(MathF.Cos(a), 0, MathF.Sin(a));
                var side = new Vector3(-way.Z, 0, way.X) * .030f;
                float reach = r * (.8f + .35f * random.NextSingle()), open = .35f + .5f * t;
                Vector3 root = new Vector3(0, y + .07f, 0) + way * reach * .25f, tip = new Vector3(0, y - .035f, 0) + way * reach;
                var paint = Vector3.Lerp(low, high, random.NextSingle() * .7f + t * .3f);
                foliage.AddLeaf(foot + (root - side) * size, foot + (root + side) * size, foot + tip * size, Vector3.Normalize(way + new Vector3(0, .75f, 0)), low, paint, open * .6f, open + .25f);
            }
        }
        Vector3 Point(float x, float y, float z) => foot + new Vector3(x, y, z) * size;
        for (var i = 0; i < 3; i++) foliage.AddLeaf(Point(-.028f + i * .01f, .93f, 0), Point(.028f, .93f, i * .01f), Point(0, 1.12f, 0), Vector3.UnitY, low, high, .8f, 1);
        foliage.AddLeaf(Point(-.03f, -.05f, 0), Point(.03f, -.05f, 0), Point(0, .5f, 0), Vector3.UnitZ, SurfaceFinish.Hex("#5a4030"), SurfaceFinish.Hex("#5a4030"), .6f, .5f);
    }

    static Vector3 RandomDirection(Random random)
    {
        float y = random.NextSingle() * 2 - 1, a = random.NextSingle() * MathF.Tau, r = MathF.Sqrt(1 - y * y);
        return new(MathF.Cos(a) * r, y, MathF.Sin(a) * r);
    }
}
