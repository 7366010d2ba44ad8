namespace Vexillora.Server;

/// <summary>Lets something happen at a moment of the calendar, also when the clock is put there. For a length of time take a timer.</summary>
sealed class Alarm : IDisposable
{
    /// <summary>People move the clocks of their machines, so it looks now and then.</summary>
    static readonly TimeSpan Glance = TimeSpan.FromMinutes(1);

    readonly Realm realm;
    readonly Action work;
    readonly ITimer timer;
    long? moment;

    public Alarm(Realm realm, Action work)
    {
        (this.realm, this.work) = (realm, work);
        timer = realm.Timer(Look);
        realm.Time.Moved += Look;
    }

    public bool IsSet => moment is not null;

    /// <summary>Sets it to a moment in seconds since 1970; null switches it off. It rings once.</summary>
    public void Set(long? to)
    {
        moment = to;
        var wait = moment is { } at ? TimeSpan.FromSeconds(Math.Max(0, at - realm.Calendar.Now)) : Timeout.InfiniteTimeSpan;
        timer.Change(wait > Glance ? Glance : wait, Timeout.InfiniteTimeSpan);
    }

    void Look()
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
        realm.Time.Moved -= Look;
        timer.Dispose();
    }
}
