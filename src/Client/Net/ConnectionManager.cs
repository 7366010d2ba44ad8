namespace Vexillora.Client.Net;

/// <summary>The line to the game server.</summary>
public sealed partial class ConnectionManager : Component
{
    /// <summary>The remote configuration; missing until it was downloaded.</summary>
    public static JsonValue connectionConfigJson = JsonValue.Missing;

    public static string server_address = "";
    public static int server_port;
    public static float network_latency_threshold;
    public static int connActionTreshold = 1000;

    public static float reconnectCounter;

    /// <summary>Why the client connects, as the server wants to know.</summary>
    public static string conn_reason = "FIRST_TIME";

    public static string loginAuth = "", loginGuid = "", loginSecret = "", loginEmail = "", loginPassword = "";

    public delegate void UrlDataHandler(string text);

    public static void GetUrl(string address, UrlDataHandler received) { }
    public static void StartUp() { }
    public static void Close() { }
    public static void LoadLoginData() { }
    public static void SaveLoginData() { }
    public static void DeleteLoginData() { }
    public static void HideNetworkTresholdAlert() { }
}
