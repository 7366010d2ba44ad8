using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Clans;

/// <summary>Commands by which players join and leave clans.</summary>
sealed class ClanMembership(Realm realm, ClanRegistry registry)
{
    /// <summary>Adds the player to a clan that is open to everybody or has invited him.</summary>
    /// <returns>An error code, or "" on success.</returns>
    [Command("clan_join")]
    public string Join(Call call)
    {
        var (player, own, _) = registry.BeginCommand(call);
        if (own is not null) return "already_in_clan";
        if (registry.Find(call.Request.Number("clanid")) is not { } clan) return "unknown_clanid";
        var isInvited = clan.Invitations.ContainsKey(player.Id);
        if (!isInvited && clan.JoinMode != JoinMode.Open) return "missing_invite";
        if (!isInvited && !registry.MeetsLevel(clan, player.Id)) return "insufficient_level";
        if (HasFoe(clan, player)) return "clan_join_disabled_by_foe";
        if (clan.Members.Count >= ClanRules.MaxMembers || !isInvited && clan.FreePlaces <= 0) return "clan_full";
        registry.AddMember(clan, player);
        return "";
    }

    /// <summary>Whether a member of the clan has blocked the player.</summary>
    bool HasFoe(Clan clan, Player player) => clan.Members.Exists(member => realm.Players.Find(member.Id)?.Foes.Contains(player.Id) == true);

    /// <summary>Sends a clan the player's request to join it. Returns an error code, or "" on success.</summary>
    [Command("clan_request_send")]
    public string Ask(Call call)
    {
        var (player, own, _) = registry.BeginCommand(call);
        if (own is not null) return "already_in_clan";
        if (registry.Find(call.Request.Number("clanid")) is not { } clan) return "unknown_clanid";
        if (player.ClanRequest != 0) return "already_in_request";
        if (clan.Invitations.ContainsKey(player.Id)) return "already_in_invite";
        if (clan.JoinMode != JoinMode.Request || !registry.MeetsLevel(clan, player.Id)) return "wrong_joinmode";
        if (clan.FreePlaces <= 0) return "clan_maybe_full";
        clan.Requests[player.Id] = realm.Calendar.Now;
        player.ClanRequest = clan.Id;
        registry.SaveAndSendLater(player);
        registry.SaveAndSendLater(clan);
        return "";
    }

    [Command("clan_request_revoke")]
    public string RevokeRequest(Call call)
    {
        var (player, _, _) = registry.BeginCommand(call);
        if (registry.Find(player.ClanRequest) is { } clan) registry.RemovePending(clan, player.Id, invitation: false);
        player.ClanRequest = 0;
        registry.SaveAndSendLater(player);
        return "";
    }

    /// <summary>
    /// Declines an invitation from the clan whose id the client sends as "userid". Fails if the player has got a newer invitation meanwhile.
    /// </summary>
    /// <returns>An error code, or "" on success.</returns>
    [Command("clan_invite_reject")]
    public string Decline(Call call)
    {
        var (player, _, _) = registry.BeginCommand(call);
        if (call.Request.Number("userid") is not 0 and var clanId && clanId != player.ClanInvitation) return "no_such_user_or_request";
        if (registry.Find(player.ClanInvitation) is { } clan) registry.RemovePending(clan, player.Id, request: false);
        player.ClanInvitation = 0;
        registry.SaveAndSendLater(player);
        return "";
    }

    /// <summary>Takes the player out of his clan. Returns an error code, or "" on success.</summary>
    [Command("clan_leave")]
    public string Leave(Call call)
    {
        var (player, clan, _) = registry.BeginCommand(call);
        if (clan is null) return "not_in_clan";
        registry.RemoveMember(player);
        return "";
    }
}
