namespace Vexillora.Server.Clans;

/// <summary>Lets a clan buy one day on which a booster (a card that helps in matches) is free for all members. The clan's treasury pays.</summary>
sealed class ClanStore(Realm realm, ClanRegistry registry)
{
    const int Day = 24 * 60 * 60, MinMembersPaid = 10; // smaller clans pay for this many members

    /// <summary>By kind of booster: price in gold, which is multiplied by the number of members, but at least by 10.</summary>
    public static readonly IReadOnlyDictionary<string, int> Prices = new Dictionary<string, int>
    {
        ["half"] = 2000, ["answ"] = 2000, ["aver"] = 2000, ["rang"] = 2000, ["build"] = 3000, ["wings"] = 3000, ["save"] = 10_000,
    };

    public static int Price(Clan clan, string kind) => Prices[kind] * Math.Max(MinMembersPaid, clan.Members.Count);

    [Command("clan_exchange")]
    public string Buy(Call call)
    {
        var (_, clan, rank) = registry.BeginCommand(call);
        var (kind, now) = (call.Request.Text("booster"), realm.Calendar.Now);
        if (clan is null) return "not_in_clan";
        if (rank < Rank.Deputy) return "insufficient_rank";
        if (!Prices.ContainsKey(kind)) return "invalid_booster";
        if (clan.Treasury < Price(clan, kind) || clan.Free.GetValueOrDefault(kind) > now) return "not_enough_gold_or_already_used";
        clan.Treasury -= Price(clan, kind);
        clan.Free[kind] = now + Day;
        foreach (var member in clan.Members)
        {
            if (realm.Players.Find(member.Id) is not { } player) continue;
            player.FreeBoosters[kind] = now + Day;
            registry.SaveAndSendLater(player);
        }
        registry.SaveAndSendLater(clan);
        return "";
    }
}
