using System.Text.Json.Nodes;
using Vexillora.Server.Company;
using Vexillora.Server.Matches;
using Vexillora.Server.Players;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Clans;

/// <summary>
/// How residents live in clans. Their leaders answer who asks and talk of joining forces, members greet who is new, and those
/// who belong nowhere come where they are invited, or ask a clan that is still small.
/// </summary>
sealed class ClanResidents(Realm realm, Residents residents, ClanBook book) : IAtResult, IAtTurn
{
    const int ChatOfClan = 2, Small = 10, AfterMatch = 25, AfterTurn = 180;

    /// <summary>Somebody who answers in a clan's name, and is awake or will be soon.</summary>
    Player? Officer(Clan clan, Rank least) => clan.Members.Where(member => member.Rank >= least && Residents.Is(member.Id)).Select(member => realm.Players.Find(member.Id)!)
        .OrderBy(player => Life.Wakes(player.Id, realm.Calendar.Now)).FirstOrDefault();

    static JsonObject About(Player player) => new() { ["userid"] = player.Id };

    /// <summary>The request stands in the clan's record; whoever looks there first takes him in.</summary>
    [After("clan_request_send", 10, 60)]
    public void Accept(Player _, Deed deed)
    {
        if (Person(deed) is { } player && book.Find(player.ClanRequest) is { } clan && Officer(clan, Rank.Officer) is { } officer
            && residents.Send(officer, "clan_request_accept", About(player)) == "") Greet(officer, player);
    }

    [After("clan_join", 10, 60)]
    public void Welcome(Player _, Deed deed)
    {
        if (Person(deed) is { } player && book.Of(player) is { } clan && Officer(clan, Rank.Soldier) is { } member) Greet(member, player);
    }

    void Greet(Player me, Player player) =>
        residents.Send(me, "chat_message", new JsonObject { ["roomtype"] = ChatOfClan, ["message"] = Sentences.In(player, "welcome", player.Name) });

    /// <summary>Two of three like to come.</summary>
    [After("clan_invite_send", 10, 60)]
    public void Come(Player me, Deed deed)
    {
        if (me.ClanInvitation is not 0 and var clan) residents.Send(me, me.Id % 3 == 0 ? "clan_invite_reject" : "clan_join", new JsonObject { ["clanid"] = clan, ["userid"] = clan });
    }

    /// <summary>They join a larger clan, and decline a smaller one's offer.</summary>
    [After("clan_merge_request", 10, 60)]
    public void Unite(Player _, Deed deed)
    {
        if (Person(deed) is not { } player || book.Of(player) is not { } asking || book.Find(asking.OfferTo) is not { } asked || Officer(asked, Rank.Leader) is not { } leader) return;
        residents.Send(leader, asking.Members.Count > asked.Members.Count ? "clan_merge_accept" : "clan_merge_reject", new JsonObject { ["clanid"] = asking.Id });
    }

    /// <summary>A young clan draws people for as long as its members play.</summary>
    [After("clan_create", 20, 60)]
    public void Ask(Player _, Deed deed)
    {
        if (Person(deed) is not { } player || book.Of(player) is not { } clan || clan.Members.Count + clan.Requests.Count >= Small || clan.JoinMode == JoinMode.Invitation) return;
        var applicant = residents.For(player).FirstOrDefault(one => one.Clan + one.ClanRequest == 0 && book.IsFit(clan, one.Id));
        if (applicant is not null) residents.Send(applicant, clan.JoinMode == JoinMode.Open ? "clan_join" : "clan_request_send", new JsonObject { ["clanid"] = clan.Id });
    }

    public void Book(Player player, MatchResult result)
    {
        if (!GameTypes.IsRanked(result.GameType) || Residents.Is(player.Id) || book.Of(player) is not { } clan || residents.Pick(player) is not { } somebody) return;
        if (clan.Members.Count < Small) residents.Plan(Ask, somebody, player.Id, AfterMatch);
        if (clan.Members.Exists(member => member.Rank == Rank.Leader && Residents.Is(member.Id))) residents.Plan(Buy, somebody, player.Id, AfterMatch);
    }

    /// <summary>A leader of tin spends the treasury as soon as it allows something.</summary>
    public void Buy(Player _, Deed deed)
    {
        if (Person(deed) is not { } player || book.Of(player) is not { } clan || Officer(clan, Rank.Leader) is not { } leader) return;
        var kind = ClanStore.Prices.Keys.FirstOrDefault(kind => clan.Free.GetValueOrDefault(kind) <= realm.Calendar.Now && ClanStore.Price(clan, kind) <= clan.Treasury);
        if (kind is not null) residents.Send(leader, "clan_exchange", new JsonObject { ["booster"] = kind });
    }

    /// <summary>Once a season somebody thinks of a player who stands alone.</summary>
    public void Turn(Player player, Period over)
    {
        if (over == Period.Season && player.Clan + player.ClanInvitation + player.ClanRequest == 0 && player.HasChosenName && !Residents.Is(player.Id) && residents.Pick(player) is { } somebody)
            residents.Plan(Invite, somebody, player.Id, AfterTurn);
    }

    public void Invite(Player _, Deed deed)
    {
        if (Person(deed) is not { } player) return;
        var clan = book.All.Where(clan => clan.Language == player.Language && clan.Places > 0 && book.IsFit(clan, player.Id) && Officer(clan, Rank.Officer) is not null).MaxBy(clan => clan.JoinLevel);
        if (clan is not null) residents.Send(Officer(clan, Rank.Officer)!, "clan_invite_send", About(player));
    }

    Player? Person(Deed deed) => realm.Players.Find(deed.For);
}
