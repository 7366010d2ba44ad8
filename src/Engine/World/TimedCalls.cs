namespace Vexillora.Engine;

/// <summary>Calls methods of components by name after a delay, once or repeatedly. The calls end when the component is destroyed.</summary>
sealed class TimedCalls(World world)
{
    sealed record Call(Component On, string Method, Action Run, double Interval)
    {
        public double Due;
        public long AddedIn;
        public bool Off;
    }

    readonly List<Call> calls = [];

    public void Add(Component on, string method, double seconds, double interval)
    {
        if (on.IsDestroyed) return;
        var run = CallTable.Bind(on, method, null) ?? throw new MissingMethodException($"{on.GetType().Name} has no method '{method}'");
        calls.Add(new Call(on, method, run, interval) { Due = world.Time + Math.Max(0, seconds), AddedIn = world.FrameNumber });
    }

    public void Cancel(Component on, string? method)
    {
        foreach (var call in calls)
            if (ReferenceEquals(call.On, on) && (method is null || call.Method == method)) call.Off = true;
    }

    public bool Pending(Component on, string method) => calls.Any(c => !c.Off && ReferenceEquals(c.On, on) && c.Method == method);

    /// <summary>Runs the calls that are due, the earliest first. Calls that are added meanwhile wait for the next frame.</summary>
    public void Step()
    {
        if (calls.Count == 0) return;
        calls.RemoveAll(c => c.Off || c.On.IsDestroyed);
        // The tolerance allows for rounding errors in the sum of frame times.
        var due = calls.Where(c => c.AddedIn < world.FrameNumber && c.Due <= world.Time + 1e-6).OrderBy(c => c.Due).ToList();
        foreach (var call in due)
        {
            if (call.Off || call.On.IsDestroyed) continue;
            if (call.Interval == 0) call.Off = true;
            else
            {
                call.Due += call.Interval;
                if (call.Due < world.Time) call.Due = world.Time + call.Interval; // calls missed during a long frame are dropped
            }
            try
            {
                call.Run();
            }
            catch (Exception e)
            {
                World.Report(e, $"{call.On.GetType().Name}.{call.Method} (timed) on '{call.On.Node.Path}'");
            }
        }
    }
}
