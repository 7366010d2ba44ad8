namespace Vexillora.Server.Players;

/// <summary>Days, weeks and seasons: all turn at midnight UTC, weeks on Monday, seasons every four weeks.</summary>
sealed class Calendar(TimeProvider time)
{
    private const int Day = 24 * 60 * 60;
    private const int Week = 7 * Day;

    // The first season began on a Monday.
    private static readonly long FirstSeason = new DateTimeOffset(2024, 1, 1, 0, 0, 0, TimeSpan.Zero).ToUnixTimeSeconds();

    private long? then;

    public long Now => then ?? time.GetUtcNow().ToUnixTimeSeconds();
    public int Today => (int)(Now / Day);
    public int DayOfWeek => (int)((Now - FirstSeason) / Day % 7);
    public int SeasonNumber => (int)((Now - FirstSeason) / Week / 4) + 1;
    public int WeekOfSeason => (int)((Now - FirstSeason) / Week % 4) + 1;

    /// <summary>The season's number with the digit of its week behind.</summary>
    public int SeasonId => SeasonNumber * 10 + WeekOfSeason;
    public long WeekEnd => FirstSeason + ((Now - FirstSeason) / Week + 1) * Week;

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

    /// <summary>Brings a player who was away to today: yesterday's counts and last season's points are over.</summary>
    public bool Turn(Player player)
    {
        if (player.Today.Day == Today || then is not null) return false;
        if (player.Today.Day != 0)
        {
            Turning?.Invoke(player, player.Season.Number != SeasonNumber ? Period.Season : player.Season.Week != WeekOfSeason ? Period.Week : Period.Day);
        }
        var season = player.Season;
        if (season.Number != SeasonNumber)
        {
            player.Season = new SeasonCount { Number = SeasonNumber, Best = season.Best };
            player.Set(Flags.OwnTournamentUsed, false);
        }
        if (player.Season.Week != WeekOfSeason)
        {
            player.Season.Week = WeekOfSeason;
            Array.Clear(player.Season.Days);
        }
        player.Today = new Today { Day = Today };
        player.Streak.Turn(Today);
        player.Did("days");
        player.Set(Flags.FreeVipSaveUsed | Flags.FreeClanSaveUsed, false);
        return true;
    }
}
