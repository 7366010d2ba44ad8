namespace Vexillora.Server.Players;

/// <summary>Days, weeks and seasons: all turn at midnight UTC, weeks on Monday, seasons every four weeks.</summary>
sealed class Calendar(TimeProvider time)
{
    const int Day = 24 * 60 * 60;
    const int Week = 7 * Day;

    // The first season began on a Monday.
    static readonly long FirstSeason = new DateTimeOffset(2024, 1, 1, 0, 0, 0, TimeSpan.Zero).ToUnixTimeSeconds();

    long? then;

    /// <summary>What may be done once a day.</summary>
    public const Flags ForADay = Flags.FreeVipSaveUsed | Flags.FreeClanSaveUsed;

    public long Now => then ?? time.GetUtcNow().ToUnixTimeSeconds();
    public int Today => (int)(Now / Day);
    public int DayOfWeek => (int)(Since(Day) % 7 + 7) % 7;
    public int SeasonNumber => (int)Since(4 * Week) + 1;
    public int WeekOfSeason => (int)(Since(Week) % 4 + 4) % 4 + 1;

    /// <summary>The season's number with the digit of its week behind.</summary>
    public int SeasonId => SeasonNumber * 10 + WeekOfSeason;
    public long WeekEnd => EndOf(WeekNumber);

    /// <summary>Weeks are counted on from the first season; four of them are one.</summary>
    public int WeekNumber => (int)Since(Week);

    public static long EndOf(int week) => FirstSeason + (week + 1L) * Week;

    /// <summary>How many whole spans have passed since the first season; fewer than none before it.</summary>
    long Since(int span) => (long)Math.Floor((Now - FirstSeason) / (double)span);

    /// <summary>Does something as if it were another moment. Nobody's day turns meanwhile.</summary>
    public void During(long moment, Action work)
    {
        var before = then;
        then = moment;
        try
        {
            work();
        }
        finally
        {
            then = before;
        }
    }

    /// <summary>A player's last day here is over, and maybe more; what he did in it will be forgotten now.</summary>
    public event Action<Player, Period>? Turning;

    /// <summary>
    /// Brings a player who was away to today: yesterday's counts and last season's points are over. An earlier day turns
    /// nothing: the clock was set, and either it is wrong now or it was before.
    /// </summary>
    public bool Turn(Player player)
    {
        if (then is not null) return false;
        var isBack = player.Today.Day > Today && SkippedDays.Return(player, this);
        if (player.Today.Day >= Today) return isBack;
        if (player.Today.Day != 0 && player.Today.Day + 1 != Today) SkippedDays.Keep(player, Today);
        if (player.Today.Day != 0)
        {
            Turning?.Invoke(player, player.Season.Number != SeasonNumber ? Period.Season : player.Season.Week != WeekOfSeason ? Period.Week : Period.Day);
        }
        var season = player.Season;
        if (season.Number != SeasonNumber)
        {
            player.Season = SeasonCount.After(season, player.Soldier, SeasonNumber);
            player.Set(Flags.OwnTournamentUsed, false);
            player.Rewards = [.. player.Rewards.Select(reward => reward with { Goods = Rewards.Goods.Without("seasonbonus", reward.Goods) })]; // it was for that season's matches
        }
        if (player.Season.Week != WeekOfSeason)
        {
            player.Season.Week = WeekOfSeason;
            Array.Clear(player.Season.Days);
        }
        player.Today = new Today { Day = Today };
        player.Streak.Turn(Today);
        player.Did("days");
        player.Set(ForADay, false);
        return true;
    }
}
