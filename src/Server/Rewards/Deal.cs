using System.Text.Json.Nodes;
using Vexillora.Server.Season;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Rewards;

/// <summary>Everything that was earned together, as one reward: all the cards, each with a word for what it is. A promotion brings them along.</summary>
static class Deal
{
    /// <summary>The messenger's, who brings any cards.</summary>
    public const string Kind = "CARDREWARD";

    /// <summary>So many cards can still be read on one table.</summary>
    const int MostCards = 10;

    /// <summary>Registering has a story of its own.</summary>
    static bool IsPart(Reward reward) => reward.Kind is "QUEST" or "DAILYGOLD" && reward is { Goods: not "", Info: not "wolforder" };

    /// <summary>The reward that is to come now, with all that can come along in place of them.</summary>
    public static Reward With(Player player, Reward next)
    {
        if (next.Kind != Levels.Promotion && !IsPart(next)) return next;
        var cards = 0;
        List<Reward> parts = [.. player.Rewards.Where(reward => reward.Id != next.Id && IsPart(reward)).Prepend(next).TakeWhile(reward => (cards += Goods.Read(reward.Goods).Count()) <= MostCards)];
        if (parts.Count < 2) return next;
        foreach (var part in parts)
        {
            player.Rewards.Remove(part);
            DailyStars.Forget(player, part);
        }
        var deal = new Reward(next.Kind == Levels.Promotion ? next.Kind : Kind, string.Join(',', parts.Select(part => part.Goods)), Info: next.Kind == Levels.Promotion ? next.Info : "",
            Data: new JsonObject { ["rewards"] = new JsonArray([.. parts.Select(part => part.ToJson())]) }.ToJsonString())
        { Id = ++player.RewardCount };
        player.Rewards.Insert(0, deal);
        return deal;
    }
}
