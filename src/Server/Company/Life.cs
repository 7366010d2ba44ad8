using Vexillora.Server.Players;
using Vexillora.Server.Season;

namespace Vexillora.Server.Company;

/// <summary>
/// What a resident is and has done by now: reckoned from his number and the date, never stored. He is awake for eight hours,
/// the same every day; one number, his best season, decides his level, how much he plays, and how well.
/// </summary>
static class Life
{
    const int Hour = 3600, Day = 24 * Hour, Awake = 8 * Hour;

    /// <summary>From this level on, every season starts at the league's gate.</summary>
    const int League = 10;

    /// <summary>The kind of match that counts for his season; none of his screens tells it.</summary>
    const int Short = 31;

    static readonly string[] Kinds = ["short", "long", "duel", "coop"];
    static readonly long FirstDay = new DateTimeOffset(2024, 1, 1, 0, 0, 0, TimeSpan.Zero).ToUnixTimeSeconds();
    static readonly int AllLanguages = Languages.Ids.Length - 1;

    /// <summary>How much of a usual day he plays. A week has lazy days and great ones; each resident has them on other days.</summary>
    static readonly double[] Shares = [0.4, 0.7, 0.9, 1, 1.2, 1.4, 1.4];

    public static Player Begin(int id)
    {
        var (language, number) = (1 + id % AllLanguages, 1 + (id - Residents.First) / AllLanguages);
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

    /// <summary>His lot in a matter, from 0 to 1: always the same one.</summary>
    static double Lot(int id, int matter)
    {
        var mix = (uint)id * 2654435761 ^ (uint)matter * 2246822519;
        mix = (mix ^ mix >> 15) * 2246822519;
        mix = (mix ^ mix >> 13) * 3266489917;
        return (mix ^ mix >> 16) / 4294967296.0;
    }

    /// <summary>How good he is, from 0 to 1. Few are very good: the product pulls most of them down.</summary>
    static double Talent(int id) => Lot(id, -1) * Lot(id, -2);

    // By number.
    static readonly int[] Best = [.. Enumerable.Range(0, Residents.First + Residents.Count).Select(id => 1000 + (int)(175_000 * Talent(id)))];
    static readonly int[] Level = [.. Best.Select(best => Array.FindLastIndex(Levels.Points, points => points <= best))];

    /// <summary>His hour of rising, in seconds after midnight. In each language a third is always awake.</summary>
    static long Rises(int id) => id / AllLanguages * 7 % 53 * (long)Day / 53;

    static long Up(int id, long now) => (now - Rises(id)) % Day;

    /// <summary>Whether he is awake now and for some time more.</summary>
    public static bool IsAwake(int id, long now, int stays = 0) => Up(id, now) < Awake - stays;

    /// <summary>When he is awake next: now, or the moment he rises.</summary>
    public static long Wakes(int id, long now) => IsAwake(id, now) ? now : now - Up(id, now) + Day;

    static int Start(int id) => Levels.Points[Math.Min(Level[id], League)];

    /// <summary>What somebody of his level gets for a usual match.</summary>
    static int Worth(int id) => 250 + 35 * Level[id];

    /// <summary>How many ranked matches he has played in a season after so many whole days.</summary>
    static int Played(int id, int season, int days)
    {
        var share = days / 7 * 7.0;
        for (var day = days / 7 * 7; day < days; day++) share += Shares[(id + days / 7 * 3 + day % 7 * (1 + id % 6)) % 7];
        return (int)((0.8 + 0.2 * Lot(id, season)) * (Best[id] - Start(id)) / 28 * share / Worth(id));
    }

    /// <summary>What a match has brought. Two together bring what two usual ones do, so that the sum of the days holds.</summary>
    static int Points(int id, int season, int match) => Worth(id) + (match % 2 * 2 - 1) * (int)(Worth(id) * 0.3 * Lot(id, season * 512 + match / 2));

    /// <summary>The second of the day at which a part of his waking hours has passed. Who stays up past midnight begins the day with the rest of the last one.</summary>
    static long Time(int id, double part)
    {
        var (awake, late) = ((long)(Awake * part), Math.Max(0, Rises(id) + Awake - Day));
        return awake < late ? awake : Rises(id) + awake - late;
    }

    /// <summary>Brings him to the calendar's moment: the season's points, the day's counted matches and all matches ever, with those that brought him to his level, are sums of what he has played by then.</summary>
    public static void Reckon(Player player, Calendar calendar)
    {
        var (id, season, time) = (player.Id, calendar.SeasonNumber, calendar.Now % Day);
        var day = (calendar.WeekOfSeason - 1) * 7 + calendar.DayOfWeek;
        var (before, all) = (Played(id, season, day), Played(id, season, day + 1));
        var points = Start(id) + before / 2 * 2 * Worth(id) + (before % 2 == 1 ? Points(id, season, before - 1) : 0);
        player.Soldier = Level[id];
        player.BestDay = SeasonBook.CountedADay * Worth(id);
        player.Today = new Today { Day = calendar.Today };
        for (var match = before; match < all && Time(id, (match - before + 1.0) / (all - before + 1)) <= time; match++)
        {
            var earned = Points(id, season, match);
            player.Today.Counted.Add(new CountedMatch(earned, Short, earned > Worth(id) ? 2 : earned > Worth(id) * 0.85 ? 1 : 0));
            points += earned;
        }
        foreach (var (number, kind) in Kinds.Index())
            if (OnList(id, calendar.Today * Kinds.Length + number, time) is { Matches: > 0 } of) player.Today.Kinds[kind] = of;
        player.Season = new SeasonCount { Number = season, Week = calendar.WeekOfSeason, Best = Best[id], Points = points };
        player.Matches = Matches(before + player.Today.Counted.Count + Earlier(player, season) + Start(id) / Worth(id));
    }

    /// <summary>
    /// What he has on the day's list of one kind of match. He plays it on six days of ten, then seven times: the season counts seven matches of all
    /// kinds, but each list its own. The very best reach 6,000 points.
    /// </summary>
    static DayOfKind OnList(int id, int list, long time)
    {
        var (plays, form) = (Lot(id, -10 - 2 * list) < 0.6, 0.6 + 0.4 * Lot(id, -11 - 2 * list));
        var matches = plays ? Enumerable.Range(1, SeasonBook.CountedADay).Count(match => Time(id, match / (SeasonBook.CountedADay + 1.0)) <= time) : 0;
        var full = (400 + 5600 * Talent(id)) * form;
        return new DayOfKind { Matches = matches, Points = (int)(full * matches / SeasonBook.CountedADay), Stars = (int)((2 * form - 0.6) * matches) };
    }

    static int Earlier(Player player, int season)
    {
        var first = (int)((player.Registered - FirstDay) / (28 * Day)) + 1;
        return Enumerable.Range(first, Math.Max(0, season - first)).Sum(one => Played(player.Id, one, 28));
    }

    /// <summary>The same mixture for everybody, of which nothing is lost by rounding.</summary>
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
