using System.Numerics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Map.Battlegrounds.Scenery;

/// <summary>Something of a battleground that takes a while to shape.</summary>
interface IShaped
{
    /// <summary>Has it shaped, and puts the shapes on as soon as they are there. True when it can be seen as it should be.</summary>
    bool Finish();
}

/// <summary>The land of a battleground.</summary>
sealed class Backdrop(string battleground) : Node3D("Static"), IShaped
{
    /// <summary>Clouds with fewer curls where the processor draws.</summary>
    static readonly Material CalmSky = Sky("CALM"), RichSky = Sky();

    Task<Landscape>? landscape;
    Model3D? things;

    /// <summary>The colour of the cloths on the sign.</summary>
    public Vector3 Tint { get; set; } = Vector3.One;

    public static Model3D NewSky() => new("Sky", Meshes.Screen, Quality.Current.Level == 0 ? CalmSky : RichSky) { Still = true };

    static Material Sky(params string[] words) =>
        new(new Shading(Assets3D.File("Shaders", "sky.vert"), Assets3D.File("Shaders", "sky.frag")) { BothSides = true, CastsShadow = false, Words = words });

    public bool Finish()
    {
        landscape ??= Landscape.Get(battleground);
        if (!landscape.IsCompleted) return false;
        if (things is null) Build(landscape.Result);
        things!.Values.Set("tint", Tint);
        return true;
    }

    void Build(Landscape land)
    {
        var turf = new Material(new Shading(Assets3D.File("Shaders", "meadow.vert"), Assets3D.File("Shaders", "meadow.frag")) { CastsShadow = false });
        turf.Values.Set("grassPaint", land.Grass);
        turf.Values.Set("earthPaint", land.Earth);
        turf.Values.Set("bareEarth", land.Bare);
        Add(new Model3D("Near", land.Near, turf) { Still = true, CatchesShadows = true });
        Add(new Model3D("Far", land.Far, turf) { Still = true });
        Add(new Model3D("Meadow", land.Meadow, Foliage.Low) { Still = true });
        Add(new Model3D("Trees", land.Trees, Foliage.High) { Still = true });
        things = Add(new Model3D("Things", land.Things, Carpenter.Paint) { Still = true });
    }
}
