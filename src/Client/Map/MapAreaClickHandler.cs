namespace Vexillora.Client.Map;

/// <summary>
/// Logs the name of its node when the node is clicked, for debugging. <see cref="MapAreaElement"/> handles the clicks on map areas.
/// </summary>
public sealed class MapAreaClickHandler : Component
{
    protected override void Created() => Node.Get<TouchZone>()!.Tapped += () => Log.Trace(Node.Name);
}
