namespace Vexillora.Client.Map;

/// <summary>Writes the name of its node to the log when the node is clicked.</summary>
public sealed class MapAreaClickHandler : Component
{
    protected override void Created() => Node.Get<TouchZone>()!.Tapped += () => Log.Trace(Node.Name);
}
