using System.IO.Compression;
using System.Net.WebSockets;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;

namespace Vexillora.Server.Tests;

/// <summary>How the server sent a message: as plain text, encrypted, or compressed and encrypted.</summary>
public enum MessageForm { Plain, Enciphered, Deflated }

/// <summary>Test client that implements the protocol independently of the server's code.</summary>
public sealed class TestClient : IAsyncDisposable
{
    /// <summary>Time limit for each network operation. It only matters if a server never answers.</summary>
    static readonly TimeSpan Timeout = TimeSpan.FromMinutes(1);

    readonly ClientWebSocket socket = new();
    readonly List<JsonNode> unread = [];
    Cipher? sendCipher, receiveCipher;
    int number;

    public HashSet<MessageForm> ReceivedForms { get; } = [];

    public static async Task<TestClient> Connect(GameServer server)
    {
        var client = new TestClient();
        await client.Open(server);
        await client.ExchangeKeys(server);
        return client;
    }

    /// <summary>Opens a connection without the handshake that exchanges the keys.</summary>
    public static async Task<TestClient> ConnectWithoutHandshake(GameServer server)
    {
        var client = new TestClient();
        await client.Open(server);
        return client;
    }

    /// <summary>Creates a guest account and logs in with it. By default, the player is a man who plays in English.</summary>
    public static async Task<TestClient> Guest(GameServer server, int language = 1, int sex = 1)
    {
        var client = await Connect(server);
        var created = await client.Request("acc_guid_create", ("langid", language), ("sex", sex));
        (client.Ident, client.Secret) = ((string)created["ident"]!, (string)created["secret"]!);
        Assert.Equal("", await client.LogIn("acc_guid_login", client.Ident, client.Secret, language));
        return client;
    }

    /// <summary>Creates a registered player with a name and a password, and logs in as him.</summary>
    public static async Task<TestClient> Registered(TestServer testServer, string name, string password = "Secret123", int language = 1)
    {
        var client = await Guest(testServer.Server, language);
        var address = $"{name}@example.org".ToLowerInvariant();
        Assert.Equal("", await client.GetError("acc_upgrade_request", ("email", address)));
        Assert.Equal("", await client.GetError("acc_upgrade_verify", ("code", testServer.GetMailedCode(address))));
        Assert.Equal("", await client.GetError("acc_pass_create", ("password", password)));
        Assert.Equal("", await client.GetError("setname", ("name", name)));
        (client.Ident, client.Secret) = (address, password);
        client.DropUnread();
        return client;
    }

    /// <summary>Logs in and reads the player's data. Returns the error code, which is empty if it worked.</summary>
    /// <param name="command">
    /// "acc_guid_login" for a guest, "acc_email_login" for a registered player with his password, or "acc_login_verify" with a mailed code.
    /// </param>
    public async Task<string> LogIn(string command, string ident, string secret, int language = 1)
    {
        var entered = await Request(command, ("ident", ident), ("secret", secret), ("langid", language), ("email", ident), ("code", secret));
        if ((string)entered["error"]! is not "" and var error) return error;
        UserId = (int)entered["userid"]!;
        await ReceiveNext("mydata");
        return "";
    }

    /// <summary>Drops all unread messages, so that the next one is new.</summary>
    public void DropUnread() => unread.Clear();

    /// <summary>Returns all unread messages in their order, and marks them as read.</summary>
    public JsonNode[] TakeUnread()
    {
        JsonNode[] all = [.. unread];
        unread.Clear();
        return all;
    }

    public string Ident { get; set; } = "";
    public string Secret { get; set; } = "";
    public int UserId { get; private set; }
    public JsonNode MyData { get; private set; } = new JsonObject();

    /// <summary>Connects to the server's address for other computers, and so counts as one of them.</summary>
    public static async Task<TestClient> ConnectAsOtherComputer(GameServer server)
    {
        var client = new TestClient();
        await client.Open(server, isStranger: true);
        await client.ExchangeKeys(server);
        return client;
    }

    async Task Open(GameServer server, bool isStranger = false)
    {
        using var http = new HttpClient { BaseAddress = isStranger ? server.LanAddress : server.Address };
        var configuration = JsonNode.Parse(await http.GetStringAsync("/vexillora.json?123456"))!;
        await socket.ConnectAsync(new Uri((string)configuration["server_address"]!), StartTimeout());
    }

    async Task ExchangeKeys(GameServer server)
    {
        using var rsa = RSA.Create();
        rsa.ImportFromPem(await File.ReadAllTextAsync(server.PublicKeyFile));
        var key = RandomNumberGenerator.GetBytes(32);
        await SendRaw([.. "VXO1"u8, .. rsa.Encrypt(key, RSAEncryptionPadding.OaepSHA1)]);
        receiveCipher = new Cipher(key);
        var (answer, _) = await ReceiveRaw();
        sendCipher = new Cipher(receiveCipher.Apply(answer));
    }

    public async Task<JsonNode> Request(string command, params (string Name, JsonNode? Value)[] members)
    {
        await Send("command", [("command", command), .. members]);
        while (true)
        {
            var reply = await ReceiveNext("command");
            if ((string?)reply["command"] == command) return reply;
        }
    }

    /// <summary>Sends a command and returns the error code of its reply, which is empty if it worked.</summary>
    public async Task<string> GetError(string command, params (string Name, JsonNode? Value)[] members) =>
        (string)(await Request(command, members))["error"]!;

    public Task Send(string type, params (string Name, JsonNode? Value)[] members)
    {
        var message = new JsonObject { ["type"] = type };
        foreach (var (name, value) in members) message[name] = value;
        message["msgnum"] = ++number;
        return SendText(message.ToJsonString());
    }

    public Task SendText(string text, int parts = 1) => SendRaw(sendCipher!.Apply(Encoding.UTF8.GetBytes(text)), parts);

    public Task SendDeflated(string text)
    {
        using var packed = new MemoryStream();
        using (var writer = new DeflateStream(packed, CompressionLevel.Optimal, leaveOpen: true)) writer.Write(Encoding.UTF8.GetBytes(text));
        return SendRaw(sendCipher!.Apply(packed.ToArray()));
    }

    public async Task SendRaw(byte[] frame, int parts = 1)
    {
        for (var part = 0; part < parts; part++)
        {
            var range = frame.AsMemory(frame.Length * part / parts, frame.Length * (part + 1) / parts - frame.Length * part / parts);
            await socket.SendAsync(range, WebSocketMessageType.Binary, part == parts - 1, StartTimeout());
        }
    }

    /// <summary>Returns the next message of this type. Other messages that arrive before it stay unread, in their order.</summary>
    public async Task<JsonNode> ReceiveNext(string type)
    {
        for (var place = 0; ; place++)
        {
            if (place == unread.Count) unread.Add(await Receive());
            if ((string?)unread[place]["type"] != type) continue;
            var found = unread[place];
            unread.RemoveAt(place);
            if (type == "mydata") MyData = found;
            return found;
        }
    }

    /// <summary>Returns the next message from the network, whatever its type is.</summary>
    public async Task<JsonNode> Receive()
    {
        var (frame, type) = await ReceiveRaw();
        if (type == WebSocketMessageType.Text) return Read(MessageForm.Plain, frame);
        var text = receiveCipher!.Apply(frame);
        if (text is [(byte)'{', (byte)'"', ..]) return Read(MessageForm.Enciphered, text);
        using var unpacked = new MemoryStream();
        using (var reader = new DeflateStream(new MemoryStream(text), CompressionMode.Decompress)) reader.CopyTo(unpacked);
        return Read(MessageForm.Deflated, unpacked.ToArray());
    }

    JsonNode Read(MessageForm form, byte[] text)
    {
        ReceivedForms.Add(form);
        return JsonNode.Parse(text)!;
    }

    async Task<(byte[] Frame, WebSocketMessageType Type)> ReceiveRaw()
    {
        using var frame = new MemoryStream();
        var part = new byte[4096];
        while (true)
        {
            var result = await socket.ReceiveAsync(part, StartTimeout());
            if (result.MessageType == WebSocketMessageType.Close) throw new WebSocketException("The server has closed.");
            frame.Write(part, 0, result.Count);
            if (result.EndOfMessage) return (frame.ToArray(), result.MessageType);
        }
    }

    /// <summary>Sends a close frame. Messages can still be received afterwards.</summary>
    public Task SendCloseFrame() => socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, StartTimeout());

    /// <summary>Closes the connection and returns the status of the server's close frame.</summary>
    public async Task<WebSocketCloseStatus?> Close()
    {
        await socket.CloseAsync(WebSocketCloseStatus.NormalClosure, null, StartTimeout());
        return socket.CloseStatus;
    }

    /// <summary>Reads until the server closes the connection, and returns the status of its close frame. Null if there was none.</summary>
    public async Task<WebSocketCloseStatus?> AwaitClose()
    {
        try
        {
            while (true) await ReceiveRaw();
        }
        catch (WebSocketException)
        {
            if (socket.State == WebSocketState.CloseReceived) await SendCloseFrame();
            return socket.CloseStatus;
        }
    }

    static CancellationToken StartTimeout() => new CancellationTokenSource(Timeout).Token;

    public ValueTask DisposeAsync()
    {
        socket.Dispose();
        return ValueTask.CompletedTask;
    }

    /// <summary>RC4 cipher that skips the first 768 bytes of its keystream.</summary>
    sealed class Cipher
    {
        readonly int[] s = [.. Enumerable.Range(0, 256)];
        int x, y;

        public Cipher(byte[] key)
        {
            for (int a = 0, b = 0; a < 256; a++)
            {
                b = (b + s[a] + key[a % key.Length]) & 255;
                (s[a], s[b]) = (s[b], s[a]);
            }
            for (var skipped = 0; skipped < 768; skipped++) Next();
        }

        public byte[] Apply(byte[] data) => [.. data.Select(one => (byte)(one ^ Next()))];

        int Next()
        {
            x = (x + 1) & 255;
            y = (y + s[x]) & 255;
            (s[x], s[y]) = (s[y], s[x]);
            return s[(s[x] + s[y]) & 255];
        }
    }
}
