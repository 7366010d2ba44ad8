using Vexillora.Server.Matches;
using Vexillora.Server.Season;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Quests;

/// <summary>A kind of optional quest, such as watching advertisements. Players choose these quests themselves.</summary>
/// <param name="Name">Name by which clients find the quest's image and texts, such as "fairplayer".</param>
/// <param name="Target">Progress that level 1 of the quest requires. Level 2 requires twice as much, and so on up to level 7.</param>
/// <param name="Counts">Calculates the progress that a match brings; null if matches bring none.</param>
/// <param name="Needs">
/// Who can choose the quest: everybody if empty, only members of a clan ("clan"), only players who may review questions ("library"), or everybody
/// during a holiday, such as "EASTER".
/// </param>
sealed record OptionalQuestKind(string Name, int Target, Func<Player, MatchResult, int>? Counts = null, string Needs = "")
{
    public const string Library = "library", Clan = "clan";

    // Names of quests whose progress doesn't come from matches.
    public const string
        Videos = "ad_fanatic", // watch advertisements
        Helper = "librarian", // review questions of other players
        ChoiceWriter = "mcq_sender", // write questions with four answers
        GuessWriter = "gq_sender", // write questions with a number to guess
        ClanGold = "clangold", // collect gold for the clan
        DayList = "top1000"; // be among the best 1000 of a daily ranking

    /// <summary>Number of the topic "sport", and maximum number of stars a day that bring a player gold.</summary>
    const int SportTopic = 9, MaxPaidStars = 7;

    /// <summary>
    /// All kinds of optional quests. Each season offers the next few of them, so neighbours in this list should suit different players.
    /// </summary>
    public static readonly OptionalQuestKind[] All =
    [
        // Each target is about what six matches bring.
        new(Helper, 10, Needs: Library),
        new("comp_defender", 12, (_, match) => IsWar(match.GameType) ? match.AttacksRepelled : 0),
        new("duel_destroyer", 3, (_, match) => Is(match, Rules.Duel) ? match.CastlesTaken : 0),
        new("halloween", 6, (_, match) => IsRankedToTheEnd(match) ? 1 : 0, "HALLOWEEN"),
        new("coop_latewin", 2, (_, match) => match is { Place: 1, IsLastRound: true } && Is(match, Rules.Coop) ? 1 : 0),
        new("fairplayer", 6, (_, match) => IsRankedToTheEnd(match) ? 1 : 0),
        new(ClanGold, 1800, Needs: Clan),
        new("sportstars", 4, (_, match) => match.Answers.Count(answer => answer is { Topic: SportTopic, IsRight: true })),
        new(ChoiceWriter, 3, Needs: Library),
        new("short_peaceful", 6, (_, match) => Is(match, Rules.Short) && !match.EarlyLeave && match.CastlesTaken == 0 ? 1 : 0),
        new("coop_winningstreak", 2, (player, match) => IsCoop(match.GameType) && HasWonTwice(player, IsCoop) ? 1 : 0),
        new("easter", 6, (_, match) => IsRankedToTheEnd(match) ? 1 : 0, "EASTER"),
        new("friendlies_only", 6, (_, match) => GameTypes.IsFriendly(match.GameType) && !match.EarlyLeave ? 1 : 0),
        new(Videos, 5),
        new(DayList, 1),
        new("long_strategist", 12, (_, match) => Is(match, Rules.Long) ? match.Towers : 0),
        new(GuessWriter, 3, Needs: Library),
        new("comp_winningstreak", 2, (player, match) => IsWar(match.GameType) && HasWonTwice(player, IsWar) ? 1 : 0),
        new("coop_fullmap", 2, (_, match) => Is(match, Rules.Coop) && match.CastlesTaken > 0 ? 1 : 0),
        new("snowman", 6, (_, match) => IsRankedToTheEnd(match) ? 1 : 0, "CHRISTMAS"),
        new("tourstars", 4, (_, match) => GameTypes.IsTournament(match.GameType) ? Math.Max(0, match.DailyScore) : 0),
        // Today's stars are marked as paid right after this, so each day counts once.
        new("daily_ruby", 1, (player, _) => player.Today.Stars >= MaxPaidStars && player.Today.PaidStars < MaxPaidStars ? 1 : 0),
        new("afterburner", 3, (player, match) => IsRankedToTheEnd(match) && player.Today.Kinds.Values.Sum(kind => kind.Matches) > SeasonResults.CountedADay ? 1 : 0),
    ];

    /// <summary>Whether players can choose the quest only during a certain holiday.</summary>
    public bool IsOfHoliday => Holidays.Gifts.Contains(Needs);

    /// <summary>Whether matches of this type count for optional quests. Practice matches don't.</summary>
    public static bool CountsForQuests(int gameType) => GameTypes.IsRanked(gameType) || GameTypes.IsFriendly(gameType) || GameTypes.IsTournament(gameType);

    static bool Is(MatchResult match, MatchKind kind) => Rules.KindOf(match.GameType) == kind;
    static bool IsWar(int gameType) => Rules.KindOf(gameType) == Rules.Short || Rules.KindOf(gameType) == Rules.Long;
    static bool IsCoop(int gameType) => Rules.KindOf(gameType) == Rules.Coop;
    static bool IsRankedToTheEnd(MatchResult match) => GameTypes.IsRanked(match.GameType) && !match.EarlyLeave;

    /// <summary>Whether the player has won his last two matches of the given kinds.</summary>
    static bool HasWonTwice(Player player, Func<int, bool> isOfKind) =>
        player.History.Where(match => CountsForQuests(match.GameType) && isOfKind(match.GameType)).Take(2).Count(match => IsWon(player, match)) == 2;

    /// <summary>
    /// Whether the player has won a match. In a coop match (two partners against the computer), one star means a win. Other matches require two,
    /// because the second place also gets one.
    /// </summary>
    static bool IsWon(Player player, PlayedMatch match) =>
        match.Table.FirstOrDefault(seat => seat.UserId == player.Id)?.DailyScore >= (IsCoop(match.GameType) ? 1 : 2);
}
