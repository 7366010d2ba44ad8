namespace Vexillora.Server;

/// <summary>The server's clock, whose date can be changed for tests. Timers and measured durations, such as the phases of a match, aren't affected.</summary>
sealed class ServerClock(TimeProvider real) : TimeProvider
{
    /// <summary>Difference between the date set for tests and the real date, in ticks; 0 if none is set.</summary>
    long ahead;

    /// <summary>Raised when a test has set another date. Handlers run inside <see cref="Realm.Run"/>.</summary>
    public event Action? Moved;

    public override DateTimeOffset GetUtcNow() => real.GetUtcNow().AddTicks(Interlocked.Read(ref ahead));
    public override long GetTimestamp() => real.GetTimestamp();
    public override long TimestampFrequency => real.TimestampFrequency;
    public override TimeZoneInfo LocalTimeZone => real.LocalTimeZone;
    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period) =>
        real.CreateTimer(callback, state, dueTime, period);

    /// <summary>Sets the date for tests; null returns to the real date.</summary>
    public void MoveTo(DateTimeOffset? moment)
    {
        Interlocked.Exchange(ref ahead, moment is { } date ? (date - real.GetUtcNow()).Ticks : 0);
        Moved?.Invoke();
    }
}
