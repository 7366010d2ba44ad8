namespace Vexillora.Server.Matches;

/// <summary>Decides the moves of bots. They make mistakes and take their time, like people.</summary>
static class Bot
{
    /// <summary>
    /// Returns how many seconds a bot thinks before a move. "phase" is "SELECTION" (it chooses an area), "MCQANSWER" (a multiple-choice question) or
    /// "GQANSWER" (an estimation question).
    /// </summary>
    public static double ThinkingTime(string phase, Random random)
    {
        var (minimum, middle) = phase switch
        {
            "SELECTION" => Rules.ThinkingTimes.Selection,
            "MCQANSWER" => Rules.ThinkingTimes.Choice,
            _ => Rules.ThinkingTimes.Guess,
        };
        return minimum + middle * random.LogNormal(Rules.ThinkingTimes.Spread);
    }

    /// <summary>Returns the number of the right answer or of a random wrong one, depending on the bot's strength.</summary>
    public static int Answer(PosedQuestion question, BotLevel level, Random random) =>
        random.NextDouble() < level.Knows ? question.RightAnswer : (question.RightAnswer - 1 + random.Next(1, 4)) % 4 + 1;

    public static int Guess(PosedQuestion question, BotLevel level, Random random) =>
        (int)Math.Clamp(Math.Round(question.RightAnswer + level.GuessError * question.Source.Spread * random.Normal()), 0, int.MaxValue);

    /// <summary>
    /// Chooses one of the areas. Depending on the current part of the match, the bot builds its castle there, takes the area as its land, or attacks
    /// it.
    /// </summary>
    public static int Area(Match match, Seat seat, IReadOnlyList<int> areas) => match.State switch
    {
        "BASES" => match.Random.Pick(areas),
        "WAR" => Target(match, seat, areas),
        _ => Land(match, seat, areas),
    };

    /// <summary>Chooses free land, preferably next to other free land and to the bot's own.</summary>
    public static int Land(Match match, Seat seat, IReadOnlyList<int> areas)
    {
        return areas.MaxBy(area => match.Random.Between(0, 1.5) + match.Board.Map.Neighbours(area).Sum(WorthAsNeighbour));

        double WorthAsNeighbour(int area)
        {
            var owner = match.Board[area].Owner;
            if (owner == 0) return 1;
            return owner == seat.Number ? 0.5 : 0;
        }
    }

    /// <summary>
    /// Chooses an area to attack, preferably a valuable one of the leading opponent. If the bot's own castle is among the areas, choosing it means
    /// rebuilding a tower.
    /// </summary>
    static int Target(Match match, Seat seat, IReadOnlyList<int> areas)
    {
        var own = areas.FirstOrDefault(area => match.Board[area].Owner == seat.Number);
        if (own > 0)
        {
            var chanceToRebuild = match.Board[own].Towers == 1 ? 0.5 : 0.2;
            if (match.Random.NextDouble() < chanceToRebuild) return own;
        }
        var leader = match.Opponents(seat).MaxBy(match.Points);
        return areas.Where(area => area != own).MaxBy(area => match.Random.Between(0.75, 1.25) * AttackValue(match, match.Board[area], leader));
    }

    /// <summary>Rates an attack by the points that the bot can gain and the defender can lose. The leading opponent's loss counts double.</summary>
    static double AttackValue(Match match, Land land, Seat? leader)
    {
        var foe = match.Seats[land.Owner - 1];
        var hurt = foe == leader ? 1 : 0.5;
        if (land.IsCastle)
        {
            var chanceToFall = land.Towers switch { 1 => 1, 2 => 0.4, _ => 0.15 };
            return (1 + hurt) * match.Points(foe) * chanceToFall;
        }
        return (Math.Max(Rules.Conquered, land.Value) + hurt * land.Value) * (land.Towers > 0 ? 0.5 : 1);
    }
}
