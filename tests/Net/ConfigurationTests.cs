using System.Net;
using System.Text;
using static Vexillora.Client.Net.ConnectionManager;

namespace Vexillora.Net.Tests;

public sealed class ConfigurationTests : IDisposable
{
    readonly HttpListener host = new();
    readonly string address;
    readonly Player player = new();

    public ConfigurationTests()
    {
        using (var free = new System.Net.Sockets.TcpListener(IPAddress.Loopback, 0))
        {
            free.Start();
            address = $"http://127.0.0.1:{((IPEndPoint)free.LocalEndpoint).Port}/";
        }
        host.Prefixes.Add(address);
        host.Start();
    }

    public void Dispose()
    {
        player.Dispose();
        host.Close();
    }

    static void Answer(HttpListenerContext request, int status, string text)
    {
        request.Response.StatusCode = status;
        request.Response.Close(Encoding.UTF8.GetBytes(text), willBlock: true);
    }

    [Fact]
    public void A_download_returns_the_configuration_or_reports_a_failure()
    {
        void Keep(string text) => connectionConfigJson = JsonValue.Parse(text);
        connectionConfigJson = JsonValue.Missing;
        foreach (var (status, text) in new[] { (404, "{}"), (500, ""), (200, "<html>Log in to this network</html>") })
        {
            GetUrl(address, Keep);
            Answer(host.GetContext(), status, text);
            player.WaitUntil(() => player.Events.Remove("GET_URL_FAILED"));
            Assert.False(connectionConfigJson.Exists);
        }

        GetUrl(address, Keep);
        Answer(host.GetContext(), 200, """{"maintenance":false}""");
        player.WaitUntil(() => connectionConfigJson.Exists);
        player.AdvanceFrame(11);
        Assert.Empty(player.Events);

        // A download that was cancelled on purpose isn't reported as failed.
        GetUrl(address, Keep);
        Answer(host.GetContext(), 200, "{}");
        player.WaitUntil(() => connectionConfigJson["maintenance"] == null);
        reconnectCounter = 4;
        OnClosed();
        player.AdvanceFrame(11);
        player.AdvanceFrame();
        Assert.Equal(["CONN_ON_CLOSED"], player.Events);
    }

    [Fact]
    public void Only_the_latest_download_is_used()
    {
        var came = new List<string>();
        GetUrl(address + "first", came.Add);
        var first = host.GetContext();
        GetUrl(address + "second", came.Add);
        var second = host.GetContext();
        Answer(second, 200, "second");
        try
        {
            Answer(first, 200, "first");
        }
        catch (HttpListenerException)
        {
            // the client has already closed this connection
        }
        player.WaitUntil(() => came.Count > 0);
        player.AdvanceFrame();
        Assert.Equal(["second"], came);
        Assert.Empty(player.Events);
    }

    [Fact]
    public void A_notice_is_shown_while_a_reply_takes_long()
    {
        var notice = World.Current.PersistentScene.Root.Add(new Node("notice"));
        instance!.networkTresholdAlert = notice;
        connActionTreshold = 2500;
        HideNetworkTresholdAlert();

        ShowNetworkTresholdAlert();
        player.AdvanceFrame(1.5);
        ShowNetworkTresholdAlert(); // the client sends another command, which restarts the waiting time
        player.AdvanceFrame(1.5);
        Assert.False(notice.Active);
        player.AdvanceFrame(0.6);
        Assert.True(notice.Active);
        HideNetworkTresholdAlert();
        Assert.False(notice.Active);

        ShowNetworkTresholdAlert();
        HideNetworkTresholdAlert();
        player.AdvanceFrame(5);
        Assert.False(notice.Active);
    }
}
