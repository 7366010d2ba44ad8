namespace Vexillora.Client.Modes;

/// <summary>Messages of the run over the islands: they open and leave its screen.</summary>
[Lasting]
sealed class IslandsMessages : Component
{
    static bool IsOpen => World.Current.ActiveScene.Name == Main.IslandsScene;

    void ON_SCENE_LOADED(Scene scene)
    {
        if (scene.Name == Main.IslandsScene) GameEngineIslandsMain.sceneStartLoading = false;
    }

    [Told("islands")]
    static void TakeGame(JsonValue message)
    {
        if (message["gametype"] != null && !IsOpen && !GameEngineIslandsMain.sceneStartLoading)
        {
            GameEngineIslandsMain.sceneStartLoading = true;
            Main.ChangeScene(Main.IslandsScene);
        }
        GameEngineIslandsMain.OnGameStateChanged(message);
        Main.BroadcastToAll("OnIslandsGameStateChangedBroadcast", message);
    }

    [Told("islandsinfo")]
    static void TakeInfo(JsonValue message)
    {
        if (message["info"] == "gameclosed" && IsOpen)
        {
            Main.LetOthersWait();
            Main.ChangeScene("HomeScene");
            return;
        }
        GameEngineIslandsMain.OnInfoChanged(message);
        Main.BroadcastToAll("OnIslandsInfoChangedBroadcast", message);
    }

    [Told("islandsbooster")] static void TakeBooster(JsonValue message) => GameEngineIslandsMain.OnBoosterDataChanged(message);
}
