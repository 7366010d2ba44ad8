namespace Vexillora.Engine;

/// <summary>
/// Slows down endless decorative animations, such as idle figures, at the lowest quality: they move only six times a second, and pause after 30
/// seconds without input.
/// </summary>
public struct Breath
{
    const double Pace = 6, Patience = 30;

    long beat;
    float owed;

    /// <summary>Returns the seconds by which the animation must advance now; 0 if it stays as it is.</summary>
    public float Take(World world, float seconds)
    {
        if (Quality.Current.MovesByItself) return seconds;
        owed = MathF.Min(owed + seconds, .25f); // after a pause, the animation continues where it stopped
        var now = (long)(world.Time * Pace);
        if (now == beat || world.Time - world.Touched > Patience) return 0;
        beat = now;
        var due = owed;
        owed = 0;
        return due;
    }
}
