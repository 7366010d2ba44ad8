using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>
/// Hands on the canvases of pictures that are gone: where a match follows the home screen, both need the same large memory, and
/// the system would clear it anew.
/// </summary>
sealed class Canvases(int samplesPerPoint) : IDisposable
{
    readonly List<(GpuCanvas Canvas, long Since)> free = [];

    public GpuCanvas Take(int width, int height)
    {
        var fitting = free.FindIndex(one => one.Canvas.Suits(width, height));
        if (fitting < 0) return new(samplesPerPoint);
        var taken = free[fitting].Canvas;
        free.RemoveAt(fitting);
        return taken;
    }

    public void Return(GpuCanvas canvas) => free.Add((canvas, Environment.TickCount64));

    /// <summary>Gives back what nobody has wanted for so many milliseconds.</summary>
    public void LetGo(int after) => free.RemoveAll(one =>
    {
        if (Environment.TickCount64 - one.Since <= after) return false;
        one.Canvas.Dispose();
        return true;
    });

    public void Dispose() => LetGo(-1);
}
