namespace Vexillora.Engine;

/// <summary>Calls methods of components by name after a delay, once or repeatedly. The calls end when the component is destroyed.</summary>
sealed class TimedCalls(World world)
{
    sealed record Call(Component Target, string Method, Action Run, double Interval)
    {
        /// <summary>Time of the next call, in seconds on the scale of <see cref="World.Time"/>.</summary>
        public double Due;

        public long AddedInFrame;
        public bool IsCancelled;
    }

    readonly List<Call> calls = [];

    /// <summary>
    /// Calls a component's method after the given seconds, then again at each interval (also in seconds). An interval of 0 means only one call.
    /// </summary>
    public void Add(Component component, string method, double seconds, double interval)
    {
        if (component.IsDestroyed) return;
        var run = CallTable.Bind(component, method, null) ?? throw new MissingMethodException($"{component.GetType().Name} has no method '{method}'");
        calls.Add(new Call(component, method, run, interval) { Due = world.Time + Math.Max(0, seconds), AddedInFrame = world.FrameNumber });
    }

    public void Cancel(Component component, string? method)
    {
        foreach (var call in calls)
            if (ReferenceEquals(call.Target, component) && (method is null || call.Method == method)) call.IsCancelled = true;
    }

    public bool IsPending(Component component, string method) => calls.Any(c => !c.IsCancelled && ReferenceEquals(c.Target, component) && c.Method == method);

    /// <summary>Runs the calls that are due, the earliest first. Calls that are added meanwhile wait for the next frame.</summary>
    public void Step()
    {
        if (calls.Count == 0) return;
        calls.RemoveAll(c => c.IsCancelled || c.Target.IsDestroyed);
        // The tolerance allows for rounding errors in the sum of frame times.
        var due = calls.Where(c => c.AddedInFrame < world.FrameNumber && c.Due <= world.Time + 1e-6).OrderBy(c => c.Due).ToList();
        foreach (var call in due)
        {
            if (call.IsCancelled || call.Target.IsDestroyed) continue;
            if (call.Interval == 0) call.IsCancelled = true;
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
                World.Report(e, $"{call.Target.GetType().Name}.{call.Method} (timed) on '{call.Target.Node.Path}'");
            }
        }
    }
}
