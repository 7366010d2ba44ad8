namespace Vexillora.Engine;

/// <summary>
/// Game code on a node. Its life: Created, Shown, FirstFrame, Frame after Frame, Hidden, Destroyed. Created and FirstFrame
/// come once, Shown and Hidden each time. Hidden ones get no frames, but their timed calls and tweens run on.
/// </summary>
public abstract class Component
{
    bool created, shown, started;

    public Node Node { get; internal set; } = null!;
    public World World => Node.World ?? World.Current;

    /// <summary>Gone for good, by itself or with its node.</summary>
    public bool Gone { get; private set; }

    /// <summary>Shown together with its node.</summary>
    public bool IsShown => shown;

    protected virtual void Created() { }
    protected virtual void Shown() { }
    protected virtual void FirstFrame() { }
    protected virtual void Frame() { }
    protected virtual void Hidden() { }
    protected virtual void Destroyed() { }

    /// <summary>Runs on a fresh copy: drop what belongs to the original alone, such as handlers.</summary>
    protected virtual void Copied() { }

    /// <summary>Calls the method of that name after a while, at the earliest in the next frame.</summary>
    public void CallLater(string method, double seconds) => World.Calls.Add(this, method, seconds, 0);

    public void CallEvery(string method, double first, double interval) => World.Calls.Add(this, method, first, Math.Max(interval, 1e-3));
    public void CancelCall(string method) => World.Calls.Cancel(this, method);
    public void CancelCalls() => World.Calls.Cancel(this, null);
    public bool IsCallPending(string method) => World.Calls.Pending(this, method);

    /// <summary>Takes the component off its node.</summary>
    public void Remove()
    {
        if (Gone) return;
        if (shown) Follow(false);
        Leave();
        Node.Detach(this);
    }

    /// <summary>Most components have no work in each frame; those that have are called.</summary>
    internal bool HasFrames => FrameKinds.GetOrAdd(GetType(), static type =>
        type.GetMethod(nameof(Frame), System.Reflection.BindingFlags.Instance | System.Reflection.BindingFlags.NonPublic)!.DeclaringType != typeof(Component));

    static readonly System.Collections.Concurrent.ConcurrentDictionary<Type, bool> FrameKinds = new();

    internal Component Clone(Node node)
    {
        var copy = (Component)MemberwiseClone();
        copy.Node = node;
        copy.created = copy.shown = copy.started = false;
        copy.Copied();
        return copy;
    }

    internal void Create()
    {
        if (created || Gone) return;
        created = true;
        World.Register(this);
        Guard(Created);
    }

    internal void Follow(bool on)
    {
        if (on) Create();
        if (shown == on || Gone) return;
        shown = on;
        Guard(on ? Shown : Hidden);
    }

    internal void Leave()
    {
        if (Gone) return;
        Gone = true;
        if (!created) return;
        Guard(Destroyed);
        World.Unregister(this);
    }

    internal void Start()
    {
        if (started) return;
        started = true;
        Guard(FirstFrame);
    }

    internal void Step()
    {
        if (shown && started) Guard(Frame);
    }

    /// <summary>One object's fault is written down and stops nobody else.</summary>
    void Guard(Action action)
    {
        try
        {
            action();
        }
        catch (Exception e)
        {
            World.Report(e, $"{GetType().Name}.{action.Method.Name} on '{Node.Path}'");
        }
    }
}
