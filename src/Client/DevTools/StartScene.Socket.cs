using System.Net.WebSockets;
using System.Text;

namespace Vexillora.Client.DevTools;

/// <summary>
/// Part of the developer panel that tests whether a server replies at all: it logs in without the game's own handshake and encryption.
/// </summary>
public sealed partial class StartScene
{
    /// <summary>Time limit for connecting, for sending the login, and for the server's reply.</summary>
    static readonly TimeSpan timeLimit = TimeSpan.FromSeconds(5);

    /// <summary>Buffer for the server's reply to the login in <see cref="TestWebSocket"/>.</summary>
    readonly byte[] buffer = new byte[10_000];

    /// <summary>
    /// Sends a login to a test server, and writes the server's reply to the log. The settings "test_socket_host" and "test_socket_guid" contain the
    /// host and the user's id; his secret is "test_socket_secret" in protected storage.
    /// </summary>
    async Task TestWebSocket()
    {
        Main.TraceLog("0");
        Main.TraceLog("1");
        try
        {
            using var socket = new ClientWebSocket();
            await RunWithTimeLimit(token => socket.ConnectAsync(new Uri($"wss://{Storage.Settings.Text("test_socket_host")}/ws"), token));
            Main.TraceLog("2");
            var login = new JsonValue
            {
                ["type"] = "command", ["command"] = "login", ["auth"] = "GUID",
                ["guid"] = Storage.Settings.Text("test_socket_guid"), ["secret"] = Storage.Secrets.Read("test_socket_secret"),
            };
            await RunWithTimeLimit(token => socket.SendAsync(Encoding.ASCII.GetBytes(login.ToString()), WebSocketMessageType.Binary, true, token));
            Main.TraceLog("3");
            var length = 0;
            await RunWithTimeLimit(async token => length = (await socket.ReceiveAsync(buffer, token)).Count);
            Main.TraceLog("4");
            Main.TraceLog(Encoding.UTF8.GetString(buffer, 0, length));
        }
        catch (Exception e) when (e is WebSocketException or OperationCanceledException or UriFormatException or InvalidOperationException or IOException)
        {
            Main.TraceLog(e.Message);
        }
    }

    static async Task RunWithTimeLimit(Func<CancellationToken, Task> step)
    {
        using var cancellation = new CancellationTokenSource(timeLimit);
        await step(cancellation.Token);
    }
}
