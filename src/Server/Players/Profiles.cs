using System.Text.Json.Nodes;
using Vexillora.Server.Clans;
using Vexillora.Server.Net;
using Vexillora.Server.Quests;
using Vexillora.Server.Ranklists;

namespace Vexillora.Server.Players;

/// <summary>Sends players' public profiles, and writes complaints and ratings to the server's log.</summary>
sealed class Profiles(Realm realm, HallOfFame fame)
{
    const int MaxProfiles = 100;

    [Command("profiles")]
    public string Show(Call call)
    {
        call.SendAfterReply(call.Player, new Message(new JsonObject
        {
            ["type"] = "profiles",
            ["profiles"] = new JsonArray([.. call.Request.Numbers("profiles").Take(MaxProfiles).Select(Profile).Where(profile => profile is not null)]),
        }));
        return "";
    }

    JsonObject? Profile(int id)
    {
        if (realm.Players.Find(id) is not { } player) return null;
        return Profile(player, realm.Modules.Get<ClanRegistry>().ClanOf(player), fame.PlacesOf(player));
    }

    JsonObject Profile(Player player, Clan? clan, (int Global, int Local) places) => new()
    {
        ["userid"] = player.Id,
        ["name"] = player.Name,
        ["sex"] = player.Sex,
        ["langid"] = player.Language,
        ["soldier"] = player.Level,
        ["vip_expire"] = player.VipUntil,
        ["vipskin"] = player.SkinAt(realm.Calendar.Now),
        ["alltime_global_pos"] = places.Global,
        ["alltime_local_pos"] = places.Local,
        ["best_daily_rlpos"] = player.BestPlace,
        ["season_best"] = player.Season.Best,
        ["season_points"] = player.Season.Number == realm.Calendar.SeasonNumber ? player.Season.Points : 0,
        ["daily_score"] = BestOfToday(player),
        ["general_quests"] = new JsonArray([.. YardQuests.Of(player).Select(id => (JsonNode)id)]),
        ["clanid"] = player.Clan,
        ["clanname"] = clan?.Name ?? "",
        ["clanshield"] = clan?.Shield.ToString() ?? "",
        ["clanbest"] = clan?.GoldBest ?? 0,
        ["clanrank"] = player.ClanRank,
        ["claninvite"] = player.ClanInvitation,
        ["clanrequest"] = player.ClanRequest,
        ["coop_games"] = Games(player, "ranked_coop"),
        ["long_games"] = Games(player, "ranked_long"),
        ["short_games"] = Games(player, "ranked_short"),
        ["duel_games"] = Games(player, "ranked_duel"),
        ["friendly_games"] = Games(player, "friendly"),
        ["regtime"] = player.Registered,
        ["friend_invite_disabled"] = player.Has(PlayerFlags.NoFriendInvitations),
        ["clan_invite_disabled"] = player.Has(PlayerFlags.NoClanInvitations),
    };

    /// <summary>Returns how many stars the player has won today in his most successful kind of match, such as duels.</summary>
    int BestOfToday(Player player)
    {
        if (player.Today.Day != realm.Calendar.Today) return 0;
        return player.Today.Kinds.Values.Where(kind => kind.Matches > 0).Select(kind => kind.Stars).DefaultIfEmpty().Max();
    }

    /// <summary>Returns how many matches a player has played, counting all kinds whose names begin with "kind", such as "ranked_long".</summary>
    static int Games(Player player, string kind) => player.Matches.Where(count => count.Key.StartsWith(kind)).Sum(count => count.Value);

    /// <summary>Writes a player's complaint about another player to the server's log.</summary>
    /// <returns>An error code, or "" on success.</returns>
    [Command("report_user")]
    public string Report(Call call)
    {
        var request = call.Request;
        var reasons = Enumerable.Range(1, 4).Where(number => request.Flag("reason" + number));
        realm.Log($"Player {call.Player.Id} reports player {request.Number("userid")} for reasons {string.Join(", ", reasons)}: {PlayerText.ToLogLine(request.Text("comment"))}");
        return "";
    }

    /// <summary>Writes a player's rating of the game to the server's log.</summary>
    /// <returns>An error code, or "" on success.</returns>
    [Command("apprating")]
    public string Rate(Call call)
    {
        realm.Log($"Player {call.Player.Id} gives the game {call.Request.Number("stars")} stars: {PlayerText.ToLogLine(call.Request.Text("comment"))}");
        return "";
    }
}
