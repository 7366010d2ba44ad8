using System.Diagnostics;
using System.Net;
using System.Net.Http.Headers;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text.Json.Nodes;

namespace Vexillora.Server.Tests;

/// <summary>Tests access from other computers: they can join matches, but not read the owner's mail or control his server.</summary>
public class LanAddressTests
{
    [Theory]
    [InlineData("127.0.0.2", "127.0.0.2"), InlineData("::1", "[::1]")]
    public async Task Other_computers_can_join_but_not_read_mail_or_send_test_orders(string address, string inLinks)
    {
        if (OperatingSystem.IsMacOS() && address != "::1") return; // macOS has only one loopback address
        await using var testServer = await TestServer.Open(address);
        var server = testServer.Server;
        using var local = new HttpClient { BaseAddress = server.Address };
        using var other = new HttpClient { BaseAddress = server.LanAddress };

        // The printed join command and the configuration are all that a client on another computer needs.
        var (configurationAddress, fingerprint) = server.JoinOptions.Split('"')[1].Split('#') is [var first, var second] ? (first, second) : default;
        Assert.Equal($"http://{inLinks}:{server.Address.Port}/vexillora.json", configurationAddress);
        var configuration = JsonNode.Parse(await other.GetStringAsync(configurationAddress))!;
        using var key = RSA.Create();
        key.ImportFromPem((string)configuration["server_key"]!);
        Assert.StartsWith(fingerprint!, Convert.ToHexStringLower(SHA256.HashData(key.ExportSubjectPublicKeyInfo())));
        foreach (var (member, value) in configuration.AsObject())
        {
            if (value!.GetValueKind() != System.Text.Json.JsonValueKind.String || !((string)value!).StartsWith("http")) continue;
            Assert.StartsWith(server.LanAddress.ToString(), (string)value!);
            Assert.True((await other.GetAsync((string)value!)).IsSuccessStatusCode, member);
        }

        var token = new AuthenticationHeaderValue("Bearer", server.ScriptToken);
        (local.DefaultRequestHeaders.Authorization, other.DefaultRequestHeaders.Authorization) = (token, token);
        foreach (var (path, order) in new[] { ("/outbox", ""), ("/outbox.json", ""), ("/script", """{"do":"logs"}""") })
        {
            foreach (var (client, expected) in new[] { (local, HttpStatusCode.OK), (other, HttpStatusCode.Forbidden) })
                Assert.Equal(expected, (order == "" ? await client.GetAsync(path) : await client.PostAsync(path, new StringContent(order))).StatusCode);
        }

        await using var friend = await TestClient.ConnectAsOtherComputer(server);
        var created = await friend.Request("acc_guid_create", ("langid", 1), ("sex", 1));
        Assert.Equal("", await friend.LogIn("acc_guid_login", (string)created["ident"]!, (string)created["secret"]!));
        Assert.StartsWith(server.LanAddress.ToString(), (string)friend.MyData["campaign"]![0]!["image"]!);
        server.ExecuteTestOrder(new() { ["do"] = "player", ["userid"] = friend.UserId, ["like"] = "developer" });
        Assert.Equal("not_available", await friend.GetError("wq5r", ("wq5r", "disable_adsystem")));
        await friend.DisposeAsync();
        await using var atHome = await TestClient.Connect(server);
        Assert.Equal("", await atHome.LogIn("acc_guid_login", (string)created["ident"]!, (string)created["secret"]!));
        Assert.Equal("", await atHome.GetError("wq5r", ("wq5r", "disable_adsystem")));

        // The port stays the same after a restart, so that a firewall rule for it remains valid.
        var before = server.LanAddress;
        await testServer.Restart();
        Assert.Equal(before, testServer.Server.LanAddress);
    }

    [Fact]
    public async Task Other_users_of_the_same_computer_cant_read_the_mail()
    {
        if (!OperatingSystem.IsLinux() || !Environment.IsPrivilegedProcess) return; // only root can run a command as another user
        await using var testServer = await TestServer.Open();
        var question = $"exec 3<>/dev/tcp/127.0.0.1/{testServer.Server.Address.Port}; printf 'GET /outbox HTTP/1.1\\r\\nHost: localhost\\r\\n\\r\\n' >&3; head -n 1 <&3";
        Environment.SetEnvironmentVariable("SUDO_UID", "4321"); // the user who started the server with sudo
        foreach (var (user, answer) in new[] { ("0", "HTTP/1.1 200 OK"), ("4321", "HTTP/1.1 200 OK"), ("65534", "HTTP/1.1 403 Forbidden") })
        {
            using var asking = Process.Start(new ProcessStartInfo("setpriv", ["--reuid", user, "--clear-groups", "bash", "-c", question]) { RedirectStandardOutput = true })!;
            Assert.Equal(answer, (await asking.StandardOutput.ReadToEndAsync()).Trim());
        }
    }

    [Fact]
    public async Task The_number_of_connections_from_one_computer_is_limited()
    {
        if (OperatingSystem.IsMacOS()) return; // macOS has only one loopback address
        await using var testServer = await TestServer.Open("127.0.0.2");
        var address = testServer.Server.LanAddress;
        using var client = new HttpClient { BaseAddress = address, DefaultRequestHeaders = { ConnectionClose = true } };
        async Task<bool> CanConnect()
        {
            try
            {
                return await client.GetStringAsync("/vexillora.json") != "";
            }
            catch (HttpRequestException)
            {
                return false;
            }
        }

        var connections = Enumerable.Range(0, Net.ConnectionLimiter.MaxPerAddress).Select(_ => new TcpClient(address.Host, address.Port)).ToList();
        while (await CanConnect()) // the server may not have counted all connections yet
        {
            connections.Add(new TcpClient(address.Host, address.Port));
            Assert.True(connections.Count < Net.ConnectionLimiter.MaxPerAddress + 100);
        }
        await using (await TestClient.Guest(testServer.Server)) { } // the owner's own computer can still connect
        connections.ForEach(connection => connection.Dispose());
        while (!await CanConnect()) await Task.Delay(10);
    }

    [Theory]
    [InlineData("0.0.0.0"), InlineData("::"), InlineData("127.0.0.1"), InlineData("192.0.2.1")]
    public async Task An_address_that_isnt_this_computers_is_refused_with_an_explanation(string address) =>
        Assert.Contains($"can't find this one at \"{address}\"", (await Assert.ThrowsAsync<IOException>(() => TestServer.Open(address))).Message);
}
