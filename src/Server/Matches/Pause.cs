using System.Runtime.CompilerServices;

namespace Vexillora.Server.Matches;

/// <summary>
/// An awaitable that lets a match be written as one asynchronous method, without threads or timers. The method stops at "await" until
/// <see cref="Continue"/> is called, and continues inside that call.
/// </summary>
public sealed class Pause : INotifyCompletion
{
    Action? continuation;

    public Pause GetAwaiter() => this;

    /// <summary>Always false, so that "await" really stops the method.</summary>
    public bool IsCompleted => false;
    public void OnCompleted(Action next) => continuation = next;
    public void GetResult() { }

    public void Continue()
    {
        var next = continuation;
        continuation = null;
        RunToNextPause(next!);
    }

    /// <summary>Runs a match's code until it awaits the next <see cref="Pause"/>.</summary>
    public static void RunToNextPause(Action step)
    {
        var context = SynchronizationContext.Current;
        // A synchronization context could continue the match on another thread.
        SynchronizationContext.SetSynchronizationContext(null);
        try
        {
            step();
        }
        finally
        {
            SynchronizationContext.SetSynchronizationContext(context);
        }
    }
}
