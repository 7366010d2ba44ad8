using System.Numerics;

namespace Vexillora.Engine.Graphics;

/// <summary>Part of a picture in points, counted from its lower left corner.</summary>
public readonly record struct PicturePart(int Left, int Bottom, int Right, int Top)
{
    public int Width => Right - Left;
    public int Height => Top - Bottom;
}

/// <summary>
/// Where pictures come about, with depths and several samples in each point: not every driver smooths the window itself. It
/// has room for the part that is drawn, not for the whole picture, and many pictures can share it one after the other.
/// </summary>
public sealed unsafe class GpuCanvas(int samplesPerPoint = 4) : IDisposable
{
    /// <summary>
    /// Parts begin and grow in such steps. A thing that comes nearer would need new memory in each picture, and at another place
    /// of the canvas the card rounds a little differently: edges would twinkle.
    /// </summary>
    const int Step = 64;

    readonly uint[] buffers = new uint[2];
    uint framebuffer;
    (int Width, int Height) picture, room;
    PicturePart shown, part;
    long lastNeeded;
    bool hasDepths;

    /// <summary>A new picture, or the next part of one. What was drawn before is lost.</summary>
    public void Open(int width, int height, PicturePart area)
    {
        (picture, part) = ((width, height), area);
        shown = area with { Left = area.Left / Step * Step, Bottom = area.Bottom / Step * Step };
        if (shown.Width > room.Width || shown.Height > room.Height || !hasDepths) MakeRoom(Room(shown.Width, width), Room(shown.Height, height), Engine.Step.Endless);
        if (shown.Width * shown.Height * 2 >= room.Width * room.Height) lastNeeded = Environment.TickCount64;

        static int Room(int size, int most) => Math.Min(most, (size + Step - 1) / Step * Step);
    }

    public void Open(int width, int height) => Open(width, height, new(0, 0, width, height));

    /// <summary>
    /// Finds memory for a part of that size, first for the colours and then for the depths. Drivers that draw with the processor
    /// clear it, which takes a frame for each.
    /// </summary>
    /// <returns>Whether there has been enough already, or there must be.</returns>
    internal bool MakeRoom(int width, int height, Engine.Step step)
    {
        if (width > room.Width || height > room.Height)
        {
            var size = (Math.Max(room.Width, width), Math.Max(room.Height, height));
            Free();
            room = size;
            fixed (uint* first = buffers) Gl.GenRenderbuffers(2, first);
            framebuffer = GpuPicture.NewFramebuffer();
            Attach(buffers[0], Gl.Rgba8, Gl.ColourAttachment);
            lastNeeded = Environment.TickCount64;
            if (!step.IsEndless) return false;
        }
        if (hasDepths) return true;
        Gl.BindFramebuffer(Gl.FramebufferBoth, framebuffer);
        Attach(buffers[1], Gl.Depth24, Gl.DepthAttachment);
        GpuPicture.Check(room.Width, room.Height);
        hasDepths = true;
        return step.IsEndless;
    }

    /// <summary>It has the memory for a whole picture of that size, and not more.</summary>
    internal bool Suits(int width, int height) => hasDepths && room == (width, height);

    /// <summary>Gives its memory back when no picture has needed most of it for so many milliseconds.</summary>
    public void LetGo(int after)
    {
        if (room != default && Environment.TickCount64 - lastNeeded > after) Free();
    }

    /// <summary>Everything drawn from now on lands here.</summary>
    public void Begin()
    {
        Gl.BindFramebuffer(Gl.FramebufferBoth, framebuffer);
        Gl.Viewport(-shown.Left, -shown.Bottom, picture.Width, picture.Height);
        Gl.Enable(Gl.ScissorTest);
        Gl.Scissor(part.Left - shown.Left, part.Bottom - shown.Bottom, part.Width, part.Height);
    }

    /// <summary>Clearing, drawing and copying reach only this part until another one is named.</summary>
    public void Only(PicturePart to)
    {
        part = to;
        Begin();
    }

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

    /// <summary>Finishes what was drawn: one colour for each point.</summary>
    public void CopyTo(GpuPicture finished) => Copy(part, finished.Framebuffer, 0, 0, Gl.ColourBit);

    /// <summary>Lays the part that is open on the other one into it with its depths, for things that move before a still place.</summary>
    public void CopyTo(GpuCanvas other) => Copy(other.part, other.framebuffer, other.shown.Left, other.shown.Bottom, Gl.ColourBit | Gl.DepthBit);

    public void Dispose()
    {
        Free();
        GC.SuppressFinalize(this);
    }

    ~GpuCanvas() => Free();

    /// <param name="left">Where the target begins in the picture.</param>
    void Copy(PicturePart what, uint target, int left, int bottom, uint values)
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
        (room, hasDepths) = (default, false);
        foreach (var buffer in buffers) GpuWaste.Add(GpuThing.Renderbuffer, buffer);
        GpuWaste.Add(GpuThing.Framebuffer, framebuffer);
    }

    void Attach(uint buffer, uint format, uint slot)
    {
        var count = Math.Min(samplesPerPoint, Gl.Integer(Gl.MaxSamples));
        Gl.BindRenderbuffer(Gl.Renderbuffer, buffer);
        Gl.RenderbufferStorageMultisample(Gl.Renderbuffer, count, format, room.Width, room.Height);
        Gl.FramebufferRenderbuffer(Gl.FramebufferBoth, slot, Gl.Renderbuffer, buffer);
    }
}
