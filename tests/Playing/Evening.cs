using System.Text.Json.Nodes;
using Vexillora.Server;
using JsonValue = Vexillora.Engine.JsonValue;

namespace Vexillora.Playing;

/// <summary>
/// The real client at the real server, both in this program. A guest plays, and one clock for both sides runs as fast as they
/// can follow. Whoever wants to see how people come in begins as a stranger, before the first question of the game; then the
/// server has the world's own time.
/// </summary>
public partial class Evening : Person
{
    const int FramesBetweenNews = 12;

    readonly string folder = Directory.CreateTempSubdirectory("vexillora-evening-").FullName;
    readonly bool isStranger;
    Bell bell = null!;
    int sinceNews;

    public Evening(bool isStranger = false, string settings = "")
    {
        this.isStranger = isStranger;
        if (settings != "")
        {
            Directory.CreateDirectory(ClientFolder);
            File.WriteAllText(Path.Combine(ClientFolder, "settings.json"), settings);
        }
        OpenServer();
        Begin();
        if (isStranger) return;
        Storage.Settings.Set("tos", "ok");
        Until("AccountManagement");
        AccountManagement_helper.Acc_SendNewGUID(2, 0);
        Until(() => Main.clientState == "CLIENT_READY" && Screen == "HomeScene", "the guest's home");
    }

    public GameServer Server { get; private set; } = null!;
    public string ClientFolder => Path.Combine(folder, "client");
    public static int Me => Main.myData["userid"].Int;

    public void OpenServer()
    {
        Server = GameServer.StartAsync(new GameServerOptions { DataFolder = Path.Combine(folder, "server"), Time = isStranger ? TimeProvider.System : Clock }).GetAwaiter().GetResult();
        // No merchant steps in front of a test because it happens to be Easter.
        Server.Direct(new() { ["do"] = "feast", ["name"] = "" });
    }

    public void CloseServer() => Server.DisposeAsync().AsTask().GetAwaiter().GetResult();

    /// <summary>Starts the program; what it remembers is on the disk.</summary>
    public void Begin(string device = "en")
    {
        Lang.DeviceLanguage = device;
        ConnectionManager.connectionConfigJson = JsonValue.Missing;
        World = new World();
        Ui = new Interface(World, Painter);
        GameClient.Start(World, Ui, new ClientOptions
        {
            Mute = true,
            Clock = isStranger ? TimeProvider.System : Clock,
            DataFolder = ClientFolder,
            ConfigAddress = Server.ConfigurationAddress.ToString(),
            ServerKey = File.ReadAllText(Server.PublicKeyFile),
        });
        var ringer = new Node("Bell");
        bell = ringer.Add<Bell>();
        World.KeepForever(ringer);
    }

    /// <summary>Closes the program.</summary>
    public void End()
    {
        World.Load("WaitingScene"); // a match ends with its screen
        World.Step(0);
        ConnV2.Close();
        ConnV2.ResetWebsocket();
        GameClient.Close();
    }

    public override void Dispose()
    {
        End();
        base.Dispose();
        CloseServer();
        for (var tries = 0; ; tries++)
            try
            {
                Directory.Delete(folder, recursive: true);
                return;
            }
            catch (IOException) when (tries < 50) // a shape that was just finished is still being kept
            {
                Thread.Sleep(100);
            }
    }

    /// <summary>Makes the server do something; see its director.</summary>
    public JsonObject Order(string order) => Server.Direct(JsonNode.Parse(order.Replace("$me", Me.ToString()))!.AsObject());

    /// <summary>The latest code that was sent to an address.</summary>
    public string CodeFor(string address) => Server.Outbox.Last(mail => mail.To == address && mail.Code != "").Code;

    protected override void Step()
    {
        if (isStranger)
        {
            Thread.Yield();
            Log.Tracing = true; // also what is only traced for testers must hold no secret
        }
        base.Step();
        Ui.Handle(new InputFrame { Pointer = Ui.Pointer }); // arranges what is new
        if (!isStranger && ++sinceNews >= FramesBetweenNews) Listen();
    }

    /// <summary>The screen answers the last press before the next one comes.</summary>
    public override void Click(Func<Element, bool> isIt, string name)
    {
        Step();
        base.Click(isIt, name);
    }

    /// <summary>Lets time pass on both sides. Whatever the server has said by then, the client has heard.</summary>
    public override void Wait(double seconds)
    {
        base.Wait(seconds);
        if (!isStranger) Listen();
    }

    /// <summary>Asks for something small: its answer comes behind everything that was said before.</summary>
    void Listen()
    {
        sinceNews = 0;
        if (!ConnV2.connected || !Main.myData.Exists || Main.clientState is not ("LOGIN_READY" or "CLIENT_READY"))
        {
            // A connection on its way takes real time. While only the server can go on, no match runs away from the player.
            for (var end = DateTime.UtcNow.AddSeconds(1); ; World.Step(0))
            {
                Thread.Sleep(3);
                if (Main.clientState is not ("DOWNLOAD_CONFIG" or "START_COMMUNICATION" or "CONN_ON_CONNECTED" or "LOGIN_WITH_EXCITING_USER_DATA")
                    || Shows("AlertDialog") || DateTime.UtcNow > end) return;
            }
        }
        var before = bell.Rings;
        ConnectionManager.SendFriendList();
        StandStill("an answer", () => bell.Rings != before || !ConnV2.connected);
    }

    /// <summary>Waits for the network, which lives in real time, while no time passes in the game.</summary>
    void StandStill(string what, Func<bool> until)
    {
        for (var end = DateTime.UtcNow + Patience; !until();)
        {
            Assert.True(DateTime.UtcNow < end, $"waited in vain: {what}");
            World.Step(0);
            Thread.Yield();
        }
    }

    /// <summary>The cable is pulled and put back.</summary>
    public void LoseConnection()
    {
        Order("""{"do":"disconnect","userid":$me}""");
        StandStill("the end of the connection", () => !ConnV2.connected);
        Until(() => ConnectionManager.reconnectCounter > 0 || ConnV2.connected, "another attempt");
        StandStill("the connection", () => ConnV2.connected && Main.clientState is "LOGIN_READY" or "CLIENT_READY");
        Listen();
    }

    sealed class Bell : Component
    {
        public int Rings;
        void OnFriendlistData() => Rings++;
    }
}
