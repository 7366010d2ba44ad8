using System.Text.Json.Nodes;

namespace Vexillora.Server.Tests;

public class MatchmakingTests
{
    const int Duel = 41;
    const int ShortPractice = 33;

    [Fact]
    public async Task A_practice_match_starts_at_once_and_continues_after_a_reconnect()
    {
        await using var server = await TestServer.Open();
        await using var player = await TestClient.Guest(server.Server, language: 2);
        Assert.Equal("", await player.GetError("startgame", ("gametype", ShortPractice), ("practice", 1)));
        var first = await player.ReceiveNext("game");
        Assert.Equal(("START", "HU", "short"), ((string)first["state"]!, (string)first["mapid"]!, (string)first["gamerule"]!));
        await player.Send("action", ("action", "ready"));
        server.Time.Advance(TimeSpan.FromSeconds(2));
        Assert.Equal("BASES", (string?)(await player.ReceiveNext("game"))["state"]);

        await using var back = await TestClient.Connect(server.Server);
        var login = await back.Request("acc_guid_login", ("ident", player.Ident), ("secret", player.Secret), ("langid", 2));
        Assert.Equal((int)first["gameid"]!, (int)login["gameid"]!);
        var again = await back.ReceiveNext("game");
        Assert.Equal("BASES", (string?)again["state"]);
        Assert.Equal(player.UserId, Enumerable.Range(1, 3).Select(seat => (int)again["p" + seat]!["userid"]!).Single(id => id > 100));

        await back.Send("action", ("action", "leave"), ("value", 0));
        Assert.True((bool)(await back.ReceiveNext("game"))["result"]!["early_leave"]!);
        await back.Send("action", ("action", "close"), ("value", 0));
        Assert.Equal("gameclosed", (string?)(await back.ReceiveNext("info"))["info"]);

        Assert.Equal("", await back.GetError("mygames"));
        var played = (await back.ReceiveNext("mygames"))["games"]!.AsArray().Single()!;
        Assert.Equal(("hu", ShortPractice), ((string)played["mapid"]!, (int)played["gametype"]!));
        Assert.Contains(player.UserId, Enumerable.Range(1, 3).Select(seat => (int)played["p" + seat]!["userid"]!));
    }

    [Fact]
    public async Task Two_waiting_players_meet_and_a_single_one_can_play_against_computer_players()
    {
        await using var server = await TestServer.Open();
        await using var one = await TestClient.Guest(server.Server);
        await using var two = await TestClient.Guest(server.Server);
        Assert.Equal("", await one.GetError("startgame", ("gametype", Duel)));
        Assert.Equal(("gamewait", 20, false), Wait(await one.ReceiveNext("info")));
        Assert.Equal("", await two.GetError("startgame", ("gametype", Duel)));
        Assert.Equal((int)(await one.ReceiveNext("game"))["gameid"]!, (int)(await two.ReceiveNext("game"))["gameid"]!);

        await using var alone = await TestClient.Guest(server.Server);
        Assert.Equal("", await alone.GetError("setflag", ("flag", "intermatching_disabled"), ("state", true)));
        Assert.Equal("", await alone.GetError("startgame", ("gametype", Duel)));
        Assert.Equal(("gamewait", 20, false), Wait(await alone.ReceiveNext("info")));
        server.Time.Advance(TimeSpan.FromSeconds(20));
        Assert.Equal(("gamewait", 15, true), Wait(await alone.ReceiveNext("info")));
        server.Time.Advance(TimeSpan.FromSeconds(15));
        // He hasn't cancelled the wait, so the match starts against a computer player.
        var game = await alone.ReceiveNext("game");
        Assert.Equal(Duel, (int)game["gametype"]!);
        Assert.Equal("WD", (string?)game["mapid"]); // he accepts only opponents of his own language, so they play on its map; for English that is the world
        Assert.Equal("not_waiting", await alone.GetError("startrobot"));
        // Names of computer players contain "№".
        Assert.Single((JsonNode?[])[game["p1"], game["p2"]], seat => ((string)seat!["name"]!).Contains('№'));
    }

    [Fact]
    public async Task The_same_two_players_meet_at_most_three_times_a_day()
    {
        await using var server = await TestServer.Open();
        await using var one = await TestClient.Guest(server.Server);
        await using var two = await TestClient.Guest(server.Server);
        for (var match = 1; match <= 4; match++)
        {
            Assert.Equal("", await one.GetError("friend_list"));
            one.DropUnread(); // drops messages about the end of the last match
            Assert.Equal("", await one.GetError("startgame", ("gametype", Duel)));
            Assert.Equal("", await two.GetError("startgame", ("gametype", Duel)));
            Assert.Equal("", await one.GetError("friend_list"));
            Assert.Equal(match <= 3, one.TakeUnread().Any(message => (string?)message["type"] == "game"));
            foreach (var player in (TestClient[])[one, two])
                foreach (var action in (string[])["leave", "close"]) await player.Send("action", ("action", action), ("value", 0));
        }
    }

    [Theory, InlineData(Duel), InlineData(ShortPractice)]
    public async Task A_click_that_comes_too_late_takes_nobody_out_of_the_match_that_has_just_begun(int clicked)
    {
        await using var server = await TestServer.Open();
        await using var player = await TestClient.Guest(server.Server);
        await using var other = await TestClient.Guest(server.Server);
        Assert.Equal("", await player.GetError("startgame", ("gametype", Duel)));
        Assert.Equal("", await other.GetError("startgame", ("gametype", Duel)));
        var match = (int)(await player.ReceiveNext("game"))["gameid"]!;
        Assert.Equal("", await player.GetError("startgame", ("gametype", clicked)));
        for (var second = 0; second < 40; second++) server.Time.Advance(TimeSpan.FromSeconds(1));
        Assert.Equal("", await player.GetError("friend_list"));
        Assert.All(player.TakeUnread().Where(message => (string?)message["type"] == "game"), game => Assert.Equal(match, (int)game["gameid"]!));

        // The results page of a match doesn't keep him from the next one.
        await player.Send("action", ("action", "leave"), ("value", 0));
        Assert.NotNull((await player.ReceiveNext("game"))["result"]);
        Assert.Equal("", await player.GetError("startgame", ("gametype", ShortPractice)));
        Assert.NotEqual(match, (int)(await player.ReceiveNext("game"))["gameid"]!);
    }

    static (string, int, bool) Wait(JsonNode info) => ((string)info["info"]!, (int)info["seconds"]!, (bool)info["robot"]!);

    [Fact]
    public async Task Friends_can_start_a_match_from_a_room()
    {
        await using var server = await TestServer.Open();
        await using var host = await TestClient.Guest(server.Server);
        await using var friend = await TestClient.Guest(server.Server);
        await using var stranger = await TestClient.Guest(server.Server);

        // They become friends with a code that one of them gives to the other.
        Assert.Equal("", await host.GetError("friend_invite", ("friendid", 0)));
        Assert.Equal("", await host.GetError("friend_list"));
        await host.ReceiveNext("friend_list");
        var code = (string)(await host.ReceiveNext("friend_list"))["pending"]![0]!["code"]!;
        Assert.Equal("no_such_code", await friend.GetError("friend_accept", ("code", "1")));
        Assert.Equal("", await friend.GetError("friend_accept", ("code", string.Concat(code.Select(digit => (char)(digit - '0' + '۰')))))); // typed on a Persian keyboard
        Assert.Equal("no_such_code", await stranger.GetError("friend_accept", ("code", code)));

        Assert.Equal("invalid_mapid", await host.GetError("room_create", ("gametype", 32), ("mapid", "FANTASY"), ("themes", 1023)));
        Assert.Equal("", await host.GetError("room_create", ("gametype", 32), ("mapid", "FR"), ("themes", 1023)));
        var room = await host.ReceiveNext("room");
        Assert.Equal("not_a_friend", await host.GetError("room_invite", ("userid", stranger.UserId)));
        Assert.Equal("", await host.GetError("room_invite", ("userid", friend.UserId)));
        var invited = await friend.ReceiveNext("room");
        Assert.False((bool)invited["users"]![1]!["entered"]!);
        Assert.Equal("not_ready", await host.GetError("room_start"));
        Assert.Equal("", await friend.GetError("room_enter", ("code", room["code"]!.DeepClone())));

        Assert.Equal("", await host.GetError("room_public_toggle"));
        Assert.Equal("", await stranger.GetError("room_public_send", ("generation", 0)));
        var listedRoom = (await stranger.ReceiveNext("public_rooms"))["list"]!.AsArray().Single(one => (string)one!["code"]! == (string)room["code"]!)!;
        Assert.Equal("FR", (string?)listedRoom["mapid"]);
        Assert.Equal("", await stranger.GetError("room_enter", ("code", listedRoom["code"]!.DeepClone())));
        Assert.Equal("room_owner", await stranger.GetError("room_kick", ("userid", host.UserId)));
        Assert.Equal("", await host.GetError("room_kick", ("userid", stranger.UserId)));
        await stranger.ReceiveNext("room");
        Assert.Equal(0, (int)(await stranger.ReceiveNext("room"))["gametype"]!);

        Assert.Equal("", await friend.GetError("room_start"));
        Assert.Equal("", await host.GetError("room_start")); // both have clicked at the same time
        var game = await host.ReceiveNext("game");
        Assert.Equal(("FR", 32), ((string)game["mapid"]!, (int)game["gametype"]!));
        Assert.Equal((int)game["gameid"]!, (int)(await friend.ReceiveNext("game"))["gameid"]!);
    }
}
