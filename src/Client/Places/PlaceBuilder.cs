using System.Numerics;
using Vexillora.Client.Places.Yard;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Places;

/// <summary>
/// Builds the meshes of a 3D scene, in metres (a soldier is 1.75 m tall). Each object is built at the origin, facing the viewer, and moved to its
/// position with <see cref="At"/>.
/// </summary>
public sealed partial class PlaceBuilder
{
    static readonly Lazy<Dictionary<string, SurfaceFinish>> sharedFinishes = new(() =>
    {
        var all = YardParts.Finishes();
        foreach (var (name, finish) in SurfaceFinish.Load(Assets3D.File("Places", "finishes.json"))) all[name] = finish;
        return all;
    });

    /// <summary>Factors for x that put an object on the left and on the right side.</summary>
    static readonly float[] sides = [-1, 1];

    readonly List<Lamp> lamps = [];
    Matrix4x4 transform = Matrix4x4.Identity;

    PlaceBuilder(Place built)
    {
        var finishes = new Dictionary<string, SurfaceFinish>(sharedFinishes.Value);
        foreach (var line in built.Finishes.Select(line => line.Split(' ', 2))) finishes[line[0]] = SurfaceFinish.Read(line[1]);
        Static = new(finishes);
        Animated = new(finishes);
        LightRays = new(finishes);
    }

    /// <summary>Mesh builder for everything that doesn't move.</summary>
    public MeshBuilder Static { get; }

    /// <summary>
    /// Mesh builder for flames, cloth and water, which the shader animates, and for distant landscapes, which need no baked shadows.
    /// </summary>
    public MeshBuilder Animated { get; }

    /// <summary>Mesh builder for visible rays of light, and for clear glass.</summary>
    public MeshBuilder LightRays { get; }

    public Random Random => Static.Random;

    static Vector3 V(float x, float y, float z) => new(x, y, z);

    /// <summary>Builds something at a position, turned by some degrees. A positive angle turns it to the right.</summary>
    public void At(float x, float y, float z, float angle, Action build, float size = 1) =>
        Within(Matrix4x4.CreateScale(size) * Matrix4x4.CreateRotationY(angle * MathF.PI / 180) * Matrix4x4.CreateTranslation(x, y, z), build);

    /// <summary>Builds something with an additional transformation, such as a rotation.</summary>
    public void Within(Matrix4x4 inner, Action build)
    {
        var outer = transform;
        transform = inner * outer;
        Static.Within(inner, () => Animated.Within(inner, () => LightRays.Within(inner, build)));
        transform = outer;
    }

    /// <summary>
    /// Adds a lamp whose light and soft shadows are baked into the meshes. Its colour is the value "lampLight" in the scene's lighting file.
    /// </summary>
    public void Lamp(Vector3 at, float lightRadius, float strength = 1) => lamps.Add(new(Vector3.Transform(at, transform), lightRadius, strength));

    /// <summary>
    /// Builds the meshes of a 3D scene, or loads them from the cache: motionless objects, objects that the shader animates, glows, and then each prop
    /// (an object that code can move).
    /// </summary>
    internal static Mesh<SolidVertex>[] BuildMeshes(Place place) => BuildMeshes(place, "place " + place.Name, place.Bounds, place.Build, place.Props);

    /// <summary>Builds the meshes of only some objects of a scene, which are shown elsewhere, such as in a castle yard.</summary>
    /// <param name="name">Name under which the meshes are cached.</param>
    /// <param name="room">Box in which soft shadows are baked into the objects.</param>
    internal static Mesh<SolidVertex>[] BuildMeshes(Place place, string name, (Vector3 Low, Vector3 High) room, Action<PlaceBuilder> build, params Prop[] props)
    {
        var recipe = File.ReadAllText(Assets3D.File("Buildings", "finishes.json")) + File.ReadAllText(Assets3D.File("Places", "finishes.json"));
        return Mesh.FreeAfterUpload(AssetBuilder.LoadOrCreate<SolidVertex>(name, recipe, () =>
        {
            var scene = new PlaceBuilder(place);
            build(scene);
            List<(Mesh<SolidVertex> Mesh, Matrix4x4 Place)> solids = [(scene.Static.Build(), Matrix4x4.Identity)];
            foreach (var prop in props)
            {
                var own = new PlaceBuilder(place);
                prop.Build(own);
                solids.Add((own.Static.Build(), prop.Transform));
            }
            var (low, high) = room;
            var air = new OcclusionGrid(solids.Select(solid => ((Mesh)solid.Mesh, solid.Place)), low, high - low, 88, 40);
            foreach (var (mesh, where) in solids)
            {
                air.Bake(mesh, where);
                air.Light(mesh, where, scene.lamps);
            }
            return [solids[0].Mesh, scene.Animated.Build(), scene.BuildGlowMesh(), .. solids.Skip(1).Select(solid => solid.Mesh)];
        }));
    }

    /// <summary>Builds a soft form, such as an animal or a cushion.</summary>
    /// <param name="paint">Returns the surface material at a point.</param>
    /// <param name="cell">Width in metres of the grid cells from which the mesh is built. Smaller cells give more detail.</param>
    public void SoftForm(SdfSolid form, Func<Vector3, string> paint, float cell = .02f)
    {
        var shape = SurfaceNets.Build(form, cell);
        var ids = shape.Points.Select((at, i) => Static.Point(at, shape.Normals[i], new(at.X + at.Z, at.Y), Static.Finish(paint(at)))).ToArray();
        for (var i = 0; i < shape.Triangles.Length; i += 3) Static.Triangle(ids[shape.Triangles[i]], ids[shape.Triangles[i + 1]], ids[shape.Triangles[i + 2]]);
    }

    /// <summary>
    /// Builds a block with soft edges and a fine grid of vertices. Long and wide objects need the grid, because lamplight is computed per vertex.
    /// </summary>
    /// <param name="finish">Name of the surface material, such as "iron".</param>
    /// <param name="foot">Middle of the block's lower side.</param>
    /// <param name="soft">Radius of the edges, in metres.</param>
    /// <param name="cell">Largest distance between neighbouring vertices, in metres.</param>
    public void Slab(string finish, Vector3 foot, Vector3 size, float angle = 0, float soft = .015f, float cell = .35f) =>
        Static.Within(Matrix4x4.CreateRotationY(angle * MathF.PI / 180) * Matrix4x4.CreateTranslation(foot + V(0, size.Y / 2, 0)), () =>
        {
            var f = Static.Finish(finish);
            var half = size / 2;
            soft = MathF.Min(soft, MathF.Min(half.X, MathF.Min(half.Y, half.Z)) * .6f);
            var shift = new Vector2(Random.NextSingle(), Random.NextSingle()) * 7; // no two boards have the same grain
            for (var axis = 0; axis < 3; axis++)
                foreach (var side in sides)
                    AddFace(f, half, soft, cell, axis, side, shift);
        });

    /// <summary>Adds one of the six faces of a block. "axis" (0 to 2) and "side" (-1 or 1) tell which one.</summary>
    /// <param name="half">Half the size of the block.</param>
    /// <param name="shift">Offset of the surface's pattern, so that no two boards have the same grain.</param>
    /// <param name="soft">Radius of the block's edges, in metres.</param>
    /// <param name="cell">Largest distance between neighbouring vertices, in metres.</param>
    void AddFace(SurfaceFinish f, Vector3 half, float soft, float cell, int axis, float side, Vector2 shift)
    {
        int a = (axis + 1) % 3, b = (axis + 2) % 3;
        float[] across = GridSteps(half[a], soft, cell), up = GridSteps(half[b], soft, cell);
        var ids = new int[across.Length, up.Length];
        for (var i = 0; i < across.Length; i++)
            for (var k = 0; k < up.Length; k++)
            {
                Vector3 at = default, normal = default;
                at[axis] = side * half[axis];
                at[a] = across[i];
                at[b] = up[k];
                normal[axis] = side;
                // the outermost vertices lie on the rounded edge, half way to the next face
                if (i == 0 || i == across.Length - 1) Round(a, across[i]);
                if (k == 0 || k == up.Length - 1) Round(b, up[k]);
                var along = axis switch { 0 => new Vector2(at.Z, at.Y), 1 => new Vector2(at.Z, at.X), _ => new Vector2(at.Y, at.X) };
                if (axis != 1 && half.Y > half.X && half.Y > half.Z) along = new(along.Y, along.X);
                ids[i, k] = Static.Point(at, normal, along + shift, f);

                void Round(int edge, float where)
                {
                    normal[edge] = MathF.Sign(where);
                    at[edge] -= MathF.Sign(where) * soft * .3f;
                    at[axis] -= side * soft * .3f;
                }
            }
        for (var i = 1; i < across.Length; i++)
            for (var k = 1; k < up.Length; k++) Static.Quad(ids[i - 1, k - 1], ids[i, k - 1], ids[i, k], ids[i - 1, k]);
    }

    /// <summary>Returns the coordinates of the vertices along one edge of a block, from -half to half.</summary>
    /// <param name="half">Half the length of the edge, in metres.</param>
    /// <param name="soft">Distance of the outermost vertices from their neighbours, in metres. It makes the edge round.</param>
    /// <param name="cell">Largest distance between the other vertices, in metres.</param>
    static float[] GridSteps(float half, float soft, float cell)
    {
        var inner = half - soft;
        var count = Math.Max(1, (int)MathF.Ceiling(inner * 2 / cell));
        return [-half, .. Enumerable.Range(0, count + 1).Select(i => -inner + inner * 2 * i / count), half];
    }
}
