using Vexillora.Client.Account;
using Vexillora.Server;
using static Vexillora.Client.Net.ConnectionManager;

namespace Vexillora.Net.Tests;

/// <summary>Tests the client together with the real server. They implement the protocol separately and share no code.</summary>
public sealed class LocalServerTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("vexillora-server").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public async Task A_new_guest_gets_an_account_and_can_log_in_again()
    {
        await using var server = await GameServer.StartAsync(new GameServerOptions { DataFolder = folder });
        using var player = new Player(auth: "");
        EncryptionManager.pubKey = File.ReadAllText(server.PublicKeyFile);
        connectionConfigJson = JsonValue.Missing;
        GetUrl(server.ConfigurationAddress + "?12345", text => connectionConfigJson = JsonValue.Parse(text));
        player.WaitUntil(() => connectionConfigJson.Exists);
        server_address = connectionConfigJson["server_address"].Text;
        StartUp();
        player.WaitUntil(() => player.Events.Contains("NO_SAVED_USER_DATA"));

        Lang.langId = "hu";
        AccountManagement_helper.Acc_SendNewGUID(1, 0);
        var created = Answer("command", "acc_guid_create");
        Assert.True(created["error"] == "");
        (loginAuth, loginGuid, loginSecret) = ("GUID", created["ident"].Text, created["secret"].Text);
        AccountManagement_helper.ACC_SendExcitingGUID();
        var login = Answer("command", "acc_guid_login");
        var me = Answer("mydata");
        Assert.True(login["error"] == "" && login["userid"] == me["userid"] && me["userid"].Int > 100);

        ConnectionManager.Close();
        Assert.Equal(me["userid"], Answer("mydata")["userid"]);

        // Returns the next message of this type, and drops all messages before it.
        JsonValue Answer(string type, string? command = null)
        {
            var at = -1;
            player.WaitUntil(() => (at = player.Messages.FindIndex(text =>
                JsonValue.Parse(text) is var m && m["type"] == type && (command is null || m["command"] == command))) >= 0);
            var answer = JsonValue.Parse(player.Messages[at]);
            player.Messages.RemoveRange(0, at + 1);
            return answer;
        }
    }
}
