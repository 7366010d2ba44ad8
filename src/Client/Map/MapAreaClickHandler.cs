namespace Vexillora.Client.Map;

/// <summary>Logs the name of its node when it is clicked.</summary>
public sealed class MapAreaClickHandler : Component
{
    protected override void Created() => Node.Get<TouchZone>()!.Tapped += () => Log.Trace(Node.Name);
}
