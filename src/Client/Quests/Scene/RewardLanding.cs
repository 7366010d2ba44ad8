namespace Vexillora.Client.Quests;

/// <summary>The screen that announces a reward.</summary>
public static class RewardSceneV2
{
    /// <summary>Where the player goes from there.</summary>
    public static string landingScene = "HomeScene";
}
