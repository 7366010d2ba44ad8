namespace Vexillora.Server.Matches;

/// <summary>Every number of a match. RULES.md tells what they mean for the players.</summary>
public static class Rules
{
    /// <summary>What land is worth, and a held attack. Points are nothing else.</summary>
    public const int Castle = 1000, Taken = 200, Rested = 300, Conquered = 400, Held = 100;

    public const int Towers = 3;

    /// <summary>How long a phase lasts at most, in milliseconds.</summary>
    public static class Lasts
    {
        public const int Init = 20000, InitAtLeast = 1500, StateChange = 2500, RoundChange = 1200, TurnChange = 800;
        public const int Selection = 10000, Building = 3000, ShowMarker = 1200, Advice = 25000;
        public const int Choice = 14000, Guess = 18000, ChoiceShown = 4000, GuessShown = 4500;
        public const int TowerChange = 2500, Changes = 2000, Picked = 800, CastlesRise = 5000, Results = 60000;

        public const int Joining = 120000, JoiningWithHost = 600000, Votes = 3000, Ready = 3000, HostsStep = 30000;
    }

    /// <summary>Waiting for people, and for what a waiting player chooses then, in seconds.</summary>
    public const int WaitForPeople = 20, WaitForChoice = 15;

    /// <summary>When a steward takes over the seat of somebody whose connection is lost.</summary>
    public static readonly TimeSpan Absence = TimeSpan.FromSeconds(20);

    public static readonly Kind
        Short = new("short", Seats: 3, WarRounds: 4),
        Long = new("long", Seats: 3, WarRounds: 7),
        Coop = new("coop", Seats: 3, WarRounds: 6, Draw: false),
        Duel = new("duel", Seats: 2, WarRounds: 4),
        MassDuel = new("duel_massgame", Seats: 2, WarRounds: 3);

    /// <summary>The rule of a game type: its tens digit, but for two numbers of their own.</summary>
    public static Kind KindOf(int gameType) => gameType switch
    {
        GameTypes.MassDuel => MassDuel,
        GameTypes.Onboarding => Short,
        _ => (gameType / 10) switch { 1 => Coop, 2 => Long, 3 => Short, 4 => Duel, _ => throw new ArgumentOutOfRangeException(nameof(gameType), gameType, "No such game type.") },
    };

    /// <summary>How many areas are picked in each round of a duel, by the number of free areas.</summary>
    public static IReadOnlyList<int> DuelPicks(int free) => free switch
    {
        13 => [5, 5, 3],
        16 => [5, 5, 6],
        17 => [7, 5, 5],
        _ => throw new ArgumentOutOfRangeException(nameof(free), free, "A duel can't be played on a map of this size."),
    };

    /// <summary>The partners' rounds of AREAS in coop, by the number of free areas. The lord gets the rest.</summary>
    public static int CoopPicks(int free) => free <= 12 ? 6 : 8;

    /// <summary>Bots: the share of choice questions they know, how far their guesses are off (in spreads), their soldier.</summary>
    public static readonly IReadOnlyList<BotLevel> Bots =
    [
        new(Knows: 0.40, Off: 1.90, Soldier: 3),
        new(Knows: 0.50, Off: 1.40, Soldier: 6),
        new(Knows: 0.60, Off: 1.05, Soldier: 10),
        new(Knows: 0.70, Off: 0.80, Soldier: 14),
        new(Knows: 0.80, Off: 0.60, Soldier: 20),
    ];

    /// <summary>Who fills up a ranked match plays like this, by the strongest person's soldier; so does his steward.</summary>
    public static BotLevel StrengthFor(int soldier) => Bots[soldier switch { <= 4 => 0, <= 8 => 1, <= 13 => 2, <= 21 => 3, _ => 4 }];

    /// <summary>A partner against the lord is weaker than him, or alliances would always win.</summary>
    public static BotLevel PartnerFor(int soldier) => Bots[soldier < 14 ? 1 : 0];

    public static readonly BotLevel Steward = Bots[1], Beginner = Bots[0], Friendly = Bots[2];

    /// <summary>How long bots think, in seconds: at least, and a middle that is multiplied by chance.</summary>
    public static class Thinks
    {
        public static readonly (double Least, double Middle) Selection = (1.5, 2.5), Choice = (1.8, 3.9), Guess = (3.2, 4.7);
        public const double Spread = 0.45;

        /// <summary>The share of this time that is left when no person is awaited any more.</summary>
        public const double Hurry = 0.4;
    }

    /// <summary>From this accuracy on a guess makes a sharpshooter.</summary>
    public const int Sharp = 75;

    /// <summary>What each gauge of the result counts in season points: place, soldier, knowledge, share of the points, accuracy.</summary>
    public static readonly IReadOnlyList<int> GaugeCounts = [4, 1, 2, 2, 1];

    /// <summary>A tournament counts places only.</summary>
    public static int TournamentPoints(int place, int seats) => place == 1 ? 3 : place == 2 && seats == 3 ? 1 : 0;
}

/// <summary>One of the five ways to play.</summary>
public sealed record Kind(string Word, int Seats, int WarRounds, bool Draw = true);

/// <param name="Knows">Share of the choice questions answered right.</param>
/// <param name="Off">How far guesses are off, in the question's own spread.</param>
/// <param name="Soldier">The soldier level that shows the strength.</param>
public sealed record BotLevel(double Knows, double Off, int Soldier);

/// <summary>Game types are numbers: the tens digit is the rule, the units digit the occasion.</summary>
public static class GameTypes
{
    public const int MassDuel = 45, Onboarding = 99;

    public static bool Exists(int gameType) => gameType is MassDuel or Onboarding || (gameType / 10 is >= 1 and <= 4 && gameType % 10 is >= 1 and <= 4);
    public static bool IsRanked(int gameType) => gameType is 11 or 21 or 31 or 41;
    public static bool IsFriendly(int gameType) => gameType is 12 or 22 or 32 or 42;
    public static bool IsPractice(int gameType) => gameType is 13 or 23 or 33 or 43;
    public static bool IsTournament(int gameType) => gameType is 14 or 24 or 34 or 44;
}
