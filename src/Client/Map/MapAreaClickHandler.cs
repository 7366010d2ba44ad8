namespace Vexillora.Client.Map;

/// <summary>Writes into the log what was tapped.</summary>
public sealed class MapAreaClickHandler : Component
{
    protected override void Created() => Node.Get<TouchZone>()!.Tapped += () => Log.Trace(Node.Name);
}
