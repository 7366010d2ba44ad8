using System.Diagnostics;

namespace Vexillora.Engine;

/// <summary>Time limit for work within a frame, so that the player doesn't notice a delay. The time runs from the creation of this value.</summary>
/// <param name="Milliseconds">Infinite for work that must be finished at once.</param>
readonly record struct FrameBudget(double Milliseconds)
{
    public static readonly FrameBudget Endless = new(double.PositiveInfinity);

    readonly long startTime = Stopwatch.GetTimestamp();

    public bool IsEndless => double.IsInfinity(Milliseconds);
    public bool IsOver => !IsEndless && Stopwatch.GetElapsedTime(startTime).TotalMilliseconds > Milliseconds;
}
