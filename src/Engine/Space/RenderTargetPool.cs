using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>Pool of render targets for reuse when one screen replaces another, because the memory of new ones would first have to be cleared.</summary>
sealed class RenderTargetPool(int samplesPerPixel) : IDisposable
{
    readonly List<(MultisampledTarget Target, long ReturnedAt)> free = [];

    public MultisampledTarget Take(int width, int height)
    {
        var fitting = free.FindIndex(entry => entry.Target.HasSize(width, height));
        if (fitting < 0) return new(samplesPerPixel);
        var taken = free[fitting].Target;
        free.RemoveAt(fitting);
        return taken;
    }

    public void Return(MultisampledTarget target) => free.Add((target, Environment.TickCount64));

    /// <summary>Frees the render targets that have been unused for this many milliseconds.</summary>
    public void FreeUnused(int milliseconds) => free.RemoveAll(entry =>
    {
        if (Environment.TickCount64 - entry.ReturnedAt <= milliseconds) return false;
        entry.Target.Dispose();
        return true;
    });

    public void Dispose() => FreeUnused(-1); // -1 frees all, even those returned in this millisecond
}
