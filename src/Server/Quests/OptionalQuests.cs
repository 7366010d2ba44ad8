using System.Text.Json.Nodes;
using Vexillora.Server.Economy;
using Vexillora.Server.Library;
using Vexillora.Server.Matches;
using Vexillora.Server.Net;
using Vexillora.Server.Rewards;
using Vexillora.Server.Season;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Quests;

/// <summary>
/// Manages the optional quest, which players of the league (the better players) choose themselves: the available kinds, the progress, and the
/// rewards.
/// </summary>
sealed class OptionalQuests(Realm realm, RewardQueue rewards, ReviewManager reviews, HolidayCalendar holidays) : IMatchResultHandler, IMyDataContributor
{
    const int MaxLevel = 7, KindsOffered = 7, FirstId = 200; // MaxLevel is a quest level

    /// <summary>Lowest quest level whose reward can be a "save" card (replaces a weak match of the day with a better one).</summary>
    const int MinSaveLevel = 4;

    /// <summary>
    /// Rewards for the optional quest, among which a player can choose. "saves" are cards that replace a weak match of the day with a better one.
    /// </summary>
    static readonly string[] rewardKinds = ["gold", "boosters", "emerald", "sapphire", "ruby", "saves"];

    /// <summary>
    /// Returns the indices of the kinds of quests that a player can choose now: first the kind for the current holiday, then others, which
    /// change with each season.
    /// </summary>
    IEnumerable<int> AvailableTo(Player player) => Enumerable.Range(0, Kinds.Length)
        .Select(place => (realm.Calendar.SeasonNumber * KindsOffered + place) % Kinds.Length)
        .Where(kind => Has(player, Kinds[kind].Needs))
        .OrderByDescending(kind => Kinds[kind].IsOfHoliday)
        .Take(KindsOffered)
        .Where(kind => !player.Quests.OwnPaid.Contains($"{Kinds[kind].Name}_{MaxLevel}"));

    /// <summary>Whether the player meets the requirement of a kind of quest (see <see cref="OptionalQuestKind.Needs"/>).</summary>
    bool Has(Player player, string need) => need switch
    {
        "" => true,
        OptionalQuestKind.Library => reviews.CanReview(player),
        OptionalQuestKind.Clan => player.Clan != 0,
        var gift => gift == holidays.Gift,
    };

    static OptionalQuestKind[] Kinds => OptionalQuestKind.All;
    static OptionalQuestKind KindOf(OptionalQuest quest) => Kinds.First(kind => kind.Name == quest.Family);
    static int TargetOf(OptionalQuest quest, int level) => level * KindOf(quest).Target;

    /// <summary>
    /// Returns the levels of a quest whose rewards the player hasn't got this season. These are always the highest levels, because he reaches
    /// them in order.
    /// </summary>
    static IEnumerable<int> UnpaidLevels(Player player, string kindName) =>
        Enumerable.Range(1, MaxLevel).Where(level => !player.Quests.OwnPaid.Contains($"{kindName}_{level}"));

    /// <summary>Returns the reward for a level of an optional quest, such as "gold:2000".</summary>
    /// <param name="kind">Kind of reward that the player has chosen, such as "gold"; one of the <see cref="rewardKinds"/>.</param>
    static string RewardFor(string kind, int level) => kind switch
    {
        "gold" => $"gold:{2000 * level}",
        "boosters" => $"boosters:{level}",
        "emerald" => $"emerald:{4 * level}",
        "sapphire" => $"sapphire:{2 * level}",
        "ruby" => $"ruby:{level}",
        _ => level < MinSaveLevel ? RewardFor("gold", level) : "saves:1",
    };

    /// <summary>
    /// Whether the player can choose an optional quest: the level of his soldier must be at least 10, and he must have no optional quest yet.
    /// </summary>
    public static bool CanChoose(Player player) => player.Soldier >= SoldierLevels.FirstOfLeague && player.Quests.Own is null;

    public void AddToMyData(Player player, JsonObject data)
    {
        var flags = (long)data["flags64"]!;
        data["flags64"] = CanChoose(player) ? flags | (long)PlayerFlags.OptionalQuestsAvailable : flags & ~(long)PlayerFlags.OptionalQuestsAvailable;
    }

    /// <summary>Sends the player the optional quests and rewards among which he can choose. Returns an error code, or "" on success.</summary>
    [Command("get_optional_quests")]
    public string Offer(Call call)
    {
        if (!CanChoose(call.Player)) return "not_available";
        call.SendAfterReply(call.Player, new Message(new JsonObject
        {
            ["type"] = "optional_quests",
            ["quests"] = new JsonArray([.. OfferedQuests(call.Player)]),
            ["rewards"] = new JsonArray([.. OfferedRewards]),
        }));
        return "";
    }

    IEnumerable<JsonObject> OfferedQuests(Player player) =>
        from kind in AvailableTo(player).Index()
        from level in UnpaidLevels(player, Kinds[kind.Item].Name)
        select new JsonObject
        {
            ["id"] = IdOf(kind.Item, level),
            ["group"] = kind.Index + 1,
            ["name"] = $"{Kinds[kind.Item].Name}_{level}",
            ["reward"] = "",
            ["bits"] = false,
            ["target"] = level * Kinds[kind.Item].Target,
            ["level"] = level,
            ["lockedGraph"] = false,
        };

    static IEnumerable<JsonObject> OfferedRewards =>
        from level in Enumerable.Range(1, MaxLevel)
        from pay in rewardKinds.Index()
        where pay.Item != "saves" || level >= MinSaveLevel
        select new JsonObject
        {
            ["id"] = level * 10 + pay.Index,
            ["level"] = level,
            ["reward"] = RewardFor(pay.Item, level),
        };

    /// <summary>Returns the id of an optional quest. "kind" is the index of its kind, from 0; levels count from 1.</summary>
    static int IdOf(int kind, int level) => FirstId + kind * 10 + level;

    [Command("set_optional_quests")]
    public string Choose(Call call)
    {
        if (!CanChoose(call.Player)) return "not_available";
        if (call.Request.ToNode()?["quests"] is not JsonArray { Count: 1 } choices || choices[0] is not JsonObject choice) return "list_count_mismatch";
        if (!Number("questid", out var quest)) return "invalid_questid";
        if (!Number("rewardid", out var reward)) return "invalid_rewardid";
        var (kind, level) = ((quest - FirstId) / 10, quest % 10);
        var (rewardLevel, pay) = (reward / 10, reward % 10);
        if (quest <= FirstId || !AvailableTo(call.Player).Contains(kind)) return "questid_doesnt_exists";
        var name = Kinds[kind].Name;
        if (!UnpaidLevels(call.Player, name).Contains(level)) return "questid_doesnt_exists";
        if (rewardLevel is < 1 or > MaxLevel || pay >= rewardKinds.Length) return "rewardid_doesnt_exists";
        if (rewardLevel != level || (rewardKinds[pay] == "saves" && level < MinSaveLevel)) return "rewardid_level_mismatch";
        call.Player.Quests.Own = new OptionalQuest(name, level, rewardKinds[pay]) { From = UnpaidLevels(call.Player, name).First() };
        call.SaveAndSend(call.Player);
        return "";

        bool Number(string name, out int number)
        {
            number = 0;
            return choice[name] is JsonValue value && value.TryGetValue(out number);
        }
    }

    /// <summary>Cancels the player's optional quest for a fee.</summary>
    /// <returns>An error code, or "" on success.</returns>
    [Command("reset_optional_quests")]
    public string GiveUp(Call call)
    {
        if (call.Player.Quests.Own is null) return "not_available";
        if (!Purse.PaySave(call.Player, 1)) return "not_enough_gold";
        call.Player.Quests.Own = null;
        call.SaveAndSend(call.Player);
        return "";
    }

    public void OnMatchResult(Player player, MatchResult result)
    {
        if (player.Quests.Own is not { } quest || !OptionalQuestKind.CountsForQuests(result.GameType) || !Has(player, KindOf(quest).Needs)) return;
        quest.Value += KindOf(quest).Counts?.Invoke(player, result) ?? 0;
        Pay(player);
    }

    /// <summary>Adds progress that doesn't come from a match, such as a watched video, if the player's optional quest is of the kind "kindName".</summary>
    public void Count(Player player, string kindName, int times = 1)
    {
        if (player.Quests.Own is not { } quest || quest.Family != kindName) return;
        quest.Value += times;
        Pay(player);
    }

    /// <summary>Whether the player's optional quest belongs to a holiday, such as Easter, that is over.</summary>
    public bool IsOver(Player player) => player.Quests.Own is { } quest && KindOf(quest) is { IsOfHoliday: true, Needs: var gift } && !Has(player, gift);

    /// <summary>
    /// Rewards each level of the optional quest when it is reached, once per season. Levels that are reached together bring one common reward,
    /// and the last level ends the quest.
    /// </summary>
    public void Pay(Player player)
    {
        if (player.Quests.Own is not { } quest) return;
        var reached = Enumerable.Range(1, quest.Level).Where(level => quest.Value >= TargetOf(quest, level)).ToList();
        var paid = reached.Where(level => player.Quests.OwnPaid.Add($"{quest.Family}_{level}")).ToList();
        if (reached.Count == quest.Level) player.Quests.Own = null;
        if (paid.Count == 0) return;
        var goods = Goods.Sum(paid.Select(level => ChooseCards(RewardFor(quest.Pay, level))));
        rewards.Give(player, QuestProgress.CreateReward($"{quest.Family}_{paid[^1]}", TargetOf(quest, paid[^1]), goods));
    }

    /// <summary>
    /// Chooses the cards for a reward: "boosters:2" becomes two random booster cards, such as "half:1,wings:1", and "saves:1" a card that replaces a
    /// weak match of the day. Returns other rewards unchanged.
    /// </summary>
    static string ChooseCards(string pay)
    {
        if (pay == "saves:1") return "save1:1";
        if (!pay.StartsWith("boosters:")) return pay;
        var drawn = Random.Shared.GetItems(CardKinds.Boosters, int.Parse(pay.Split(':')[1]));
        return string.Join(',', drawn.CountBy(card => card).Select(card => $"{card.Key}:{card.Value}"));
    }

    /// <summary>Converts an optional quest, which a player has chosen himself, to an entry of the quest list that is sent to him.</summary>
    public static JsonObject ToJson(OptionalQuest quest)
    {
        var kind = Array.FindIndex(Kinds, kind => kind.Name == quest.Family);
        var levels = Enumerable.Range(quest.From, quest.Level - quest.From + 1);
        return new JsonObject
        {
            ["id"] = IdOf(kind, quest.Level),
            ["group"] = 5,
            ["name"] = $"{quest.Family}_{quest.Level}",
            ["target"] = TargetOf(quest, quest.Level),
            ["value"] = quest.Value,
            ["state"] = 1,
            ["reward"] = RewardFor(quest.Pay, quest.Level),
            ["level"] = quest.Level,
            ["levels"] = new JsonArray([.. levels.Select(level => new JsonObject
            {
                ["level"] = level,
                ["target"] = TargetOf(quest, level),
                ["reward"] = RewardFor(quest.Pay, level),
            })]),
        };
    }
}
