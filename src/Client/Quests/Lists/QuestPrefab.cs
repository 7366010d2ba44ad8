using System.Globalization;

namespace Vexillora.Client.Quests;

/// <summary>Row of a quest list, with title, progress, and details that open below them. Layout template "questrow".</summary>
public sealed class QuestPrefab : Component
{
    /// <summary>Names of the quests in each category. Category 0 is empty and stands for all quests.</summary>
    public static readonly string[][] categories =
    [
        [],
        [
            "play10", "play50", "get7stars", "get14stars", "get21stars", "get28stars", "7+gamesaday", "play500", "play1000", "season300pts", "season400pts", "season500pts",
            "season600pts", "season700pts", "season800pts", "season900pts", "season1000pts", "tourtop10", "tourtop3", "tourtop1", "dailytop1000", "dailytop100", "dailytop10",
            "dailytop1", "joinleague", "legend1", "legend2", "snowman10", "snowman20", "snowman30", "snowman40", "snowman50",
        ],
        ["questionboost", "tacticalboost", "rewardedvideo", "allgamemode3", "trysave", "useclanbooster", "logindays100", "jointour", "cardreward", "rewardedvideo100k", "cardreward5", "cardreward25", "cardreward100"],
        ["comeback", "cons3days", "cons7days", "logindays20", "cons50days"],
        ["wolforder", "sendmessage", "havefriends1", "friendlygame", "joinclan", "joinclanchat", "joinclan30", "sendclanmessage", "clanfor7days", "dragonorder", "clangold27k", "clangold45k", "clangold63k"],
    ];

    /// <summary>Rewards, such as "gold:10000,ruby:1", by the names of the quests. For a quest without an entry, no reward is shown.</summary>
    public static readonly Dictionary<string, string> rewards = new (string Reward, string Quests)[]
    {
        ("gold:10000", "play10 rewardedvideo comeback sendmessage havefriends1 friendlygame sendclanmessage season300pts jointour cardreward"),
        ("gold:20000", "cons3days season400pts"),
        ("gold:27000", "get21stars get28stars clangold27k"),
        ("gold:30000", "allgamemode3 season500pts"),
        ("gold:36000", "get14stars"),
        ("gold:45000", "clangold45k"),
        ("gold:50000", "play50 cons7days season600pts"),
        ("gold:63000", "clanfor7days clangold63k"),
        ("gold:9000", "get7stars"),
        ("gold:100000", "logindays20 wolforder joinclan30 play500 season700pts rewardedvideo100k"),
        ("gold:126000", "useclanbooster"),
        ("gold:200000", "play1000 cons50days season800pts joinleague"),
        ("gold:500000", "logindays100 season900pts dragonorder legend1"),
        ("gold:1000000", "season1000pts"),
        ("save1:1,save2:1,save3:1,save4:1,save5:1", "7+gamesaday trysave"),
        ("half:1,answ:1,aver:1,rang:1", "questionboost"),
        ("build:1,wings:1", "tacticalboost"),
        ("emerald:5", "tourtop10"),
        ("sapphire:5", "tourtop3"),
        ("ruby:5", "tourtop1"),
        ("emerald:1,sapphire:1,ruby:1", "dailytop1000"),
        ("emerald:5,sapphire:5,ruby:5", "dailytop100"),
        ("emerald:10,sapphire:10,ruby:10", "dailytop10"),
        ("emerald:20,sapphire:20,ruby:20", "dailytop1"),
        ("emerald:20,sapphire:10,ruby:5", "legend2"),
        ("gold:10000,save1:1,emerald:1", "snowman10"),
        ("gold:20000,save2:1,save3:1,emerald:2,sapphire:1", "snowman20"),
        ("gold:30000,save4:1,save5:1,emerald:3,sapphire:2,ruby:1", "snowman30"),
        ("gold:40000,save4:1,save5:1,emerald:4,sapphire:3,ruby:2", "snowman40"),
        ("gold:50000,save4:1,save5:1,emerald:5,sapphire:4,ruby:3", "snowman50"),
        ("gold:5000,save1:1,emerald:1", "cardreward5"),
        ("gold:25000,save2:1,save3:1,emerald:2,sapphire:1", "cardreward25"),
        ("gold:100000,save4:1,save5:1,emerald:3,sapphire:2,ruby:1", "cardreward100"),
    }.SelectMany(row => row.Quests.Split(' ').Select(quest => (quest, row.Reward))).ToDictionary();

    /// <summary>Icons for the four categories of quests: playing matches, trying features, regular logins, and friends.</summary>
    static readonly string[] icons = ["swords", "map", "heart", "friends"];

    protected override void FirstFrame() => Node.Show("openedPanel", false);

    /// <summary>Returns the index of a quest's icon in <see cref="icons"/>.</summary>
    /// <param name="quest">Name of the quest, such as "play10".</param>
    public static int GetIcon(string quest) => Math.Max(0, Array.FindIndex(categories, category => category.Contains(quest)) - 1);

    /// <summary>Returns how much of a quest the player has done. Some quests store a set of bits, of which each stands for one task.</summary>
    public static int GetValue(JsonValue quest) => Math.Max(0, quest["bits"].Bool ? QuestsV2Manager.Bitcount(quest["counter"].Int) : quest["counter"].Int);

    public void Draw(JsonValue quest) => Draw(quest["name"].Text, GetIcon(quest["name"].Text), GetValue(quest), quest["target"].Int);

    public void Draw(string name, int icon, int value, int target)
    {
        Node.SetText("label", GetTitle(name, target));
        Node.SetText("openText", GetDescription(name, target));
        Node.Need<Icon>("icon").IconName = icons[icon];
        var shown = Math.Max(0, Math.Min(value, target));
        Node.SetText("percent", string.Create(CultureInfo.InvariantCulture, $"{shown} / {target}"));
        Node.Need<Bar>("bar").Value = target == 0 ? 0 : (float)shown / target;
        Node.Find<AllCardsLayout>("openCards")?.Draw(rewards.GetValueOrDefault(name, ""), true, false);
    }

    public static string GetTitle(string name, int target) => QuestsV2Manager.GetLang("quest_title_" + name, target);
    public static string GetDescription(string name, int target) => QuestsV2Manager.GetLang("quest_info_" + name, target);
}
