namespace Vexillora.Server.Matches;

/// <summary>Constants of the match rules, such as points and durations. RULES.md explains the rules.</summary>
public static class Rules
{
    /// <summary>Points that a castle brings to its owner.</summary>
    public const int Castle = 1000;

    /// <summary>Points for an area taken at the start, when the free land is distributed.</summary>
    public const int Taken = 200;

    /// <summary>Points for an area that was still free after the regular distribution of land in a long match.</summary>
    public const int LastTaken = 300;

    /// <summary>Points for an area conquered from an opponent.</summary>
    public const int Conquered = 400;

    /// <summary>Points for a repelled attack.</summary>
    public const int AttackRepelled = 100;

    /// <summary>Number of towers that a castle has at the start of a match.</summary>
    public const int Towers = 3;

    /// <summary>Longest duration of each phase, in milliseconds.</summary>
    public static class Durations
    {
        public const int Init = 20000, InitAtLeast = 1500, StateChange = 2500, RoundChange = 1200, TurnChange = 800;
        public const int Selection = 10000, Building = 3000, ShowMarker = 1200, Advice = 25000;
        public const int Choice = 14000, Guess = 18000, ChoiceShown = 4000, GuessShown = 4500;

        /// <summary>
        /// Milliseconds for which clients show a tower that falls or rises, another change on the map, a free area that a player has taken, the
        /// castles that rise at the start, and the results.
        /// </summary>
        public const int TowerChange = 2500, Changes = 2000, Picked = 800, CastlesRise = 5000, Results = 60000;

        public const int Joining = 120000, JoiningWithHost = 600000, Votes = 3000, Ready = 3000, HostsStep = 30000;
    }

    /// <summary>Seconds that a player waits for other people before he is asked whether to play with bots.</summary>
    public const int WaitForPeople = 20;

    /// <summary>Seconds that a player has to decide whether to play with bots, when too few people were found.</summary>
    public const int WaitForChoice = 15;

    /// <summary>Time after which a bot moves for a player who has lost the connection.</summary>
    public static readonly TimeSpan ReconnectTime = TimeSpan.FromSeconds(20);

    public static readonly MatchKind
        Short = new("short", Seats: 3, WarRounds: 4),
        Long = new("long", Seats: 3, WarRounds: 7),
        Coop = new("coop", Seats: 3, WarRounds: 6, HasTieBreak: false),
        Duel = new("duel", Seats: 2, WarRounds: 4),
        MassDuel = new("duel_massgame", Seats: 2, WarRounds: 3);

    /// <summary>Returns the kind of match for a game type, such as <see cref="Short"/> for 31; see <see cref="GameTypes"/>.</summary>
    public static MatchKind KindOf(int gameType)
    {
        if (gameType == GameTypes.MassDuel) return MassDuel;
        if (gameType == GameTypes.Onboarding) return Short;
        return (gameType / 10) switch
        {
            1 => Coop,
            2 => Long,
            3 => Short,
            4 => Duel,
            _ => throw new ArgumentOutOfRangeException(nameof(gameType), gameType, "No such game type."),
        };
    }

    /// <summary>Returns how many areas are chosen in each round of a duel, given the number of free areas.</summary>
    public static IReadOnlyList<int> DuelPicks(int free) => free switch
    {
        13 => [5, 5, 3],
        16 => [5, 5, 6],
        17 => [7, 5, 5],
        _ => throw new ArgumentOutOfRangeException(nameof(free), free, "A duel can't be played on a map of this size."),
    };

    /// <summary>Returns how many areas the two partners can win in a coop match, given the number of free areas. Their opponent gets the rest.</summary>
    public static int CoopPicks(int free) => free <= 12 ? 6 : 8;

    /// <summary>The five strengths of bots, starting with the weakest.</summary>
    public static readonly IReadOnlyList<BotLevel> Bots =
    [
        new(Knows: 0.40, GuessError: 1.90, Soldier: 3),
        new(Knows: 0.50, GuessError: 1.40, Soldier: 6),
        new(Knows: 0.60, GuessError: 1.05, Soldier: 10),
        new(Knows: 0.70, GuessError: 0.80, Soldier: 14),
        new(Knows: 0.80, GuessError: 0.60, Soldier: 20),
    ];

    /// <summary>Returns the strength of the bots in a ranked match, given the highest soldier level among the players.</summary>
    public static BotLevel StrengthFor(int soldier) => Bots[soldier switch { <= 4 => 0, <= 8 => 1, <= 13 => 2, <= 21 => 3, _ => 4 }];

    /// <summary>
    /// Returns the strength of the bot that is a player's partner in a coop match, given the level of the player's soldier. From level 14 on, a
    /// player gets a weaker partner, because the two would otherwise always win.
    /// </summary>
    public static BotLevel PartnerFor(int soldier) => Bots[soldier < 14 ? 1 : 0];

    /// <summary>Strength of a bot that moves for an absent player, except in ranked matches.</summary>
    public static readonly BotLevel StandIn = Bots[1];

    /// <summary>Strength of the bots in a player's very first match.</summary>
    public static readonly BotLevel Beginner = Bots[0];

    /// <summary>Strength of the bots in friendly matches and tournaments.</summary>
    public static readonly BotLevel Friendly = Bots[2];

    /// <summary>Time that bots need for a move, in seconds: a minimum, and a typical time that is varied at random.</summary>
    public static class ThinkingTimes
    {
        /// <summary>
        /// Seconds that a bot takes to choose an area, to answer a multiple-choice question, and to guess a number: a minimum ("Least"), plus a
        /// random time whose median is "Middle".
        /// </summary>
        public static readonly (double Least, double Middle) Selection = (1.5, 2.5), Choice = (1.8, 3.9), Guess = (3.2, 4.7);

        /// <summary>Spread of the log-normal distribution by which the typical times are varied.</summary>
        public const double Spread = 0.45;

        /// <summary>Factor that shortens the time of the bots once all people have moved.</summary>
        public const double Hurry = 0.4;
    }

    /// <summary>Accuracy, in percent, from which a guess in a mass duel (a match of two teams) counts for the title "sharpshooter".</summary>
    public const int SharpshooterAccuracy = 75;

    /// <summary>
    /// Weights of five percentages in the season points for a match: place, soldier's level, right answers, share of all points, accuracy of guesses.
    /// </summary>
    public static readonly IReadOnlyList<int> GaugeWeights = [4, 1, 2, 2, 1];

    /// <summary>Returns the tournament points for a match: 3 for the winner, 1 for the second of three players, otherwise 0.</summary>
    public static int TournamentPoints(int place, int seats) => place switch
    {
        1 => 3,
        2 when seats == 3 => 1,
        _ => 0,
    };
}

/// <summary>A kind of match, such as a duel.</summary>
/// <param name="Word">Name by which clients know the kind, such as "duel".</param>
/// <param name="WarRounds">Number of rounds in the second half of the match, in which the players attack each other.</param>
/// <param name="HasTieBreak">Whether one more question settles equal points at the end.</param>
public sealed record MatchKind(string Word, int Seats, int WarRounds, bool HasTieBreak = true);

/// <summary>Strength of a bot.</summary>
/// <param name="Knows">Probability that the bot answers a multiple-choice question correctly.</param>
/// <param name="GuessError">Typical error of the bot's guesses, as a multiple of people's typical error.</param>
/// <param name="Soldier">Level that other players see.</param>
public sealed record BotLevel(double Knows, double GuessError, int Soldier);

/// <summary>
/// Numbers that stand for the types of match. The first digit is the kind (1 coop, 2 long, 3 short, 4 duel), the second is 1 for ranked, 2
/// friendly, 3 practice, 4 tournament.
/// </summary>
public static class GameTypes
{
    /// <summary>Game types of a match between two teams of any size, and of a new player's first match.</summary>
    public const int MassDuel = 45, Onboarding = 99;

    public static bool Exists(int gameType) => gameType is MassDuel or Onboarding || (gameType / 10 is >= 1 and <= 4 && gameType % 10 is >= 1 and <= 4);
    public static bool IsRanked(int gameType) => gameType is 11 or 21 or 31 or 41;
    public static bool IsFriendly(int gameType) => gameType is 12 or 22 or 32 or 42;
    public static bool IsPractice(int gameType) => gameType is 13 or 23 or 33 or 43;
    public static bool IsTournament(int gameType) => gameType is 14 or 24 or 34 or 44;
}
