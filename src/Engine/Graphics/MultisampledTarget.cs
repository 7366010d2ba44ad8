using System.Numerics;

namespace Vexillora.Engine.Graphics;

/// <summary>Part of a camera's view, in pixels from the lower left corner.</summary>
public readonly record struct PixelRect(int Left, int Bottom, int Right, int Top)
{
    public int Width => Right - Left;
    public int Height => Top - Bottom;
}

/// <summary>Multisampled render target with a depth buffer. It has memory only for the part of a view that is drawn.</summary>
public sealed unsafe class MultisampledTarget(int samplesPerPixel = 4) : IDisposable
{
    /// <summary>Grid size in pixels. The position and size of the buffers within the view are rounded to this grid.</summary>
    const int Step = 64;

    /// <summary>OpenGL ids of the colour buffer and the depth buffer.</summary>
    readonly uint[] buffers = new uint[2];
    uint framebuffer;
    (int Width, int Height) viewSize, allocatedSize;

    /// <summary>Part of the view that the buffers hold, and the part of the view to which drawing is limited.</summary>
    PixelRect storedPart, drawnPart;

    /// <summary>
    /// Time of the last drawing that needed at least half of the allocated memory, as a value of <see cref="Environment.TickCount64"/>.
    /// </summary>
    long lastNeeded;
    bool hasDepthBuffer;

    /// <summary>Prepares to draw one area of a view that has the given size. The previous content is lost.</summary>
    public void Prepare(int width, int height, PixelRect part)
    {
        viewSize = (width, height);
        drawnPart = part;
        // Left and Bottom are multiples of Step, because the graphics card rounds differently at other positions, and edges would flicker.
        storedPart = part with { Left = part.Left / Step * Step, Bottom = part.Bottom / Step * Step };
        var isTooSmall = storedPart.Width > allocatedSize.Width || storedPart.Height > allocatedSize.Height;
        if (isTooSmall || !hasDepthBuffer) Allocate(RoundUp(storedPart.Width, width), RoundUp(storedPart.Height, height), Engine.FrameBudget.Endless);
        var needsHalf = storedPart.Width * storedPart.Height * 2 >= allocatedSize.Width * allocatedSize.Height;
        if (needsHalf) lastNeeded = Environment.TickCount64;

        // Rounded up, so that an approaching object doesn't need new memory in each frame.
        static int RoundUp(int size, int max) => Math.Min(max, (size + Step - 1) / Step * Step);
    }

    public void Prepare(int width, int height) => Prepare(width, height, new(0, 0, width, height));

    /// <summary>
    /// Allocates the colour buffer and the depth buffer for a view of this size. Returns false if drawing must wait for the next frame.
    /// </summary>
    /// <param name="budget">
    /// If it is limited, each call allocates only one of the two buffers, because a software renderer can need a whole frame for each.
    /// </param>
    internal bool Allocate(int width, int height, Engine.FrameBudget budget)
    {
        if (width > allocatedSize.Width || height > allocatedSize.Height)
        {
            var size = (Math.Max(allocatedSize.Width, width), Math.Max(allocatedSize.Height, height));
            Free();
            allocatedSize = size;
            fixed (uint* first = buffers) Gl.GenRenderbuffers(2, first);
            framebuffer = TextureTarget.CreateFramebuffer();
            Attach(buffers[0], Gl.Rgba8, Gl.ColourAttachment);
            lastNeeded = Environment.TickCount64;
            if (!budget.IsEndless) return false;
        }
        if (hasDepthBuffer) return true;
        Gl.BindFramebuffer(Gl.FramebufferBoth, framebuffer);
        Attach(buffers[1], Gl.Depth24, Gl.DepthAttachment);
        TextureTarget.CheckFramebuffer(allocatedSize.Width, allocatedSize.Height);
        hasDepthBuffer = true;
        return budget.IsEndless;
    }

    /// <summary>Whether the allocated memory has exactly the size of a view with this width and height.</summary>
    internal bool HasSize(int width, int height) => hasDepthBuffer && allocatedSize == (width, height);

    /// <summary>Frees the memory if less than half of it was needed during this many milliseconds.</summary>
    public void FreeUnused(int milliseconds)
    {
        if (allocatedSize != default && Environment.TickCount64 - lastNeeded > milliseconds) Free();
    }

    /// <summary>Makes this the render target for everything that is drawn next.</summary>
    public void Begin()
    {
        Gl.BindFramebuffer(Gl.FramebufferBoth, framebuffer);
        Gl.Viewport(-storedPart.Left, -storedPart.Bottom, viewSize.Width, viewSize.Height);
        Gl.Enable(Gl.ScissorTest);
        Gl.Scissor(drawnPart.Left - storedPart.Left, drawnPart.Bottom - storedPart.Bottom, drawnPart.Width, drawnPart.Height);
    }

    /// <summary>Limits clearing, drawing and copying to this part until the next call.</summary>
    public void LimitTo(PixelRect part)
    {
        drawnPart = part;
        Begin();
    }

    public void Clear(Vector4 colour = default)
    {
        GpuState.UseOpaque();
        Gl.ClearColor(colour.X, colour.Y, colour.Z, colour.W);
        Gl.Clear(Gl.ColourBit | Gl.DepthBit);
    }

    /// <summary>Clears the depths, so that whatever is drawn next hides everything before it.</summary>
    public void ClearDepth()
    {
        GpuState.UseOpaque();
        Gl.Clear(Gl.DepthBit);
    }

    /// <summary>Copies the colours to a render target that has only one sample per pixel.</summary>
    public void CopyTo(TextureTarget finished) => Copy(drawnPart, finished.Framebuffer, 0, 0, Gl.ColourBit);

    /// <summary>Copies colours and depths to another render target, to which the moving objects are then added.</summary>
    public void CopyTo(MultisampledTarget other) => Copy(other.drawnPart, other.framebuffer, other.storedPart.Left, other.storedPart.Bottom, Gl.ColourBit | Gl.DepthBit);

    public void Dispose()
    {
        Free();
        GC.SuppressFinalize(this);
    }

    ~MultisampledTarget() => Free();

    /// <summary>Copies a part of the view to the same place in another render target.</summary>
    /// <param name="target">OpenGL id of the framebuffer to copy to. It can be smaller than the view.</param>
    /// <param name="left">Distance of the framebuffer's left edge from the left edge of the view, in pixels.</param>
    /// <param name="bottom">Distance of the framebuffer's lower edge from the lower edge of the view, in pixels.</param>
    /// <param name="buffersToCopy">OpenGL flags for colours, depths or both.</param>
    void Copy(PixelRect part, uint target, int left, int bottom, uint buffersToCopy)
    {
        Gl.BindFramebuffer(Gl.ReadFramebuffer, framebuffer);
        Gl.BindFramebuffer(Gl.DrawFramebuffer, target);
        Gl.Disable(Gl.ScissorTest);
        Gl.BlitFramebuffer(part.Left - storedPart.Left, part.Bottom - storedPart.Bottom, part.Right - storedPart.Left, part.Top - storedPart.Bottom,
            part.Left - left, part.Bottom - bottom, part.Right - left, part.Top - bottom, buffersToCopy, Gl.Nearest);
        Gl.BindFramebuffer(Gl.FramebufferBoth, 0);
    }

    void Free()
    {
        if (allocatedSize == default) return;
        allocatedSize = default;
        hasDepthBuffer = false;
        foreach (var buffer in buffers) GpuDeletionQueue.Add(GpuObjectKind.Renderbuffer, buffer);
        GpuDeletionQueue.Add(GpuObjectKind.Framebuffer, framebuffer);
    }

    void Attach(uint buffer, uint format, uint attachment)
    {
        var count = Math.Min(samplesPerPixel, Gl.GetInteger(Gl.MaxSamples));
        Gl.BindRenderbuffer(Gl.Renderbuffer, buffer);
        Gl.RenderbufferStorageMultisample(Gl.Renderbuffer, count, format, allocatedSize.Width, allocatedSize.Height);
        Gl.FramebufferRenderbuffer(Gl.FramebufferBoth, attachment, Gl.Renderbuffer, buffer);
    }
}
