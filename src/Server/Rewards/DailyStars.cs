using Vexillora.Server.Players;

namespace Vexillora.Server.Rewards;

/// <summary>Gold for the first, third, fifth and seventh star of a day, once each.</summary>
static class DailyStars
{
    static readonly (int Stars, int Gold)[] Steps = [(1, 1000), (3, 2000), (5, 3000), (7, 4000)];

    /// <summary>The highest step that was reached, with the gold of all new ones; null when there is none.</summary>
    public static Reward? Earned(Player player)
    {
        var reached = Steps.Where(step => player.Today.Stars >= step.Stars && player.Today.PaidStars < step.Stars).ToList();
        if (reached.Count == 0) return null;
        var stars = player.Today.PaidStars = reached[^1].Stars;
        return new Reward("DAILYGOLD", $"gold:{reached.Sum(step => step.Gold)}", Info: stars.ToString(), Message: IsNews(player, stars) ? "" : "pro");
    }

    /// <summary>The advisor tells it at length once for each step, but for the first, after which he knows no goal.</summary>
    static bool IsNews(Player player, int stars) => stars > 1 && player.Heard.Add("dailygold" + stars);

    /// <summary>What came among other cards was not told at length: another day there will be time for it.</summary>
    public static void Forget(Player player, Reward reward)
    {
        if (reward is { Kind: "DAILYGOLD", Message: "" }) player.Heard.Remove("dailygold" + reward.Info);
    }
}
