using System.Text.Json.Nodes;
using Vexillora.Server.Net;
using Vexillora.Server.Players;

namespace Vexillora.Server.Rewards;

/// <summary>Gives the best players an extra reward at 135000 season points, and another for every 5000 more, up to 180000.</summary>
sealed class LegendBonus(Realm realm, RewardQueue rewards) : ILoginHandler
{
    /// <summary>Season points that a reward requires, the reward, and the additional one for VIPs (paying players).</summary>
    public sealed record Step(int Limit, string Reward, string Vip);

    public static readonly Step[] Steps =
    [
        new(135_000, "gold:5000", "gold:5000"),
        new(140_000, "emerald:10", "emerald:10"),
        new(145_000, "half:2", "build:2"),
        new(150_000, "sapphire:10", "sapphire:10"),
        new(155_000, "save1:1", "save1:1"),
        new(160_000, "emerald:20", "emerald:20"),
        new(165_000, "ruby:10", "ruby:10"),
        new(170_000, "gold:10000", "gold:10000"),
        new(175_000, "sapphire:20", "sapphire:20"),
        new(180_000, "ruby:20", "ruby:20"),
    ];

    /// <summary>
    /// Whether the player gets the extra rewards for VIPs (paying players). Guests never do, because clients don't show them these rewards.
    /// </summary>
    bool GetsVipRewards(Player player) => player.VipUntil > realm.Calendar.Now && realm.Accounts.Find(player.Account) is { IsGuest: false };

    /// <summary>
    /// Returns the sum of the extra rewards for season points that the player has earned but not taken yet, such as "gold:5000,emerald:10".
    /// </summary>
    public string UntakenRewards(Player player)
    {
        var season = player.Season;
        return Goods.Sum(Steps.Where(step => step.Limit <= season.Points && step.Limit > season.LegendBonusTaken).Select(step => step.Reward)
            .Concat(Steps.Where(step => GetsVipRewards(player) && step.Limit <= season.Points && step.Limit > season.LegendBonusVipTaken).Select(step => step.Vip)));
    }

    /// <summary>Message that tells clients how many season points each reward requires. It is the same for every player.</summary>
    static readonly Message List = new(new JsonObject
    {
        ["type"] = "legend_bonus_list",
        ["data"] = new JsonArray([.. Steps.Select(step => new JsonObject { ["reward"] = step.Reward, ["vip"] = step.Vip, ["limit"] = step.Limit })]),
    }, isPublic: true);

    public void OnLogin(Call call) => call.SendAfterReply(call.Player, List);

    /// <summary>Gives the player the next legend bonus (an extra reward for many season points) that he has earned but not taken yet.</summary>
    /// <returns>An error code, or "" on success.</returns>
    [Command("legendbonus")]
    public string Take(Call call)
    {
        var (player, season) = (call.Player, call.Player.Season);
        var normal = Array.Find(Steps, step => step.Limit > season.LegendBonusTaken && step.Limit <= season.Points);
        var vip = GetsVipRewards(player) ? Array.Find(Steps, step => step.Limit > season.LegendBonusVipTaken && step.Limit <= season.Points) : null;
        if (normal is null && vip is null) return "no_bonus";
        // If both rewards require the same number of points, the normal one comes first.
        var isVip = normal is null || vip?.Limit < normal.Limit;
        var step = isVip ? vip! : normal!;
        if (isVip) season.LegendBonusVipTaken = step.Limit;
        else season.LegendBonusTaken = step.Limit;
        rewards.Give(player, new Reward("LEGENDBONUS", isVip ? step.Vip : step.Reward, Info: $"{step.Limit},{season.Points},{(isVip ? 1 : 0)}"));
        call.SaveAndSend(player);
        return "";
    }
}
