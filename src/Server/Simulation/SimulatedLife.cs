using Vexillora.Server.Players;
using Vexillora.Server.Season;

namespace Vexillora.Server.Simulation;

/// <summary>
/// Calculates what a computer player is and has done by now, from his id and the date, so that nothing must be stored. He is awake for
/// eight hours, at the same time each day. His best season determines his level, how much he plays, and how well.
/// </summary>
static class SimulatedLife
{
    /// <summary>Lengths of an hour, a day, and the time for which a computer player is awake each day, in seconds.</summary>
    const int Hour = 3600, Day = 24 * Hour, WakingTime = 8 * Hour;

    /// <summary>Game type that is recorded for matches of computer players. No screen shows it.</summary>
    const int Short = 31;

    static readonly string[] Kinds = ["short", "long", "duel", "coop"];

    /// <summary>Earliest registration date of a computer player (Unix time in seconds).</summary>
    static readonly long FirstDay = new DateTimeOffset(2024, 1, 1, 0, 0, 0, TimeSpan.Zero).ToUnixTimeSeconds();

    /// <summary>Number of languages in the game. The list of ids has one more entry, which stands for no language.</summary>
    static readonly int AllLanguages = Languages.Ids.Length - 1;

    /// <summary>
    /// Factors by which a computer player plays less or more on the seven days of a week. Their order depends on the player and the week.
    /// </summary>
    static readonly double[] DayFactors = [0.4, 0.7, 0.9, 1, 1.2, 1.4, 1.4];

    /// <summary>Creates the computer player with this id. His name, language, sex and registration date follow from the id.</summary>
    public static Player Create(int id)
    {
        var (language, number) = (1 + id % AllLanguages, 1 + (id - ComputerPlayers.First) / AllLanguages);
        var sex = 1 + number % 2;
        return new Player
        {
            Id = id,
            Name = Names.Of(language, sex, number),
            Language = language,
            Sex = sex,
            Registered = FirstDay + id * 7919L % 600 * Day,
        };
    }

    /// <summary>Returns a random number from 0 to 1 that is always the same for this computer player and purpose.</summary>
    static double StableRandom(int id, int purpose)
    {
        var mix = (uint)id * 2654435761 ^ (uint)purpose * 2246822519;
        mix = (mix ^ mix >> 15) * 2246822519;
        mix = (mix ^ mix >> 13) * 3266489917;
        return (mix ^ mix >> 16) / 4294967296.0;
    }

    /// <summary>Returns a computer player's skill, from 0 to 1. As a product of two random numbers, it is rarely high.</summary>
    static double Talent(int id) => StableRandom(id, -1) * StableRandom(id, -2);

    /// <summary>By a computer player's id: the season points that he had in his best season.</summary>
    static readonly int[] Best = [.. Enumerable.Range(0, ComputerPlayers.First + ComputerPlayers.Count).Select(id => 1000 + (int)(175_000 * Talent(id)))];

    /// <summary>By a computer player's id: the level of his soldier, which follows from the points of his best season.</summary>
    static readonly int[] Level = [.. Best.Select(SoldierLevels.Reached)];

    /// <summary>
    /// Returns the time of day when a computer player gets up, in seconds after midnight. The times differ, so that a third of each language's
    /// computer players are always awake.
    /// </summary>
    static long RisingTime(int id) => id / AllLanguages * 7 % 53 * (long)Day / 53;

    /// <summary>Returns how many seconds ago a computer player last got up.</summary>
    static long SecondsSinceRising(int id, long now) => (now - RisingTime(id)) % Day;

    /// <summary>Whether a computer player is awake now, and for at least <paramref name="forSeconds"/> seconds more.</summary>
    public static bool IsAwake(int id, long now, int forSeconds = 0) => SecondsSinceRising(id, now) < WakingTime - forSeconds;

    /// <summary>Returns the time from which a computer player is awake: now, or when he gets up next.</summary>
    public static long AwakeFrom(int id, long now) => IsAwake(id, now) ? now : now - SecondsSinceRising(id, now) + Day;

    /// <summary>
    /// Returns the season points with which a computer player starts each season: those required for his soldier's level, but at most 54000 (level
    /// 10).
    /// </summary>
    static int PointsAtStart(int id) => SoldierLevels.Points[Math.Min(Level[id], SoldierLevels.FirstOfLeague)];

    /// <summary>Returns the season points that an average match brings at a computer player's level.</summary>
    static int PointsPerMatch(int id) => 250 + 35 * Level[id];

    /// <summary>Returns how many ranked matches a computer player has played in the first "days" days of a season.</summary>
    static int MatchesPlayed(int id, int season, int days)
    {
        var weeks = days / 7;
        var share = weeks * 7.0;
        for (var day = weeks * 7; day < days; day++) share += DayFactors[(id + weeks * 3 + day % 7 * (1 + id % 6)) % 7];
        return (int)((0.8 + 0.2 * StableRandom(id, season)) * (Best[id] - PointsAtStart(id)) / 28 * share / PointsPerMatch(id));
    }

    /// <summary>Returns the season points that a computer player got for one match. They vary around his average.</summary>
    static int Points(int id, int season, int match)
    {
        // Two successive matches add up to twice the average, so that a season's total needn't be added up match by match.
        var difference = (int)(PointsPerMatch(id) * 0.3 * StableRandom(id, season * 512 + match / 2));
        return match % 2 == 1 ? PointsPerMatch(id) + difference : PointsPerMatch(id) - difference;
    }

    /// <summary>
    /// Returns the time of day, in seconds after midnight, at which a computer player has spent a fraction of his daily waking hours, such as 0.5 for
    /// half.
    /// </summary>
    static long TimeOfDay(int id, double fraction)
    {
        // Computer players who are awake past midnight have two periods of waking hours in a day.
        var (awake, late) = ((long)(WakingTime * fraction), Math.Max(0, RisingTime(id) + WakingTime - Day));
        return awake < late ? awake : RisingTime(id) + awake - late;
    }

    /// <summary>Sets a computer player's level, season points and numbers of matches to what he has reached at the calendar's time.</summary>
    public static void UpdateStats(Player player, Calendar calendar)
    {
        var (id, season, time) = (player.Id, calendar.SeasonNumber, calendar.Now % Day);
        var day = (calendar.WeekOfSeason - 1) * 7 + calendar.DayOfWeek;
        var (before, all) = (MatchesPlayed(id, season, day), MatchesPlayed(id, season, day + 1));
        var points = PointsAtStart(id) + before / 2 * 2 * PointsPerMatch(id) + (before % 2 == 1 ? Points(id, season, before - 1) : 0);
        player.Soldier = Level[id];
        player.BestDay = SeasonResults.CountedADay * PointsPerMatch(id);
        player.Today = new Today { Day = calendar.Today };
        for (var match = before; match < all && TimeOfDay(id, (match - before + 1.0) / (all - before + 1)) <= time; match++)
        {
            var earned = Points(id, season, match);
            player.Today.Counted.Add(new CountedMatch(earned, Short, StarsFor(id, earned)));
            points += earned;
        }
        foreach (var (number, kind) in Kinds.Index())
            if (DailyResult(id, calendar.Today * Kinds.Length + number, time) is { Matches: > 0 } of) player.Today.Kinds[kind] = of;
        player.Season = new SeasonCount { Number = season, Week = calendar.WeekOfSeason, Best = Best[id], Points = points };
        player.Matches = Matches(before + player.Today.Counted.Count + MatchesBefore(player, season) + PointsAtStart(id) / PointsPerMatch(id));
    }

    /// <summary>Returns a computer player's stars (0 to 2) for a match that brought him these season points.</summary>
    static int StarsFor(int id, int points)
    {
        if (points > PointsPerMatch(id)) return 2;
        return points > PointsPerMatch(id) * 0.85 ? 1 : 0;
    }

    /// <summary>
    /// Invents a computer player's result in the daily ranking list for one kind of match. On six of ten days, he plays this kind up to seven times.
    /// The best players reach more than 5,000 points.
    /// </summary>
    static DayOfKind DailyResult(int id, int list, long time)
    {
        var (plays, form) = (StableRandom(id, -10 - 2 * list) < 0.6, 0.6 + 0.4 * StableRandom(id, -11 - 2 * list));
        var matches = plays ? Enumerable.Range(1, SeasonResults.CountedADay).Count(match => TimeOfDay(id, match / (SeasonResults.CountedADay + 1.0)) <= time) : 0;
        var full = (400 + 5600 * Talent(id)) * form;
        return new DayOfKind { Matches = matches, Points = (int)(full * matches / SeasonResults.CountedADay), Stars = (int)((2 * form - 0.6) * matches) };
    }

    /// <summary>Returns how many ranked matches a computer player has played before a season.</summary>
    static int MatchesBefore(Player player, int season)
    {
        var first = (int)((player.Registered - FirstDay) / (28 * Day)) + 1;
        return Enumerable.Range(first, Math.Max(0, season - first)).Sum(number => MatchesPlayed(player.Id, number, 28));
    }

    /// <summary>
    /// Divides a computer player's total number of matches among kinds and results of matches, such as "ranked_short_2star". The parts add up to the
    /// total.
    /// </summary>
    static Dictionary<string, int> Matches(int all)
    {
        var (counts, passed) = (new Dictionary<string, int>(), 0);
        foreach (var kind in Kinds)
            foreach (var (result, of100) in new[] { ("2star", 8), ("1star", 8), ("0star", 6), ("skull", 3) })
            {
                counts[$"ranked_{kind}_{result}"] = all * (passed + of100) / 100 - all * passed / 100;
                passed += of100;
            }
        return counts;
    }
}
