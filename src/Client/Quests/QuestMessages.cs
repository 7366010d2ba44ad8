namespace Vexillora.Client.Quests;

/// <summary>Handles the server's messages about quests and rewards.</summary>
static class QuestMessages
{
    [Told("quests")]
    static void TakeQuests(JsonValue message)
    {
        QuestsV2Manager.OnQuestsChanged(message);
        Main.BroadcastToAll("OnQuestsChanged2");
    }

    [Told("optional_quests")]
    static void TakeChoice(JsonValue message)
    {
        QuestsV2Manager.OnOptionalQuestsLoaded(message);
        CoopUtil.ReEnableButtons();
    }

    [Told("reward")]
    static void TakeReward(JsonValue message)
    {
        Main.rewardData = message;
        Main.CheckReward();
        Main.BroadcastToAll("OnRewardData", message);
    }

    [Told("legend_bonus_list")] static void TakeLegendBonus(JsonValue list) => Main.BroadcastToAll("OnLegendBonusListData", Main.legendBonusList = list);
}
