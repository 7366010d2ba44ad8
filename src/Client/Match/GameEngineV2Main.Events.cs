using Vexillora.Client.Map;

namespace Vexillora.Client.Match;

/// <summary>Part of GameEngineV2Main that updates the match screen after each message from the server.</summary>
public sealed partial class GameEngineV2Main
{
    public UICanvas uiCanvas = null!;
    public Area3D area3D = null!;
    /// <summary>The window's aspect ratio in the last frame: "16:9" or "4:3".</summary>
    string aspectName = "";

    protected override void Created()
    {
        instance = this;
        area3D = Node.Add(new Node("area3D")).Add<Area3D>();
        Binding.Fill(this, Node);
    }

    /// <summary>Draws the state of the match, because messages about it may have arrived while the screen was loading.</summary>
    protected override void FirstFrame()
    {
        GetMapDesing();
        if (massGameData is not null) OnMassGameStateChangedBroadcast(null);
        else if (gameData is not null) OnGameStateChangedBroadcast();
        CallLater(nameof(ShowEarlyMoves), 0); // when all parts of the screen have drawn the state
    }

    void ShowEarlyMoves()
    {
        foreach (var move in earlyMoves)
        {
            infoData = move;
            OnInfoChangedBroadcast();
        }
        earlyMoves.Clear();
    }

    /// <summary>Adapts the screen when the window's aspect ratio has changed.</summary>
    protected override void Frame()
    {
        if (gameData is not { } game || aspectName == GetAspectName()) return;
        aspectName = GetAspectName();
        SetOrientation(game);
        area3D.FitCameraToWindow();
    }

    protected override void Destroyed()
    {
        if (instance == this) instance = null;
        if (sceneStartLoading) return; // the state already belongs to the next match, so it must stay
        ClearMatch();
        Main.instance.RemoveNetworkLatencyThreshold();
    }

    public void OnGameStateChangedBroadcast()
    {
        if (sceneStartLoading) return; // the message is about the next match, whose own screen is loading
        DrawAll();
        StartMusic();
    }

    public void OnMassGameStateChangedBroadcast(JsonValue? message)
    {
        if (sceneStartLoading) return;
        var game = message?["game"] ?? JsonValue.Missing;
        if (game["phase"].Exists || game["distribution"].Text != "") DrawAll();
        else if (game["users"].Exists || game["p1"]["users"].Exists || game["p2"]["users"].Exists) Draw2D();
        StartMusic();
    }

    /// <summary>Updates the match screen after a message that a player has made a move or has left, or that the match is closed.</summary>
    public void OnInfoChangedBroadcast()
    {
        uiCanvas.DrawInfoChange();
        area3D.DrawInfoChange();
        ConnectionManager.HideNetworkTresholdAlert(); // the server has answered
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
        Draw2D();
    }

    void Draw2D()
    {
        uiCanvas.DrawGameSateChange();
        TutorialV2.DrawGameSateChange();
    }

    void StartMusic()
    {
        var sounds = SoundManager.instance;
        SoundManager.FadeMusic(sounds.defaultMusic);
        SoundManager.PlayMusic(sounds.compAmbient, sounds.ambientSource);
        // Windows that open within the next second still know that the player has reconnected.
        if (Main.reconnectToGame) World.Tweens.Start(Main.instance.Node, new Sequence().Wait(1).Call(() => Main.reconnectToGame = false));
    }
}
