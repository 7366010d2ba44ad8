namespace Vexillora.Client.Quests;

/// <summary>Handles the server's messages about quests and rewards.</summary>
static class QuestMessages
{
    [HandlesMessage("quests")]
    static void HandleQuests(JsonValue message)
    {
        QuestsV2Manager.OnQuestsChanged(message);
        Main.BroadcastToAll("OnQuestsChanged2");
    }

    [HandlesMessage("optional_quests")]
    static void HandleOptionalQuests(JsonValue message)
    {
        QuestsV2Manager.OnOptionalQuestsLoaded(message);
        CoopUtil.ReEnableButtons();
    }

    [HandlesMessage("reward")]
    static void HandleReward(JsonValue message)
    {
        Main.rewardData = message;
        Main.CheckReward();
        Main.BroadcastToAll("OnRewardData", message);
    }

    [HandlesMessage("legend_bonus_list")]
    static void HandleLegendBonusList(JsonValue list)
    {
        Main.legendBonusList = list;
        Main.BroadcastToAll("OnLegendBonusListData", list);
    }
}
