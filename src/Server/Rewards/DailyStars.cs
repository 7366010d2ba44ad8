using Vexillora.Server.Players;

namespace Vexillora.Server.Rewards;

/// <summary>Rewards players with gold for their first, third, fifth and seventh star of a day. Players win stars in ranked matches.</summary>
static class DailyStars
{
    static readonly (int Stars, int Gold)[] Steps = [(1, 1000), (3, 2000), (5, 3000), (7, 4000)];

    /// <summary>Returns the gold that the player has newly earned with the stars of today's ranked matches; null if there is none.</summary>
    public static Reward? Earned(Player player)
    {
        var reached = Steps.Where(step => player.Today.Stars >= step.Stars && player.Today.PaidStars < step.Stars).ToList();
        if (reached.Count == 0) return null;
        var stars = reached[^1].Stars;
        player.Today.PaidStars = stars;
        return new Reward("DAILYGOLD", $"gold:{reached.Sum(step => step.Gold)}", Info: stars.ToString(), Message: MarkExplained(player, stars) ? "" : "pro");
    }

    /// <summary>
    /// Returns whether a reward for this number of daily stars needs an explanation, because the player gets it for the first time, and marks it as
    /// explained. The reward for one star needs none.
    /// </summary>
    static bool MarkExplained(Player player, int stars) => stars > 1 && player.Heard.Add("dailygold" + stars);

    /// <summary>
    /// Marks a reward's explanation as not yet shown, so that the player gets it the next time. Rewards that are combined on one screen appear
    /// without their explanations.
    /// </summary>
    public static void AllowExplanation(Player player, Reward reward)
    {
        if (reward is { Kind: "DAILYGOLD", Message: "" }) player.Heard.Remove("dailygold" + reward.Info);
    }
}
