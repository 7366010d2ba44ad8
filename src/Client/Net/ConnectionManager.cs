namespace Vexillora.Client.Net;

/// <summary>Manages the connection to the game server: connects, logs in and reconnects. Must be used on the main thread.</summary>
public sealed partial class ConnectionManager : Component
{
    public static ConnectionManager? instance;

    [ResetOn(ResetEvent.ClientEnd)] public static string server_address = "";

    /// <summary>Port from the configuration. Unused, because the address already contains the port.</summary>
    public static int server_port;

    /// <summary>
    /// Reason for connecting, which the client sends at every login: "FIRST_TIME" after the start, "LOGGED" for a reconnection, or another such as
    /// "LANG_SELECT".
    /// </summary>
    public static string conn_reason = "FIRST_TIME";
    /// <summary>"CLOSED" if an earlier connection has ended, otherwise empty. The client sends this at every login.</summary>
    public static string conn_state = "";

    /// <summary>Number of attempts to connect since the last login.</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static float reconnectCounter;
    /// <summary>Number of attempts to connect that can fail. When one more fails, the client gives up.</summary>
    public static float reconnectCounterMax = 3;

    /// <summary>
    /// Whether the client restarts, instead of reconnecting, when the connection closes. A restart also reads the stored login again.
    /// </summary>
    public static bool fullRestart;

    protected override void Created()
    {
        if (instance is { IsDestroyed: false })
        {
            Node.Destroy();
            return;
        }
        instance = this;
        Log.Filter = LogRedaction.Redact;
        HideNetworkTresholdAlert();
    }

    /// <summary>Tries to connect once, unless there is a connection already.</summary>
    public static void StartUp()
    {
        if (ConnV2.connected)
        {
            Log.Trace("Vexillora.ConnectionManager.StartUp: already connected, nothing to do.");
            return;
        }
        Log.Trace($"Vexillora.ConnectionManager.StartUp, reconnectCounter: {reconnectCounter}");
        if (reconnectCounter > reconnectCounterMax)
        {
            OnClosed(); // several connections were opened, but none led to a login
            return;
        }
        reconnectCounter++;
        if (CanConnect) ConnV2.Connect(server_address, server_port);
        else OnClosed(); // counts as a failed attempt, so that the player is told after the last one
    }

    static bool CanConnect
    {
        get
        {
            if (Uri.TryCreate(server_address, UriKind.Absolute, out var address) && address.Scheme is "ws" or "wss") return EncryptionManager.HasKey;
            Log.Error($"The configuration contains no valid address of a game server: \"{server_address}\"");
            return false;
        }
    }

    public static void OnConnected()
    {
        EncryptionManager.CreateRsa();
        EncryptionManager.SendHandshakeKey();
        StartLoginTimeout();
        Main.AddTask("CONN_ON_CONNECTED");
        Log.Trace("Vexillora.ConnectionManager.OnConnected");
    }

    public static void OnHandshakeComplete()
    {
        Log.Trace("Vexillora.ConnectionManager.OnHandshakeComplete");
        Login();
    }

    /// <summary>Logs in with the stored login, or lets the player choose how to log in if there is none.</summary>
    static void Login()
    {
        Log.Trace(loginAuth + " LOGIN");
        switch (loginAuth)
        {
            case "GUID":
                LogInAsGuest();
                break;
            case "EMAIL":
                Main.SetClientState("LOGIN_WITH_EXCITING_USER_DATA");
                LogInByEmail(loginEmail, loginPassword);
                break;
            default:
                // The player's next login isn't a reconnection, so it may end his session on another computer.
                if (conn_reason == "LOGGED") conn_reason = "LOGOUT";
                StopLoginTimeout();
                Main.AddTask("NO_SAVED_USER_DATA");
                break;
        }
    }

    public static void OnData(byte[] message) => Main.AddTask("CONN_ON_DATA", message);

    /// <summary>
    /// Handles a closed connection or a failed attempt to connect: reconnects, restarts the client, or gives up after too many attempts.
    /// </summary>
    public static void OnClosed()
    {
        Log.Trace($"Vexillora.ConnectionManager.OnClosed, reconnectCounter: {reconnectCounter}");
        conn_state = "CLOSED";
        if (fullRestart)
        {
            fullRestart = false;
            Main.StartClient();
        }
        else if (reconnectCounter > reconnectCounterMax)
        {
            DropConfiguration();
            Main.AddTask("CONN_ON_CLOSED");
        }
        else Main.AddTask("CONN_ON_CLOSED_RECONNECT");
    }

    /// <summary>Disconnects without reconnecting.</summary>
    public static void Disconnect()
    {
        if (ConnV2.connected) conn_state = "CLOSED";
        fullRestart = false;
        reconnectCounter = 0;
        ConnV2.Close();
        ConnV2.ResetWebsocket();
    }

    /// <summary>Closes the connection, so that the client opens a new one. If there is no connection, the client restarts.</summary>
    public static void Close()
    {
        Log.Trace("Vexillora.ConnectionManager.Close");
        if (ConnV2.connected)
        {
            ConnV2.Close();
            return;
        }
        fullRestart = false;
        ConnV2.ResetWebsocket();
        Main.StartClient();
    }

    /// <summary>Disconnects and resets the connection's state, when the client ends or changes to another server.</summary>
    public static void End()
    {
        ConnV2.connected = false;
        ConnV2.ResetWebsocket();
        StopDownload();
        DropConfiguration();
        server_address = "";
        reconnectCounter = 0;
        fullRestart = false;
        conn_reason = "FIRST_TIME";
        conn_state = "";
        loginAuth = loginGuid = loginSecret = loginEmail = loginPassword = lockedLogin = "";
        loginRefused = failedDuringHandshake = false;
    }
}
