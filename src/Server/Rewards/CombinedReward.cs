using System.Text.Json.Nodes;
using Vexillora.Server.Season;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Rewards;

/// <summary>Combines rewards that were earned together into one, so that the player sees everything that he gets on one screen.</summary>
static class CombinedReward
{
    /// <summary>
    /// Name of the client's screen that shows several rewards together. If one of them is for a new soldier level, the screen for new levels is used
    /// instead.
    /// </summary>
    public const string Kind = "CARDREWARD";

    /// <summary>
    /// Maximum number of goods in a combined reward. The client shows each as a card, and more than ten couldn't be read on one screen.
    /// </summary>
    const int MaxCards = 10;

    /// <summary>Whether the reward can be combined with others. The reward for registering ("wolforder") can't, because it has a text of its own.</summary>
    static bool IsPart(Reward reward) => reward.Kind is "QUEST" or "DAILYGOLD" && reward is { Goods: not "", Info: not "wolforder" };

    /// <summary>Combines the next reward with others that are waiting, if possible. Returns the reward that is to be shown.</summary>
    public static Reward Combine(Player player, Reward next)
    {
        var isPromotion = next.Kind == Promotions.Kind;
        if (isPromotion ? next.Data != "" : !IsPart(next)) return next; // a promotion with data has been combined before
        List<Reward> parts = [];
        var cards = 0;
        foreach (var reward in player.Rewards.Where(reward => reward.Id != next.Id && IsPart(reward)).Prepend(next))
        {
            cards += Goods.Read(reward.Goods).Count();
            if (cards > MaxCards) break;
            parts.Add(reward);
        }
        if (parts.Count < 2) return next;
        foreach (var part in parts)
        {
            player.Rewards.Remove(part);
            DailyStars.AllowExplanation(player, part);
        }
        var goods = string.Join(',', parts.Select(part => part.Goods));
        var data = new JsonObject { ["rewards"] = new JsonArray([.. parts.Select(part => part.ToJson())]) };
        player.RewardCount++;
        var combined = new Reward(isPromotion ? next.Kind : Kind, goods, Info: isPromotion ? next.Info : "", Data: data.ToJsonString()) { Id = player.RewardCount };
        player.Rewards.Insert(0, combined);
        return combined;
    }
}
