using System.Globalization;
using SkiaSharp;

namespace Vexillora.Client.Core;

/// <summary>Helpers for many screens: seasons, times, levels, number formats, and locking all buttons.</summary>
public static class CoopUtil
{
    public static readonly SKColor red = new(221, 1, 1), green = new(32, 134, 0), blue = new(0, 106, 195), black = SKColors.Black;

    /// <summary>Minimum season points of a match for a bronze, silver or golden shield, and for a crown on it.</summary>
    public static readonly int[] daily_season_history = [0, 500, 700, 900];
    /// <summary>
    /// Minimum season points of a day for a bronze, silver or golden shield, and for a crown on it. The player's progress screen shows such a shield
    /// for each day of the week.
    /// </summary>
    public static readonly int[] weekly_season_history = [0, 3000, 4500, 6000];

    /// <summary>Season points that a player needs for each soldier level, as text. The index is the level.</summary>
    public static readonly string[] seasonRewardScores = [.. SoldierLevels.Points.Select(points => points.ToString(CultureInfo.InvariantCulture))];

    /// <summary>Gold that a clan must win within a week for each clan level; the index is the level.</summary>
    public static readonly int[] clanLevels = [.. ClanRules.Stars.Select(star => star.Gold)];

    /// <summary>
    /// Crowns (awards shown beside names), each with the total gold that a clan needs for it, and the number of matches that a player needs.
    /// </summary>
    static readonly (string Tier, long Clan, int Player)[] crowns =
    [
        ("g7", 1000000000, 100000), ("g6", 500000000, 50000), ("g5", 200000000, 20000), ("g4", 100000000, 10000),
        ("g3", 50000000, 5000), ("g2", 20000000, 2000), ("g1", 10000000, 1000),
        ("s7", 3000000, 500), ("s6", 2000000, 200), ("s5", 1500000, 100), ("s4", 1000000, 50), ("s3", 750000, 20), ("s2", 500000, 10), ("s1", 250000, 5),
        ("s0", long.MinValue, int.MinValue),
    ];

    /// <summary>Durations in seconds.</summary>
    const int Day = 86400, Week = 7 * Day, SeasonLength = 4 * Week;

    static TimeProvider Clock => GameClient.Options.Clock;

    /// <summary>Returns how many points a player needs in a season to reach a level, from 1 to 25.</summary>
    public static int PointsOfLevel(int level) => SoldierLevels.Points[level];

    public static int GetSeasonLevel(int points) => SoldierLevels.Reached(points);

    /// <summary>Returns the current week of the season, from 1 to 4. "season_id" ends with this digit: 123 stands for week 3 of season 12.</summary>
    public static int GetActWeekNum() => Main.myData["scores"]["season_id"].Int % 10;

    /// <summary>Returns the Unix time at which the current season began.</summary>
    public static int GetSeasonStart() => Main.myData["week_close"].Int - GetActWeekNum() * Week;
    /// <summary>Returns the Unix time at which the current season ends.</summary>
    public static int GetSeasonEnd() => GetSeasonStart() + SeasonLength;

    /// <summary>Counts the player's ranked matches. If "total" is true, friendly and practice matches count too.</summary>
    public static int GetGameCount(bool total)
    {
        var stats = Main.myData["stats"];
        var count = 0;
        foreach (var rule in (string[])["coop", "short", "long", "duel"])
        {
            foreach (var result in (string[])["2star", "1star", "0star", "skull"]) count += stats[$"ranked_{rule}_{result}"].Int;
            if (total) count += stats["friendly_" + rule].Int;
        }
        return total ? count + stats["practice"].Int : count;
    }

    /// <summary>Returns one of today's values for each kind of ranked match: "games" (number of matches), or "score" (number of stars).</summary>
    public static IEnumerable<int> GetDailyValues(string member)
    {
        string[] rules = ["short", "long", "coop", "duel"];
        return rules.Select(rule => Main.myData["scores"][$"daily_{rule}_{member}"].Int);
    }

    public static DateTime GetTimeFromEpoch(long epoch) => DateTime.UnixEpoch.AddSeconds(Math.Clamp(epoch, 0, 253402300799));
    public static DateTime GetVipTimeExpire() => GetTimeFromEpoch(Main.myData["vip_expire"].Long);
    public static string GetTimeNow(string format) => Clock.GetLocalNow().ToString(format, CultureInfo.InvariantCulture);
    public static long GetEpochTimeNow() => Clock.GetUtcNow().ToUnixTimeSeconds();
    public static int GetElapsedDays(int epoch) => (int)Math.Floor((GetEpochTimeNow() - epoch) / (double)Day);

    /// <summary>Returns the seconds until a Unix time, or 0 if it has passed.</summary>
    public static long GetTimeDiff(long epoch) => Math.Max(0, epoch - GetEpochTimeNow());

    /// <summary>Returns the seconds since a Unix time, or 0 if it is in the future.</summary>
    public static long GetTimeDiffTo(int epoch) => Math.Max(0, GetEpochTimeNow() - epoch);

    /// <summary>Returns the seconds until a UTC time; negative if it has passed.</summary>
    public static int GetTimeDiffToDate(DateTime date) => (int)Math.Clamp((date - Clock.GetUtcNow().UtcDateTime).TotalSeconds, int.MinValue, int.MaxValue);

    /// <summary>Formats a duration in days, hours and minutes, such as "1 d 2 h 5 min "; empty below a minute.</summary>
    public static string FormatRemaining2(long seconds) =>
        Part(seconds / Day, "day") + Part(seconds % Day / 3600, "hour") + Part(seconds % 3600 / 60, "minute");

    /// <summary>Formats a duration in its largest unit only, such as "2 h ".</summary>
    public static string FormatRemainingShort(float seconds)
    {
        var whole = (long)seconds;
        return whole switch
        {
            >= Day => Part(whole / Day, "day"),
            >= 3600 => Part(whole / 3600, "hour"),
            >= 60 => Part(whole / 60, "minute"),
            _ => Part(whole, "second"),
        };
    }

    static string Part(long number, string unit) => number > 0 ? $"{number} {Lang.Get(unit)} " : "";

    public static string GetSexNameFromId(int id) => id == 2 ? "female" : "male";

    /// <summary>Returns the clan level for the gold that a clan has won within one week.</summary>
    public static int GetClanLevel(int points) => ClanRules.StarsOf(points);

    /// <summary>Returns the crowns (awards) for a clan's total gold: "s" (silver) or "g" (gold) and the number of crowns, such as "g3".</summary>
    public static string GetClanCrown(long points) => crowns.First(c => c.Clan <= points).Tier;

    /// <summary>Returns the crowns (awards) for a player, such as "g3" for three golden ones.</summary>
    /// <param name="points">Number of matches that the player has played, in spite of the name.</param>
    public static string GetPlayerCrown(int points) => crowns.First(c => c.Player <= points).Tier;

    static readonly NumberFormatInfo grouped = new() { NumberGroupSeparator = " ", NumberDecimalDigits = 0 };

    /// <summary>Formats a number with digits in groups of three, such as "1 234 567".</summary>
    public static string FormatNumbers(decimal number) => number.ToString("N0", grouped);

    /// <summary>Locked buttons, and whether each one was enabled before; null if the buttons aren't locked.</summary>
    static Dictionary<Button, bool>? lockedButtons;
    /// <summary>
    /// Number of the latest lock of all buttons, counted from 1. <see cref="EndLock"/> compares it, so that it doesn't end a newer lock.
    /// </summary>
    static int lastLock;

    /// <summary>Whether all buttons are locked because the client waits for the server's answer.</summary>
    public static bool IsLocked => lockedButtons is not null;

    /// <summary>Forgets the locked buttons when the client ends.</summary>
    [ResetOn(ResetEvent.ClientEnd)] static void ForgetLock() => lockedButtons = null;

    /// <summary>
    /// Locks all visible buttons until <see cref="ReEnableButtons"/> or <see cref="EndLock"/> unlocks them, but for "seconds" at most. Returns the
    /// number that <see cref="EndLock"/> needs.
    /// </summary>
    public static int DisableButtons(double seconds = 3)
    {
        lockedButtons ??= [];
        foreach (var button in World.Current.All<Button>().Where(b => b.IsShown))
        {
            lockedButtons.TryAdd(button, button.Enabled); // a button that is locked already keeps its original state
            button.Enabled = false;
        }
        Main.instance.CancelCall(nameof(Main.ReEnableButtons));
        Main.instance.CallLater(nameof(Main.ReEnableButtons), seconds);
        return ++lastLock;
    }

    /// <summary>Unlocks the buttons, unless they have been locked again since <see cref="DisableButtons"/> returned this number.</summary>
    public static void EndLock(int number)
    {
        if (number == lastLock) ReEnableButtons();
    }

    public static void ReEnableButtons()
    {
        Main.instance.CancelCall(nameof(Main.ReEnableButtons));
        foreach (var (button, usable) in lockedButtons ?? [])
            if (!button.IsDestroyed) button.Enabled = usable;
        lockedButtons = null;
    }
}
