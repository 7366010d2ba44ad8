namespace Vexillora.Server.Net;

/// <summary>
/// Limits how much of the server's time one connection uses, because the server does one thing at a time. A busy client lets the others go
/// first, and is paused while somebody is online who asks for much less. Constant chatting is slowed down, too, because everybody receives
/// it.
/// </summary>
sealed class RateLimiter(TimeProvider time)
{
    /// <summary>Cost of reading any message, in seconds.</summary>
    const double Reading = 0.0001;

    /// <summary>From this many seconds of work on, a client lets the others go first.</summary>
    const double Much = 0.05;
    const double LongestDelay = 2;
    static readonly TimeSpan CheckInterval = TimeSpan.FromMilliseconds(10);

    /// <summary>Seconds of the server's time that the client has used. A command takes a thousandth, so nobody who plays comes near the limit.</summary>
    readonly LeakyBucket work = new(time, Free: 0.1, LeakPerSecond: 0.05, Most: 1);

    /// <summary>Number of chat messages that the client has sent lately.</summary>
    readonly LeakyBucket words = new(time, Free: 10, LeakPerSecond: 1, Most: 15);

    public bool IsBusy => work.Used > Much;

    /// <summary>Whether a client is online that would have to wait for this one.</summary>
    public bool MustWait { get; set; }

    long? looked;

    /// <summary>
    /// Finds out whether a client is online that asks for much less. The result is kept for a moment, so that a busy client doesn't cause
    /// this search each time.
    /// </summary>
    public void CheckOthers(IEnumerable<RateLimiter> others)
    {
        var now = time.GetTimestamp();
        if (looked is { } last && time.GetElapsedTime(last, now) < CheckInterval) return;
        var half = work.At(now) / 2;
        (looked, MustWait) = (now, others.Any(other => other.work.At(now) < half));
    }

    /// <summary>Adds the time that some messages took. The median of the last three times counts, because a single slow one may be the machine's fault.</summary>
    public void Use(TimeSpan took, int messages = 1)
    {
        var seconds = took.TotalSeconds / messages;
        var middle = Math.Max(Math.Min(seconds, before.Last), Math.Min(Math.Max(seconds, before.Last), before.Other));
        before = (seconds, before.Last);
        work.Add((middle + Reading) * messages);
    }

    (double Last, double Other) before;

    public void CountChatMessage() => words.Add(1);

    /// <summary>How long the server now waits before it reads from the connection again.</summary>
    public TimeSpan Delay => TimeSpan.FromSeconds(Math.Min(LongestDelay, Math.Max(MustWait ? work.Delay : 0, words.Delay)));

    /// <summary>A leaky bucket: one amount is free, then another amount per second. Anything above the maximum is forgotten.</summary>
    sealed record LeakyBucket(TimeProvider Time, double Free, double LeakPerSecond, double Most)
    {
        long last = Time.GetTimestamp();
        double used;

        public double Used => used == 0 ? 0 : At(Time.GetTimestamp());

        public double At(long now) => Math.Max(0, used - Time.GetElapsedTime(last, now).TotalSeconds * LeakPerSecond);

        public double Delay => Math.Max(0, Used - Free) / LeakPerSecond;

        public void Add(double more)
        {
            var now = Time.GetTimestamp();
            (used, last) = (Math.Min(At(now) + more, Most), now);
        }
    }
}
