namespace Vexillora.Server;

/// <summary>
/// Runs an action once, at a given date (for durations, see <see cref="Realm.CreateTimer"/>). If the clock is set back, the action runs within a
/// minute, so it must check itself what is due.
/// </summary>
sealed class Alarm : IDisposable
{
    /// <summary>Longest time between two checks of the date. A single timer wouldn't notice that the computer's clock has been changed.</summary>
    static readonly TimeSpan CheckInterval = TimeSpan.FromMinutes(1);

    readonly Realm realm;
    readonly Action work;
    readonly ITimer timer;

    /// <summary>Date (Unix time in seconds) at which the action runs; null for none.</summary>
    long? dueDate;

    /// <summary>Date (Unix time in seconds) of the last check. If it is in the future, the clock has been set back.</summary>
    long lastCheck;

    public Alarm(Realm realm, Action work)
    {
        (this.realm, this.work) = (realm, work);
        timer = realm.CreateTimer(Check);
        realm.Time.Moved += Check;
    }

    public bool IsSet => dueDate is not null;

    /// <summary>Sets the date (Unix time in seconds) at which the action runs; null switches the alarm off.</summary>
    public void Set(long? date)
    {
        (dueDate, lastCheck) = (date, realm.Calendar.Now);
        var wait = dueDate is { } due ? TimeSpan.FromSeconds(Math.Max(0, due - realm.Calendar.Now)) : Timeout.InfiniteTimeSpan;
        timer.Change(wait > CheckInterval ? CheckInterval : wait, Timeout.InfiniteTimeSpan);
    }

    void Check()
    {
        // After the clock was set back, the action must set the alarm again, because it may have calculated the date from the wrong clock.
        var isSetBack = realm.Calendar.Now < lastCheck;
        if (dueDate is null || (dueDate > realm.Calendar.Now && !isSetBack))
        {
            Set(dueDate);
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
