using System.Text.Json.Nodes;
using Vexillora.Server.Net;
using Vexillora.Server.Players;
using Vexillora.Server.Season;

namespace Vexillora.Server.Rewards;

/// <summary>
/// Hands out rewards one at a time: the next follows when the last has been taken, and whatever
/// was not taken comes again with the next login.
/// </summary>
sealed class RewardDesk(Realm realm) : IAtLogin
{
    public void Give(Player player, Reward reward)
    {
        player.Rewards.Add(reward with { Id = ++player.RewardCount });
        realm.Players.Save(player);
        if (player.Rewards.Count == 1) realm.Tell(player, Show(player.Rewards[0]));
    }

    [Command("reward")]
    public string Take(Call call)
    {
        var player = call.Player;
        if (player.Rewards.Find(reward => reward.Id == call.Ask.Number("id")) is not { } taken) return "no_such_reward";
        player.Rewards.Remove(taken);
        Goods.Credit(player, taken.Goods, realm.Calendar.Now);
        if (taken.Kind == Levels.Promotion) Levels.Rise(player, taken);
        if (player.Rewards.Count > 0) realm.Tell(player, Show(player.Rewards[0]));
        if (Levels.Next(player) is { } next) Give(player, next);
        call.Changed(player);
        return "";
    }

    public void Greet(Call call)
    {
        if (call.Player.Rewards.Count > 0) call.List(call.Player, Show(call.Player.Rewards[0]));
    }

    private static Message Show(Reward reward) => new(new JsonObject
    {
        ["type"] = "reward",
        ["id"] = reward.Id,
        ["reward"] = reward.Kind,
        ["info"] = reward.Info,
        ["message"] = reward.Message,
        ["description"] = reward.Goods,
        ["data"] = reward.Data,
        ["icon"] = reward.Icon,
    });
}
