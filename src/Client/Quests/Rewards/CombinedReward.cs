namespace Vexillora.Client.Quests;

/// <summary>
/// Reads a combined reward, in which the server sends several rewards at once. They are in the field "data", in the same order as the cards that the
/// player gets.
/// </summary>
static class CombinedReward
{
    static IEnumerable<JsonValue> GetParts(JsonValue reward) => JsonValue.TryParse(reward["data"].Text, out var data) ? data["rewards"] : [];

    /// <summary>
    /// Returns the title and the number of cards for each part of a combined reward (several rewards in one message). Empty for a single reward.
    /// </summary>
    public static IReadOnlyList<(string Word, int Cards)> CardLabels(JsonValue reward) =>
        [.. GetParts(reward).Select(part => (LabelOf(part), RewardText.Parse(part["description"].Text).Count))];

    static string LabelOf(JsonValue part) => part["reward"].Text switch
    {
        "LEVELUP" => Lang.Get("season_lvl_title_" + LevelOf(part)),
        "DAILYGOLD" => $"{Lang.Get("ingame_result_today")}: {part["info"].Text}",
        _ => QuestRewardTexts.Of(part).Title,
    };

    /// <summary>Calculates the new soldier level from the season points in a level-up reward.</summary>
    static int LevelOf(JsonValue levelUp)
    {
        var isNumber = int.TryParse(levelUp["info"].Text.Split(',')[0], out var points);
        return CoopUtil.GetSeasonLevel(isNumber ? points : 0);
    }

    /// <summary>
    /// Calls the method OnQuestRewardReceived of all components for each completed quest in a combined reward (several rewards in one message).
    /// </summary>
    public static void BroadcastCompletedQuests(JsonValue reward)
    {
        foreach (var quest in GetParts(reward).Where(part => part["reward"] == "QUEST")) Main.BroadcastToAll("OnQuestRewardReceived", IconOf(quest));
    }

    /// <summary>Returns the icon name for a completed quest: the field "icon" or, if that is empty, the quest's name in the field "info".</summary>
    public static string IconOf(JsonValue quest) => quest["icon"].Text is { Length: > 0 } icon ? icon : quest["info"].Text;
}

/// <summary>Finds the title, description and icon of a completed quest, which is named in the message about its reward.</summary>
static class QuestRewardTexts
{
    /// <summary>Returns the title, description and icon of the completed quest that a reward belongs to.</summary>
    public static (string Title, string Info, string Icon) Of(JsonValue reward)
    {
        var info = reward["info"].Text;
        var quest = JsonValue.TryParse(reward["data"].Text, out var data) ? data : JsonValue.Missing;
        // Custom quests bring their own texts, or language keys for them.
        if (info == "custom")
        {
            var title = quest["title"].Text;
            var description = quest["description"].Text;
            return (QuestV2DescWindow.TextOrKey(title), QuestV2DescWindow.TextOrKey(description), quest["icon"].Text);
        }
        var target = quest["target"].Int;
        return (QuestsV2Manager.GetLang("quest_title_" + info, target), QuestsV2Manager.GetLang("quest_info_" + info, target), info);
    }
}
