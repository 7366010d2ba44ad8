namespace Vexillora.Client.Net;

/// <summary>Part of ConnectionManager that downloads the configuration: a JSON file with the game server's address and feature switches.</summary>
public partial class ConnectionManager
{
    /// <summary>Seconds from the end of a download until <see cref="DelayedDeleteAsync"/> checks its result.</summary>
    const int CheckDelay = 10;
    static readonly TimeSpan downloadTimeout = TimeSpan.FromSeconds(15);

    /// <summary>
    /// The downloaded configuration, with the game server's address and feature switches; <see cref="JsonValue.Missing"/> before the download.
    /// </summary>
    public static JsonValue connectionConfigJson = JsonValue.Missing;

    /// <summary>Milliseconds by which the next message of a match can be later than expected. After that, the client reconnects.</summary>
    public static float network_latency_threshold;

    static HttpClient? client;

    /// <summary>Handles a downloaded text.</summary>
    public delegate void UrlDataHandler(string text);

    /// <summary>Downloads a text and passes it to the handler on the main thread. A new download cancels the previous one.</summary>
    public static void GetUrl(string address, UrlDataHandler onReceived)
    {
        Log.Trace("ConnectionManager.GetUrl: " + address);
        instance?.CancelCall(nameof(DelayedDeleteAsync));
        client?.Dispose();
        var download = client = new HttpClient { Timeout = downloadTimeout, MaxResponseContentBufferSize = GameSocket.MaxMessageLength };
        var world = World.Current;
        Task.Run(async () =>
        {
            string? text = null;
            var failure = "";
            try
            {
                text = await download.GetStringAsync(address);
            }
            catch (Exception e)
            {
                failure = e.Message;
            }
            world.RunOnMainThread(() =>
            {
                if (download == client) EndDownload(text, failure, onReceived);
            });
        });
    }

    /// <summary>Cancels the running download, so that its handler isn't called.</summary>
    public static void StopDownload()
    {
        client?.Dispose();
        client = null;
    }

    static void EndDownload(string? text, string failure, UrlDataHandler onReceived)
    {
        try
        {
            if (text is not null)
            {
                onReceived(text);
                SetDelayedDeleteAsync();
                return;
            }
        }
        catch (Exception e)
        {
            failure = e.Message;
        }
        Log.Warn("ConnectionManager.GetUrl Exception:" + failure);
        Main.AddTask("GET_URL_FAILED");
    }

    /// <summary>
    /// Schedules <see cref="DelayedDeleteAsync"/>, which checks the result of a download. In spite of the name, nothing is deleted.
    /// </summary>
    public static void SetDelayedDeleteAsync() => instance?.CallLater(nameof(DelayedDeleteAsync), CheckDelay);

    /// <summary>
    /// Reports an error if <see cref="connectionConfigJson"/> is still missing ten seconds after a download. In spite of the name, nothing is
    /// deleted.
    /// </summary>
    public void DelayedDeleteAsync()
    {
        if (connectionConfigJson.Exists) Log.Trace("DelayedDeleteAsync: the configuration is loaded.");
        else
        {
            Log.Trace("DelayedDeleteAsync: there is still no configuration.");
            Main.AddTask("GET_URL_FAILED");
        }
    }

    static void DropConfiguration()
    {
        connectionConfigJson = JsonValue.Missing;
        instance?.CancelCall(nameof(DelayedDeleteAsync));
    }
}
