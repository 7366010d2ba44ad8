using System.Runtime.CompilerServices;

namespace Vexillora.Server.Matches;

/// <summary>
/// Lets the story of a match be written as it is told: "await" waits here until the phase on the screens is over,
/// without a thread or a timer. Whoever keeps the clock calls <see cref="End"/>, and the story goes on inside that call.
/// </summary>
public sealed class Pause : INotifyCompletion
{
    Action? story;

    public Pause GetAwaiter() => this;
    public bool IsCompleted => false;
    public void OnCompleted(Action continuation) => story = continuation;
    public void GetResult() { }

    public void End()
    {
        var next = story;
        story = null;
        Undisturbed(next!);
    }

    /// <summary>Runs a piece of the story to its next pause, here and now: no caller's context may send it elsewhere.</summary>
    public static void Undisturbed(Action piece)
    {
        var context = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(null);
        try
        {
            piece();
        }
        finally
        {
            SynchronizationContext.SetSynchronizationContext(context);
        }
    }
}
