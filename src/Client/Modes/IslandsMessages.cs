namespace Vexillora.Client.Modes;

/// <summary>Handles the server's messages about the islands game (a quiz for one player), and opens and closes its screen.</summary>
[PersistentComponent]
sealed class IslandsMessages : Component
{
    static bool IsOpen => World.Current.ActiveScene.Name == Main.IslandsScene;

    void ON_SCENE_LOADED(Scene scene)
    {
        if (scene.Name == Main.IslandsScene) GameEngineIslandsMain.sceneStartLoading = false;
    }

    [HandlesMessage("islands")]
    static void HandleGame(JsonValue message)
    {
        if (message["gametype"] != null && !IsOpen && !GameEngineIslandsMain.sceneStartLoading)
        {
            GameEngineIslandsMain.sceneStartLoading = true;
            Main.ChangeScene(Main.IslandsScene);
        }
        GameEngineIslandsMain.OnGameStateChanged(message);
        Main.BroadcastToAll("OnIslandsGameStateChangedBroadcast", message);
    }

    [HandlesMessage("islandsinfo")]
    static void HandleInfo(JsonValue message)
    {
        if (message["info"] == "gameclosed" && IsOpen)
        {
            Main.DeferRemainingTasks();
            Main.ChangeScene("HomeScene");
            return;
        }
        GameEngineIslandsMain.OnInfoChanged(message);
        Main.BroadcastToAll("OnIslandsInfoChangedBroadcast", message);
    }

    [HandlesMessage("islandsbooster")] static void HandleBooster(JsonValue message) => GameEngineIslandsMain.OnBoosterDataChanged(message);
}
