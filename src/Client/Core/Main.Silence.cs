namespace Vexillora.Client.Core;

/// <summary>A match whose server falls silent isn't waited for: the connection starts anew.</summary>
public sealed partial class Main
{
    /// <summary>The next word is due in so many milliseconds; 0 when none is.</summary>
    public static void WatchMatch(float duration)
    {
        instance.RemoveNetworkLatencyThreshold();
        if (duration > 0) instance.CallLater(nameof(NetworkLatencyThreshold), duration / 1000 + ConnectionManager.network_latency_threshold / 1000);
    }

    public void NetworkLatencyThreshold()
    {
        if (!ConnV2.connected)
        {
            // The line is broken, and a new one is on its way: the match goes on there, unless it stays silent too.
            CallLater(nameof(NetworkLatencyThreshold), 1 + ConnectionManager.network_latency_threshold / 1000);
            return;
        }
        TraceLog("Vexillora.Main.NetworkLatencyThreshold: no word from the match, the connection starts anew");
        RemoveNetworkLatencyThreshold();
        ConnectionManager.Close();
    }

    public void RemoveNetworkLatencyThreshold()
    {
        ConnectionManager.HideNetworkTresholdAlert();
        CancelCall(nameof(NetworkLatencyThreshold));
    }
}
