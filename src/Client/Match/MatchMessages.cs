namespace Vexillora.Client.Match;

/// <summary>Handles the server's messages about matches. Opens and leaves the match screen, and starts the timeout for the next message.</summary>
[PersistentComponent]
sealed class MatchMessages : Component
{
    void ON_SCENE_LOADED(Scene scene)
    {
        if (scene.Name == Main.MatchScene) GameEngineV2Main.sceneStartLoading = false;
    }

    [HandlesMessage("game")]
    static void HandleGame(JsonValue message)
    {
        if (message["gametype"] != null && TryBeginLoading(message)) Main.ChangeScene(Main.MatchScene);
        GameEngineV2Main.OnGameStateChanged(message);
        Main.BroadcastToAll("OnGameStateChangedBroadcast", message);
        Main.SetMatchTimeout(GameEngineV2Main.gameData is { gametype: > 0 } game ? game.duration : 0);
    }

    [HandlesMessage("mass")]
    static void HandleMassGame(JsonValue message)
    {
        if (TryBeginLoading(message["game"])) Main.LoadScene(Main.MatchScene);
        var before = GameEngineV2Main.lastGameStateData is { } last
            ? (last.state, last.phase, last.round, last.turn, last.index)
            : ("", "", -1, -1, -1);
        GameEngineV2Main.OnMassGameStateChanged(message);
        var game = GameEngineV2Main.gameData;
        var mass = GameEngineV2Main.massGameData;
        var now = game is null
            ? ("", "", 0, 0, -1)
            : (game.state, game.phase, game.round, game.turn, mass?.index ?? -1);
        // After a reconnect everything is redrawn, because another question may have been asked in the same turn.
        if (now != before || GameEngineV2Main.IsWholeState(message["game"])) Main.BroadcastToAll("OnMassGameStateChangedBroadcast", message);
        Main.BroadcastToAll("OnMassGameStateChangedBroadcastFixed", message);
        Main.SetMatchTimeout(mass?.game?.duration ?? 0);
    }

    /// <summary>
    /// Returns whether the match screen must be opened for this message. If so, marks the screen as loading, so that it isn't opened twice.
    /// </summary>
    static bool TryBeginLoading(JsonValue game)
    {
        // A new match gets a new screen, even while the results of the last match are shown.
        var isOpenAlready = GameEngineV2Main.sceneStartLoading || IsMatchScreenOpen && !GameEngineV2Main.IsOtherMatch(game);
        if (isOpenAlready) return false;
        GameEngineV2Main.sceneStartLoading = true;
        return true;
    }

    static bool IsMatchScreenOpen => World.Current.ActiveScene.Name == Main.MatchScene;

    [HandlesMessage("info")]
    static void HandleInfo(JsonValue message)
    {
        var kind = message["info"].Text;
        if (kind == "gameclosed" && GameEngineV2Main.sceneStartLoading && message["gameid"] == GameEngineV2Main.gameData?.gameid)
        {
            Main.AddTask("CONN_ON_DATA", message.ToString()); // the match screen can't be left before it has loaded
            Main.DeferRemainingTasks();
            return;
        }
        if (kind == "gameclosed" && IsMatchScreenOpen && GameEngineV2Main.gameData is { state: not "END" })
        {
            ConnectionManager.HideNetworkTresholdAlert();
            Main.DeferRemainingTasks();
            Main.ChangeScene(Main.SceneAfterMatch);
            ShowReason(message);
            return;
        }
        var isFirst = kind == "gamewait" && TryBeginLoading(message);
        GameEngineV2Main.OnInfoChanged(message);
        if (isFirst) Main.ChangeScene(Main.MatchScene);
        else Main.BroadcastToAll(kind == "gamewait" ? "OnGameWaitInfoChangedBroadcast" : "OnInfoChangedBroadcast", message);
        ShowReason(message);
    }

    /// <summary>
    /// Tells the player that somebody has ended his mass duel (a match of two large teams), even while he was offline, or that he can't leave it because he
    /// hosts it.
    /// </summary>
    static void ShowReason(JsonValue message)
    {
        if (message["error"] == "match_ended") Main.AlertDraw("", Lang.Get("massgame_a_ended"), true, false, "");
        if (message["error"] == "host_cant_leave") Main.AlertDraw("", Lang.Get("massgane_a_host_cant_leave"), true, false, "");
    }

    [HandlesMessage("booster")]
    static void HandleBooster(JsonValue message)
    {
        Main.boosterData = message;
        Main.BroadcastToAll("OnBoosterDataChanged", message);
        GameEngineV2Main.OnBoosterDataChanged(message);
    }

    [HandlesMessage("message")]
    static void HandlePlayerMessage(JsonValue message)
    {
        Main.messageData = message;
        Main.BroadcastToAll("OnMessageDataChanged", message);
    }
}
