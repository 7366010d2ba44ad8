namespace Vexillora.Client.Core;

/// <summary>Part of Main that reconnects if the server sends no more messages during a match.</summary>
public sealed partial class Main
{
    /// <summary>
    /// Reconnects unless the match's next message arrives within "duration" milliseconds, plus a tolerance. 0 removes the time limit.
    /// </summary>
    public static void SetMatchTimeout(float duration)
    {
        instance.RemoveNetworkLatencyThreshold();
        if (duration > 0) instance.CallLater(nameof(NetworkLatencyThreshold), duration / 1000 + ConnectionManager.network_latency_threshold / 1000);
    }

    /// <summary>Reconnects, because the match's next message hasn't arrived in time.</summary>
    public void NetworkLatencyThreshold()
    {
        if (!ConnV2.connected)
        {
            // The client is reconnecting already. Check again later, in case the new connection stays silent too.
            CallLater(nameof(NetworkLatencyThreshold), 1 + ConnectionManager.network_latency_threshold / 1000);
            return;
        }
        TraceLog("Vexillora.Main.NetworkLatencyThreshold: the match has sent no message in time, reconnecting");
        RemoveNetworkLatencyThreshold();
        ConnectionManager.Close();
    }

    /// <summary>Stops waiting for the match's next message. The client then no longer reconnects if this message doesn't arrive.</summary>
    public void RemoveNetworkLatencyThreshold()
    {
        ConnectionManager.HideNetworkTresholdAlert();
        CancelCall(nameof(NetworkLatencyThreshold));
    }
}
