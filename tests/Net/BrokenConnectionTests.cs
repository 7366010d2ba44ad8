using System.Diagnostics;

namespace Vexillora.Net.Tests;

/// <summary>Runs the whole client without a window, on a connection that breaks all the time.</summary>
public sealed class BrokenConnectionTests : IDisposable
{
    const int Cuts = 1000;

    readonly World world = new();
    readonly FakeServer server = new();
    readonly List<string> trace = [];

    public BrokenConnectionTests()
    {
        var home = AppContext.BaseDirectory;
        var painter = new Painter(
            Theme.Load(Path.Combine(home, "Assets", "Theme.xml")), new IconSet(Path.Combine(home, "Assets", "Icons")), new Typesetter(Path.Combine(home, "fonts")));
        Log.Sink = line => { lock (trace) trace.Add(line); };
        ConnectionManager.connectionConfigJson = JsonValue.Missing;
        Storage.Settings.Set("tos", "ok");
        Storage.Settings.Set("loginAuth", "GUID");
        Storage.Secrets.Write("loginSecret", "s3cret");
        GameClient.Start(world, new UserInterface(world, painter), new ClientOptions { Mute = true, ConfigAddress = server.ConfigurationAddress, ServerKey = FakeServer.PublicKey });
    }

    public void Dispose()
    {
        GameClient.Close();
        ConnV2.ResetWebsocket();
        server.Dispose();
        Log.Sink = null;
        foreach (var key in new[] { "tos", "loginAuth" }) Storage.Settings.Delete(key);
    }

    /// <summary>The connection breaks anywhere: in the configuration, before or within the handshake, within a WebSocket frame, and during the game.</summary>
    [Fact]
    public void The_client_recovers_from_a_thousand_broken_connections()
    {
        var random = new Random(5);
        var (lines, alerts, homecomings) = (0, 0, 0);
        server.GetByteLimit = () => Interlocked.Increment(ref lines) <= Cuts ? random.Next(random.Next(3) == 0 ? 4000 : 500) : int.MaxValue;
        server.OnMessage = (guest, text) =>
        {
            if (!text.Contains("acc_guid_login"))
            {
                guest.Send("""{"type":"pong","uts":"1"}""" + new string('\0', 300));
                return;
            }
            guest.SendDeflated("""{"type":"command","command":"acc_guid_login","error":"","userid":123,"connid":1,"gameid":0}""");
            guest.Send("""{"type":"mydata","userid":123,"name":"Ada","sex":2,"langid":1,"flags64":8}""");
        };

        var patience = Stopwatch.StartNew();
        var (isHome, seen) = (false, 0);
        while (!(isHome && lines > Cuts))
        {
            if (seen != lines) // each new connection restarts the time limit, so that the test doesn't fail on a busy machine
            {
                seen = lines;
                patience.Restart();
            }
            Assert.True(patience.Elapsed.TotalSeconds < 60, $"Stuck after {lines} lines: {Main.clientState}, {world.ActiveScene.Name}\n{string.Join('\n', trace.TakeLast(30))}");
            world.Step(.2);
            Thread.Yield();
            if (Main.actAlertDialog is { } alert && alert != null)
            {
                alerts++;
                Main.AlertOnOk(AlertDialog.instance.callbackId);
            }
            var wasHome = isHome;
            isHome = Main.clientState == "CLIENT_READY" && ConnV2.connected && world.ActiveScene.Name == "HomeScene";
            if (isHome && !wasHome) homecomings++;
            if (isHome) ConnectionManager.SendGameReady();
        }
        Assert.True(alerts > 5 && homecomings > 50, $"{alerts} alerts, {homecomings} homecomings");
        Assert.Equal(1, server.Connections.Count(guest => !guest.IsClosed));
    }
}
