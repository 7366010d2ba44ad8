using System.Net.WebSockets;
using System.Security.Cryptography;
using Microsoft.Extensions.Time.Testing;
using Vexillora.Server.Net;

namespace Vexillora.Server.Tests;

public class ConnectionTests
{
    [Fact]
    public async Task Plain_encrypted_and_compressed_messages_arrive_also_in_several_frames()
    {
        await using var server = await TestServer.Open();
        await using var client = await TestClient.Guest(server.Server);
        await client.SendText("""{"type":"command","command":"setsex","sex":2,"msgnum":9}""", parts: 5);
        Assert.Equal("", (string?)(await client.ReceiveNext("command"))["error"]);
        await client.SendDeflated("""{"type":"command","command":"acc_list_users","msgnum":10}""");
        Assert.Equal(2, (int)(await client.ReceiveNext("mydata"))["sex"]!);
        Assert.Single((await client.ReceiveNext("command"))["users"]!.AsArray());
        Assert.Equal([MessageForm.Plain, MessageForm.Enciphered, MessageForm.Deflated], client.ReceivedForms.Order());
    }

    [Fact]
    public async Task Invalid_messages_close_only_the_connection_of_their_sender()
    {
        await using var server = await TestServer.Open();
        await using var good = await TestClient.Guest(server.Server);

        byte[][] greetings = [[], [1], new byte[132], [.. "VXO1"u8, .. new byte[128]], new byte[100_000]];
        foreach (var greeting in greetings)
        {
            await using var bad = await TestClient.ConnectWithoutHandshake(server.Server);
            await bad.SendRaw(greeting);
            await bad.AwaitClose();
        }
        await using var babbler = await TestClient.Guest(server.Server);
        foreach (var odd in (string[])["{}", "[]", "7", "null", """{"type":7}""", """{"type":"command"}""", """{"type":"command","command":"setname","name":{"a":[]}}""", """{"type":"command","command":"\ud800"}"""])
        {
            await babbler.SendText(odd);
        }
        Assert.Equal("", await babbler.GetError("acc_list_users"));
        for (var n = 0; n < 10; n++) await babbler.SendText("no sense at all");
        await babbler.AwaitClose();

        Assert.Equal("", await good.GetError("acc_list_users"));
    }

    [Fact]
    public async Task A_close_frame_is_answered()
    {
        await using var server = await TestServer.Open();
        await using var client = await TestClient.Guest(server.Server);
        Assert.Equal(WebSocketCloseStatus.NormalClosure, await client.Close());
    }

    [Fact]
    public async Task A_server_that_ends_sends_a_close_frame_to_all_clients()
    {
        await using var server = await TestServer.Open();
        await using var player = await TestClient.Guest(server.Server);
        await using var newcomer = await TestClient.ConnectWithoutHandshake(server.Server);
        server.Server.ExecuteTestOrder(new() { ["do"] = "match", ["userid"] = player.UserId, ["gametype"] = 41 });
        var ends = Task.WhenAll(player.AwaitClose(), newcomer.AwaitClose());
        await server.Restart();
        Assert.All(await ends, end => Assert.Equal(WebSocketCloseStatus.EndpointUnavailable, end));
    }

    [Fact]
    public void An_exception_in_one_module_doesnt_stop_the_others()
    {
        var folder = Directory.CreateTempSubdirectory("vexillora-").FullName;
        var (log, told) = (new List<string>(), 0);
        using (var realm = new Realm(new GameServerOptions { DataFolder = folder, Log = log.Add }))
        {
            realm.Modules.Notify<ILogoutHandler>(_ =>
            {
                if (++told == 1) throw new InvalidOperationException("Nobody is at home.");
            });
        }
        Directory.Delete(folder, recursive: true);
        Assert.True(told > 1);
        Assert.Contains("Nobody is at home.", Assert.Single(log));
    }

    [Fact]
    public async Task A_client_that_sends_many_commands_gets_all_replies_in_order()
    {
        await using var server = await TestServer.Open();
        await using var client = await TestClient.Guest(server.Server);
        // Some replies are longer than what the server sends in one batch, even when they are compressed.
        var words = Enumerable.Range(0, 400).Select(n => $"{n}_{RandomNumberGenerator.GetHexString(n % 90 == 5 ? 50_000 : n)}").ToArray();
        foreach (var word in words) await client.Send("command", ("command", word));
        await client.SendCloseFrame();
        foreach (var word in words)
        {
            var answer = await client.ReceiveNext("command");
            Assert.Equal((word, "unknown_command"), ((string?)answer["command"], (string?)answer["error"]));
        }
        Assert.Equal(WebSocketCloseStatus.NormalClosure, await client.Close());
    }

    [Fact]
    public async Task A_client_without_a_handshake_is_disconnected()
    {
        await using var server = await TestServer.Open();
        await using var silent = await TestClient.ConnectWithoutHandshake(server.Server);
        var closed = silent.AwaitClose();
        while (!closed.IsCompleted)
        {
            server.Time.Advance(TimeSpan.FromSeconds(11));
            await Task.Yield();
        }
        await closed;
    }

    [Fact]
    public async Task Two_hundred_clients_can_connect_at_once()
    {
        await using var server = await TestServer.Open();
        var peers = await Task.WhenAll(Enumerable.Range(0, 200).Select((Func<int, Task<Tests.TestClient>>)(_ => Task.Run((Func<Task<Tests.TestClient>?>)(async () =>
        {
            await using var client = await TestClient.Guest(server.Server);
            for (var n = 0; n < 5; n++)
            {
                await client.Request("setflag", ("flag", "parchment_map"), ("state", n % 2 == 0));
                Assert.Equal(client.UserId, (int)(await client.ReceiveNext("mydata"))["userid"]!);
            }
            return client;
        })))));
        Assert.Equal(200, peers.Select(client => client.UserId).Distinct().Count());

        // The players are also stored separately: after a restart each finds his own account.
        await server.Restart();
        await using var again = await TestClient.Connect(server.Server);
        var login = await again.Request("acc_guid_login", ("ident", peers[77].Ident), ("secret", peers[77].Secret), ("langid", 1));
        Assert.Equal(peers[77].UserId, (int)login["userid"]!);
    }

    [Fact]
    public void A_client_with_too_many_requests_is_slowed_down_while_others_are_online()
    {
        var time = new FakeTimeProvider();
        var (greedy, quick) = (new RateLimiter(time), new RateLimiter(time));
        // Ten commands a second, and a chat message every two seconds.
        for (var n = 0; n < 600; n++)
        {
            quick.MustWait = true;
            quick.AddUsedTime(TimeSpan.FromMilliseconds(n % 50 == 0 ? 500 : 2)); // now and then a busy machine takes much longer
            if (n % 20 == 0) quick.CountChatMessage();
            Assert.Equal(TimeSpan.Zero, quick.Delay);
            time.Advance(TimeSpan.FromMilliseconds(100));
        }
        for (var n = 0; n < 1000; n++) greedy.AddUsedTime(TimeSpan.FromMilliseconds(2));
        greedy.CheckOthers([greedy]);
        Assert.Equal((true, TimeSpan.Zero), (greedy.IsBusy, greedy.Delay));
        time.Advance(TimeSpan.FromMilliseconds(20));
        greedy.CheckOthers([greedy, quick]);
        quick.CheckOthers([greedy, quick]);
        Assert.Equal((true, false), (greedy.MustWait, quick.MustWait));
        Assert.InRange(greedy.Delay.TotalSeconds, 1, 2);
        time.Advance(TimeSpan.FromMinutes(1));
        Assert.Equal((TimeSpan.Zero, false), (greedy.Delay, greedy.IsBusy));

        for (var n = 0; n < 12; n++) greedy.CountChatMessage();
        Assert.Equal(2, greedy.Delay.TotalSeconds, 0.001);
    }
}
