namespace Vexillora.Server;

/// <summary>
/// Runs an action once, at a given date. It also runs if the server's clock is moved past that date; for durations, use <see
/// cref="Realm.Timer"/>.
/// </summary>
sealed class Alarm : IDisposable
{
    /// <summary>Interval at which the date is checked, because people may change their computer's clock.</summary>
    static readonly TimeSpan CheckInterval = TimeSpan.FromMinutes(1);

    readonly Realm realm;
    readonly Action work;
    readonly ITimer timer;
    long? moment;

    public Alarm(Realm realm, Action work)
    {
        (this.realm, this.work) = (realm, work);
        timer = realm.Timer(Check);
        realm.Time.Moved += Check;
    }

    public bool IsSet => moment is not null;

    /// <summary>Sets the date (Unix time in seconds) at which the action runs; null switches the alarm off.</summary>
    public void Set(long? to)
    {
        moment = to;
        var wait = moment is { } at ? TimeSpan.FromSeconds(Math.Max(0, at - realm.Calendar.Now)) : Timeout.InfiniteTimeSpan;
        timer.Change(wait > CheckInterval ? CheckInterval : wait, Timeout.InfiniteTimeSpan);
    }

    void Check()
    {
        if (moment > realm.Calendar.Now || moment is null)
        {
            Set(moment);
            return;
        }
        Set(null);
        work();
    }

    public void Dispose()
    {
        realm.Time.Moved -= Check;
        timer.Dispose();
    }
}
