namespace Vexillora.Server.Clans;

/// <summary>Merges two clans: the one that made the offer continues, and gets the other one's members and gold.</summary>
sealed class ClanOffers(Realm realm, ClanRegistry registry)
{
    /// <summary>Sends another clan an offer to merge with the player's clan. Returns an error code, or "" on success.</summary>
    [Command("clan_merge_request")]
    public string Offer(Call call)
    {
        var (error, own, other) = Find(call);
        if (error != "") return error;
        if (own.OfferFrom == other.Id) return "already_received";
        if (own.HasOffer || other.HasOffer) return "already_requested";
        if ((other.Flags & (ClanFlags.NoOffers | ClanFlags.NeverMerges)) != 0) return "merge_disabled";
        if (own.Members.Count + other.Members.Count > ClanRules.MaxMembers) return "clan_member_limit_exceeded";
        (own.OfferTo, other.OfferFrom) = (other.Id, own.Id);
        registry.SaveAndSendLater(own);
        registry.SaveAndSendLater(other);
        return "";
    }

    [Command("clan_merge_revoke")]
    public string Revoke(Call call) => End(call, (own, other) => own.OfferTo == other.Id);

    [Command("clan_merge_reject")]
    public string Decline(Call call) => End(call, (own, other) => own.OfferFrom == other.Id);

    /// <summary>Deletes an offer to merge the player's clan with another one. Returns an error code, or "" on success.</summary>
    /// <param name="isOpen">Returns whether the offer exists, given the player's clan and the other one.</param>
    string End(Call call, Func<Clan, Clan, bool> isOpen)
    {
        var (error, own, other) = Find(call);
        if (error != "") return error;
        if (!isOpen(own, other)) return "no_such_offer";
        registry.EndOffers(own);
        return "";
    }

    /// <summary>Accepts another clan's offer to merge, which ends the player's own clan. Returns an error code, or "" on success.</summary>
    [Command("clan_merge_accept")]
    public string Accept(Call call)
    {
        var (error, own, other) = Find(call);
        if (error != "") return error;
        if (own.OfferFrom != other.Id) return "no_such_offer";
        if (own.Members.Count + other.Members.Count > ClanRules.MaxMembers) return "clan_member_limit_exceeded";
        registry.EndOffers(own);
        Merge(other, own);
        return "";
    }

    void Merge(Clan clan, Clan absorbed)
    {
        var members = absorbed.Members.ToArray();
        var free = members.ToDictionary(member => member.Id, member => realm.Players.Find(member.Id)?.FreeBoosters.ToArray() ?? []);
        registry.Dissolve(absorbed);
        foreach (var member in members)
        {
            if (realm.Players.Find(member.Id) is not { } player) continue;
            registry.AddMember(clan, player, member.Rank == Rank.Leader ? Rank.Deputy : member.Rank);
            // The player keeps the free boosters that his old clan has bought, and what he has earned this week.
            foreach (var (kind, until) in free[player.Id]) player.FreeBoosters[kind] = until;
            var entry = clan.Find(player.Id)!;
            entry.Gold = member.Gold;
            entry.GoldBefore = member.GoldBefore;
            entry.PointsBefore = member.PointsBefore;
        }
        clan.Founded = Math.Min(clan.Founded, absorbed.Founded);
        clan.Gold += absorbed.Gold;
        clan.GoldTotal += absorbed.GoldTotal;
        clan.Treasury += absorbed.Treasury;
        clan.GoldBest = Math.Max(clan.Gold, Math.Max(clan.GoldBest, absorbed.GoldBest));
        clan.PointsBest = Math.Max(clan.Points(realm.Calendar.SeasonNumber), Math.Max(clan.PointsBest, absorbed.PointsBest));
        // If there are too few places now, the latest requests and invitations are deleted.
        foreach (var (playerId, _) in clan.Requests.Concat(clan.Invitations).OrderByDescending(pending => pending.Value).ToArray())
            if (clan.FreePlaces < 0) registry.RemovePending(clan, playerId);
        registry.SaveAndSendLater(clan);
    }

    /// <summary>Returns the clan that the player leads, and the other clan that his command names.</summary>
    (string Error, Clan Own, Clan Other) Find(Call call)
    {
        var (_, own, rank) = registry.BeginCommand(call);
        if (own is null) return ("not_in_clan", null!, null!);
        if (rank < Rank.Leader) return ("insufficient_rank", null!, null!);
        var other = registry.Find(call.Request.Number("clanid"));
        return other is null || other == own ? ("invalid_clanid", null!, null!) : ("", own, other);
    }
}
