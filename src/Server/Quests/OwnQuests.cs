using System.Text.Json.Nodes;
using Vexillora.Server.Economy;
using Vexillora.Server.Matches;
using Vexillora.Server.Net;
using Vexillora.Server.Players;
using Vexillora.Server.Rewards;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Quests;

/// <summary>The quest that a player of the league chooses himself: what can be chosen, what counts for it, and what it pays.</summary>
sealed class OwnQuests(Realm realm, RewardDesk rewards) : IAtResult, IInMyData
{
    const int FirstSoldier = 10, Levels = 7, Offered = 7, FirstId = 200;

    /// <summary>From this level on a save card can be earned.</summary>
    const int FirstSave = 4;

    /// <summary>What a match counts, and the target of the first level: about six matches. New ones join at the end, for their place is their number.</summary>
    static readonly (string Name, int Target, Func<MatchResult, int> Counts)[] families =
    [
        ("comp_defender", 12, match => Rules.KindOf(match.GameType) != Rules.Coop && Rules.KindOf(match.GameType) != Rules.Duel ? match.Held : 0),
        ("duel_destroyer", 3, match => Rules.KindOf(match.GameType) == Rules.Duel ? match.CastlesTaken : 0),
        ("short_peaceful", 6, match => Rules.KindOf(match.GameType) == Rules.Short && !match.EarlyLeave && match.CastlesTaken == 0 ? 1 : 0),
        ("long_strategist", 12, match => Rules.KindOf(match.GameType) == Rules.Long ? match.Towers : 0),
        ("coop_latewin", 2, match => match is { Place: 1, IsLastRound: true } && Rules.KindOf(match.GameType) == Rules.Coop ? 1 : 0),
        ("fairplayer", 6, match => GameTypes.IsRanked(match.GameType) && !match.EarlyLeave ? 1 : 0),
        ("friendlies_only", 6, match => GameTypes.IsFriendly(match.GameType) && !match.EarlyLeave ? 1 : 0),
        ("coop_fullmap", 2, match => Rules.KindOf(match.GameType) == Rules.Coop && match.CastlesTaken > 0 ? 1 : 0),
        ("sportstars", 4, match => match.Answers.Count(answer => answer is { Topic: Sport, IsRight: true })),
        (Videos, 5, _ => 0),
    ];

    /// <summary>The family that counts videos, which come between matches.</summary>
    public const string Videos = "ad_fanatic";

    const int Sport = 9;

    static readonly string[] pays = ["gold", "boosters", "emerald", "sapphire", "ruby", "saves"];

    /// <summary>The families of a season: the others rest.</summary>
    IEnumerable<int> InSeason => Enumerable.Range(0, Offered).Select(place => (realm.Calendar.SeasonNumber + place) % families.Length);

    static int TargetOf(OwnQuest quest, int level) => level * families.First(family => family.Name == quest.Family).Target;

    static string PayOf(string kind, int level) => kind switch
    {
        "gold" => $"gold:{2000 * level}",
        "boosters" => $"boosters:{level}",
        "emerald" => $"emerald:{4 * level}",
        "sapphire" => $"sapphire:{2 * level}",
        "ruby" => $"ruby:{level}",
        _ => level < FirstSave ? PayOf("gold", level) : "saves:1",
    };

    public static bool CanChoose(Player player) => player.Soldier >= FirstSoldier && player.Quests.Own is null;

    public void Describe(Player player, JsonObject data)
    {
        var flags = (long)data["flags64"]!;
        data["flags64"] = CanChoose(player) ? flags | (long)Flags.OptionalQuestsAvailable : flags & ~(long)Flags.OptionalQuestsAvailable;
    }

    [Command("get_optional_quests")]
    public string Offer(Call call)
    {
        if (!CanChoose(call.Player)) return "not_available";
        var open = InSeason.Where(family => !call.Player.Quests.OwnPaid.Contains($"{families[family].Name}_{Levels}"));
        call.List(call.Player, new Message(new JsonObject
        {
            ["type"] = "optional_quests",
            ["quests"] = new JsonArray([.. from family in open.Index() from level in Enumerable.Range(1, Levels) select new JsonObject
            {
                ["id"] = IdOf(family.Item, level),
                ["group"] = family.Index + 1,
                ["name"] = $"{families[family.Item].Name}_{level}",
                ["reward"] = "",
                ["bits"] = false,
                ["target"] = level * families[family.Item].Target,
                ["level"] = level,
                ["lockedGraph"] = false,
            }]),
            ["rewards"] = new JsonArray([.. from level in Enumerable.Range(1, Levels) from pay in pays.Index() where pay.Item != "saves" || level >= FirstSave select new JsonObject
            {
                ["id"] = level * 10 + pay.Index,
                ["level"] = level,
                ["reward"] = PayOf(pay.Item, level),
            }]),
        }));
        return "";
    }

    static int IdOf(int family, int level) => FirstId + family * 10 + level;

    [Command("set_optional_quests")]
    public string Choose(Call call)
    {
        if (!CanChoose(call.Player)) return "not_available";
        if (call.Ask.ToNode()?["quests"] is not JsonArray { Count: 1 } choices || choices[0] is not JsonObject choice) return "list_count_mismatch";
        if (!Number("questid", out var quest)) return "invalid_questid";
        if (!Number("rewardid", out var reward)) return "invalid_rewardid";
        var (family, level) = ((quest - FirstId) / 10, quest % 10);
        if (quest <= FirstId || level is < 1 or > Levels || !InSeason.Contains(family) || call.Player.Quests.OwnPaid.Contains($"{families[family].Name}_{Levels}")) return "questid_doesnt_exists";
        if (reward / 10 is < 1 or > Levels || reward % 10 >= pays.Length) return "rewardid_doesnt_exists";
        if (reward / 10 != level || pays[reward % 10] == "saves" && level < FirstSave) return "rewardid_level_mismatch";
        call.Player.Quests.Own = new OwnQuest(families[family].Name, level, pays[reward % 10]);
        call.Changed(call.Player);
        return "";

        bool Number(string name, out int number)
        {
            number = 0;
            return choice[name] is JsonValue value && value.TryGetValue(out number);
        }
    }

    /// <summary>Gives the quest up: for a save card, else for gold.</summary>
    [Command("reset_optional_quests")]
    public string GiveUp(Call call)
    {
        if (call.Player.Quests.Own is null) return "not_available";
        if (!Purse.PaySave(call.Player, 1)) return "not_enough_gold";
        call.Player.Quests.Own = null;
        call.Changed(call.Player);
        return "";
    }

    public void Book(Player player, MatchResult result)
    {
        if (player.Quests.Own is not { } quest || !GameTypes.IsRanked(result.GameType) && !GameTypes.IsFriendly(result.GameType)) return;
        quest.Value += families.First(family => family.Name == quest.Family).Counts(result);
        Pay(player);
    }

    /// <summary>Something that no match counts has been done for a family.</summary>
    public void Count(Player player, string family)
    {
        if (player.Quests.Own is not { } quest || quest.Family != family) return;
        quest.Value++;
        Pay(player);
    }

    /// <summary>Each level pays when it is reached, once a season; the last one ends the quest.</summary>
    public void Pay(Player player)
    {
        if (player.Quests.Own is not { } quest) return;
        for (var level = 1; level <= quest.Level && quest.Value >= TargetOf(quest, level); level++)
        {
            var name = $"{quest.Family}_{level}";
            if (player.Quests.OwnPaid.Add(name))
                rewards.Give(player, new Reward("QUEST", SingleCards(PayOf(quest.Pay, level)), Info: name, Data: new JsonObject { ["target"] = TargetOf(quest, level) }.ToJsonString()));
            if (level == quest.Level) player.Quests.Own = null;
        }
    }

    /// <summary>Bundles are only promised: what is given are cards that the purse knows.</summary>
    static string SingleCards(string pay)
    {
        if (pay == "saves:1") return "save1:1";
        if (!pay.StartsWith("boosters:")) return pay;
        var drawn = Random.Shared.GetItems((string[])[.. Goods.QuestionCards, .. Goods.MapCards], int.Parse(pay.Split(':')[1]));
        return string.Join(',', drawn.CountBy(card => card).Select(card => $"{card.Key}:{card.Value}"));
    }

    /// <summary>As it stands among the player's quests.</summary>
    public static JsonObject Show(OwnQuest quest)
    {
        var family = Array.FindIndex(families, family => family.Name == quest.Family);
        return new JsonObject
        {
            ["id"] = IdOf(family, quest.Level),
            ["group"] = 5,
            ["name"] = $"{quest.Family}_{quest.Level}",
            ["target"] = TargetOf(quest, quest.Level),
            ["value"] = quest.Value,
            ["state"] = 1,
            ["reward"] = PayOf(quest.Pay, quest.Level),
            ["level"] = quest.Level,
            ["levels"] = new JsonArray([.. Enumerable.Range(1, quest.Level).Select(level => new JsonObject { ["level"] = level, ["target"] = TargetOf(quest, level), ["reward"] = PayOf(quest.Pay, level) })]),
        };
    }
}
