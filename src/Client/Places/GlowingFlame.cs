using System.Numerics;
using Vexillora.Client.Places.Yard;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Places;

/// <summary>Flame with a glow, which a page adds to its 3D scene.</summary>
public sealed class GlowingFlame : Component
{
    /// <summary>Seconds in which a new flame grows to its full size.</summary>
    const double Seconds = .5;

    static readonly Material fire = Materials.Solid(moves: true, throwsShadows: false);
    static readonly Material glow = new(new Shading(Assets3D.File("Shaders", "shine.vert"), Assets3D.File("Shaders", "shine.frag"))
    {
        Mix = Blending.Premultiplied,
        CastsShadow = false,
    });

    static readonly Lazy<Mesh<SolidVertex>> flame = new(() => PageObjects.BuildMesh(m => Flames.BuildFire(m, 1)));

    /// <summary>Size of the flame, in metres.</summary>
    public float Size { get; set; } = .3f;
    /// <summary>Radius of the glow, in metres.</summary>
    public float GlowRadius { get; set; } = 1.6f;

    protected override void Created()
    {
        var place = (Node3D)Node;
        place.Add(new Model3D("halo", Halo(GlowRadius), glow)
        {
            Position = new(0, Size * .6f, 0),
            IsStatic = true,
            LocalBounds = (new(-GlowRadius), new(GlowRadius)),
        });
        var burning = place.Add(new Model3D("flame", flame.Value, fire) { Scale = new(Size), IsStatic = true });
        if (Quality.Current.AnimatesDecoration) World.Tweens.Number(burning, .1f, 1, Seconds, grown => burning.Scale = new(Size * grown)).With(Ease.OutBack);
    }

    /// <summary>Builds the glow as a billboard: its four vertices lie at one point, and the shader moves them apart.</summary>
    static Mesh<SolidVertex> Halo(float size)
    {
        var light = SurfaceFinish.Read("#ff9a45 pattern=flame tint=.8");
        return new([.. from corner in new[] { new Vector2(-1, -1), new(1, -1), new(1, 1), new(-1, 1) }
            select new SolidVertex { Along = corner * size, Colour = Packed.Colour(light.Colour, light.Tint), Surface = light.Surface }], [0, 1, 2, 0, 2, 3]);
    }
}
