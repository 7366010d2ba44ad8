using SkiaSharp;

namespace Vexillora.Engine.Graphics;

/// <summary>A texture that can be created on any thread and is uploaded to the graphics card when it is first drawn.</summary>
public sealed class Texture
{
    Func<GpuTexture>? create;
    GpuTexture? gpuTexture;

    Texture(Func<GpuTexture> create) => this.create = create;

    /// <summary>Takes ownership of the bitmap, which is freed after the upload.</summary>
    public Texture(SKBitmap bitmap, TextureUse use) : this(() =>
    {
        using (bitmap) return GpuTexture.From(bitmap, use);
    })
    {
    }

    /// <summary>Creates a texture that is painted when it is first drawn.</summary>
    public static Texture Painted(Func<SKBitmap> paint, TextureUse use) => new(() =>
    {
        using var bitmap = paint();
        return GpuTexture.From(bitmap, use);
    });

    /// <summary>Creates a texture that another thread is painting. Drawing it too early waits for that thread.</summary>
    public static Texture Painted(Task<SKBitmap> painting, TextureUse use) => Painted(() => painting.Result, use);

    /// <summary>Creates a texture from pixels. "layers" is the number of layers of an array texture, or 0 for an ordinary texture.</summary>
    public static Texture From<T>(T[] pixels, int width, int height, TextureKind kind, TextureUse use, int layers = 0) where T : unmanaged =>
        new(() => GpuTexture.From<T>(pixels, width, height, kind, use, layers));

    /// <summary>Creates a texture that another thread is computing. Drawing it too early waits for that thread.</summary>
    public static Texture From<T>(Task<T[]> pixels, int width, int height, TextureKind kind, TextureUse use, int layers = 0) where T : unmanaged =>
        new(() => GpuTexture.From<T>(pixels.Result, width, height, kind, use, layers));

    /// <summary>A single white pixel, for shaders that need a texture where there is none.</summary>
    public static readonly Texture White = From([0xFFFFFFFFu], 1, 1, TextureKind.Colour, TextureUse.Sharp);

    internal bool IsOnGpu => gpuTexture is not null;

    internal GpuTexture OnGpu
    {
        get
        {
            if (gpuTexture is null)
            {
                gpuTexture = create!();
                create = null;
            }
            return gpuTexture;
        }
    }
}
