namespace Vexillora.Engine;

/// <summary>
/// The pace of what only breathes. Where the processor draws, it moves six times a second, all of it in the same picture, and
/// rests when nobody has touched anything for half a minute.
/// </summary>
public struct Breath
{
    const double Pace = 6, Patience = 30;

    long beat;
    float owed;

    /// <summary>By how many seconds it moves on now; 0 when it is to stay as it is.</summary>
    public float Take(World world, float seconds)
    {
        if (Quality.Current.MovesByItself) return seconds;
        owed = MathF.Min(owed + seconds, .25f); // who was at rest goes on from where he was
        var now = (long)(world.Time * Pace);
        if (now == beat || world.Time - world.Touched > Patience) return 0;
        beat = now;
        var due = owed;
        owed = 0;
        return due;
    }
}
