using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Clans;

/// <summary>
/// Commands for clan members with a rank. Officers answer requests, invite players and remove ordinary members; deputies also change the
/// clan's properties and buy boosters. Only the leader changes ranks and the name, merges the clan, or ends it.
/// </summary>
sealed class ClanLeading(Realm realm, ClanRegistry registry)
{
    /// <summary>Accepts a player's request to join the clan. Returns an error code, or "" on success.</summary>
    [Command("clan_request_accept")]
    public string Accept(Call call)
    {
        var (error, clan, player) = Find(call, Rank.Officer);
        if (error != "") return error;
        if (player is null || !clan.Requests.ContainsKey(player.Id)) return "no_such_user_or_request";
        if (clan.Members.Count >= ClanRules.MaxMembers) return "clan_full";
        registry.AddMember(clan, player);
        return "";
    }

    /// <summary>Rejects a player's request to join the clan. Returns an error code, or "" on success.</summary>
    [Command("clan_request_reject")]
    public string Reject(Call call)
    {
        var (error, clan, player) = Find(call, Rank.Officer);
        if (error != "") return error;
        if (player is null || !clan.Requests.ContainsKey(player.Id)) return "no_such_user_or_request";
        registry.RemovePending(clan, player.Id, invitation: false);
        return "";
    }

    /// <summary>Invites a player to join the clan. Returns an error code, or "" on success.</summary>
    [Command("clan_invite_send")]
    public string Invite(Call call)
    {
        var (error, clan, player) = Find(call, Rank.Officer);
        if (error != "") return error;
        if (player is null) return "invalid_userid";
        if (player.Clan != 0 || player.ClanInvitation != 0) return "already_in_clan_or_invited";
        if (player.Has(PlayerFlags.NoClanInvitations) || player.Foes.Contains(call.Player.Id)) return "clan_invite_disabled";
        if (clan.FreePlaces <= 0 && !clan.Requests.ContainsKey(player.Id)) return "clan_maybe_full";
        clan.Invitations[player.Id] = realm.Calendar.Now;
        player.ClanInvitation = clan.Id;
        registry.SaveAndSendLater(player);
        registry.SaveAndSendLater(clan);
        return "";
    }

    [Command("clan_invite_revoke")]
    public string RevokeInvitation(Call call)
    {
        var (error, clan, player) = Find(call, Rank.Officer);
        if (error != "") return error;
        if (player is not null) registry.RemovePending(clan, player.Id, request: false);
        return "";
    }

    [Command("clan_kick")]
    public string Kick(Call call)
    {
        var (error, clan, player) = Find(call, Rank.Officer);
        if (error != "") return error;
        if (player is null || clan.Find(player.Id) is not { } member) return "invalid_userid";
        if (member.Rank != Rank.Soldier) return "no_such_member_or_has_rank";
        registry.RemoveMember(player);
        registry.NotifyRemoved(player, clan);
        return "";
    }

    /// <summary>Promotes a member by one rank. If he was deputy, he becomes the new leader, and the old leader becomes deputy.</summary>
    /// <returns>An error code, or "" on success.</returns>
    [Command("clan_promote")]
    public string Promote(Call call)
    {
        var (error, clan, player) = Find(call, Rank.Leader);
        if (error != "") return error;
        if (player is null || clan.Find(player.Id) is not { Rank: < Rank.Leader } member) return "invalid_userid";
        if (member.Rank == Rank.Deputy) registry.SetRank(clan, clan.Find(call.Player.Id)!, Rank.Deputy);
        registry.SetRank(clan, member, member.Rank + 1);
        return "";
    }

    [Command("clan_demote")]
    public string Demote(Call call)
    {
        var (error, clan, player) = Find(call, Rank.Leader);
        if (error != "") return error;
        if (player is null || player == call.Player || clan.Find(player.Id) is not { } member) return "invalid_userid";
        if (member.Rank == Rank.Soldier) return "lower_rank_reached";
        registry.SetRank(clan, member, member.Rank - 1);
        return "";
    }

    /// <summary>
    /// Returns the sender's clan, and the player whose id the command contains. If the sender has no clan or too low a rank, returns an error code.
    /// </summary>
    /// <param name="needed">Lowest rank that can use the command.</param>
    (string Error, Clan Clan, Player? Player) Find(Call call, Rank needed)
    {
        var (_, clan, rank) = registry.BeginCommand(call);
        if (clan is null) return ("not_in_clan", null!, null);
        if (rank < needed) return ("insufficient_rank", clan, null);
        return ("", clan, realm.Players.Find(call.Request.Number("userid")));
    }
}
