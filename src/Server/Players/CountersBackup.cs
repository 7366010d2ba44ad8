using System.Text.Json;
using Vexillora.Server.Economy;
using Vexillora.Server.Quests;
using Vexillora.Server.Season;

namespace Vexillora.Server.Players;

/// <summary>
/// Backup of a player's daily and season counters. If the system's clock is set to a wrong later day, they are reset; when the clock is right again,
/// the backup restores them.
/// </summary>
/// <param name="ArrivedAt">Day on which the backup was made, in days since 1970.</param>
sealed record CountersBackup(int ArrivedAt, Today Today, SeasonCount Season, LoginStreak Streak, PlayerFlags Flags, QuestLog? Quests = null)
{
    /// <summary>Maximum number of backups that are stored for each player. If there are more, the oldest is deleted.</summary>
    const int MaxCopies = 3;

    /// <summary>
    /// Adds a backup of a player's daily and season counters to his stored data, before they are reset. "day" is today, in days since 1970.
    /// </summary>
    public static void SaveCopy(Player player, int day)
    {
        var now = new CountersBackup(day, player.Today, player.Season, player.Streak, player.Flags, player.Quests);
        // This must be a copy, because the player's own objects keep changing.
        player.Skipped.Add(JsonSerializer.Deserialize<CountersBackup>(JsonSerializer.Serialize(now))!);
        if (player.Skipped.Count > MaxCopies) player.Skipped.RemoveAt(0);
    }

    /// <summary>
    /// Restores a player's daily and season counters if they were reset only because the system's clock was wrong. Returns whether they were
    /// restored.
    /// </summary>
    public static bool TryRestore(Player player, Calendar calendar)
    {
        var index = player.Skipped.FindLastIndex(skipped => Math.Abs(skipped.Today.Day + player.Today.Day - skipped.ArrivedAt - calendar.Today) <= 1);
        if (index < 0) return false;
        player.Skipped[index].RestoreTo(player, calendar);
        player.Skipped.RemoveRange(index, player.Skipped.Count - index);
        return true;
    }

    /// <summary>Replaces the player's daily and season counters by those in this backup, and adds what he has earned since it was made.</summary>
    void RestoreTo(Player player, Calendar calendar)
    {
        var (today, season) = (player.Today, player.Season);
        var isSame = season.Number == Season.Number;
        var earned = season.Points - (isSame ? Season.Points : season.Start);
        Season.Points += earned;
        Season.Days[calendar.DayOfWeek] += earned;
        Season.Best = Math.Max(Season.Best, season.Best);
        if (isSame) (Season.Bonus, Season.LegendBonusTaken, Season.LegendBonusVipTaken) = (season.Bonus, season.LegendBonusTaken, season.LegendBonusVipTaken);
        else if (Quests is not null) player.Quests = Quests;

        Today.Counted.AddRange(today.Counted.Take(SeasonResults.CountedADay - Today.Counted.Count));
        foreach (var (kind, day) in today.Kinds)
        {
            if (!Today.Kinds.TryGetValue(kind, out var mine)) Today.Kinds[kind] = mine = new DayOfKind();
            (mine.Matches, mine.Stars) = (mine.Matches + day.Matches, mine.Stars + day.Stars);
            foreach (var points in day.Best) mine.Count(points);
        }
        Today.Offer ??= today.Offer;
        Today.Videos = Math.Max(Today.Videos, today.Videos);
        Today.CardTaken |= today.CardTaken;
        Today.BonusTaken |= today.BonusTaken;
        Today.OfferAnswered |= today.OfferAnswered;
        Today.PaidStars = Math.Max(Today.PaidStars, today.PaidStars);
        (player.Today, player.Season, player.Streak) = (Today, Season, Streak);
        player.Flags |= Flags & Calendar.DailyFlags;
    }
}
