using System.Text.Json.Nodes;
using Microsoft.Extensions.Time.Testing;
using Vexillora.Client.Account;
using Vexillora.Server;
using JsonValue = Vexillora.Engine.JsonValue;

namespace Vexillora.Match.Tests;

/// <summary>
/// The real client at the real server, both in this program and on one clock that runs as fast as they can follow. A person
/// plays: she looks at the state of the match and makes her moves.
/// </summary>
public sealed class Evening : IDisposable
{
    const double Frame = 1 / 30.0;
    const int FramesBetweenNews = 12;

    static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);

    readonly string folder = Directory.CreateTempSubdirectory("vexillora-match-").FullName;
    readonly List<string> faults = [];
    readonly Bell bell;
    string lastMove = "";

    public Evening()
    {
        Server = GameServer.StartAsync(new GameServerOptions { DataFolder = Path.Combine(folder, "server"), Time = Clock }).GetAwaiter().GetResult();
        var home = AppContext.BaseDirectory;
        var painter = new Painter(Theme.Load(Path.Combine(home, "Assets", "Theme.xml")), new IconSet(Path.Combine(home, "Assets", "Icons")), new Typesetter(Path.Combine(home, "fonts")));
        Lang.DeviceLanguage = "en";
        ConnectionManager.connectionConfigJson = JsonValue.Missing;
        World.Fault += Note;
        Ui = new Interface(World, painter);
        GameClient.Start(World, Ui, new ClientOptions
        {
            Mute = true, Clock = Clock, DataFolder = Path.Combine(folder, "client"),
            ConfigAddress = Server.ConfigurationAddress.ToString(), ServerKey = File.ReadAllText(Server.PublicKeyFile),
        });
        var ringer = new Node("Bell");
        bell = ringer.Add<Bell>();
        World.KeepForever(ringer);
        Storage.Settings.Set("tos", "ok");
        Until("AccountManagement", () => World.ActiveScene.Name == "AccountManagement");
        AccountManagement_helper.Acc_SendNewGUID(2, 0);
        Until("the player's data", () => Main.myData.Exists);
    }

    public World World { get; } = new();
    public Interface Ui { get; }
    public GameServer Server { get; }
    public FakeTimeProvider Clock { get; } = new(new DateTimeOffset(2026, 12, 25, 12, 0, 0, TimeSpan.Zero));

    /// <summary>Everything that went wrong inside the client.</summary>
    public string Faults => string.Join("\n", faults);

    public static GameState Game => GameEngineV2Main.gameData!;
    public static int Me => Main.myData["userid"].Int;

    void Note(string where, Exception e) => faults.Add($"{where}: {e}");

    /// <summary>Makes the server do something; see its director.</summary>
    public JsonObject Order(string order) => Server.Direct(JsonNode.Parse(order.Replace("$me", Me.ToString()))!.AsObject());

    /// <summary>Lets time pass on both sides. Whatever the server has said by then, the client has heard.</summary>
    public void Pass(double seconds)
    {
        for (var frames = Math.Max(1, (int)Math.Round(seconds / Frame)); frames > 0; frames -= FramesBetweenNews)
        {
            for (var i = 0; i < Math.Min(frames, FramesBetweenNews); i++)
            {
                Clock.Advance(TimeSpan.FromSeconds(Frame));
                World.Step(Frame);
            }
            Listen();
        }
    }

    /// <summary>Asks for something small: its answer comes behind everything that was said before.</summary>
    void Listen()
    {
        if (!ConnV2.connected || !Main.myData.Exists)
        {
            Thread.Sleep(3); // a connection on its way takes real time
            return;
        }
        var before = bell.Rings;
        ConnectionManager.SendFriendList();
        StandStill("an answer", () => bell.Rings != before || !ConnV2.connected);
    }

    public void Until(string what, Func<bool> isSo, double longest = 60)
    {
        var end = DateTime.UtcNow + Patience;
        for (var passed = 0.0; !isSo(); passed += FramesBetweenNews * Frame)
        {
            // Outside of a match the network has no barrier to wait for, so real time counts too.
            Assert.True(passed < longest || DateTime.UtcNow < end, $"waited in vain: {what}; now on {World.ActiveScene.Name}\n{Faults}");
            Pass(FramesBetweenNews * Frame);
        }
    }

    /// <summary>The cable is pulled and put back.</summary>
    public void LoseConnection()
    {
        Order("""{"do":"disconnect","userid":$me}""");
        StandStill("the end of the connection", () => !ConnV2.connected);
        Until("another attempt", () => ConnectionManager.reconnectCounter > 0 || ConnV2.connected);
        StandStill("the connection", () => ConnV2.connected && Main.clientState is "LOGIN_READY" or "CLIENT_READY");
        Listen();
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

    /// <summary>Plays on until something is so, looking at the screen after each step.</summary>
    public void Play(Func<bool> until, Action? look = null)
    {
        for (var passed = 0.0; !until(); passed += FramesBetweenNews * Frame)
        {
            Assert.True(passed < 30 * 60, $"the match is stuck in {Game.state}/{Game.phase}");
            Move();
            Pass(FramesBetweenNews * Frame);
            look?.Invoke();
            Assert.True(Faults == "", Faults);
        }
    }

    /// <summary>One move each time one is awaited.</summary>
    void Move()
    {
        if (GameEngineV2Main.gameData is not { } game) return;
        if (World.IsOpen("massGameStepBtn")) Click("massGameStepBtn");
        if (GameEngineV2Main.myPlayer is not { } me) return;
        var now = $"{game.state}/{game.round}/{game.turn}/{game.phase}/{game.question.question}/{game.available}";
        if (now == lastMove) return;
        lastMove = now;
        switch (game.phase)
        {
            case "TUTORIAL": ConnectionManager.SendInGameTutorialStepData(); break;
            case "SELECTION" when GameEngineV2Main.massGameData?.action ?? me.action: ConnectionManager.SelectVXGameArea(1 + int.TrailingZeroCount(game.available)); break;
            case "MCQANSWER" when me.action: Click("A" + (1 + game.round % 4)); break;
            case "GQANSWER" when me.action:
                foreach (var key in "1900") Click("numberPanel/" + key);
                Click("OK");
                break;
        }
    }

    public void Click(string name)
    {
        Ui.Handle(new InputFrame()); // arranges what is new
        var at = World.All<Element>().First(element => element.Active && ("/" + element.Path).EndsWith("/" + name)).Middle;
        Ui.Handle(new InputFrame { Pointer = at });
        Ui.Handle(new InputFrame { Pointer = at, Down = true });
        Ui.Handle(new InputFrame { Pointer = at });
    }

    public void Dispose()
    {
        World.Load("WaitingScene"); // a match ends with its screen
        World.Step(0);
        World.Fault -= Note;
        ConnV2.Close();
        ConnV2.ResetWebsocket();
        GameClient.Close();
        Server.DisposeAsync().AsTask().GetAwaiter().GetResult();
        Directory.Delete(folder, recursive: true);
    }

    sealed class Bell : Component
    {
        public int Rings;
        void OnFriendlistData() => Rings++;
    }
}
