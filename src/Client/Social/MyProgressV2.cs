using System.Globalization;

namespace Vexillora.Client.Social;

/// <summary>
/// Shows the player's progress: the way to his next soldier level or ranking position, today's best matches, and the points of each day of the
/// week.
/// </summary>
public sealed class MyProgressV2 : Component
{
    /// <summary>Number of shields in each row. One row shows the seven matches that count today, the other the days of the week.</summary>
    const int Slots = 7;

    /// <summary>Number of days in a week that are marked as counted: those with the most points.</summary>
    const int CountedDays = 5;

    /// <summary>Kinds of match, by the first digit of the game type.</summary>
    static readonly Dictionary<char, string> rules = new() { ['1'] = "coop", ['2'] = "long", ['3'] = "short", ['4'] = "duel" };

    /// <summary>Number of ranked matches that the player has played today.</summary>
    public static int dailyGameCount;

    /// <summary>The player's season points, and those that he needs for the next soldier level or ranking position.</summary>
    Text ACT_TEXT = null!;
    Bar BAR = null!;

    /// <summary>The player's season points when the ranking was requested last.</summary>
    int requestedPoints = -1;

    Element
        level = null!, next = null!, // badges for the current and the next soldier level
        top_min = null!, top_max = null!, // badges for the positions in the ranking that earn the player's gems and the next better ones
        progress = null!, // bar between two badges
        first = null!; // badge instead of the bar, for the player who is first in the ranking
    Element countdown = null!, season_history = null!, weekly_history = null!;

    static JsonValue Scores => Main.myData["scores"];
    static int Points => Scores["season_points"].Int;

    protected override void Created() => Draw();

    protected override void FirstFrame() => RequestRanking();

    void OnMyDataChanged()
    {
        Draw();
        RequestRanking();
    }

    /// <summary>Requests the ranking from the server if the player's points have changed since the last request.</summary>
    void RequestRanking()
    {
        if (requestedPoints == Points) return;
        requestedPoints = Points;
        TopListHelper.LoadTopList();
    }

    void Draw()
    {
        DrawLvlProgress();
        if (TopListHelper.ready) OnTopListDataReady();
        DrawSeason();
        DrawWeekly();
        var soldier = Main.myData["soldier"].Int;
        countdown.SetActive(soldier >= SoldierLevels.FirstOfLeague);
        var deadline = Main.myData[soldier < SoldierLevels.FirstOfLegends ? "league_deadline" : "week_close"].Long;
        countdown.Need<TimeCoundown>("TimeCountdown").targetTime = CoopUtil.GetTimeFromEpoch(deadline);
    }

    static int PointsOfLevel(int level) => CoopUtil.PointsOfLevel(Math.Min(level, CoopUtil.seasonRewardScores.Length - 1));

    static void Show(bool on, params ReadOnlySpan<Element> parts)
    {
        foreach (var part in parts) part.SetActive(on);
    }

    void DrawLvlProgress()
    {
        var reached = CoopUtil.GetSeasonLevel(Points);
        var (from, to) = (PointsOfLevel(reached), PointsOfLevel(reached + 1));
        level.Get<ShieldLvL>()!.DrawLvL(reached);
        next.Get<ShieldLvL>()!.DrawLvL(reached + 1);
        BAR.Value = to > from ? (Points - from) / (float)(to - from) : 1;
        ACT_TEXT.Value = $"{CoopUtil.FormatNumbers(Points)} / {CoopUtil.FormatNumbers(to)}";
        Show(true, level, next, progress);
        Show(false, top_min, top_max, first);
    }

    /// <summary>Shows the next position in the ranking that earns gems. Players below level 14 see their next soldier level instead.</summary>
    public void OnTopListDataReady()
    {
        if (Points < PointsOfLevel(SoldierLevels.FirstOfLegends)) return;
        var position = TopListHelper.myActPos;
        var isFirst = TopListHelper.myActPos == 1;
        Show(false, next);
        Show(position == 0, level);
        Show(position > 1, top_min);
        Show(!isFirst, progress, top_max);
        Show(isFirst, first);
        first.Need<TopBadge>("TopBadge").Draw(1);
        DrawPositions(top_min, "min", position, TopListHelper.myActPosType);
        DrawPositions(top_max, "max", TopListHelper.myNextPos, TopListHelper.myNextPosType);
        BAR.Value = TopListHelper.myActPosPoints == TopListHelper.myNextPosPoints ? 0 : Points / (float)TopListHelper.myNextPosPoints;
        ACT_TEXT.Value = $"{CoopUtil.FormatNumbers(Points)} / {CoopUtil.FormatNumbers(TopListHelper.myNextPosPoints)}";
    }

    /// <summary>
    /// Shows positions in the ranking that earn the same gems, with a flag if the ranking contains only players of the same language.
    /// </summary>
    /// <param name="suffix">End of the elements' names: "min" for the player's current gems, "max" for the next better ones.</param>
    /// <param name="last">Last position that earns these gems, such as 50 for positions 11 to 50.</param>
    /// <param name="type">"global" for the ranking of all players, "local" for that of the players with the same language.</param>
    static void DrawPositions(Element badge, string suffix, int last, string type)
    {
        badge.Need<TopBadge>("TopBadge_" + suffix).DrawRange(last);
        badge.Need<Flags>("Flags_" + suffix).Draw(Lang.langId);
        badge.Show("Flags_" + suffix, type == "local");
    }

    /// <summary>Shows the seven matches that count for today's season points, each on a shield.</summary>
    void DrawSeason()
    {
        var history = Scores["daily_season_history"];
        var results = Scores["daily_season_scores"];
        var types = Scores["daily_season_gtypes"];
        Node.SetText("daily_season_points", CoopUtil.FormatNumbers(Scores["daily_season_points"].Int));
        dailyGameCount = CoopUtil.GetDailyValues("games").Sum();
        Node.SetText("daily_count", $"{dailyGameCount}/{DailyRules.MaxMatches}");
        Node.Need<Text>("daily_count").Color = dailyGameCount >= DailyRules.MaxMatches ? "danger+40" : "";

        var isVip = CoopUtil.GetTimeDiff(Main.myData["vip_expire"].Long) > 0;
        var vipSaves = isVip && Main.HasFlag(Main.MyDataFlags64.DAILY_FREE_VIP_SAVE_USED) ? 1 : 0;
        var clanSaves = Main.HasFlag(Main.MyDataFlags64.DAILY_FREE_CLAN_SAVE_USED) ? 1 : 0;
        var replacements = Scores["daily_season_saves"].Int + vipSaves + clanSaves;
        // A player can replace weak matches of the day with better ones. For each replacement, one of the best matches is drawn with frost.
        var replaced = Enumerable.Range(0, Slots).OrderByDescending(i => history[i].Int).Take(replacements).ToHashSet();
        var nextFree = Enumerable.Range(0, Slots).FirstOrDefault(i => history[i].Int == 0, -1);
        season_history.Fill("day", [.. Enumerable.Range(0, Slots)], (slot, i) =>
        {
            var tier = results[i].Int switch
            {
                99 or 100 => "bronze",
                101 => "silver",
                102 => "gold",
                _ => "gray",
            };
            var rule = types[i].Text is { Length: > 0 } type ? rules.GetValueOrDefault(type[0]) : null;
            var isFriendly = types[i].Int is 12 or 22 or 32 or 42;
            var number = (i + 1).ToString(CultureInfo.InvariantCulture);
            Draw(slot, i, history[i].Int, isFriendly ? "friendly" : tier, number, i == nextFree, CoopUtil.daily_season_history[3]);
            slot.Show("GameType", rule is not null);
            if (rule is not null) slot.Need<Icon>("GameType").IconName = $"results/{rule}_{(tier == "gray" ? "bronze" : tier)}";
            slot.Show("FREEZE", replaced.Contains(i));
            slot.Show("clan score", false);
            slot.Show("clan score x", false);
        });
    }

    /// <summary>Shows the points of each day of this week, and marks the five best days as counted.</summary>
    void DrawWeekly()
    {
        var history = Scores["weekly_season_history"];
        var today = ((int)GameClient.Options.Clock.GetUtcNow().DayOfWeek + 6) % Slots;
        var best = Enumerable.Range(0, today + 1).OrderByDescending(day => history[day].Int).Take(CountedDays);
        var counted = best.Where(day => history[day].Int > 0).ToHashSet();
        var names = Lang.Culture.DateTimeFormat.ShortestDayNames;
        weekly_history.Fill("day", [.. Enumerable.Range(0, Slots)], (slot, day) =>
        {
            var points = history[day].Int;
            Draw(slot, day, points, TierOfDay(points), names[(day + 1) % Slots], day == today, CoopUtil.weekly_season_history[3]);
            slot.Show("GameType", false);
            slot.Show("FREEZE", false);
            slot.Show("clan score", counted.Contains(day));
            slot.Show("clan score x", day <= today && !counted.Contains(day));
        });
    }

    /// <summary>Returns the colour for the points of a day, from "gray" (none) to "gold".</summary>
    static string TierOfDay(int points)
    {
        var steps = CoopUtil.weekly_season_history;
        if (points >= steps[2]) return "gold";
        if (points >= steps[1]) return "silver";
        return points > 0 ? "bronze" : "gray";
    }

    /// <summary>Fills a shield with the points of a match or a day.</summary>
    /// <param name="number">Index of the shield in its row.</param>
    /// <param name="tier">Colour of the shield: "gray", "bronze", "silver", "gold", or "friendly" (green, for friendly matches).</param>
    /// <param name="name">Number of the match, or name of the weekday. It is visible until there are points.</param>
    /// <param name="isNow">Whether the shield glows, because it is that of today or of the next match.</param>
    /// <param name="crownFrom">Number of points from which the shield has a crown.</param>
    static void Draw(Element slot, int number, int points, string tier, string name, bool isNow, int crownFrom)
    {
        slot.Name = number.ToString(CultureInfo.InvariantCulture);
        slot.SetText("LABEL", points != 0 ? points.ToString(CultureInfo.InvariantCulture) : "");
        slot.SetText("BASE TEXT", name);
        slot.Show("BASE TEXT", points <= 0);
        slot.Show("CROWN", points >= crownFrom);
        slot.Show("glow", isNow);
        var shield = slot.Need<Icon>("SCORE SHIELD");
        shield.IconName = tier is "gray" or "friendly" ? "levels/gold" : "levels/" + tier;
        shield.Color = tier switch
        {
            "gray" => "wood.hi",
            "friendly" => "success",
            _ => "",
        };
    }
}
