using System.Numerics;
using SkiaSharp;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Places;

/// <summary>Shadow of a cloud that moves over flat ground and fades in and out.</summary>
public sealed class CloudShadow : Component
{
    /// <summary>Seconds in which the shadow moves by <see cref="Distance"/>. Then it starts again.</summary>
    const float Seconds = 46;

    /// <summary>Highest opacity of the cloud's shadow.</summary>
    const float MaxOpacity = .30f;

    static readonly Lazy<Material> shade = new(() => Materials.Picture(new Texture(Paint(), TextureUse.Smooth)));

    /// <summary>Distance in metres that the cloud's shadow moves before it starts again.</summary>
    public float Distance { get; set; } = 16;
    /// <summary>Fraction of its way (0 to 1) that the shadow has already moved at the start, so that several shadows don't move together.</summary>
    public float Start { get; set; }

    Vector3 from;

    /// <summary>Adds a shadow to a scene.</summary>
    /// <param name="distance">Distance that the shadow moves, in metres.</param>
    /// <param name="start">
    /// Fraction of this distance (0 to 1) that it has already moved at the start, so that several shadows don't move together.
    /// </param>
    public static void AddTo(Node3D sceneNode, Vector3 at, float distance, float start) =>
        sceneNode.Add(new Model3D("cloud's shade", Meshes.Flat(9, 4.4f), shade.Value) { Position = at })
            .Add<CloudShadow>(cloud => (cloud.Distance, cloud.Start) = (distance, start));

    protected override void Created() => from = ((Node3D)Node).Position;
    protected override void Shown() => World.Animating += Advance;
    protected override void Hidden() => World.Animating -= Advance;

    void Advance(float seconds)
    {
        var model = (Model3D)Node;
        var way = (float)(World.Time / Seconds + Start) % 1;
        model.Position = from + new Vector3((way - .5f) * Distance, 0, 0);
        model.Uniforms.Set("tint", new Vector4(.10f, .16f, .20f, MaxOpacity * MathF.Sin(way * MathF.PI)));
    }

    /// <summary>Paints a white shape with soft edges. It is white so that the shader can give it any colour.</summary>
    static SKBitmap Paint()
    {
        var picture = new SKBitmap(new SKImageInfo(256, 128, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(picture);
        using var soft = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 13);
        using var paint = new SKPaint { Color = SKColors.White, MaskFilter = soft };
        foreach (var (x, y, width, height) in new[] { (.34f, .52f, .17f, .20f), (.52f, .44f, .20f, .26f), (.68f, .56f, .16f, .18f), (.46f, .64f, .22f, .14f) })
            canvas.DrawOval(x * 256, y * 128, width * 256, height * 128, paint);
        return picture;
    }
}
