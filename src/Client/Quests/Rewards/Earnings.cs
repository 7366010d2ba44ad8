namespace Vexillora.Client.Quests;

/// <summary>What several rewards that came as one are for. The server lists them in "data", in the order of their cards.</summary>
static class Earnings
{
    static IEnumerable<JsonValue> Parts(JsonValue reward) => JsonValue.TryParse(reward["data"].Text, out var data) ? data["rewards"] : [];

    /// <summary>A word for each, and how many cards it has; none for a reward that came alone.</summary>
    public static IReadOnlyList<(string Word, int Cards)> Words(JsonValue reward) => [.. Parts(reward).Select(part => (Word(part), RewardText.Read(part["description"].Text).Count))];

    static string Word(JsonValue part) => part["reward"].Text switch
    {
        "LEVELUP" => Lang.Get("season_lvl_title_" + CoopUtil.GetSeasonLevel(int.TryParse(part["info"].Text.Split(',')[0], out var points) ? points : 0)),
        "DAILYGOLD" => $"{Lang.Get("ingame_result_today")}: {part["info"].Text}",
        _ => QuestWords.Of(part).Title,
    };

    /// <summary>The yard has things that stand for quests, and shows which of them were done.</summary>
    public static void TellYard(JsonValue reward)
    {
        foreach (var quest in Parts(reward).Where(part => part["reward"] == "QUEST")) Main.BroadcastToAll("OnQuestRewardReceived", IconOf(quest));
    }

    public static string IconOf(JsonValue quest) => quest["icon"].Text is { Length: > 0 } icon ? icon : quest["info"].Text;
}

/// <summary>A finished quest in words.</summary>
static class QuestWords
{
    public static (string Title, string Info, string Icon) Of(JsonValue reward)
    {
        var (info, quest) = (reward["info"].Text, JsonValue.TryParse(reward["data"].Text, out var data) ? data : JsonValue.Missing);
        return info == "custom"
            ? (Text(quest["title"].Text), Text(quest["description"].Text), quest["icon"].Text)
            : (QuestsV2Manager.GetLang("quest_title_" + info, quest["target"].Int), QuestsV2Manager.GetLang("quest_info_" + info, quest["target"].Int), info);

        // A quest of its own brings its words along, or keys for them.
        static string Text(string key) => Lang.Get(key) is var text && text.Contains("missing") ? key : text;
    }
}
