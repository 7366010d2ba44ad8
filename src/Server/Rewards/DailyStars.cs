using Vexillora.Server.Players;

namespace Vexillora.Server.Rewards;

/// <summary>Gold for the first, third, fifth and seventh star of a day, once each.</summary>
static class DailyStars
{
    static readonly (int Stars, int Gold)[] Steps = [(1, 1000), (3, 2000), (5, 3000), (7, 4000)];

    public static List<Reward> Earned(Player player)
    {
        var earned = new List<Reward>();
        foreach (var (stars, gold) in Steps)
        {
            if (player.Today.Stars < stars || player.Today.PaidStars >= stars) continue;
            player.Today.PaidStars = stars;
            earned.Add(new Reward("DAILYGOLD", $"gold:{gold}", Info: stars.ToString(), Message: IsNews(player, stars) ? "" : "pro"));
        }
        return earned;
    }

    /// <summary>The advisor tells it at length once for each step, but for the first, after which he knows no goal.</summary>
    static bool IsNews(Player player, int stars) => stars > 1 && player.Heard.Add("dailygold" + stars);
}
