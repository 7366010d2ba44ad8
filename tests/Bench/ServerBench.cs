using System.Diagnostics;
using System.Net;
using System.Net.WebSockets;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Vexillora.Server;
using Vexillora.Shared;

namespace Vexillora.Bench;

/// <summary>Measures how many commands the game server handles, compared with a plain WebSocket server that only sends them back.</summary>
sealed class ServerBench : IBench
{
    const int Clients = 16;
    const int Messages = 10_000;

    /// <summary>Number of messages that a client sends before it waits for their replies.</summary>
    const int AtOnce = 50;

    static readonly byte[] Command = Encoding.UTF8.GetBytes("""{"type":"command","command":"chat_exit","roomtype":1,"msgnum":1}""");

    public IEnumerable<Measurement> Run()
    {
        var folder = Directory.CreateTempSubdirectory("vexillora-bench-").FullName;
        var ((routed, work), (echoed, echoWork)) = Measure(folder).GetAwaiter().GetResult();
        Directory.Delete(folder, recursive: true);
        yield return new("messages a second that one server process routes", routed, 0, "/s");
        yield return new("the same, against a bare WebSocket echo", routed / echoed, 1 / 3.0) { IsLeast = true };
        yield return new("the same in processor time, which other programs don't change much", echoWork / work, .8) { IsLeast = true };
    }

    static async Task<(Speed Routed, Speed Echoed)> Measure(string folder)
    {
        await using var server = await GameServer.StartAsync(new GameServerOptions { DataFolder = folder });
        await using var echo = await StartEcho();
        var players = await Task.WhenAll(Enumerable.Range(0, Clients).Select(number => Player(server, number)));
        var others = await Task.WhenAll(Enumerable.Range(0, Clients).Select(_ => Connect(echo.Urls.First().Replace("http", "ws"))));
        var (routed, echoed) = (Speed.None, Speed.None);
        for (var round = 0; round < 4; round++)
        {
            routed = routed.Or(await Flood(players.Select(player => (player.Socket, player.Prepare()))));
            echoed = echoed.Or(await Flood(others.Select(socket => (socket, Enumerable.Repeat(Command, Messages).ToArray()))));
        }
        foreach (var socket in players.Select(player => player.Socket).Concat(others)) socket.Dispose();
        return (routed, echoed);
    }

    /// <summary>Messages per second, and the processor time in seconds for all messages.</summary>
    readonly record struct Speed(double Messages, double Work)
    {
        public static readonly Speed None = new(0, double.MaxValue);

        public Speed Or(Speed other) => new(Math.Max(Messages, other.Messages), Math.Min(Work, other.Work));
    }

    static async Task<Speed> Flood(IEnumerable<(ClientWebSocket Socket, byte[][] Frames)> clients)
    {
        var ready = clients.ToArray();
        var (clock, before) = (Stopwatch.StartNew(), Environment.CpuUsage.TotalTime);
        await Task.WhenAll(ready.Select(client => Task.Run(async () =>
        {
            var answer = new byte[1024];
            for (var sent = 0; sent < Messages; sent += AtOnce)
            {
                for (var n = 0; n < AtOnce; n++) await client.Socket.SendAsync(client.Frames[sent + n], WebSocketMessageType.Binary, true, default);
                for (var n = 0; n < AtOnce; n++) await client.Socket.ReceiveAsync(answer, default);
            }
        })));
        return new(Clients * Messages / clock.Elapsed.TotalSeconds, (Environment.CpuUsage.TotalTime - before).TotalSeconds);
    }

    static async Task<WebApplication> StartEcho()
    {
        var builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions());
        builder.WebHost.UseKestrelCore().ConfigureKestrel(kestrel => kestrel.Listen(IPAddress.Loopback, 0));
        var echo = builder.Build();
        echo.UseWebSockets();
        echo.Run(async context =>
        {
            using var socket = await context.WebSockets.AcceptWebSocketAsync();
            var message = new byte[1024];
            while (await socket.ReceiveAsync(message.AsMemory(), default) is { MessageType: WebSocketMessageType.Binary } part)
            {
                await socket.SendAsync(message.AsMemory(0, part.Count), WebSocketMessageType.Binary, part.EndOfMessage, default);
            }
        });
        await echo.StartAsync();
        return echo;
    }

    static async Task<ClientWebSocket> Connect(string address)
    {
        var socket = new ClientWebSocket();
        await socket.ConnectAsync(new Uri(address), default);
        return socket;
    }

    sealed record Ciphered(ClientWebSocket Socket, ARC4 Up)
    {
        /// <summary>Encrypts the messages before the measurement, so that only the server's work counts.</summary>
        public byte[][] Prepare() => [.. Enumerable.Range(0, Messages).Select(_ => Encipher(Command))];

        public byte[] Encipher(byte[] text)
        {
            var frame = new byte[text.Length];
            Up.Transform(text, frame);
            return frame;
        }
    }

    static async Task<Ciphered> Player(GameServer server, int number)
    {
        var name = $"player{number}@example.org";
        server.ExecuteTestOrder(new JsonObject { ["do"] = "register", ["email"] = name, ["password"] = name, ["name"] = name });
        var socket = await Connect($"ws://{server.Address.Authority}/game");

        using var rsa = RSA.Create();
        rsa.ImportFromPem(File.ReadAllText(server.PublicKeyFile));
        var key = RandomNumberGenerator.GetBytes(32);
        await socket.SendAsync((byte[])[.. "VXO1"u8, .. rsa.Encrypt(key, RSAEncryptionPadding.OaepSHA1)], WebSocketMessageType.Binary, true, default);
        var frame = new byte[64 * 1024];
        var length = (await socket.ReceiveAsync(frame, default)).Count;
        var down = new ARC4(key);
        down.Transform(frame.AsSpan(0, length), frame);
        var player = new Ciphered(socket, new ARC4(frame.AsSpan(0, length)));

        // Several messages follow a login. They are skipped until the reply to one more command arrives.
        await socket.SendAsync(player.Encipher(Encoding.UTF8.GetBytes($$"""{"type":"command","command":"acc_email_login","ident":"{{name}}","secret":"{{name}}","langid":1}""")), WebSocketMessageType.Binary, true, default);
        await socket.SendAsync(player.Encipher(Command), WebSocketMessageType.Binary, true, default);
        while (true)
        {
            var part = await socket.ReceiveAsync(frame, default);
            if (part.MessageType == WebSocketMessageType.Text) continue;
            down.Transform(frame.AsSpan(0, part.Count), frame);
            if (Encoding.UTF8.GetString(frame, 0, part.Count).Contains("chat_exit")) return player;
        }
    }
}
