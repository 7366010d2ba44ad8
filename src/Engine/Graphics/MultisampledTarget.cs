using System.Numerics;

namespace Vexillora.Engine.Graphics;

/// <summary>Part of a camera's view, in pixels from the lower left corner.</summary>
public readonly record struct PixelRect(int Left, int Bottom, int Right, int Top)
{
    public int Width => Right - Left;
    public int Height => Top - Bottom;
}

/// <summary>Multisampled render target with a depth buffer. It has memory only for the part of a view that is drawn.</summary>
public sealed unsafe class MultisampledTarget(int samplesPerPoint = 4) : IDisposable
{
    /// <summary>
    /// Position and size of the drawn part are rounded to multiples of this number of pixels, so that an approaching object doesn't need new memory
    /// in each frame.
    /// </summary>
    const int Step = 64;

    readonly uint[] buffers = new uint[2];
    uint framebuffer;
    (int Width, int Height) picture, room;
    PixelRect shown, part;
    long lastNeeded;
    bool hasDepths;

    /// <summary>Prepares to draw one area of a view that has the given size. The previous content is lost.</summary>
    public void Open(int width, int height, PixelRect area)
    {
        picture = (width, height);
        part = area;
        // At any other position, the graphics card would round differently, and edges would flicker.
        shown = area with { Left = area.Left / Step * Step, Bottom = area.Bottom / Step * Step };
        var isTooSmall = shown.Width > room.Width || shown.Height > room.Height;
        if (isTooSmall || !hasDepths) Allocate(Room(shown.Width, width), Room(shown.Height, height), Engine.FrameBudget.Endless);
        var needsHalf = shown.Width * shown.Height * 2 >= room.Width * room.Height;
        if (needsHalf) lastNeeded = Environment.TickCount64;

        static int Room(int size, int most) => Math.Min(most, (size + Step - 1) / Step * Step);
    }

    public void Open(int width, int height) => Open(width, height, new(0, 0, width, height));

    /// <summary>Allocates the colour buffer in one call and the depth buffer in the next, because each can take a software renderer a whole frame.</summary>
    /// <returns>True if all memory was already allocated, or if there is no time limit.</returns>
    internal bool Allocate(int width, int height, Engine.FrameBudget budget)
    {
        if (width > room.Width || height > room.Height)
        {
            var size = (Math.Max(room.Width, width), Math.Max(room.Height, height));
            Free();
            room = size;
            fixed (uint* first = buffers) Gl.GenRenderbuffers(2, first);
            framebuffer = TextureTarget.NewFramebuffer();
            Attach(buffers[0], Gl.Rgba8, Gl.ColourAttachment);
            lastNeeded = Environment.TickCount64;
            if (!budget.IsEndless) return false;
        }
        if (hasDepths) return true;
        Gl.BindFramebuffer(Gl.FramebufferBoth, framebuffer);
        Attach(buffers[1], Gl.Depth24, Gl.DepthAttachment);
        TextureTarget.Check(room.Width, room.Height);
        hasDepths = true;
        return budget.IsEndless;
    }

    /// <summary>Whether the allocated memory has exactly the size of this view.</summary>
    internal bool Suits(int width, int height) => hasDepths && room == (width, height);

    /// <summary>Frees the memory if less than half of it was needed during this many milliseconds.</summary>
    public void FreeUnused(int after)
    {
        if (room != default && Environment.TickCount64 - lastNeeded > after) Free();
    }

    /// <summary>Makes this the render target for everything that is drawn next.</summary>
    public void Begin()
    {
        Gl.BindFramebuffer(Gl.FramebufferBoth, framebuffer);
        Gl.Viewport(-shown.Left, -shown.Bottom, picture.Width, picture.Height);
        Gl.Enable(Gl.ScissorTest);
        Gl.Scissor(part.Left - shown.Left, part.Bottom - shown.Bottom, part.Width, part.Height);
    }

    /// <summary>Limits clearing, drawing and copying to this part until the next call.</summary>
    public void LimitTo(PixelRect to)
    {
        part = to;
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
    public void CopyTo(TextureTarget finished) => Copy(part, finished.Framebuffer, 0, 0, Gl.ColourBit);

    /// <summary>Copies colours and depths to another render target, where moving objects are then drawn in front of the still ones.</summary>
    public void CopyTo(MultisampledTarget other) => Copy(other.part, other.framebuffer, other.shown.Left, other.shown.Bottom, Gl.ColourBit | Gl.DepthBit);

    public void Dispose()
    {
        Free();
        GC.SuppressFinalize(this);
    }

    ~MultisampledTarget() => Free();

    /// <summary>Copies a part of the view to another render target.</summary>
    /// <param name="left">Left edge, within the view, of the part that the other render target holds. <paramref name="bottom"/> is its lower edge.</param>
    /// <param name="values">What to copy: colours, depths or both.</param>
    void Copy(PixelRect what, uint target, int left, int bottom, uint values)
    {
        Gl.BindFramebuffer(Gl.ReadFramebuffer, framebuffer);
        Gl.BindFramebuffer(Gl.DrawFramebuffer, target);
        Gl.Disable(Gl.ScissorTest);
        Gl.BlitFramebuffer(what.Left - shown.Left, what.Bottom - shown.Bottom, what.Right - shown.Left, what.Top - shown.Bottom,
            what.Left - left, what.Bottom - bottom, what.Right - left, what.Top - bottom, values, Gl.Nearest);
        Gl.BindFramebuffer(Gl.FramebufferBoth, 0);
    }

    void Free()
    {
        if (room == default) return;
        room = default;
        hasDepths = false;
        foreach (var buffer in buffers) GpuDeletionQueue.Add(GpuObjectKind.Renderbuffer, buffer);
        GpuDeletionQueue.Add(GpuObjectKind.Framebuffer, framebuffer);
    }

    void Attach(uint buffer, uint format, uint slot)
    {
        var count = Math.Min(samplesPerPoint, Gl.Integer(Gl.MaxSamples));
        Gl.BindRenderbuffer(Gl.Renderbuffer, buffer);
        Gl.RenderbufferStorageMultisample(Gl.Renderbuffer, count, format, room.Width, room.Height);
        Gl.FramebufferRenderbuffer(Gl.FramebufferBoth, slot, Gl.Renderbuffer, buffer);
    }
}
