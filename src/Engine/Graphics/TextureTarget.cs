namespace Vexillora.Engine.Graphics;

/// <summary>Render target without a depth buffer, for finished camera views and 2D effects. Its content can be drawn as a texture.</summary>
public sealed unsafe class TextureTarget : IDisposable
{
    internal readonly uint Framebuffer;

    public TextureTarget(int width, int height)
    {
        Texture = new GpuTexture(width, height, TextureKind.Colour, TextureUse.Smooth);
        Framebuffer = CreateFramebuffer();
        Gl.FramebufferTexture2D(Gl.FramebufferBoth, Gl.ColourAttachment, Gl.Texture2D, Texture.Id, 0);
        CheckFramebuffer(width, height);
        Gl.BindFramebuffer(Gl.FramebufferBoth, 0);
    }

    /// <summary>Texture with the content, lowest row first.</summary>
    public GpuTexture Texture { get; }

    /// <summary>Makes this the render target for everything that is drawn next.</summary>
    public void Begin()
    {
        Gl.BindFramebuffer(Gl.FramebufferBoth, Framebuffer);
        Gl.Viewport(0, 0, Texture.Width, Texture.Height);
        Gl.Disable(Gl.ScissorTest);
    }

    /// <summary>Reads the pixels (red, green, blue, alpha), lowest row first. Slow: only for tests.</summary>
    public byte[] Read()
    {
        var pixels = new byte[Texture.Width * Texture.Height * 4];
        Gl.BindFramebuffer(Gl.ReadFramebuffer, Framebuffer);
        fixed (byte* first = pixels) Gl.ReadPixels(0, 0, Texture.Width, Texture.Height, Gl.Rgba, Gl.UnsignedByte, first);
        Gl.BindFramebuffer(Gl.ReadFramebuffer, 0);
        return pixels;
    }

    public void Dispose()
    {
        Texture.Dispose();
        GpuDeletionQueue.Add(GpuObjectKind.Framebuffer, Framebuffer);
        GC.SuppressFinalize(this);
    }

    ~TextureTarget() => GpuDeletionQueue.Add(GpuObjectKind.Framebuffer, Framebuffer);

    internal static uint CreateFramebuffer()
    {
        uint id;
        Gl.GenFramebuffers(1, &id);
        Gl.BindFramebuffer(Gl.FramebufferBoth, id);
        return id;
    }

    internal static void CheckFramebuffer(int width, int height)
    {
        var status = Gl.CheckFramebufferStatus(Gl.FramebufferBoth);
        if (status == Gl.FramebufferComplete) return;
        throw new InvalidOperationException($"The graphics card can't use a render target of {width} x {height} pixels (framebuffer status 0x{status:X}).");
    }
}
