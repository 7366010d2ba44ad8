namespace Vexillora.Client.Net;

/// <summary>The notice that the server is taking its time, shown while a move waits for its answer.</summary>
public partial class ConnectionManager
{
    /// <summary>Milliseconds that an answer may take before the notice appears.</summary>
    public static int connActionTreshold = 1000;

    /// <summary>The notice, which lies over all screens; made when it is first needed.</summary>
    public Node? networkTresholdAlert;

    /// <summary>A move has gone out: unless an answer comes in time, the notice appears. Whole seconds count.</summary>
    public static void ShowNetworkTresholdAlert()
    {
        instance?.CancelCall(nameof(AppearNetworkTresholdAlert));
        instance?.CallLater(nameof(AppearNetworkTresholdAlert), connActionTreshold / 1000);
    }

    public static void HideNetworkTresholdAlert()
    {
        instance?.CancelCall(nameof(AppearNetworkTresholdAlert));
        instance?.networkTresholdAlert?.SetActive(false);
    }

    public void AppearNetworkTresholdAlert()
    {
        networkTresholdAlert ??= World.Lasting.Root.Add(GameClient.Layouts.Make("SlowNetwork"));
        networkTresholdAlert.SetActive(true);
    }
}
