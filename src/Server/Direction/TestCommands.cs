using Vexillora.Server.Clans;
using Vexillora.Server.Rewards;

namespace Vexillora.Server.Direction;

/// <summary>Test functions that developers can call inside the game, for their own account.</summary>
sealed class TestCommands(RewardDesk rewards, Championships.Championships championships, ClanLists clans)
{
    [Command("wq5r", Who.Developer)]
    public string Do(Call call)
    {
        var (player, ask) = (call.Player, call.Ask);
        switch (ask.Text("wq5r"))
        {
            case "reward":
                rewards.Give(player, new Reward(ask.Text("reward"), ask.Text("description"), ask.Text("info"), ask.Text("message"), ask.Text("data"), ask.Text("icon")), isAwaited: true);
                return "";
            case "loginstreak_save":
                (player.Streak.Offer, player.Streak.Saves) = (ask.Number("loginstreak_offer"), Math.Clamp(ask.Number("loginstreak_steps") - 1, 0, 4));
                call.Changed(player);
                return "";
            case "minitour":
                call.Afterwards(() => championships.OpenSmall(player, ask.Number("gametype"), Math.Max(3, ask.Number("rounds"))));
                return "";
            case "clan_recommend":
                return clans.Recommend(call);
            case "disable_adsystem":
                player.WatchesVideos = false;
                call.Changed(player);
                return "";
            default:
                return "not_available";
        }
    }
}
