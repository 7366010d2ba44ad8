namespace Vexillora.Client.Core;

/// <summary>Calls <see cref="Then"/> once the background task <see cref="Shapes"/> has finished, even if it failed.</summary>
sealed class Arrival : Component
{
    public required Task Shapes { get; init; }
    public required Action Then { get; init; }

    protected override void Created() => Frame();

    protected override void Frame()
    {
        if (!Shapes.IsCompleted) return;
        Remove();
        if (Shapes.IsFaulted) Log.Error($"shaping {Node.Name}", Shapes.Exception);
        Then();
    }
}
