using System.Diagnostics;

namespace Vexillora.Client.Net;

/// <summary>A server that takes the line and then says nothing must not keep anybody waiting.</summary>
public sealed partial class ConnectionManager
{
    /// <summary>How long the server may take for the handshake, and then for a login. Networks know only real time.</summary>
    public static TimeSpan Patience { get; set; } = TimeSpan.FromSeconds(15);

    /// <summary>The last line ended before the server had answered the handshake: most likely its key is another one now.</summary>
    public static bool isKeyStrange;

    static long? openSince;
    static bool isLoginExpected;

    /// <summary>The server has been asked for something that the player can't do without.</summary>
    public static void ExpectLogin() => (openSince, isLoginExpected) = (Stopwatch.GetTimestamp(), true);

    /// <summary>It has refused, or nobody wants to log in: the player knows how to go on. A line that lasts is a good one all the same.</summary>
    public static void LoginAnswered() => isLoginExpected = false;

    /// <summary>The player is in, so the attempts are counted anew.</summary>
    public static void OnLoggedIn()
    {
        openSince = null;
        isLoginExpected = isKeyStrange = false;
        reconnectCounter = 0;
    }

    protected override void Frame()
    {
        if (openSince is not { } since || Stopwatch.GetElapsedTime(since) < Patience) return;
        openSince = null;
        if (!ConnV2.connected) return;
        if (!isLoginExpected)
        {
            reconnectCounter = 0;
            return;
        }
        Log.Warn("The game server has taken the line, but it doesn't answer.");
        Leave();
        DropConfiguration();
        Main.AddTask("SERVER_SILENT");
    }
}
