using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>Pool of render targets for reuse when one screen replaces another, because the memory of new ones would first have to be cleared.</summary>
sealed class RenderTargetPool(int samplesPerPoint) : IDisposable
{
    readonly List<(MultisampledTarget Canvas, long Since)> free = [];

    public MultisampledTarget Take(int width, int height)
    {
        var fitting = free.FindIndex(one => one.Canvas.Suits(width, height));
        if (fitting < 0) return new(samplesPerPoint);
        var taken = free[fitting].Canvas;
        free.RemoveAt(fitting);
        return taken;
    }

    public void Return(MultisampledTarget canvas) => free.Add((canvas, Environment.TickCount64));

    /// <summary>Frees the render targets that have been unused for this many milliseconds.</summary>
    public void LetGo(int after) => free.RemoveAll(one =>
    {
        if (Environment.TickCount64 - one.Since <= after) return false;
        one.Canvas.Dispose();
        return true;
    });

    public void Dispose() => LetGo(-1);
}
