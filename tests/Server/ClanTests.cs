using System.Text.Json.Nodes;

namespace Vexillora.Server.Tests;

public sealed class ClanTests
{
    private static readonly (string, JsonNode?)[] Open = [("intro", "We play at night."), ("join_mode", 2), ("join_level", 1), ("shield", 102010050100), ("langid", 1)];

    private static async Task<Peer> Knight(House house, string name)
    {
        var peer = await Peer.Registered(house, name);
        house.Server.Direct(new JsonObject { ["do"] = "player", ["userid"] = peer.UserId, ["like"] = "legend" });
        peer.Forget();
        return peer;
    }

    private static async Task<int> Found(Peer leader, string name, params (string, JsonNode?)[] more)
    {
        var reply = await leader.Ask("clan_create", [("name", name), .. Open.ExceptBy(more.Select(one => one.Item1), one => one.Item1), .. more]);
        Assert.Equal("", (string?)reply["error"]);
        return (int)reply["clanid"]!;
    }

    private static async Task<JsonNode> Clan(Peer peer, int id)
    {
        peer.Forget();
        Assert.Equal("", await peer.Try("clan_data", ("clanid", id)));
        return await peer.Next("clandata");
    }

    [Fact]
    public async Task Somebody_asks_is_accepted_and_everybody_hears_of_it()
    {
        await using var house = await House.Open();
        await using var leader = await Knight(house, "Marianne");
        await using var guest = await Knight(house, "Bertrand");
        var clan = await Found(leader, "The Night Watch", ("join_mode", 1), ("join_level", 5));

        Assert.Equal("missing_invite", await guest.Try("clan_join", ("clanid", clan)));
        guest.Forget();
        Assert.Equal("", await guest.Try("clan_request_send", ("clanid", clan)));
        Assert.Equal(clan, (int)(await guest.Next("mydata"))["clanrequest"]!);
        leader.Forget();
        guest.Forget();
        Assert.Equal("", await leader.Try("clan_request_accept", ("userid", guest.UserId)));
        Assert.Equal(clan, (int)(await guest.Next("mydata"))["clanid"]!);
        foreach (var peer in (Peer[])[leader, guest]) while ((await peer.Next("clandata"))["members"]!.AsArray().Count < 2) { }
    }
}
