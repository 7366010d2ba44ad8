namespace Vexillora.Client.Net;

/// <summary>Part of ConnectionManager that shows a notice while the server is slow to answer.</summary>
public partial class ConnectionManager
{
    /// <summary>Milliseconds after which a notice tells the player that the server is slow; rounded down to whole seconds.</summary>
    public static int connActionTreshold = 1000;

    /// <summary>The notice that the server is slow; created when it is first needed.</summary>
    public Node? networkTresholdAlert;

    /// <summary>Shows the notice about a slow server after a delay, unless <see cref="HideNetworkTresholdAlert"/> is called first.</summary>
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

    /// <summary>Shows the notice that the server is slow to answer.</summary>
    public void AppearNetworkTresholdAlert()
    {
        networkTresholdAlert ??= World.PersistentScene.Root.Add(GameClient.Layouts.Make("SlowNetwork"));
        networkTresholdAlert.SetActive(true);
    }
}
