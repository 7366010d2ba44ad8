namespace Vexillora.Server.Net;

/// <summary>
/// What one line may ask of the server. One thing happens at a time, so whoever asks without end would keep everybody waiting:
/// he lets the others go first, and while somebody is here who asks for much less, he isn't listened to for most of the time.
/// Talk without a pause is slowed down, too, for all others have to hear it.
/// </summary>
sealed class Share(TimeProvider time)
{
    /// <summary>What it costs to take any message, in seconds.</summary>
    const double Reading = 0.0001;

    /// <summary>From so many seconds of work on he lets the others go first.</summary>
    const double Much = 0.05;
    const double LongestRest = 2;
    static readonly TimeSpan Glance = TimeSpan.FromMilliseconds(10);

    /// <summary>In seconds of the server's time. A command takes a thousandth, so nobody who plays comes near it.</summary>
    readonly Measure work = new(time, Free: 0.1, Part: 0.05, Most: 1);

    /// <summary>In messages to others.</summary>
    readonly Measure words = new(time, Free: 10, Part: 1, Most: 15);

    public bool IsBusy => work.Used > Much;

    /// <summary>Somebody is here who would wait for him.</summary>
    public bool MustWait { get; set; }

    long? looked;

    /// <summary>Finds out whether somebody is here who asks for much less. Who asks without end doesn't look at everybody each time.</summary>
    public void LookAround(IEnumerable<Share> others)
    {
        var now = time.GetTimestamp();
        if (looked is { } last && time.GetElapsedTime(last, now) < Glance) return;
        var half = work.At(now) / 2;
        (looked, MustWait) = (now, others.Any(other => other.work.At(now) < half));
    }

    /// <summary>Of the last three, the middle one counts: a single slow one may be the machine's fault.</summary>
    public void Use(TimeSpan took, int messages = 1)
    {
        var seconds = took.TotalSeconds / messages;
        var middle = Math.Max(Math.Min(seconds, before.Last), Math.Min(Math.Max(seconds, before.Last), before.Other));
        before = (seconds, before.Last);
        work.Add((middle + Reading) * messages);
    }

    (double Last, double Other) before;

    public void Speak() => words.Add(1);

    /// <summary>How long the line isn't listened to now.</summary>
    public TimeSpan Rest => TimeSpan.FromSeconds(Math.Min(LongestRest, Math.Max(MustWait ? work.Rest : 0, words.Rest)));

    /// <summary>Something of which so much is free, and then so much in a second. More than the most isn't remembered.</summary>
    sealed record Measure(TimeProvider Time, double Free, double Part, double Most)
    {
        long last = Time.GetTimestamp();
        double used;

        public double Used => used == 0 ? 0 : At(Time.GetTimestamp());

        public double At(long now) => Math.Max(0, used - Time.GetElapsedTime(last, now).TotalSeconds * Part);

        public double Rest => Math.Max(0, Used - Free) / Part;

        public void Add(double more)
        {
            var now = Time.GetTimestamp();
            (used, last) = (Math.Min(At(now) + more, Most), now);
        }
    }
}
