namespace Vexillora.Server.Quests;

/// <summary>A quest: a goal, such as playing ten matches, and its reward.</summary>
/// <param name="Id">
/// 11 to 36 for quests of soldier levels 1 to 9, 41 to 44 for weekly goals from level 10 on, and 111 or more for series of successive quests.
/// </param>
/// <param name="Name">Name by which clients find the quest's image and texts.</param>
/// <param name="Deed">Name of the counter that measures the progress, such as "match" for played matches.</param>
/// <param name="Target">Value that the counter must reach.</param>
/// <param name="Reward">What the player gets, such as "gold:1000,emerald:5".</param>
sealed record Quest(int Id, string Name, string Deed, int Target, string Reward)
{
    /// <summary>Bonus that is added to the reward for each weekly goal: 50 extra points for every later match of the season.</summary>
    const string Bonus = ",seasonbonus:50";

    /// <summary>Places in a daily ranking list that the quests of one series require, one after another.</summary>
    public static readonly int[] Places = [1000, 500, 200, 100, 50, 10, 1];

    /// <summary>Returns the key of the counter for days on which a player reached this place or a better one in a ranking list, such as "place100".</summary>
    public static string DeedOf(int place) => "place" + place;

    /// <summary>Whether the quest belongs to a series of successive quests, such as collecting 100, 200 and 500 stars.</summary>
    public bool IsSeries => Id > 100;

    /// <summary>
    /// Whether the quest is one of the four weekly goals (season points to reach by the end of a week). Players get them from soldier level 10 on.
    /// </summary>
    public bool IsWeeklyGoal => Id / 10 == QuestGroups.League;

    /// <summary>Number of the quest's group (1 to 4, depending on the player's level) or of its series of successive quests (11 to 17).</summary>
    public int Series => Id / 10;

    public static readonly Quest[] All =
    [
        new(11, "cardreward", "dailycard", 1, "gold:1000"),
        new(12, "questionboost", "questioncard", 1, "half:1,answ:1"),
        new(13, "tacticalboost", "mapcard", 1, "build:1,wings:1"),
        new(14, "allgamemodeTUT4", "kinds", 4, "gold:3000"),
        new(15, "friendlygame", "friendly", 1, "aver:1,rang:1"),
        new(16, "logindays3", "days", 3, "gold:2000"),
        new(17, "wolforder", "registered", 1, "gold:5000,save1:1"),

        new(21, "havefriends1", "friends", 1, "gold:2000"),
        new(22, "sendmessage", "letter", 1, "gold:1000"),
        new(23, "play10", "match", 10, "half:1,aver:1"),
        new(24, "get7stars", "star", 7, "save1:1"),
        new(25, "logindays5", "days", 5, "gold:3000"),
        new(26, "questionboost", "questioncard", 5, "answ:2,rang:2"),
        new(27, "tacticalboost", "mapcard", 5, "build:2,wings:2"),

        new(31, "joinclan30", "clan", 1, "gold:3000"),
        new(32, "sendclanmessage", "clanmessage", 1, "gold:1000"),
        new(33, "friendlygame3friends", "friends", 3, "gold:3000"),
        new(34, "get14stars", "star", 14, "save2:1"),
        new(35, "play20", "match", 20, "half:2,aver:2"),
        new(36, "jointour", "tournament", 1, "gold:2000"),

        // Weekly goals: the season points that a player must have at the end of each of the season's four weeks.
        new(41, "sapphire", "season", 69_000, "sapphire:5" + Bonus),
        new(42, "ruby", "season", 87_000, "ruby:5" + Bonus),
        new(43, "master", "season", 108_000, "save2:1" + Bonus),
        new(44, "legend1", "season", 132_000, "gold:20000" + Bonus),

        .. CreateSeries(111,
        [
            ("logindays10", "days", 10, "gold:3000"), ("cons10days", "streak", 10, "gold:3000"), ("logindays20", "days", 20, "gold:5000"),
            ("cons20days", "streak", 20, "gold:5000"), ("logindays50", "days", 50, "gold:15000"), ("cons50days", "streak", 50, "gold:15000"),
            ("logindays100", "days", 100, "save3:1"),
        ]),
        .. CreateSeries(121,
        [
            ("rewardedvideo10k", "video", 10, "gold:1000"), ("rewardedvideo20k", "video", 20, "gold:2000"),
            ("rewardedvideo50k", "video", 50, "gold:5000"), ("rewardedvideo100k", "video", 100, "gold:10000"),
            ("rewardedvideo200k", "video", 200, "gold:15000"), ("rewardedvideo500k", "video", 500, "save2:1"),
            ("rewardedvideo1000k", "video", 1000, "save3:1"),
        ]),
        .. CreateSeries(131,
        [
            ("tourtop10", "tournament10", 1, "emerald:5"), ("5tourtop10", "tournament10", 5, "emerald:15"), ("tourtop3", "tournament3", 1, "sapphire:5"),
            ("5tourtop3", "tournament3", 5, "sapphire:15"), ("tourtop1", "tournament1", 1, "ruby:5"), ("5tourtop1", "tournament1", 5, "ruby:15"),
            ("10tourtop1", "tournament1", 10, "ruby:30"),
        ]),
        .. CreateSeries(141, [.. Enumerable.Range(1, 7).Select(n => ($"clangold{9 * n}k", "clangold", 9000 * n, $"gold:{1000 * n}"))]),
        .. CreateSeries(151, [.. Places.Zip([1, 2, 3, 5, 7, 10, 20], (place, gems) =>
            ($"dailytop{place}", DeedOf(place), 1, $"emerald:{gems},sapphire:{gems},ruby:{gems}"))]),
        .. CreateSeries(161,
        [
            ("collect100stars", "star", 100, "gold:5000"), ("collect200stars", "star", 200, "gold:10000"), ("collect500stars", "star", 500, "gold:15000"),
            ("collect1000stars", "star", 1000, "save2:1"), ("collect2000stars", "star", 2000, "save3:1"), ("collect5000stars", "star", 5000, "ruby:50"),
            ("collect10000stars", "star", 10000, "ruby:100"),
        ]),
        .. CreateSeries(171,
        [
            ("season4800pts", "bestday", 4800, "save1:1"), ("season5000pts", "bestday", 5000, "save1:1"), ("season5200pts", "bestday", 5200, "save1:2"),
            ("season5400pts", "bestday", 5400, "save2:1"), ("season5600pts", "bestday", 5600, "save2:2"), ("season6000pts", "bestday", 6000, "save3:1"),
            ("season6400pts", "bestday", 6400, "save4:1"),
        ]),
    ];

    /// <summary>Creates a series of quests. Each of them begins when the one before it is finished.</summary>
    /// <param name="first">Id of the first quest. The others get the following numbers.</param>
    /// <param name="quests">
    /// For each quest: its name, the counter that measures the progress (such as "video" for watched videos), the value that the counter must reach,
    /// and the reward (such as "gold:1000").
    /// </param>
    static IEnumerable<Quest> CreateSeries(int first, (string Name, string Deed, int Target, string Reward)[] quests) =>
        quests.Select((quest, i) => new Quest(first + i, quest.Name, quest.Deed, quest.Target, quest.Reward));
}
