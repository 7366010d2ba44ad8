namespace Vexillora.Server;

/// <summary>
/// Runs an action once, at a given date. It also runs if the clock is set past that date or back, so it must check itself what is due. For
/// durations, use <see cref="Realm.Timer"/>.
/// </summary>
sealed class Alarm : IDisposable
{
    /// <summary>Interval at which the date is checked, because people may change their computer's clock.</summary>
    static readonly TimeSpan CheckInterval = TimeSpan.FromMinutes(1);

    readonly Realm realm;
    readonly Action work;
    readonly ITimer timer;
    long? moment;

    /// <summary>Date (Unix time in seconds) of the last check. If it is in the future, the clock has been set back.</summary>
    long lastCheck;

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
        (moment, lastCheck) = (to, realm.Calendar.Now);
        var wait = moment is { } at ? TimeSpan.FromSeconds(Math.Max(0, at - realm.Calendar.Now)) : Timeout.InfiniteTimeSpan;
        timer.Change(wait > CheckInterval ? CheckInterval : wait, Timeout.InfiniteTimeSpan);
    }

    void Check()
    {
        // After the clock was set back, the action must set the alarm again, because it may have calculated the date from the wrong clock.
        var isSetBack = realm.Calendar.Now < lastCheck;
        if (moment is null || (moment > realm.Calendar.Now && !isSetBack))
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
