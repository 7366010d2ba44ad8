namespace Vexillora.Server.Quests;

/// <summary>
/// One task. Clients sort quests by their number: 11 to 37 are the first steps of bronze, silver and gold soldiers,
/// 41 to 47 the league's, and from 111 on come series, of which each player has one at a time.
/// </summary>
/// <param name="Name">Chooses the client's picture and texts.</param>
/// <param name="Deed">What is counted, see <see cref="QuestBook"/>.</param>
sealed record Quest(int Id, string Name, string Deed, int Target, string Reward)
{
    public bool IsSeries => Id > 100;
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
        new(34, "get14stars", "star", 30, "save2:1"),
        new(35, "play20", "match", 30, "half:2,aver:2"),

        new(41, "sapphire", "level", 11, "sapphire:5"),
        new(42, "ruby", "level", 12, "ruby:5"),
        new(43, "master", "level", 13, "save3:1"),
        new(44, "legend1", "level", 14, "gold:30000"),
        new(45, "play100", "match", 150, "emerald:10"),

        new(111, "logindays10", "days", 10, "gold:5000"),
        new(112, "logindays20", "days", 20, "gold:10000"),
        new(113, "logindays50", "days", 50, "gold:20000"),
        new(114, "logindays100", "days", 100, "gold:50000,save3:1"),
        new(131, "tourtop10", "tournament10", 1, "gold:5000"),
        new(141, "clangold9k", "clangold", 9000, "gold:3000"),
        new(142, "clangold63k", "clangold", 63000, "gold:20000"),
        new(151, "dailytop1000", "place1000", 1, "emerald:1,sapphire:1,ruby:1"),
        new(152, "dailytop100", "place100", 1, "emerald:5,sapphire:5,ruby:5"),
        new(153, "dailytop10", "place10", 1, "emerald:10,sapphire:10,ruby:10"),
        new(154, "dailytop1", "place1", 1, "emerald:20,sapphire:20,ruby:20"),
        new(161, "collect100stars", "star", 100, "gold:5000"),
        new(162, "collect200stars", "star", 200, "gold:10000"),
        new(163, "collect500stars", "star", 500, "gold:20000"),
        new(164, "collect1000stars", "star", 1000, "gold:30000"),
        new(165, "collect2000stars", "star", 2000, "gold:50000"),
        new(171, "season4800pts", "bestday", 4800, "save1:2"),
        new(172, "season5600pts", "bestday", 5600, "save3:1"),
        new(173, "season6400pts", "bestday", 6400, "save5:1"),
    ];
}
