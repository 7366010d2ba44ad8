using System.Numerics;

namespace Vexillora.Engine.Graphics;

/// <summary>
/// A picture drawn with several samples in each point and then resolved into a texture. Not every driver smooths the
/// window itself, so everything in 3D is drawn here first; it can be shown again without drawing the scene anew.
/// </summary>
public sealed unsafe class GpuTarget : IDisposable
{
    readonly uint samples, resolved;
    readonly uint[] buffers = new uint[2];
    (int Left, int Bottom, int Right, int Top) part;

    public GpuTarget(int width, int height, int samplesPerPoint = 4)
    {
        (Width, Height) = (width, height);
        part = (0, 0, width, height);
        Picture = new GpuTexture(width, height, TextureKind.Colour, TextureUse.Smooth);
        fixed (uint* first = buffers) Gl.GenRenderbuffers(2, first);
        samples = NewFramebuffer();
        var count = Math.Min(samplesPerPoint, Gl.Integer(Gl.MaxSamples));
        Attach(buffers[0], Gl.Rgba8, Gl.ColourAttachment, count);
        Attach(buffers[1], Gl.Depth24, Gl.DepthAttachment, count);
        Check();
        resolved = NewFramebuffer();
        Gl.FramebufferTexture2D(Gl.FramebufferBoth, Gl.ColourAttachment, Gl.Texture2D, Picture.Id, 0);
        Check();
        Gl.BindFramebuffer(Gl.FramebufferBoth, 0);
    }

    public int Width { get; }
    public int Height { get; }

    /// <summary>What was drawn, as of the last <see cref="Resolve"/>; its lowest row comes first.</summary>
    public GpuTexture Picture { get; }

    /// <summary>Everything drawn from now on lands here.</summary>
    public void Begin()
    {
        Gl.BindFramebuffer(Gl.FramebufferBoth, samples);
        Gl.Viewport(0, 0, Width, Height);
    }

    /// <summary>Clearing, drawing and copying reach only this part of the picture, given from -1 to 1, until another one is named.</summary>
    public void Only(Vector2 low, Vector2 high)
    {
        part = (Point(low.X, Width), Point(low.Y, Height), Point(high.X, Width, 1), Point(high.Y, Height, 1));
        if (part == (0, 0, Width, Height)) Gl.Disable(Gl.ScissorTest);
        else Gl.Enable(Gl.ScissorTest);
        Gl.Scissor(part.Left, part.Bottom, part.Right - part.Left, part.Top - part.Bottom);

        static int Point(float place, int size, int beyond = 0) => Math.Clamp((int)((place * .5f + .5f) * size) + beyond, 0, size);
    }

    /// <summary>All of it again.</summary>
    public void Whole() => Only(-Vector2.One, Vector2.One);

    public void Clear(Vector4 colour = default)
    {
        GpuState.Solid();
        Gl.ClearColor(colour.X, colour.Y, colour.Z, colour.W);
        Gl.Clear(Gl.ColourBit | Gl.DepthBit);
    }

    /// <summary>What comes next hides everything drawn so far.</summary>
    public void ClearDepth()
    {
        GpuState.Solid();
        Gl.Clear(Gl.DepthBit);
    }

    /// <summary>Makes <see cref="Picture"/> show what was drawn.</summary>
    public void Resolve() => Copy(resolved, Gl.ColourBit);

    /// <summary>Lays this picture with its depths into another one of the same size, for things that move before a still place.</summary>
    public void CopyTo(GpuTarget other) => Copy(other.samples, Gl.ColourBit | Gl.DepthBit);

    /// <summary>The resolved picture as bytes (red, green, blue, opacity), lowest row first. Slow: for tests and saved pictures.</summary>
    public byte[] Read()
    {
        var points = new byte[Width * Height * 4];
        Gl.BindFramebuffer(Gl.ReadFramebuffer, resolved);
        fixed (byte* first = points) Gl.ReadPixels(0, 0, Width, Height, Gl.Rgba, Gl.UnsignedByte, first);
        Gl.BindFramebuffer(Gl.ReadFramebuffer, 0);
        return points;
    }

    public void Dispose()
    {
        Picture.Dispose();
        Release();
        GC.SuppressFinalize(this);
    }

    ~GpuTarget() => Release();

    void Release()
    {
        foreach (var buffer in buffers) GpuWaste.Add(GpuThing.Renderbuffer, buffer);
        GpuWaste.Add(GpuThing.Framebuffer, samples);
        GpuWaste.Add(GpuThing.Framebuffer, resolved);
    }

    void Copy(uint to, uint what)
    {
        Gl.BindFramebuffer(Gl.ReadFramebuffer, samples);
        Gl.BindFramebuffer(Gl.DrawFramebuffer, to);
        Gl.BlitFramebuffer(part.Left, part.Bottom, part.Right, part.Top, part.Left, part.Bottom, part.Right, part.Top, what, Gl.Nearest);
        Gl.BindFramebuffer(Gl.FramebufferBoth, 0);
    }

    void Attach(uint buffer, uint format, uint slot, int count)
    {
        Gl.BindRenderbuffer(Gl.Renderbuffer, buffer);
        Gl.RenderbufferStorageMultisample(Gl.Renderbuffer, count, format, Width, Height);
        Gl.FramebufferRenderbuffer(Gl.FramebufferBoth, slot, Gl.Renderbuffer, buffer);
    }

    void Check()
    {
        var status = Gl.CheckFramebufferStatus(Gl.FramebufferBoth);
        if (status != Gl.FramebufferComplete) throw new InvalidOperationException($"The graphics card can't draw a picture of {Width} x {Height} (0x{status:X}).");
    }

    internal static uint NewFramebuffer()
    {
        uint id;
        Gl.GenFramebuffers(1, &id);
        Gl.BindFramebuffer(Gl.FramebufferBoth, id);
        return id;
    }
}
