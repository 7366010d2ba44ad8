namespace Vexillora.Client.Net;

/// <summary>
/// The line to the game server: starts it, logs in on it, starts it again when it breaks. Its other files hold the remote
/// configuration, the stored login, its patience and one method for every command. Everything here runs on the main thread.
/// </summary>
public sealed partial class ConnectionManager : Component
{
    public static ConnectionManager? instance;

    [Belongs(Of.Run)] public static string server_address = "";

    /// <summary>Part of the configuration; the address already holds the port.</summary>
    public static int server_port;

    /// <summary>Why the client connects, and how the last connection ended; every login tells the server.</summary>
    public static string conn_reason = "FIRST_TIME", conn_state = "";

    /// <summary>Attempts since the last login, and how many may fail before the client gives up.</summary>
    [Belongs(Of.Run)] public static float reconnectCounter;
    public static float reconnectCounterMax = 3;

    /// <summary>The next close starts the whole client anew instead of connecting again.</summary>
    public static bool fullRestart;

    protected override void Created()
    {
        if (instance is { Gone: false })
        {
            Node.Destroy();
            return;
        }
        instance = this;
        Log.Filter = Secrecy.Hide;
        HideNetworkTresholdAlert();
    }

    /// <summary>Makes one attempt to connect, unless there is a connection.</summary>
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
            OnClosed(); // line after line opened, and none of them led to a login
            return;
        }
        reconnectCounter++;
        if (CanConnect) ConnV2.Connect(server_address, server_port);
        else OnClosed(); // counts as a failed attempt, so that in the end the player hears of it
    }

    static bool CanConnect
    {
        get
        {
            if (Uri.TryCreate(server_address, UriKind.Absolute, out var address) && address.Scheme is "ws" or "wss") return EncryptionManager.HasKey;
            Log.Error($"The remote configuration names no usable game server: \"{server_address}\"");
            return false;
        }
    }

    public static void OnConnected()
    {
        EncryptionManager.CreateRsa();
        EncryptionManager.SendHandshakeKey();
        ExpectLogin();
        Main.AddTask("CONN_ON_CONNECTED");
        Log.Trace("Vexillora.ConnectionManager.OnConnected");
    }

    public static void OnHandshakeComplete()
    {
        Log.Trace("Vexillora.ConnectionManager.OnHandshakeComplete");
        Login();
    }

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
                LoginAnswered();
                Main.AddTask("NO_SAVED_USER_DATA");
                break;
        }
    }

    public static void OnData(byte[] message) => Main.AddTask("CONN_ON_DATA", message);

    /// <summary>A connection has ended or an attempt has failed.</summary>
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

    /// <summary>Ends the connection or the attempt, and nothing follows: the client rests until it is started again.</summary>
    public static void Leave()
    {
        if (ConnV2.connected) conn_state = "CLOSED";
        (fullRestart, reconnectCounter) = (false, 0);
        ConnV2.Close();
        ConnV2.ResetWebsocket();
    }

    /// <summary>Ends the connection, after which the client connects again; without one, the client starts anew at once.</summary>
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

    /// <summary>Leaves the server for good; a client that is started later in the same program begins from nothing.</summary>
    public static void End()
    {
        ConnV2.connected = false;
        ConnV2.ResetWebsocket();
        StopDownload();
        DropConfiguration();
        (server_address, reconnectCounter, fullRestart, conn_reason, conn_state) = ("", 0, false, "FIRST_TIME", "");
        loginAuth = loginGuid = loginSecret = loginEmail = loginPassword = lockedLogin = "";
        loginRefused = isKeyStrange = false;
    }
}
