using System.Numerics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Map.Battlegrounds.Scenery;

/// <summary>A part of a battleground whose meshes are built on another thread.</summary>
interface IAsyncMeshes
{
    /// <summary>Starts building the meshes if necessary, and shows them when they are ready. Returns whether they are shown.</summary>
    bool TryShowMeshes();
}

/// <summary>The landscape of a battleground, as a node of the 3D scene.</summary>
sealed class Backdrop(string battleground) : Node3D("Static"), IAsyncMeshes
{
    /// <summary>Sky with simple clouds, for machines without a graphics card.</summary>
    static readonly Material SimpleSky = Sky("SIMPLE_CLOUDS");
    /// <summary>Sky with detailed clouds.</summary>
    static readonly Material DetailedSky = Sky();

    Task<Landscape>? landscape;
    Model3D? props;

    /// <summary>Colour of the land's owner, for the cloths on the wooden sign that shows what the players fight for.</summary>
    public Vector3 Tint { get; set; } = Vector3.One;

    public static Model3D NewSky() => new("Sky", Meshes.Screen, Quality.Current.Level == 0 ? SimpleSky : DetailedSky) { IsStatic = true };

    static Material Sky(params string[] defines) =>
        new(new Shading(Assets3D.File("Shaders", "sky.vert"), Assets3D.File("Shaders", "sky.frag")) { DoubleSided = true, CastsShadow = false, Defines = defines });

    public bool TryShowMeshes()
    {
        landscape ??= Landscape.Get(battleground);
        if (!landscape.IsCompleted) return false;
        if (props is null) Build(landscape.Result);
        props!.Uniforms.Set("tint", Tint);
        return true;
    }

    void Build(Landscape land)
    {
        var turf = new Material(new Shading(Assets3D.File("Shaders", "meadow.vert"), Assets3D.File("Shaders", "meadow.frag")) { CastsShadow = false });
        turf.Uniforms.Set("grassPaint", land.Grass);
        turf.Uniforms.Set("earthPaint", land.Earth);
        turf.Uniforms.Set("bareEarth", land.Bare);
        Add(new Model3D("Near", land.Near, turf) { IsStatic = true, ReceivesShadows = true });
        Add(new Model3D("Far", land.Far, turf) { IsStatic = true });
        Add(new Model3D("Meadow", land.Meadow, Foliage.Low) { IsStatic = true });
        Add(new Model3D("Trees", land.Trees, Foliage.High) { IsStatic = true });
        props = Add(new Model3D("Props", land.Props, PropBuilder.Paint) { IsStatic = true });
    }
}
