namespace Vexillora.Client.Core;

/// <summary>Does something once, as soon as what is shaped beside the main thread is finished.</summary>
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
