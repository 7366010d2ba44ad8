using SkiaSharp;

namespace Vexillora.Engine.Graphics;

/// <summary>What a texture holds in each of its points.</summary>
public enum TextureKind { Colour, Grey, HalfFloats, Depth }

/// <summary>How a texture is read between and beyond its points.</summary>
[Flags]
public enum TextureUse { Sharp = 0, Smooth = 1, Repeat = 2, Mipmaps = 4, SeenFlat = 8 }

/// <summary>A picture, a table of numbers or a depth map on the graphics card.</summary>
public sealed unsafe class GpuTexture : IDisposable
{
    internal readonly uint Id;
    readonly TextureKind kind;
    readonly bool mipmaps;

    public GpuTexture(int width, int height, TextureKind kind, TextureUse use)
    {
        (Width, Height, this.kind, mipmaps) = (width, height, kind, use.HasFlag(TextureUse.Mipmaps));
        uint id;
        Gl.GenTextures(1, &id);
        Id = id;
        Bind();
        Gl.TexImage2D(Gl.Texture2D, 0, (int)Stored, width, height, 0, Given, PartType, null);
        var smooth = use.HasFlag(TextureUse.Smooth) ? Gl.Linear : Gl.Nearest;
        Gl.TexParameteri(Gl.Texture2D, Gl.TextureMagFilter, (int)smooth);
        Gl.TexParameteri(Gl.Texture2D, Gl.TextureMinFilter, (int)(mipmaps ? Gl.LinearMipmapLinear : smooth));
        var edge = use.HasFlag(TextureUse.Repeat) ? Gl.Repeat : Gl.ClampToEdge;
        Gl.TexParameteri(Gl.Texture2D, Gl.TextureWrapS, (int)edge);
        Gl.TexParameteri(Gl.Texture2D, Gl.TextureWrapT, (int)edge);
        if (use.HasFlag(TextureUse.SeenFlat)) Gl.TexParameterf(Gl.Texture2D, Gl.TextureAnisotropy, 8);
    }

    public int Width { get; }
    public int Height { get; }

    public static GpuTexture From(SKBitmap picture, TextureUse use)
    {
        var kind = picture.ColorType switch
        {
            SKColorType.Rgba8888 => TextureKind.Colour,
            SKColorType.Gray8 or SKColorType.Alpha8 => TextureKind.Grey,
            _ => throw new ArgumentException($"A picture for the graphics card must be Rgba8888 or Gray8, not {picture.ColorType}."),
        };
        var texture = new GpuTexture(picture.Width, picture.Height, kind, use);
        texture.Fill((void*)picture.GetPixels());
        return texture;
    }

    public static GpuTexture From<T>(ReadOnlySpan<T> points, int width, int height, TextureKind kind, TextureUse use) where T : unmanaged
    {
        var texture = new GpuTexture(width, height, kind, use);
        texture.Fill(points);
        return texture;
    }

    /// <summary>Replaces the whole content, top row first.</summary>
    public void Fill<T>(ReadOnlySpan<T> points) where T : unmanaged
    {
        var needed = (long)Width * Height * PointSize;
        if ((long)points.Length * sizeof(T) != needed) throw new ArgumentException($"A texture of {Width} x {Height} needs {needed} bytes, not {(long)points.Length * sizeof(T)}.");
        fixed (T* first = points) Fill(first);
    }

    public void Dispose()
    {
        var id = Id;
        Gl.DeleteTextures(1, &id);
    }

    void Fill(void* points)
    {
        Bind();
        Gl.TexSubImage2D(Gl.Texture2D, 0, 0, 0, Width, Height, Given, PartType, points);
        if (mipmaps) Gl.GenerateMipmap(Gl.Texture2D);
    }

    void Bind()
    {
        Gl.ActiveTexture(Gl.Texture0);
        Gl.BindTexture(Gl.Texture2D, Id);
    }

    int PointSize => kind switch { TextureKind.Grey => 1, TextureKind.HalfFloats => 8, _ => 4 };
    uint Stored => kind switch { TextureKind.Colour => Gl.Rgba8, TextureKind.Grey => Gl.R8, TextureKind.HalfFloats => Gl.Rgba16F, _ => Gl.Depth24 };
    uint Given => kind switch { TextureKind.Grey => Gl.Red, TextureKind.Depth => Gl.DepthComponent, _ => Gl.Rgba };
    uint PartType => kind switch { TextureKind.HalfFloats => Gl.HalfFloat, TextureKind.Depth => Gl.UnsignedInt, _ => Gl.UnsignedByte };
}
