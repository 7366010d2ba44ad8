namespace Vexillora.Client.Core;

/// <summary>Part of Main that reconnects if the server sends nothing more during a match.</summary>
public sealed partial class Main
{
    /// <summary>Reconnects if the match's next message doesn't arrive within this time, in milliseconds. 0 switches this off.</summary>
    public static void SetMatchTimeout(float duration)
    {
        instance.RemoveNetworkLatencyThreshold();
        if (duration > 0) instance.CallLater(nameof(NetworkLatencyThreshold), duration / 1000 + ConnectionManager.network_latency_threshold / 1000);
    }

    public void NetworkLatencyThreshold()
    {
        if (!ConnV2.connected)
        {
            // The client is reconnecting already. Check again later, in case the new connection stays silent too.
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
