using System.Diagnostics;

namespace Vexillora.Engine;

/// <summary>The time that drawing may take before the player would feel it.</summary>
/// <param name="Milliseconds">Infinite for pictures that are wanted at once.</param>
readonly record struct Step(double Milliseconds)
{
    public static readonly Step Endless = new(double.PositiveInfinity);

    readonly long began = Stopwatch.GetTimestamp();

    public bool IsEndless => double.IsInfinity(Milliseconds);
    public bool IsOver => !IsEndless && Stopwatch.GetElapsedTime(began).TotalMilliseconds > Milliseconds;
}
