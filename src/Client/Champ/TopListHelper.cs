namespace Vexillora.Client.Champ;

/// <summary>Where the player stands among all others.</summary>
public static class TopListHelper
{
    public static void OnTopListData(JsonValue message) => Main.BroadcastToAll("OnTopListDataReady");
}
