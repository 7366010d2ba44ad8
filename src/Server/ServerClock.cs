namespace Vexillora.Server;

/// <summary>The clock of a server. It can be put to another date; what is measured, such as a match's phases and timers, runs on as if nothing had happened.</summary>
sealed class ServerClock(TimeProvider real) : TimeProvider
{
    long ahead;

    /// <summary>The date is another one now. Comes inside <see cref="Realm.Do"/>.</summary>
    public event Action? Moved;

    public override DateTimeOffset GetUtcNow() => real.GetUtcNow().AddTicks(Interlocked.Read(ref ahead));
    public override long GetTimestamp() => real.GetTimestamp();
    public override long TimestampFrequency => real.TimestampFrequency;
    public override TimeZoneInfo LocalTimeZone => real.LocalTimeZone;
    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period) => real.CreateTimer(callback, state, dueTime, period);

    /// <summary>Jumps to a moment, or without one back to the real time.</summary>
    public void MoveTo(DateTimeOffset? moment)
    {
        Interlocked.Exchange(ref ahead, moment is { } date ? (date - real.GetUtcNow()).Ticks : 0);
        Moved?.Invoke();
    }
}
