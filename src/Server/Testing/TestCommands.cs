using Vexillora.Server.Clans;
using Vexillora.Server.Rewards;

namespace Vexillora.Server.Testing;

/// <summary>Test functions that developers can call inside the game, for their own account.</summary>
sealed class TestCommands(RewardQueue rewards, Championships.Tournaments tournaments, ClanLists clans)
{
    [Command("wq5r", Who.Developer)]
    public string Do(Call call)
    {
        var (player, request) = (call.Player, call.Request);
        switch (request.Text("wq5r"))
        {
            case "reward":
                var reward = new Reward(
                    request.Text("reward"), request.Text("description"), request.Text("info"),
                    request.Text("message"), request.Text("data"), request.Text("icon"));
                rewards.Give(player, reward, isAwaited: true);
                return "";
            case "loginstreak_save":
                (player.Streak.Offer, player.Streak.Saves) = (request.Number("loginstreak_offer"), Math.Clamp(request.Number("loginstreak_steps") - 1, 0, 4));
                call.SaveAndSend(player);
                return "";
            case "minitour":
                call.RunAfterwards(() => tournaments.OpenTestTournament(player, request.Number("gametype"), Math.Max(3, request.Number("rounds"))));
                return "";
            case "clan_recommend":
                return clans.Recommend(call);
            case "disable_adsystem":
                player.WatchesVideos = false;
                call.SaveAndSend(player);
                return "";
            default:
                return "not_available";
        }
    }
}
