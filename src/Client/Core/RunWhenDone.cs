namespace Vexillora.Client.Core;

/// <summary>Calls <see cref="Then"/> once the background task <see cref="Task"/> has finished, even if it failed.</summary>
sealed class RunWhenDone : Component
{
    public required Task Task { get; init; }
    public required Action Then { get; init; }

    protected override void Created() => Frame();

    protected override void Frame()
    {
        if (!Task.IsCompleted) return;
        Remove();
        if (Task.IsFaulted) Log.Error($"A background task of \"{Node.Name}\" failed.", Task.Exception);
        Then();
    }
}
