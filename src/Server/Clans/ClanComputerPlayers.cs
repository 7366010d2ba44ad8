using System.Text.Json.Nodes;
using Vexillora.Server.Matches;
using Vexillora.Server.Players;
using Vexillora.Server.Simulation;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Clans;

/// <summary>
/// Lets computer players act in clans. Leaders and officers answer requests and offers to merge, members greet new members, and players
/// without a clan accept invitations or join small clans.
/// </summary>
sealed class ClanComputerPlayers(Realm realm, ComputerPlayers computerPlayers, ClanRegistry registry) : IMatchResultHandler, IPeriodEndHandler
{
    const int ChatOfClan = 2, SmallClan = 10, DelayAfterMatch = 25, DelayAfterSeason = 180; // the delays are in seconds

    /// <summary>Finds a computer player with at least this rank in the clan: one who is online, or else the one who will be online first.</summary>
    Player? FindOfficer(Clan clan, Rank minRank) => clan.Members
        .Where(member => member.Rank >= minRank && ComputerPlayers.Is(member.Id))
        .Select(member => realm.Players.Find(member.Id)!)
        .OrderBy(player => SimulatedLife.AwakeFrom(player.Id, realm.Calendar.Now))
        .FirstOrDefault();

    static JsonObject UserIdOf(Player player) => new() { ["userid"] = player.Id };

    /// <summary>Lets a computer player who is an officer of a clan accept a player's request to join, and greet him.</summary>
    [RespondTo("clan_request_send", 10, 60)]
    public void Accept(Player _, PlannedAction action)
    {
        if (FindPerson(action) is not { } player || registry.Find(player.ClanRequest) is not { } clan) return;
        if (FindOfficer(clan, Rank.Officer) is not { } officer) return;
        if (computerPlayers.Send(officer, "clan_request_accept", UserIdOf(player)) == "") Greet(officer, player);
    }

    /// <summary>Lets a computer player greet a player who has joined his clan.</summary>
    [RespondTo("clan_join", 10, 60)]
    public void Welcome(Player _, PlannedAction action)
    {
        if (FindPerson(action) is { } player && registry.ClanOf(player) is { } clan && FindOfficer(clan, Rank.Soldier) is { } member) Greet(member, player);
    }

    void Greet(Player actor, Player player) =>
        computerPlayers.Send(actor, "chat_message", new JsonObject { ["roomtype"] = ChatOfClan, ["message"] = Sentences.In(player, "welcome", player.Name) });

    /// <summary>Lets a computer player answer a clan's invitation. Two of three accept it.</summary>
    [RespondTo("clan_invite_send", 10, 60)]
    public void Come(Player actor, PlannedAction action)
    {
        var clan = actor.ClanInvitation;
        if (clan == 0) return;
        var answer = actor.Id % 3 == 0 ? "clan_invite_reject" : "clan_join";
        computerPlayers.Send(actor, answer, new JsonObject { ["clanid"] = clan, ["userid"] = clan });
    }

    /// <summary>
    /// Lets a clan's leader, if he is a computer player, answer another clan's offer to merge. He accepts if that clan is larger, and declines
    /// otherwise.
    /// </summary>
    [RespondTo("clan_merge_request", 10, 60)]
    public void Unite(Player _, PlannedAction action)
    {
        if (FindPerson(action) is not { } player || registry.ClanOf(player) is not { } asking) return;
        if (registry.Find(asking.OfferTo) is not { } asked || FindOfficer(asked, Rank.Leader) is not { } leader) return;
        var answer = asking.Members.Count > asked.Members.Count ? "clan_merge_accept" : "clan_merge_reject";
        computerPlayers.Send(leader, answer, new JsonObject { ["clanid"] = asking.Id });
    }

    /// <summary>
    /// Lets a computer player join a person's clan, or ask to join, as long as the clan is small. This happens after the clan's founding, and
    /// after matches of its members.
    /// </summary>
    [RespondTo("clan_create", 20, 60)]
    public void Ask(Player _, PlannedAction action)
    {
        if (FindPerson(action) is not { } player || registry.ClanOf(player) is not { } clan) return;
        if (clan.Members.Count + clan.Requests.Count >= SmallClan || clan.JoinMode == JoinMode.Invitation) return;
        var applicant = computerPlayers.PartnersFor(player).FirstOrDefault(partner => partner.Clan + partner.ClanRequest == 0 && registry.MeetsLevel(clan, partner.Id));
        if (applicant is null) return;
        var command = clan.JoinMode == JoinMode.Open ? "clan_join" : "clan_request_send";
        computerPlayers.Send(applicant, command, new JsonObject { ["clanid"] = clan.Id });
    }

    public void OnMatchResult(Player player, MatchResult result)
    {
        if (!GameTypes.IsRanked(result.GameType) || ComputerPlayers.Is(player.Id)) return;
        if (registry.ClanOf(player) is not { } clan || computerPlayers.Pick(player) is not { } computerPlayer) return;
        if (clan.Members.Count < SmallClan) computerPlayers.Plan(Ask, computerPlayer, player.Id, DelayAfterMatch);
        var hasComputerLeader = clan.Members.Exists(member => member.Rank == Rank.Leader && ComputerPlayers.Is(member.Id));
        if (hasComputerLeader) computerPlayers.Plan(Buy, computerPlayer, player.Id, DelayAfterMatch);
    }

    /// <summary>
    /// Lets a clan's leader, if he is a computer player, buy a day on which a booster (a card that helps in matches) is free for all members. The
    /// clan's treasury pays, as soon as it has enough gold.
    /// </summary>
    public void Buy(Player _, PlannedAction action)
    {
        if (FindPerson(action) is not { } player || registry.ClanOf(player) is not { } clan) return;
        if (FindOfficer(clan, Rank.Leader) is not { } leader) return;
        var kind = ClanStore.Prices.Keys.FirstOrDefault(CanBuy);
        if (kind is not null) computerPlayers.Send(leader, "clan_exchange", new JsonObject { ["booster"] = kind });

        bool CanBuy(string kind) => clan.Free.GetValueOrDefault(kind) <= realm.Calendar.Now && ClanStore.Price(clan, kind) <= clan.Treasury;
    }

    /// <summary>At the end of a season, plans an invitation to a clan for a player who is in none.</summary>
    public void OnPeriodEnd(Player player, Period period)
    {
        if (period != Period.Season || !player.HasChosenName || ComputerPlayers.Is(player.Id)) return;
        if (player.Clan + player.ClanInvitation + player.ClanRequest != 0) return;
        if (computerPlayers.Pick(player) is { } computerPlayer) computerPlayers.Plan(Invite, computerPlayer, player.Id, DelayAfterSeason);
    }

    /// <summary>Lets a computer player who is an officer of a clan invite a player who is in no clan.</summary>
    public void Invite(Player _, PlannedAction action)
    {
        if (FindPerson(action) is not { } player) return;
        var clan = registry.All.Where(CanInvite).MaxBy(clan => clan.JoinLevel);
        if (clan is not null) computerPlayers.Send(FindOfficer(clan, Rank.Officer)!, "clan_invite_send", UserIdOf(player));

        bool CanInvite(Clan clan)
        {
            if (clan.Language != player.Language || clan.FreePlaces <= 0) return false;
            return registry.MeetsLevel(clan, player.Id) && FindOfficer(clan, Rank.Officer) is not null;
        }
    }

    Player? FindPerson(PlannedAction action) => realm.Players.Find(action.For);
}
