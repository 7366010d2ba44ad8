using Vexillora.Server.Players;
using Vexillora.Server.Rewards;

namespace Vexillora.Server.Season;

/// <summary>
/// Levels of the soldier, a player's figure in the game. Up to level 14, they require only season points; higher ones also cost gems.
/// </summary>
static class Levels
{
    public const string Promotion = "LEVELUP";

    /// <summary>Last level that players reach with season points alone. Higher levels must also be bought with gems.</summary>
    public const int LastForPoints = 14;

    /// <summary>Highest soldier level that players can reach.</summary>
    public const int Highest = 25;

    /// <summary>By level: the season points that it requires.</summary>
    public static readonly int[] Points =
    [
        0, 0, 2000, 5000, 9000, 14000, 20000, 27000, 35000, 44000, 54000, 69000, 87000,
        108000, 132000, 157000, 158000, 159000, 160000, 161000, 162000, 163000, 164000, 165000, 166000, 167000,
    ];

    /// <summary>By level: what a player gets for the promotion to it.</summary>
    static readonly string[] Gifts =
    [
        "", "", "gold:1000,half:1", "gold:1000,aver:1", "gold:2000,build:1,save1:1", "gold:2000,answ:1", "gold:2000,rang:1",
        "gold:3000,wings:1,save1:1", "gold:3000,half:2", "gold:3000,aver:2", "gold:5000,save2:1,emerald:5",
        "gold:5000,build:2,emerald:5", "gold:5000,wings:2,sapphire:5", "gold:5000,rang:3,sapphire:5", "gold:10000,save3:1,ruby:10",
    ];

    /// <summary>
    /// Creates the reward for a player's next promotion; null if he hasn't earned one, or it is already waiting. His level rises only when
    /// he takes the reward.
    /// </summary>
    public static Reward? NextPromotion(Player player)
    {
        var next = player.Soldier + 1;
        if (next > LastForPoints || player.Season.Best < Points[next] || player.Rewards.Exists(reward => reward.Kind == Promotion)) return null;
        return new Reward(Promotion, Gifts[next], Info: $"{Points[next]},0");
    }

    public static void Promote(Player player, Reward promotion)
    {
        if (player.Soldier == 1) player.Season.Bonus = Math.Max(0, player.Season.Bonus - SeasonCount.NewcomerBonus);
        player.Soldier = Math.Max(player.Soldier, Array.LastIndexOf(Points, int.Parse(promotion.Info.Split(',')[0])));
    }
}
