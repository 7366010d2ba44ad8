namespace Vexillora.Server.Players;

/// <summary>The days, weeks and seasons of the game. Days start at midnight UTC, weeks on Monday, and seasons every four weeks.</summary>
sealed class Calendar(TimeProvider time)
{
    const int Day = 24 * 60 * 60;
    const int Week = 7 * Day;

    // The first season began on a Monday.
    static readonly long FirstSeason = new DateTimeOffset(2024, 1, 1, 0, 0, 0, TimeSpan.Zero).ToUnixTimeSeconds();

    /// <summary>Simulated Unix time while <see cref="RunAsIfAt"/> runs; null otherwise.</summary>
    long? simulatedNow;

    /// <summary>Flags of a player that are cleared every day.</summary>
    public const PlayerFlags DailyFlags = PlayerFlags.FreeVipSaveUsed | PlayerFlags.FreeClanSaveUsed;

    /// <summary>Current Unix time in seconds.</summary>
    public long Now => simulatedNow ?? time.GetUtcNow().ToUnixTimeSeconds();

    /// <summary>Today as a number of days since 1970.</summary>
    public int Today => (int)(Now / Day);

    /// <summary>Day of the week, from 0 (Monday) to 6.</summary>
    public int DayOfWeek => (int)(PeriodsSinceStart(Day) % 7 + 7) % 7;
    public int SeasonNumber => (int)PeriodsSinceStart(4 * Week) + 1;

    /// <summary>Current week of the season, from 1 to 4.</summary>
    public int WeekOfSeason => (int)(PeriodsSinceStart(Week) % 4 + 4) % 4 + 1;

    /// <summary>Number of the season, followed by one digit for its week, such as 123 for week 3 of season 12.</summary>
    public int SeasonId => SeasonNumber * 10 + WeekOfSeason;

    /// <summary>Unix time at which the current week ends.</summary>
    public long WeekEnd => EndOf(WeekNumber);

    /// <summary>Number of weeks since the start of the first season.</summary>
    public int WeekNumber => (int)PeriodsSinceStart(Week);

    /// <summary>Returns the Unix time at which a week ends, given its <see cref="WeekNumber"/>.</summary>
    public static long EndOf(int week) => FirstSeason + (week + 1L) * Week;

    /// <summary>Returns how many whole periods of this length (in seconds) have passed since the start of the first season. Negative before that.</summary>
    long PeriodsSinceStart(int period) => (long)Math.Floor((Now - FirstSeason) / (double)period);

    /// <summary>Runs an action while <see cref="Now"/> returns the given Unix time instead of the current one.</summary>
    public void RunAsIfAt(long moment, Action work)
    {
        var before = simulatedNow;
        simulatedNow = moment;
        try
        {
            work();
        }
        finally
        {
            simulatedNow = before;
        }
    }

    /// <summary>Raised when a player's day has ended, and possibly his week or season, right before his counters are reset.</summary>
    public event Action<Player, Period>? PeriodEnding;

    /// <summary>
    /// Resets a player's daily counters if a new day has begun, and those of the week and season if they are over, too. Returns whether
    /// anything has changed.
    /// </summary>
    public bool RollOver(Player player)
    {
        if (simulatedNow is not null) return false; // a simulated time must not end a player's real day
        var isBack = player.Today.Day > Today && CountersBackup.TryRestore(player, this);
        if (player.Today.Day >= Today) return isBack; // also when the system's clock was set back
        if (player.Today.Day != 0 && player.Today.Day + 1 != Today) CountersBackup.SaveCopy(player, Today);
        if (player.Today.Day != 0)
        {
            PeriodEnding?.Invoke(player, LongestPeriodOver(player));
        }
        var season = player.Season;
        if (season.Number != SeasonNumber)
        {
            player.Season = SeasonCount.After(season, player.Soldier, SeasonNumber);
            player.Set(PlayerFlags.OwnTournamentUsed, false);
            // The bonus was only for matches of the old season.
            player.Rewards = [.. player.Rewards.Select(reward => reward with { Goods = Rewards.Goods.Without("seasonbonus", reward.Goods) })];
        }
        if (player.Season.Week != WeekOfSeason)
        {
            player.Season.Week = WeekOfSeason;
            Array.Clear(player.Season.Days);
        }
        player.Today = new Today { Day = Today };
        player.Streak.RollOver(Today);
        player.CountDeed("days");
        player.Set(DailyFlags, false);
        return true;
    }

    /// <summary>Returns the longest period (day, week or season) that has ended since the player was last online.</summary>
    Period LongestPeriodOver(Player player)
    {
        if (player.Season.Number != SeasonNumber) return Period.Season;
        return player.Season.Week != WeekOfSeason ? Period.Week : Period.Day;
    }
}
