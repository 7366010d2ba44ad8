using Vexillora.Client.Map;

namespace Vexillora.Client.Match;

/// <summary>What the match screen does when a message has been read.</summary>
public sealed partial class GameEngineV2Main
{
    public UICanvas uiCanvas = null!;
    public Area3D area3D = null!;
    string shape = "";

    protected override void Created()
    {
        instance = this;
        area3D = Node.Add(new Node("area3D")).Add<Area3D>();
        Binding.Fill(this, Node);
    }

    /// <summary>Messages may have come while the screen was on its way.</summary>
    protected override void FirstFrame()
    {
        GetMapDesing();
        if (massGameData is not null) OnMassGameStateChangedBroadcast(null);
        else if (gameData is not null) OnGameStateChangedBroadcast();
    }

    /// <summary>The window may change its shape at any time.</summary>
    protected override void Frame()
    {
        if (gameData is not { } game || shape == GetAspectName()) return;
        shape = GetAspectName();
        SetOrientation(game);
        area3D.FollowWindow();
    }

    protected override void Destroyed()
    {
        if (instance == this) instance = null;
        if (sceneStartLoading) return; // the next match has begun: what is known by now is about that one
        Forget();
        Main.instance.RemoveNetworkLatencyThreshold();
    }

    public void OnGameStateChangedBroadcast()
    {
        if (sceneStartLoading) return; // the next match has a screen of its own
        DrawAll();
        SetMood();
    }

    public void OnMassGameStateChangedBroadcast(JsonValue? message)
    {
        if (sceneStartLoading) return;
        var game = message?["game"] ?? JsonValue.Missing;
        if (game["phase"].Exists || game["distribution"].Text != "") DrawAll();
        else if (game["users"].Exists || game["p1"]["users"].Exists || game["p2"]["users"].Exists) DrawFlat();
        SetMood();
    }

    public void OnInfoChangedBroadcast()
    {
        uiCanvas.DrawInfoChange();
        area3D.DrawInfoChange();
        ConnectionManager.HideNetworkTresholdAlert(); // the server has heard the player
    }

    public static void OnBoosterDataChanged(JsonValue message)
    {
        boosterData = JsonRecord.Read<Booster>(message);
        Trace("OnBoosterDataChanged", boosterData);
        ConnectionManager.HideNetworkTresholdAlert();
        Main.BroadcastToAll("DrawBoosterDataChange", boosterData);
    }

    public void OnMessageDataChanged(JsonValue message)
    {
        messageData = JsonRecord.Read<MessageData>(message);
        Trace("OnMessageDataChanged", messageData);
        Main.BroadcastToAll("DrawMessageDataChange", messageData);
    }

    void DrawAll()
    {
        area3D.DrawGameSateChange();
        DrawFlat();
    }

    void DrawFlat()
    {
        uiCanvas.DrawGameSateChange();
        TutorialV2.DrawGameSateChange();
    }

    void SetMood()
    {
        var sounds = SoundManager.instance;
        SoundManager.FadeMusic(sounds.defaultMusic);
        SoundManager.PlayMusic(sounds.compAmbient, sounds.ambientSource);
        // Windows that open within the next second know that the player comes back to them.
        if (Main.reconnectToGame) World.Tweens.Start(Main.instance.Node, new Sequence().Wait(1).Call(() => Main.reconnectToGame = false));
    }
}
