using System.Diagnostics;

namespace Vexillora.Client.Net;

/// <summary>Part of ConnectionManager that disconnects if the server accepts a connection but doesn't answer.</summary>
public sealed partial class ConnectionManager
{
    /// <summary>Time limit for the server's answer to the handshake, and then for its answer to the login.</summary>
    public static TimeSpan AnswerTimeout { get; set; } = TimeSpan.FromSeconds(15);

    /// <summary>Whether the last connection ended during the handshake, most likely because the server has a new key.</summary>
    public static bool failedDuringHandshake;

    /// <summary>Timestamp at which the time limit for the server's answer began; null if there is none.</summary>
    static long? waitingSince;

    /// <summary>
    /// Whether the client waits for the server's answer to the handshake or the login. If none comes within the time limit, the client disconnects.
    /// </summary>
    static bool isLoginExpected;

    /// <summary>Starts the time limit for the server's answer to the handshake or the login.</summary>
    public static void StartLoginTimeout() => (waitingSince, isLoginExpected) = (Stopwatch.GetTimestamp(), true);

    /// <summary>Stops the time limit for the server's answer to the login.</summary>
    public static void StopLoginTimeout() => isLoginExpected = false;

    /// <summary>Stops the time limit for the server's answer and resets the number of attempts to connect, after a successful login.</summary>
    public static void OnLoggedIn()
    {
        waitingSince = null;
        isLoginExpected = failedDuringHandshake = false;
        reconnectCounter = 0;
    }

    protected override void Frame()
    {
        if (waitingSince is not { } since || Stopwatch.GetElapsedTime(since) < AnswerTimeout) return;
        waitingSince = null;
        if (!ConnV2.connected) return;
        if (!isLoginExpected)
        {
            reconnectCounter = 0;
            return;
        }
        Log.Warn("The game server has accepted the connection, but it doesn't answer.");
        Disconnect();
        DropConfiguration();
        Main.AddTask("SERVER_SILENT");
    }
}
