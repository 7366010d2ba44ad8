namespace Vexillora.Engine;

/// <summary>
/// Slows down endless decorative animations, such as idle figures, at the lowest quality: they move only six times a second, and pause after 30
/// seconds without input.
/// </summary>
public struct IdleThrottle
{
    const double StepsPerSecond = 6, PauseAfter = 30; // seconds without input

    long lastStep;
    float pendingSeconds;

    /// <summary>Returns by how many seconds the animation must advance now; 0 if it stays as it is.</summary>
    /// <param name="seconds">Seconds since the last call.</param>
    public float Apply(World world, float seconds)
    {
        if (Quality.Current.AnimatesDecoration) return seconds;
        pendingSeconds = MathF.Min(pendingSeconds + seconds, .25f); // after a pause, the animation continues where it stopped
        var step = (long)(world.Time * StepsPerSecond);
        if (step == lastStep || world.Time - world.LastInputTime > PauseAfter) return 0;
        lastStep = step;
        var due = pendingSeconds;
        pendingSeconds = 0;
        return due;
    }
}
