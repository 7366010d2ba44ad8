namespace Vexillora.Client.Core;

/// <summary>The way from screen to screen and back.</summary>
public sealed partial class Main
{
    static readonly string[] unrecorded = ["RewardSceneV2", "WaitingScene", "GameEngineV2Scene"];

    /// <summary>Screens asked for that will replace the present one, but aren't there yet.</summary>
    static readonly List<string> comingScenes = [];

    /// <summary>Opens a screen behind the transition and remembers it for the way back.</summary>
    public static void ChangeScene(string sceneName, SceneMode mode = SceneMode.Single)
    {
        if (mode == SceneMode.OnTop && World.Current.Scenes.Any(s => s.Name == sceneName)) return;
        if (sceneName == "WaitingScene") instance.sceneTransition.Hide();
        else instance.sceneTransition.Show();
        if (sceneName == "HomeScene") history = [];
        if (sceneName == "ProfileV2_external") mode = SceneMode.OnTop;
        else if (mode == SceneMode.Single && !unrecorded.Contains(sceneName) && (history.Count < 2 || history[^1] != sceneName)) history.Add(sceneName);

        if (mode == SceneMode.Single) comingScenes.Add(sceneName);
        World.Current.Tweens.Number(instance.Node, 0, 1, .1, _ => { }).Then(() => World.Current.Load(sceneName, mode));
    }

    /// <summary>Opens a screen in the next frame, without transition and history.</summary>
    public static void LoadScene(string sceneName)
    {
        comingScenes.Add(sceneName);
        World.Current.Load(sceneName);
    }

    public static void HistoryBack()
    {
        foreach (var scene in history) TraceLog("Vexillora.Main.HistoryBack: " + scene);
        if (history.Count < 2)
        {
            HistoryHome();
            return;
        }
        var previous = history[^2];
        history.RemoveRange(history.Count - 2, 2);
        ChangeScene(previous);
    }

    public static void HistoryHome() => ChangeScene("HomeScene");

    void OnSceneLoaded(Scene scene)
    {
        comingScenes.Remove(scene.Name);
        SettleAlert();
        BroadcastToAll("ON_SCENE_LOADED", scene);
        World.Tweens.Start(Node, new Sequence().Wait(.1).Call(sceneTransition.Hide));
        ClientLog(scene.Name, "");
    }
}
