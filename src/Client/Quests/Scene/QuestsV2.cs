namespace Vexillora.Client.Quests;

/// <summary>The window that describes a quest.</summary>
public static class QuestV2DescWindow
{
    public static QuestItem? actItem;
}

/// <summary>The quest screen.</summary>
public static class QuestsV2
{
    /// <summary>The view with which it opens.</summary>
    public static string state = "";

    /// <summary>The package that the hub shows.</summary>
    public static string questHubSelected = "general";

    public static Component? instance => null;
    public static void DrawStatic() { }
}

/// <summary>The screen that announces a reward.</summary>
public static class RewardSceneV2
{
    /// <summary>Where the player goes from there.</summary>
    public static string landingScene = "HomeScene";
}
