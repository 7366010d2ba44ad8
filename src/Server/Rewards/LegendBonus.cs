using System.Text.Json.Nodes;
using Vexillora.Server.Net;

namespace Vexillora.Server.Rewards;

/// <summary>The cards that wait along the season for those who have reached the legends' league.</summary>
sealed class LegendBonus(Realm realm, RewardDesk rewards) : IAtLogin
{
    public sealed record Step(int Limit, string Reward, string Vip);

    public static readonly Step[] Steps =
    [
        new(140_000, "gold:5000", "gold:10000"),
        new(150_000, "half:2", "save1:1"),
        new(160_000, "emerald:5", "emerald:15"),
        new(175_000, "aver:2", "build:3"),
        new(190_000, "gold:10000", "gold:25000"),
        new(210_000, "sapphire:5", "sapphire:15"),
        new(230_000, "wings:3", "save2:1"),
        new(250_000, "ruby:5", "ruby:15"),
        new(275_000, "save1:1", "save3:1"),
        new(300_000, "gold:30000", "gold:100000"),
    ];

    /// <summary>The track is the same for everybody.</summary>
    private static readonly Message List = new(new JsonObject
    {
        ["type"] = "legend_bonus_list",
        ["data"] = new JsonArray([.. Steps.Select(step => new JsonObject { ["reward"] = step.Reward, ["vip"] = step.Vip, ["limit"] = step.Limit })]),
    }, everybodys: true);

    public void Greet(Call call) => call.List(call.Player, List);

    /// <summary>The lowest card that is reached and not taken; a normal one before a VIP's.</summary>
    [Command("legendbonus")]
    public string Take(Call call)
    {
        var (player, season) = (call.Player, call.Player.Season);
        var normal = Array.Find(Steps, step => step.Limit > season.LegendBonusTaken && step.Limit <= season.Points);
        var vip = player.VipUntil <= realm.Calendar.Now ? null : Array.Find(Steps, step => step.Limit > season.LegendBonusVipTaken && step.Limit <= season.Points);
        if (normal is null && vip is null) return "no_bonus";
        var isVip = normal is null || vip?.Limit < normal.Limit;
        var step = isVip ? vip! : normal!;
        if (isVip) season.LegendBonusVipTaken = step.Limit;
        else season.LegendBonusTaken = step.Limit;
        rewards.Give(player, new Reward("LEGENDBONUS", isVip ? step.Vip : step.Reward, Info: $"{step.Limit},{season.Points},{(isVip ? 1 : 0)}"));
        call.Changed(player);
        return "";
    }
}
