using System.Text.Json;
using Vexillora.Server.Economy;
using Vexillora.Server.Quests;
using Vexillora.Server.Season;

namespace Vexillora.Server.Players;

/// <summary>
/// How a player stood when days were skipped: he was away, or the clock of the machine was wrong. When the date
/// comes back to where it was, his streak, his day and his season do too, with what he has earned meanwhile.
/// </summary>
sealed record SkippedDays(int ArrivedAt, Today Today, SeasonCount Season, LoginStreak Streak, Flags Flags, QuestLog? Quests = null)
{
    const int Kept = 3;

    public static void Keep(Player player, int day)
    {
        var now = new SkippedDays(day, player.Today, player.Season, player.Streak, player.Flags, player.Quests);
        // The player goes on changing the objects, so these are their copies.
        player.Skipped.Add(JsonSerializer.Deserialize<SkippedDays>(JsonSerializer.Serialize(now))!);
        if (player.Skipped.Count > Kept) player.Skipped.RemoveAt(0);
    }

    /// <summary>True when the date is again about where it would be if the days had never been skipped.</summary>
    public static bool Return(Player player, Calendar calendar)
    {
        var index = player.Skipped.FindLastIndex(skipped => Math.Abs(skipped.Today.Day + player.Today.Day - skipped.ArrivedAt - calendar.Today) <= 1);
        if (index < 0) return false;
        player.Skipped[index].GiveBack(player, calendar);
        player.Skipped.RemoveRange(index, player.Skipped.Count - index);
        return true;
    }

    void GiveBack(Player player, Calendar calendar)
    {
        var (today, season) = (player.Today, player.Season);
        var isSame = season.Number == Season.Number;
        var earned = season.Points - (isSame ? Season.Points : season.Start);
        Season.Points += earned;
        Season.Days[calendar.DayOfWeek] += earned;
        Season.Best = Math.Max(Season.Best, season.Best);
        if (isSame) (Season.Bonus, Season.LegendBonusTaken, Season.LegendBonusVipTaken) = (season.Bonus, season.LegendBonusTaken, season.LegendBonusVipTaken);
        else if (Quests is not null) player.Quests = Quests;

        Today.Counted.AddRange(today.Counted.Take(SeasonBook.CountedADay - Today.Counted.Count));
        foreach (var (kind, day) in today.Kinds)
        {
            if (!Today.Kinds.TryGetValue(kind, out var mine)) Today.Kinds[kind] = mine = new DayOfKind();
            (mine.Matches, mine.Stars, mine.Points) = (mine.Matches + day.Matches, mine.Stars + day.Stars, mine.Points + day.Points);
        }
        Today.Offer ??= today.Offer;
        Today.Videos = Math.Max(Today.Videos, today.Videos);
        Today.CardTaken |= today.CardTaken;
        Today.BonusTaken |= today.BonusTaken;
        Today.OfferAnswered |= today.OfferAnswered;
        Today.PaidStars = Math.Max(Today.PaidStars, today.PaidStars);
        (player.Today, player.Season, player.Streak) = (Today, Season, Streak);
        player.Flags |= Flags & Calendar.ForADay;
    }
}
