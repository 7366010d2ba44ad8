namespace Vexillora.Engine;

/// <summary>
/// Game code that is attached to a node. The engine calls Created, Shown, FirstFrame, Frame, Hidden and Destroyed, in this order. A hidden component
/// gets no frames, but its timed calls and tweens continue.
/// </summary>
public abstract class Component
{
    bool created, shown, started;

    public Node Node { get; internal set; } = null!;
    public World World => Node.World ?? World.Current;

    /// <summary>Whether the component was removed, or destroyed with its node.</summary>
    public bool IsDestroyed { get; private set; }

    /// <summary>Whether the component is shown, which means that its node is active.</summary>
    public bool IsShown => shown;

    /// <summary>Runs once, before the component is first shown.</summary>
    protected virtual void Created() { }
    /// <summary>Runs each time the node becomes active.</summary>
    protected virtual void Shown() { }
    /// <summary>
    /// Runs after <see cref="Shown"/> if the component was hidden for a while. It can then catch up on broadcasts, which only reach shown components.
    /// </summary>
    protected virtual void ShownAgain() { }
    /// <summary>Runs once, at the start of the first frame in which the component is shown.</summary>
    protected virtual void FirstFrame() { }
    /// <summary>Runs in each frame while the component is shown.</summary>
    protected virtual void Frame() { }
    /// <summary>Runs each time the node stops being active.</summary>
    protected virtual void Hidden() { }

    /// <summary>Runs once, when the component is removed or its node is destroyed, but only if <see cref="Created"/> has run.</summary>
    protected virtual void Destroyed() { }

    /// <summary>Runs on a new copy of the component, to drop what belongs only to the original, such as event handlers.</summary>
    protected virtual void Copied() { }

    /// <summary>Calls the method with this name after a delay, at the earliest in the next frame.</summary>
    public void CallLater(string method, double seconds) => World.Calls.Add(this, method, seconds, 0);

    /// <summary>Calls the method with this name repeatedly: after a first delay, then at an interval, both in seconds.</summary>
    public void CallEvery(string method, double first, double interval) => World.Calls.Add(this, method, first, Math.Max(interval, 1e-3));
    public void CancelCall(string method) => World.Calls.Cancel(this, method);

    /// <summary>Cancels all delayed and repeated calls of the component's methods.</summary>
    public void CancelCalls() => World.Calls.Cancel(this, null);

    public bool IsCallPending(string method) => World.Calls.IsPending(this, method);

    /// <summary>Hides and destroys the component, and removes it from its node.</summary>
    public void Remove()
    {
        if (IsDestroyed) return;
        if (shown) SetShown(false);
        MarkDestroyed();
        Node.Detach(this);
    }

    /// <summary>Whether the class overrides <see cref="Frame"/>. Only such components are called in each frame.</summary>
    internal bool HasFrames => TypesWithFrames.GetOrAdd(GetType(), static type =>
        type.GetMethod(nameof(Frame), System.Reflection.BindingFlags.Instance | System.Reflection.BindingFlags.NonPublic)!.DeclaringType != typeof(Component));

    /// <summary>By component class: whether it overrides <see cref="Frame"/>.</summary>
    static readonly System.Collections.Concurrent.ConcurrentDictionary<Type, bool> TypesWithFrames = new();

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
        if (created || IsDestroyed) return;
        created = true;
        World.Register(this);
        RunGuarded(Created);
    }

    internal void SetShown(bool on)
    {
        if (on) Create();
        if (shown == on || IsDestroyed) return;
        shown = on;
        RunGuarded(on ? Shown : Hidden);
        if (on && started) RunGuarded(ShownAgain);
    }

    internal void MarkDestroyed()
    {
        if (IsDestroyed) return;
        IsDestroyed = true;
        if (!created) return;
        RunGuarded(Destroyed);
        World.Unregister(this);
    }

    internal void Start()
    {
        if (started) return;
        started = true;
        RunGuarded(FirstFrame);
    }

    internal void Step()
    {
        if (shown && started) RunGuarded(Frame);
    }

    /// <summary>Runs an action and reports its exceptions, so that one faulty component doesn't stop the others.</summary>
    void RunGuarded(Action action)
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
