using System.Text.Json.Nodes;
using Vexillora.Server.Players;
using Vexillora.Server.Simulation;
using Vexillora.Server.Testing;

namespace Vexillora.Server.Clans;

/// <summary>Handles the instruction "clan" that a test can send to the server. It creates clans of any size and wealth.</summary>
sealed class ClanTestOrders(Realm realm, ClanRegistry registry, ClanWeeks weeks, ComputerPlayers computerPlayers)
{
    /// <summary>Creates or changes a clan for tests, and returns its id. Testing/SCRIPTS.md explains the parameters.</summary>
    [TestOrder("clan")]
    public JsonObject CreateOrChange(TestOrder order)
    {
        var player = order.Has("userid") ? order.Player : null;
        var clan = FindOrCreate(order, player);

        if (order.Has("set")) registry.Change(clan, order.Inner("set"));
        if (order.Has("rank") && player is not null)
        {
            if (player.Clan != clan.Id)
            {
                registry.RemoveMember(player);
                registry.AddMember(clan, player);
            }
            registry.SetRank(clan, clan.Find(player.Id)!, (Rank)order.Number("rank"));
        }
        var candidates = computerPlayers.All
            .Where(candidate => candidate.Language == clan.Language && candidate.ClanRequest + candidate.ClanInvitation == 0 && clan.Find(candidate.Id) is null)
            .ToArray();
        foreach (var candidate in candidates.Take(order.Number("members") - clan.Members.Count))
        {
            registry.RemoveMember(candidate);
            registry.AddMember(clan, candidate);
        }
        foreach (var candidate in candidates.Where(candidate => candidate.Clan == 0).Take(order.Number("requests")))
        {
            (clan.Requests[candidate.Id], candidate.ClanRequest) = (realm.Calendar.Now, clan.Id);
            registry.SaveAndSendLater(candidate);
        }
        foreach (var candidate in candidates.Where(candidate => candidate.Clan + candidate.ClanRequest == 0).Take(order.Number("invites")))
        {
            (clan.Invitations[candidate.Id], candidate.ClanInvitation) = (realm.Calendar.Now, clan.Id);
            registry.SaveAndSendLater(candidate);
        }
        if (registry.Find(order.Number("offer")) is { } other)
        {
            (other.OfferTo, clan.OfferFrom) = (clan.Id, other.Id);
            registry.SaveAndSendLater(other);
        }
        if (order.Flag("week")) weeks.End([clan]);
        registry.SaveAndSendLater(clan);
        registry.SendChanges();
        return new JsonObject { ["clan"] = clan.Id };
    }

    /// <summary>Returns the clan that a test's order names, or else the player's clan. If he has none, creates one with him as its leader.</summary>
    Clan FindOrCreate(TestOrder order, Player? player)
    {
        if (order.Has("clan")) return registry.Find(order.Number("clan")) ?? throw new ArgumentException("There is no clan of this number.");
        if (player is null) throw new ArgumentException("The order names neither a clan nor a player.");
        if (registry.ClanOf(player) is { } own) return own;
        var fresh = new Clan { Name = order.Text("name"), Language = player.Language, JoinMode = JoinMode.Request, JoinLevel = 1 };
        return registry.Create(fresh, player);
    }
}
