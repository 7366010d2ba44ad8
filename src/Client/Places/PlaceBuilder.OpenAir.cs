using System.Numerics;
using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Places;

/// <summary>Part of PlaceBuilder: sky, clouds, castles, houses, awnings and drapery for outdoor scenes.</summary>
public sealed partial class PlaceBuilder
{
    /// <summary>Distance of the sky, in metres.</summary>
    const float SkyDistance = 42;

    /// <summary>Builds the sky behind the scene.</summary>
    /// <param name="bands">Heights above the horizon in degrees, from the lowest to the highest, each with its colour, such as "#7d9099".</param>
    public void Sky(params (float Height, string Colour)[] bands)
    {
        const int around = 24, rows = 18;
        const float lowest = -9, highest = 62, side = 82;
        var ids = new int[around + 1, rows + 1];
        for (var i = 0; i <= around; i++)
            for (var k = 0; k <= rows; k++)
            {
                var height = float.Lerp(lowest, highest, MathF.Pow(k / (float)rows, 1.4f));
                var (sin, cos) = MathF.SinCos(float.Lerp(-side, side, i / (float)around) * MathF.PI / 180);
                var (up, flat) = MathF.SinCos(height * MathF.PI / 180);
                var way = V(sin * flat, up, -cos * flat);
                ids[i, k] = Static.Point(way * SkyDistance, -way, default, new(Between(height), Glow: 1));
            }
        for (var i = 0; i < around; i++)
            for (var k = 0; k < rows; k++) Static.Quad(ids[i, k], ids[i + 1, k], ids[i + 1, k + 1], ids[i, k + 1]);

        Vector3 Between(float height)
        {
            var above = Array.FindIndex(bands, band => band.Height > height);
            if (above <= 0) return SurfaceFinish.Hex(bands[above < 0 ? ^1 : 0].Colour);
            var (low, high) = (bands[above - 1], bands[above]);
            return Vector3.Lerp(SurfaceFinish.Hex(low.Colour), SurfaceFinish.Hex(high.Colour), (height - low.Height) / (high.Height - low.Height));
        }
    }

    /// <summary>Adds a long soft cloud or mist, which brightens everything behind it.</summary>
    /// <param name="light">Surface material of the cloud, such as "cloud" or "mist".</param>
    public void Cloud(float width, float height, string light)
    {
        const int puffs = 18;
        for (var i = 0; i < puffs; i++)
        {
            var x = (i + .5f) / puffs - .5f;
            var at = V(x * width, (Random.NextSingle() - .5f) * height * .3f, 0);
            Halo(at, height * 2.2f * (1.1f - MathF.Abs(x) * 1.2f) * (.7f + .6f * Random.NextSingle()), light);
        }
    }

    /// <summary>Adds a castle from castles.json, 2 metres wide.</summary>
    /// <param name="recipe">Name of the castle in castles.json.</param>
    /// <param name="owner">Colour of the castle's roofs and flags, such as "#3c5fae".</param>
    public void FarCastle(string recipe, string owner)
    {
        var castle = new CastleBuilder(Assets3D.File("Buildings")).Build(recipe);
        foreach (var mesh in (Mesh<SolidVertex>[])[castle.Body, .. castle.Towers]) CopyMesh(mesh, SurfaceFinish.Hex(owner));
    }

    /// <summary>Adds the vertices of a castle's finished mesh. Roofs and flags, which show the owner's colour, get the colour "tint".</summary>
    void CopyMesh(Mesh<SolidVertex> mesh, Vector3 tint)
    {
        var ids = new int[mesh.VertexCount];
        foreach (var (i, v) in mesh.Vertices.Index())
        {
            var paint = new Vector3(Packed.Part(v.Colour, 0), Packed.Part(v.Colour, 1), Packed.Part(v.Colour, 2));
            paint = Vector3.Lerp(paint, tint * .84f, Packed.Part(v.Colour, 3));
            var finish = new SurfaceFinish(paint, (Pattern)(v.Surface >> 24), 0, Packed.Part(v.Surface, 0), Packed.Part(v.Surface, 1), Packed.Part(v.Surface, 2));
            ids[i] = Static.Point(v.At, v.Normal, v.Along, finish);
        }
        for (var i = 0; i < mesh.Triangles.Length; i += 3) Static.Triangle(ids[mesh.Triangles[i]], ids[mesh.Triangles[i + 1]], ids[mesh.Triangles[i + 2]]);
    }

    /// <summary>Builds a town house with lit windows. Its gable faces the viewer.</summary>
    /// <param name="height">Height of the walls, in metres.</param>
    /// <param name="rise">Height of the roof above the walls, in metres.</param>
    public void TownHouse(float width = 3, float height = 2.6f, float rise = 2.2f, string plaster = "pale-plaster", string roof = "house-roof",
        bool door = true)
    {
        var depth = width * .9f;
        Slab("wall-stone", default, V(width + .1f, .5f, depth + .1f), soft: .03f, cell: .8f);
        Slab(plaster, V(0, .5f, 0), V(width, height - .5f, depth), cell: .5f);
        At(0, height, 0, 0, () =>
        {
            At(0, 0, depth / 2 - .06f, 0, () => Static.Plate(plaster, .06f, new(-width / 2, 0), new(width / 2, 0), new(0, rise)));
            foreach (var side in sides)
            {
                Vector3 eaves = V(side * (width / 2 + .28f), -.3f * rise / width * 1.6f, 0), ridge = V(0, rise + .05f, 0);
                var slope = MathF.Atan2(ridge.Y - eaves.Y, MathF.Abs(eaves.X));
                Within(Matrix4x4.CreateRotationZ(-side * slope) * Matrix4x4.CreateTranslation((eaves + ridge) / 2),
                    () => Slab(roof, default, V((ridge - eaves).Length(), .12f, depth + .5f), soft: .03f, cell: .7f));
                Static.Beam("frame-wood", V(0, rise, depth / 2 + .06f), V(side * width / 2, 0, depth / 2 + .06f), .14f);
            }
        });
        At(0, 0, depth / 2, 0, () =>
        {
            foreach (var y in (float[])[.5f, height * .56f, height - .1f]) Slab("frame-wood", V(0, y, .02f), V(width, .13f, .1f));
            foreach (var x in (float[])[-.48f, -.16f, .16f, .48f]) Slab("frame-wood", V(x * width, .5f, .02f), V(.13f, height - .5f, .1f));
            foreach (var x in sides) BuildLitWindow(x * width * .32f, height * .62f);
            BuildLitWindow(0, height + rise * .2f);
            if (door) Slab("dark-wood", V(-width * .32f, .1f, .03f), V(width * .24f, height * .5f, .1f), soft: .02f);
        });

        void BuildLitWindow(float x, float y) => At(x, y, .03f, 0, () =>
        {
            Slab("frame-wood", V(0, -.06f, 0), V(width * .21f, height * .28f, .1f), soft: .02f);
            Slab("lit-glass", V(0, 0, .012f), V(width * .155f, height * .23f, .1f), soft: .005f);
            Slab("frame-wood", V(0, 0, .02f), V(.035f, height * .23f, .1f), soft: .005f);
            Halo(V(0, height * .11f, .1f), .75f, "window-halo");
        });
    }

    /// <summary>Builds a striped awning that slopes from an upper to a lower edge. Each edge is given by its height (X) and its depth (Y).</summary>
    /// <param name="stripe">Approximate width of each stripe, in metres.</param>
    public void Canvas(float width, Vector2 upper, Vector2 lower, float stripe = .5f, string firstCloth = "red-cloth", string secondCloth = "cream-cloth")
    {
        var count = (int)MathF.Round(width / stripe);
        var way = lower - upper;
        stripe = width / count;
        var lean = MathF.Atan2(-way.X, way.Y); // way.X is the change in height, way.Y the change in depth
        for (var i = 0; i < count; i++)
        {
            var x = (i + .5f) * stripe - width / 2;
            var cloth = i % 2 == 0 ? firstCloth : secondCloth;
            Within(Matrix4x4.CreateRotationX(lean) * Matrix4x4.CreateTranslation(x, (upper.X + lower.X) / 2, (upper.Y + lower.Y) / 2),
                () => Slab(cloth, default, V(stripe, .025f, way.Length()), soft: .006f, cell: .3f));
        }
    }

    /// <summary>Builds a scalloped hem for a striped awning. It hangs from the origin.</summary>
    /// <param name="stripe">Approximate width of each stripe, in metres.</param>
    public void Hem(float width, float stripe, float height, string firstCloth = "red-cloth", string secondCloth = "cream-cloth")
    {
        var count = (int)MathF.Round(width / stripe);
        stripe = width / count;
        for (var i = 0; i < count; i++)
            At((i + .5f) * stripe - width / 2, 0, 0, 0,
                () => Static.Plate(i % 2 == 0 ? firstCloth : secondCloth, .02f, ScallopOutline(stripe * .985f, height)));
        Slab("gold-thread", V(0, -.03f, .012f), V(width, .045f, .03f), soft: .01f);
    }

    static Vector2[] ScallopOutline(float width, float height)
    {
        var arch = Enumerable.Range(0, 9).Select(i => MathF.SinCos(i * MathF.PI / 8))
            .Select(a => new Vector2(-a.Cos * width / 2, -height * (.45f + .55f * a.Sin)));
        return [new(-width / 2, 0), .. arch, new(width / 2, 0)];
    }

    /// <summary>Builds cloth that hangs from the origin in folds.</summary>
    /// <param name="fold">Approximate width of each fold, in metres.</param>
    /// <param name="secondCloth">Surface material of every second fold; null for that of the others.</param>
    /// <param name="gather">How much the cloth is pulled towards its left edge: 0 to 1.</param>
    public void Drapery(float width, float height, string cloth, float fold = .32f, float depth = .07f, string? secondCloth = null, float gather = 0)
    {
        const int rows = 12, steps = 6;
        var folds = Math.Max(1, (int)MathF.Round(width / fold));
        for (var part = 0; part < folds; part++)
        {
            var f = Static.Finish(secondCloth is not null && part % 2 == 1 ? secondCloth : cloth);
            var ids = new int[steps + 1, rows + 1];
            for (var i = 0; i <= steps; i++)
                for (var k = 0; k <= rows; k++)
                {
                    float t = (part + i / (float)steps) / folds, down = k / (float)rows;
                    var (sin, cos) = MathF.SinCos((part + i / (float)steps) * MathF.Tau);
                    var pulled = 1 - gather * MathF.Sin(MathF.Min(1, down * 1.5f) * MathF.PI / 2); // fraction of its width that the gathered cloth keeps here
                    var at = V((t * pulled - .5f) * width, -down * height, depth * (.5f + .5f * down) * -cos);
                    var normal = Vector3.Normalize(V(-sin * depth * MathF.Tau / fold, 0, 1));
                    ids[i, k] = Static.Point(at, normal, new(t * width, down * height), f);
                }
            for (var i = 0; i < steps; i++)
                for (var k = 0; k < rows; k++) Static.Quad(ids[i, k], ids[i + 1, k], ids[i + 1, k + 1], ids[i, k + 1]);
        }
    }
}
