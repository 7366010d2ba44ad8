namespace Vexillora.Server.Championships;

/// <summary>Schedule of public tournaments, which start every five minutes. A tournament's settings follow from its start time, so they needn't be stored.</summary>
static class Timetable
{
    /// <summary>Seconds between the starts of two tournaments.</summary>
    public const int Interval = 300;

    /// <summary>Number of upcoming tournaments that players see.</summary>
    public const int ShownAtOnce = 6;

    /// <summary>Seconds for which players can join an open mass duel (a match of two teams) before it starts.</summary>
    public const int MassRegistrationSeconds = 120;

    /// <summary>
    /// Types of match in successive tournaments, which repeat in this order: duel, short match, coop match, long match, mass duel, and a short match
    /// about one subject, such as the sea.
    /// </summary>
    static readonly int[] GameTypes = [44, 34, 14, 24, 45, 34];

    /// <summary>Index in <see cref="GameTypes"/> of the mass duel (a match of two teams).</summary>
    const int MassDuel = 4;

    /// <summary>Index in <see cref="GameTypes"/> of the tournament whose questions are about one subject, such as the sea.</summary>
    const int QuestionList = 5;

    /// <summary>Number of question lists, each of which has its own subject, such as the sea. Their ids are 1, 2, 3 and so on.</summary>
    const int Lists = 4;

    static readonly string[] UsualPrizes = ["gold:5000", "gold:3000", "gold:2000", "gold:1000"];
    static readonly string[] SingleRoundPrizes = ["gold:2000", "gold:1000", "gold:1000", "gold:500"];
    static readonly string[] BetterPrizes = ["ruby:5", "sapphire:5", "emerald:5", "gold:2000"];

    /// <summary>Gold that players pay to take part, if a tournament has a fee.</summary>
    const int Fee = 1000;

    /// <summary>Returns the numbers of the next tournaments. A tournament's number is its start time divided by <see cref="Interval"/>.</summary>
    public static IEnumerable<int> NextNumbers(long now) => Enumerable.Range((int)(now / Interval) + 1, ShownAtOnce);

    /// <summary>Creates the tournament with this number, which is its start time (Unix time in seconds) divided by <see cref="Interval"/>.</summary>
    public static Tournament Create(int number)
    {
        var (kind, turn, start) = (number % GameTypes.Length, number / GameTypes.Length, (long)number * Interval);
        var isMass = kind == MassDuel;
        var isOpenMass = isMass && turn % 2 == 0;
        // Half of the tournaments, but no mass duel, have a condition, such as a fee.
        var condition = !isMass && (number + turn) % 2 == 1 ? 1 + (number + turn) / 2 % 4 : 0;
        var threeRoundPrizes = condition > 0 ? BetterPrizes : UsualPrizes;
        var rules = new TournamentRules(GameTypes[kind])
        {
            IsListed = true,
            Kind = isOpenMass ? "mass" : "public",
            Name = "lang:champ_name_" + (isOpenMass ? 6 : kind + 1),
            Rounds = isMass ? 1 : 3,
            List = kind == QuestionList ? 1 + turn % Lists : 0,
            Fee = condition == 1 ? Fee : 0,
            MinPoints = condition == 2 ? SoldierLevels.Points[SoldierLevels.FirstOfLeague] : 0,
            NeedsAccount = condition == 3,
            NeedsVip = condition == 4,
            Prizes = isMass ? SingleRoundPrizes : threeRoundPrizes,
        };
        return new Tournament(number, rules, start - (isOpenMass ? MassRegistrationSeconds : Interval), start);
    }
}
