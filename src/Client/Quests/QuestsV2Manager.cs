namespace Vexillora.Client.Quests;

/// <summary>The player's quests, as the server tells them.</summary>
public static class QuestsV2Manager
{
    /// <summary>Rewards of these kinds are announced on the quest screen.</summary>
    public static readonly string[] questGroups =
    [
        "QUEST-OPTIONAL-AVAILABLE", "QUEST-GROUP-START-0", "QUEST-GROUP-START-1", "QUEST-GROUP-START-2", "QUEST-GROUP-START-3", "QUEST-GROUP-START-4",
        "QUEST-GROUP-CLOSE-1", "QUEST-GROUP-CLOSE-2", "QUEST-GROUP-CLOSE-3", "QUEST-GROUP-CLOSE-4", "QUEST-GROUP-CLOSE-5",
    ];

    public static JsonValue questsData = JsonValue.Missing, optionalQuestsDataForSelecting = JsonValue.Missing;

    public static void Reset() => questsData = optionalQuestsDataForSelecting = JsonValue.Missing;

    public static void OnQuestsChanged(JsonValue message) => questsData = message;

    /// <summary>Opens the quest screen in one of its views, as soon as there are quests.</summary>
    public static void LoadAndDraw(SceneMode mode, string state)
    {
        if (questsData == null) return;
        QuestsV2.state = state;
        World.Current.Load("QuestsV2", mode);
    }

    public static void OnOptionalQuestsLoaded(JsonValue message)
    {
        optionalQuestsDataForSelecting = message;
        QuestsV2.state = "OpenOptionalQuestsSelector";
        Main.LoadScene("QuestsV2");
    }
}

/// <summary>The quest screen.</summary>
public static class QuestsV2
{
    /// <summary>The view with which it opens.</summary>
    public static string state = "";
}

/// <summary>The screen that announces a reward.</summary>
public static class RewardSceneV2
{
    /// <summary>Where the player goes from there.</summary>
    public static string landingScene = "HomeScene";
}
