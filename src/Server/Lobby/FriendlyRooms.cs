using System.Security.Cryptography;
using System.Text.Json.Nodes;
using Vexillora.Server.Chat;
using Vexillora.Server.Company;
using Vexillora.Server.Matches;
using Vexillora.Server.Net;
using Vexillora.Server.Players;
using Vexillora.Server.Questions;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Lobby;

/// <summary>Rooms for friends, found by their code or, when they are public, in a list.</summary>
sealed class FriendlyRooms(Realm realm, MatchHall hall, WaitingLine waiting, MessageNumbers numbers, QuestionChoice questions) : IAtLogin, IAtLeaving
{
    // Letters and digits that nobody mistakes for each other when a code is read out.
    private const string CodeSigns = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
    private const int CodeLength = 5;
    private const int MessagesKept = 100;

    private readonly List<Room> rooms = [];

    /// <summary>Goes up with every change that the public list shows.</summary>
    private int generation = 1;

    [Command("room_create")]
    public string Create(Call call)
    {
        var (player, ask) = (call.Player, call.Ask);
        var (gameType, map) = (ask.Number("gametype"), ask.Text("mapid"));
        if (player.Today.Offer is not null) return "daily_season_offer";
        if (!GameTypes.IsFriendly(gameType)) return "invalid_gametype";
        if (!MayChoose(player, gameType, map)) return "invalid_mapid";
        var wish = new Wish(ask.Number("themes")) { Own = ask.Flag("private_questions"), OfSeason = ask.Flag("season_qlist") };
        if (questions.Settle(player, wish, out var source) is not "" and var error) return error;

        Quit(player);
        var room = new Room(NewCode(), gameType, map)
        {
            Source = source,
            HasHumanLord = ask.Flag("lord") && GameTypes.IsFriendly(gameType) && Rules.KindOf(gameType) == Rules.Coop,
        };
        room.Guests[room.HasHumanLord ? Room.Seats - 1 : 0] = new Guest(player) { HasEntered = true };
        rooms.Add(room);
        Tell(room);
        return "";
    }

    /// <summary>Other maps than the usual ones of a kind are for VIPs.</summary>
    private bool MayChoose(Player player, int gameType, string map)
    {
        if (map != "" && !Languages.Maps.Contains(map) && map != "FANTASY") return false;
        if (player.VipUntil > realm.Calendar.Now) return true;
        var kind = Rules.KindOf(gameType);
        return kind == Rules.Duel ? map == "" : kind == Rules.Coop ? map == "FANTASY" : map is not ("" or "FANTASY");
    }

    private string NewCode()
    {
        while (true)
        {
            var code = RandomNumberGenerator.GetString(CodeSigns, CodeLength);
            if (!rooms.Exists(room => room.Code == code)) return code;
        }
    }

    [Command("room_enter")]
    public string Enter(Call call)
    {
        var code = call.Ask.Text("code").Trim();
        return rooms.Find(room => room.Code.Equals(code, StringComparison.OrdinalIgnoreCase)) is { } room ? Enter(call, room) : "invalid_code";
    }

    private string Enter(Call call, Room room)
    {
        var player = call.Player;
        if (room.Find(player) is { } guest) guest.HasEntered = true;
        else if (room.FreeSeat is >= 0 and var seat)
        {
            Quit(player);
            room.Guests[seat] = new Guest(player) { HasEntered = true };
        }
        else
        {
            call.List(player, Room.None("room_closed"));
            return "";
        }
        Tell(room);
        return "";
    }

    [Command("room_exit")]
    [Command("friend_game_reject")]
    public string Exit(Call call)
    {
        Quit(call.Player);
        realm.Tell(call.Player, Room.None());
        return "";
    }

    [Command("room_invite")]
    public string Invite(Call call)
    {
        if (Of(call.Player) is not { } room) return "not_in_room";
        if (realm.Players.Find(call.Ask.Number("userid")) is not { } friend || realm.Where(friend) is null) return "not_online";
        if (friend.Has(Flags.NoFriendInvitations) || !call.Player.Friends.ContainsKey(friend.Id)) return "not_a_friend";
        if (Of(friend) is not null || hall.MatchOf(friend) != 0) return "already_in_game";
        if (room.FreeSeat < 0) return "room_full";
        room.Guests[room.FreeSeat] = new Guest(friend);
        Tell(room);
        return "";
    }

    [Command("room_kick")]
    public string Kick(Call call)
    {
        if (Of(call.Player) is not { } room || room.Find(call.Player) is not { HasEntered: true }) return "not_in_room";
        if (room.People.FirstOrDefault(one => one.Id == call.Ask.Number("userid")) is not { } kicked) return "not_in_room";
        Quit(kicked);
        realm.Tell(kicked, Room.None());
        return "";
    }

    /// <summary>An invitation is answered with the name of the friend who sent it.</summary>
    [Command("friend_game_accept")]
    public string AcceptInvitation(Call call) =>
        Of(call.Player) is { } room && room.People.Any(one => one.Id == call.Ask.Number("friendid")) ? Enter(call, room) : "invalid_code";

    [Command("room_public_toggle")]
    public string TogglePublic(Call call)
    {
        if (Of(call.Player) is not { } room) return "not_in_room";
        if (room.FreeSeat < 0) return "room_full";
        room.IsPublic = !room.IsPublic;
        Tell(room);
        return "";
    }

    [Command("room_start")]
    public string Start(Call call)
    {
        if (Of(call.Player) is not { } room || room.Find(call.Player) is not { HasEntered: true }) return "not_in_room";
        if (call.Player.Today.Offer is not null) return "daily_season_offer";
        if (room.Guests.OfType<Guest>().Any(guest => !guest.HasEntered || realm.Where(guest.Player) is null)) return "not_ready";
        foreach (var player in room.People) waiting.Remove(player);
        hall.Open(new MatchPlan(room.GameType)
        {
            People = [.. room.People.Select(player => player.Id)],
            Map = room.Map,
            Source = room.Source,
            HasHumanLord = room.HasHumanLord,
        });
        return "";
    }

    [Command("room_public_send")]
    public string ListPublic(Call call)
    {
        if (call.Ask.Number("generation") != generation) call.List(call.Player, PublicList());
        return "";
    }

    private Message PublicList() => new(new JsonObject
    {
        ["type"] = "public_rooms",
        ["generation"] = generation,
        ["list"] = new JsonArray([.. rooms.Where(room => room.IsPublic && room.FreeSeat >= 0).Select(room => new JsonObject
        {
            ["code"] = room.Code,
            ["mapid"] = room.Map,
            ["langid"] = room.People.First().Language,
            ["gametype"] = room.GameType,
            ["users"] = new JsonArray([.. room.Guests.Select(guest => new JsonObject
            {
                ["id"] = guest?.Player.Id ?? 0,
                ["name"] = guest?.Player.Name ?? "",
                ["season_best"] = guest?.Player.Season.Best ?? 0,
            })]),
        })]),
    }, everybodys: true);

    [Command("room_message")]
    public string Say(Call call)
    {
        if (Of(call.Player) is not { } room) return "not_in_room";
        if (call.Ask.Text("message").Trim() is not { Length: > 0 } text) return "empty_message";
        if (text.Length > Plain.LongestMessage) return "invalid_message";
        room.Messages.Add(new JsonObject
        {
            ["msgid"] = numbers.Next(),
            ["message"] = text,
            ["name"] = call.Player.Name,
            ["userid"] = call.Player.Id,
            ["uts"] = realm.Calendar.Now,
            ["vip_expire"] = call.Player.VipUntil,
        });
        if (room.Messages.Count > MessagesKept) room.Messages.RemoveAt(0);
        Tell(room);
        return "";
    }

    /// <summary>Somebody comes back to his room. A running match goes before it: the room waits until that is over.</summary>
    public void Greet(Call call) => call.Afterwards(() =>
    {
        if (Of(call.Player) is { } room && hall.MatchOf(call.Player) == 0) Tell(room);
    });

    /// <summary>The others see that somebody's connection is gone. The last one closes the room behind him.</summary>
    public void Leave(Player player)
    {
        if (Of(player) is not { } room) return;
        if (room.People.Any(one => !Residents.Is(one.Id) && realm.Where(one) is not null)) Tell(room);
        else Close(room);
    }

    private Room? Of(Player player) => rooms.Find(room => room.Find(player) is not null);

    private void Quit(Player player)
    {
        if (Of(player) is not { } room) return;
        room.Guests[Array.IndexOf(room.Guests, room.Find(player))] = null;
        if (room.Guests.OfType<Guest>().Any(guest => guest.HasEntered && !Residents.Is(guest.Player.Id))) Tell(room);
        else Close(room);
    }

    /// <summary>A room without people in it is gone, also for residents and those who were only invited.</summary>
    private void Close(Room room)
    {
        rooms.Remove(room);
        generation++;
        foreach (var invited in room.People) realm.Tell(invited, Room.None());
    }

    private void Tell(Room room)
    {
        generation++;
        var message = room.Show(player => realm.Where(player) is not null);
        foreach (var player in room.People) realm.Tell(player, message);
    }
}
