using SkiaSharp;

namespace Vexillora.Engine.Graphics;

/// <summary>
/// A texture that is painted or computed anywhere and goes to the graphics card by itself when it is first drawn.
/// </summary>
public sealed class Texture
{
    Func<GpuTexture>? make;
    GpuTexture? onCard;

    Texture(Func<GpuTexture> make) => this.make = make;

    /// <summary>Takes the bitmap over: it is freed once it is on the card.</summary>
    public Texture(SKBitmap bitmap, TextureUse use) : this(() =>
    {
        using (bitmap) return GpuTexture.From(bitmap, use);
    })
    {
    }

    /// <summary>Painted when it is first seen.</summary>
    public static Texture Painted(Func<SKBitmap> paint, TextureUse use) => new(() =>
    {
        using var bitmap = paint();
        return GpuTexture.From(bitmap, use);
    });

    /// <summary>Painted beside the main thread; whoever draws it before it is finished waits.</summary>
    public static Texture Painted(Task<SKBitmap> painting, TextureUse use) => Painted(() => painting.Result, use);

    /// <summary>A picture that is there already, such as what a camera sees.</summary>
    public static Texture Of(GpuTexture texture) => new(() => texture);

    public static Texture From<T>(T[] points, int width, int height, TextureKind kind, TextureUse use, int layers = 0) where T : unmanaged =>
        new(() => GpuTexture.From<T>(points, width, height, kind, use, layers));

    /// <summary>Computed beside the main thread; whoever draws it before it is finished waits.</summary>
    public static Texture From<T>(Task<T[]> points, int width, int height, TextureKind kind, TextureUse use, int layers = 0) where T : unmanaged =>
        new(() => GpuTexture.From<T>(points.Result, width, height, kind, use, layers));

    /// <summary>One white point, for shaders that want a picture where there is none.</summary>
    public static readonly Texture White = From([0xFFFFFFFFu], 1, 1, TextureKind.Colour, TextureUse.Sharp);

    internal bool IsOnCard => onCard is not null;

    internal GpuTexture OnCard
    {
        get
        {
            if (onCard is null)
            {
                onCard = make!();
                make = null;
            }
            return onCard;
        }
    }
}
