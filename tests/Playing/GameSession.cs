using System.Text.Json.Nodes;
using Vexillora.Server;
using JsonValue = Vexillora.Engine.JsonValue;

namespace Vexillora.Playing;

/// <summary>
/// Runs the real client and the real server in one process, on a simulated clock that runs as fast as both can follow. A guest is logged
/// in at the start. With "isStranger" nobody is logged in, and both run in real time.
/// </summary>
public partial class GameSession : ClientDriver
{
    /// <summary>Number of frames after which the client waits for all messages that the server has sent.</summary>
    const int FramesBetweenSyncs = 12;

    readonly string folder = Directory.CreateTempSubdirectory("vexillora-evening-").FullName;
    readonly bool isStranger;
    FriendListCounter friendListCounter = null!;
    int framesSinceSync;

    public GameSession(bool isStranger = false, string settings = "")
    {
        this.isStranger = isStranger;
        if (settings != "")
        {
            Directory.CreateDirectory(ClientFolder);
            File.WriteAllText(Path.Combine(ClientFolder, "settings.json"), settings);
        }
        OpenServer();
        StartClient();
        if (isStranger) return;
        Storage.Settings.Set("tos", "ok");
        WaitUntil("AccountManagement");
        AccountManagement_helper.Acc_SendNewGUID(2, 0);
        WaitUntil(() => Main.clientState == "CLIENT_READY" && Screen == "HomeScene", "the guest's home");
    }

    public GameServer Server { get; private set; } = null!;
    public string ClientFolder => Path.Combine(folder, "client");
    public static int Me => Main.myData["userid"].Int;

    public void OpenServer()
    {
        Server = GameServer.StartAsync(new GameServerOptions { DataFolder = Path.Combine(folder, "server"), Time = isStranger ? TimeProvider.System : Clock }).GetAwaiter().GetResult();
        // turns off seasonal events, whose windows would open over the screens under test
        Server.ExecuteTestOrder(new() { ["do"] = "feast", ["name"] = "" });
    }

    public void CloseServer() => Server.DisposeAsync().AsTask().GetAwaiter().GetResult();

    /// <summary>Starts the client with the login and settings from its data folder. "device" is the computer's language.</summary>
    public void StartClient(string device = "en")
    {
        Lang.DeviceLanguage = device;
        ConnectionManager.connectionConfigJson = JsonValue.Missing;
        World = new World();
        Ui = new UserInterface(World, Painter);
        GameClient.Start(World, Ui, new ClientOptions
        {
            Mute = true,
            Clock = isStranger ? TimeProvider.System : Clock,
            DataFolder = ClientFolder,
            ConfigAddress = Server.ConfigurationAddress.ToString(),
            ServerKey = File.ReadAllText(Server.PublicKeyFile),
        });
        var ringer = new Node("Bell");
        friendListCounter = ringer.Add<FriendListCounter>();
        World.MakePersistent(ringer);
    }

    public void CloseClient()
    {
        World.Load("WaitingScene"); // closes the match screen, which also ends the match in the client
        World.Step(0);
        ConnV2.Close();
        ConnV2.ResetWebsocket();
        GameClient.Close();
    }

    public override void Dispose()
    {
        CloseClient();
        base.Dispose();
        CloseServer();
        for (var tries = 0; ; tries++)
            try
            {
                Directory.Delete(folder, recursive: true);
                return;
            }
            catch (IOException) when (tries < 50) // a background task may still write a generated 3D model into the cache
            {
                Thread.Sleep(100);
            }
    }

    /// <summary>
    /// Sends a command to the server that makes something happen there (see src/Server/Testing/SCRIPTS.md), and returns its answer.
    /// "$me" stands for the player's id.
    /// </summary>
    public JsonObject RunTestOrder(string order) => Server.ExecuteTestOrder(JsonNode.Parse(order.Replace("$me", Me.ToString()))!.AsObject());

    /// <summary>Returns the latest confirmation code that the server mailed to an address.</summary>
    public string GetMailedCode(string address) => Server.Outbox.Last(mail => mail.To == address && mail.Code != "").Code;

    protected override void Step()
    {
        if (isStranger)
        {
            Thread.Yield();
            Log.Tracing = true; // logging in turns off the detailed log, which tests search for secrets
        }
        base.Step();
        Ui.Handle(new InputFrame { Pointer = Ui.Pointer }); // updates the layout of new elements
        if (!isStranger && ++framesSinceSync >= FramesBetweenSyncs) AwaitMessages();
    }

    /// <summary>Clicks an element, one frame after the previous click, so that the screen can react to that one first.</summary>
    public override void Click(Func<Element, bool> isMatch, string name)
    {
        Step();
        base.Click(isMatch, name);
    }

    /// <summary>Advances the time of client and server, then waits until the client has received all messages that the server has sent.</summary>
    public override void Wait(double seconds)
    {
        base.Wait(seconds);
        if (!isStranger) AwaitMessages();
    }

    /// <summary>Waits until the client has received all earlier messages: requests the friend list, whose reply arrives after them.</summary>
    void AwaitMessages()
    {
        framesSinceSync = 0;
        if (!ConnV2.connected || !Main.myData.Exists || Main.clientState is not ("LOGIN_READY" or "CLIENT_READY"))
        {
            // Connecting takes real time. The game's clock stands still meanwhile, so that no match continues without the player.
            for (var end = DateTime.UtcNow.AddSeconds(1); ; World.Step(0))
            {
                Thread.Sleep(3);
                if (Main.clientState is not ("DOWNLOAD_CONFIG" or "START_COMMUNICATION" or "CONN_ON_CONNECTED" or "LOGIN_WITH_EXCITING_USER_DATA")
                    || IsShown("AlertDialog") || DateTime.UtcNow > end) return;
            }
        }
        var before = friendListCounter.Received;
        ConnectionManager.SendFriendList();
        AwaitNetwork("an answer", () => friendListCounter.Received != before || !ConnV2.connected);
    }

    /// <summary>Waits in real time for the network, while the game's clock stands still.</summary>
    void AwaitNetwork(string what, Func<bool> condition)
    {
        for (var end = DateTime.UtcNow + Timeout; !condition();)
        {
            Assert.True(DateTime.UtcNow < end, $"waited in vain: {what}");
            World.Step(0);
            Thread.Yield();
        }
    }

    /// <summary>Cuts the player's connection and waits until the client has reconnected.</summary>
    public void LoseConnection()
    {
        RunTestOrder("""{"do":"disconnect","userid":$me}""");
        AwaitNetwork("the end of the connection", () => !ConnV2.connected);
        WaitUntil(() => ConnectionManager.reconnectCounter > 0 || ConnV2.connected, "another attempt");
        AwaitNetwork("the connection", () => ConnV2.connected && Main.clientState is "LOGIN_READY" or "CLIENT_READY");
        AwaitMessages();
    }

    /// <summary>Minimises the window for a moment, and waits until the client has returned to the current screen, such as a match.</summary>
    public void Minimise()
    {
        var screen = Screen;
        GameClient.SetMinimised(true);
        GameClient.SetMinimised(false);
        WaitUntil("WaitingScene");
        WaitUntil(screen);
    }

    sealed class FriendListCounter : Component
    {
        public int Received;
        void OnFriendlistData() => Received++;
    }
}
