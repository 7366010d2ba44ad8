namespace Vexillora.Client.Modes;

/// <summary>Takes the server's messages about the islands game (a quiz for one player), and opens and closes its screen.</summary>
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
