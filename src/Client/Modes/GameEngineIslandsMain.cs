namespace Vexillora.Client.Modes;

/// <summary>The running game on the islands, as the server tells it.</summary>
public static class GameEngineIslandsMain
{
    /// <summary>The islands are on their way: they must not be opened twice.</summary>
    public static bool sceneStartLoading;

    public static void OnGameStateChanged(JsonValue message) => Main.gameData = message;
    public static void OnInfoChanged(JsonValue message) => Main.infoData = message;

    public static void OnBoosterDataChanged(JsonValue message)
    {
        Main.boosterData = message;
        ConnectionManager.HideNetworkTresholdAlert();
    }
}
