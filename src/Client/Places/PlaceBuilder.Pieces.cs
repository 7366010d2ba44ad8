using System.Numerics;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Places;

/// <summary>Part of PlaceBuilder: objects that are built one by one, for 3D scenes that arrange them while the game runs.</summary>
public sealed partial class PlaceBuilder
{
    PlaceBuilder(string[] finishes)
    {
        var all = new Dictionary<string, SurfaceFinish>(sharedFinishes.Value);
        foreach (var line in finishes.Select(line => line.Split(' ', 2))) all[line[0]] = SurfaceFinish.Read(line[1]);
        Static = new(all);
        Animated = new(all);
        LightRays = new(all);
    }

    /// <summary>
    /// Builds several objects, each around its own origin. Each consists of a motionless mesh, and a mesh of parts that the shader animates, such as
    /// flames.
    /// </summary>
    /// <param name="finishes">Additional surface materials, written as in finishes.json: "rug #8a2f2a gloss=.1".</param>
    /// <param name="name">Name under which the meshes are cached in the data folder.</param>
    internal static (Mesh<SolidVertex> Solid, Mesh<SolidVertex> Animated)[] BuildObjects(string name, string[] finishes, params Action<PlaceBuilder>[] builds)
    {
        var recipe = string.Join('\n',
            [File.ReadAllText(Assets3D.File("Buildings", "finishes.json")), File.ReadAllText(Assets3D.File("Places", "finishes.json")), .. finishes]);
        var meshes = AssetBuilder.LoadOrCreate<SolidVertex>(name, recipe,
            () => [.. builds.AsParallel().AsOrdered().SelectMany(build => BuildObject(finishes, build))]);
        return [.. meshes.Chunk(2).Select(pair => (pair[0], pair[1]))];
    }

    static Mesh<SolidVertex>[] BuildObject(string[] finishes, Action<PlaceBuilder> build)
    {
        var scene = new PlaceBuilder(finishes);
        build(scene);
        var solid = scene.Static.Build();
        var (low, high) = solid.BoundingBox;
        var rim = (high - low) * .06f + new Vector3(.05f);
        new OcclusionGrid([(solid, Matrix4x4.Identity)], low - rim, high - low + rim * 2, 56, 32).Bake(solid, Matrix4x4.Identity);
        return [solid, scene.Animated.Build()];
    }
}
