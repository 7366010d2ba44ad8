using Vexillora.Server.Players;
using Vexillora.Server.Rewards;

namespace Vexillora.Server.Season;

/// <summary>
/// Promotions of the soldier, a player's figure in the game. Up to level 14, they require only season points; higher levels are bought in the barracks.
/// </summary>
static class Promotions
{
    /// <summary>Kind of the reward for a promotion.</summary>
    public const string Kind = "LEVELUP";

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
    public static Reward? Next(Player player)
    {
        var next = player.Soldier + 1;
        if (next >= SoldierLevels.FirstBought || player.Season.Best < SoldierLevels.Points[next] || player.Rewards.Exists(reward => reward.Kind == Kind)) return null;
        return new Reward(Kind, Gifts[next], Info: $"{SoldierLevels.Points[next]},0");
    }

    public static void Promote(Player player, Reward promotion)
    {
        if (player.Soldier == 1) player.Season.Bonus = Math.Max(0, player.Season.Bonus - SeasonCount.NewcomerBonus);
        player.Soldier = Math.Max(player.Soldier, Array.LastIndexOf(SoldierLevels.Points, int.Parse(promotion.Info.Split(',')[0])));
    }
}
