using System.Text.Json.Nodes;
using Vexillora.Server.Data;
using Vexillora.Server.Net;
using Vexillora.Server.Players;
using Vexillora.Server.Simulation;

namespace Vexillora.Server.Chat;

/// <summary>A permanent chat room with its latest messages, oldest first.</summary>
sealed class ChatRoom : Document
{
    /// <summary>Key of the room: "1-" and the id of a language, or "2-" and the id of a clan.</summary>
    public string Place { get; set; } = "";
    public List<ChatLine> Lines { get; set; } = [];
}

/// <summary>A chat message, with its author's name and VIP time (until when he has paid) as they were when he wrote it.</summary>
sealed record ChatLine(int Number, string Text, string Name, int Author, long Time, long VipUntil);

/// <summary>
/// The permanent chat rooms: a public one for each language, and one for each clan. The public ones are called "league", because only
/// players of the league (the better players) can write there.
/// </summary>
sealed class ChatRooms(Realm realm, MessageNumbers numbers) : ILogoutHandler
{
    /// <summary>
    /// Types of chat rooms, as clients know them. League is the public room of a language, in which only the league (the better players) can write;
    /// Clan is the room of a clan.
    /// </summary>
    public const int League = 1, Clan = 2;

    const int MaxLines = 100;

    readonly Documents<ChatRoom> documents = realm.Database.Open<ChatRoom>("chatrooms", firstId: 1, "Place");
    readonly Dictionary<string, ChatRoom> rooms = [];

    /// <summary>By player: the chat room that he has open.</summary>
    readonly Dictionary<Player, ChatRoom> readers = [];

    /// <summary>Opens a chat room for a player, and sends him the messages that were written since his last visit.</summary>
    /// <returns>An error code, or "" on success.</returns>
    [Command("chat_enter")]
    public string Enter(Call call)
    {
        var (player, type, seen) = (call.Player, call.Request.Number("roomtype"), call.Request.Number("lastseen"));
        if (Find(player, type) is not { } room) return "no_such_room";
        readers[player] = room;
        var news = room.Lines.Where(line => line.Number > seen).ToArray();
        if (news.Length == 0) return "";
        var messages = new JsonArray([.. news.Select(ToJson)]);
        call.SendAfterReply(player, new Message(new JsonObject { ["type"] = "chatroom", ["roomtype"] = type, ["messages"] = messages }));
        if (seen > 0) call.RunAfterwards(() => realm.RollOverAndSendMyData(player)); // a returning player's client shows the whole room only after this
        return "";
    }

    [Command("chat_exit")]
    public string Exit(Call call)
    {
        if (Find(call.Player, call.Request.Number("roomtype")) is { } room && readers.GetValueOrDefault(call.Player) == room) readers.Remove(call.Player);
        return "";
    }

    public void OnLogout(Player player) => readers.Remove(player);

    /// <summary>Closes a clan's room for a player who has left the clan, so that he gets no more messages from it.</summary>
    public void LeaveClan(Player player, int clan)
    {
        if (readers.GetValueOrDefault(player)?.Place == PlaceOf(Clan, clan)) readers.Remove(player);
    }

    [Command("chat_message")]
    public string Say(Call call)
    {
        var (player, type, text) = (call.Player, call.Request.Number("roomtype"), call.Request.Text("message").Trim());
        if (Find(player, type) is not { } room) return "no_such_room";
        if (type == League && player.Has(PlayerFlags.ChatBanned)) return "chat_banned";
        if (type == League && !MayWriteInLeague(call)) return "insufficient_level";
        if (text is "" or { Length: > PlayerText.MaxMessageLength }) return "invalid_message";
        var line = new ChatLine(numbers.Next(), text, player.Name, player.Id, realm.Calendar.Now, player.VipUntil);
        if (type == Clan)
        {
            player.CountDeed("clanmessage");
            realm.Players.Save(player);
        }
        room.Lines.Add(line);
        if (room.Lines.Count > MaxLines) room.Lines.RemoveAt(0);
        documents.Save(room);
        var news = new Message(new JsonObject { ["type"] = "chatmessage", ["roomtype"] = type, ["message"] = ToJson(line) });
        foreach (var (reader, where) in readers)
            if (where == room) call.SendAfterReply(reader, news);
        return "";
    }

    /// <summary>
    /// Whether the player can write in the league's room (the public chat room of his language, in which only better players write).
    /// </summary>
    static bool MayWriteInLeague(Call call)
    {
        if (ComputerPlayers.Is(call.Player.Id)) return true;
        return !call.Account.IsGuest && call.Player.Season.Best >= SoldierLevels.Points[SoldierLevels.FirstOfLeague];
    }

    static JsonObject ToJson(ChatLine line) => new()
    {
        ["msgid"] = line.Number,
        ["message"] = line.Text,
        ["username"] = line.Name,
        ["userid"] = line.Author,
        ["msgtime"] = line.Time,
        ["vip_expire"] = line.VipUntil,
    };

    /// <summary>Records in the server's log that a player has reported a chat message.</summary>
    /// <returns>An error code, or "" on success.</returns>
    [Command("chat_report")]
    public string Report(Call call)
    {
        var number = call.Request.Number("msgid");
        if (rooms.Values.SelectMany(room => room.Lines).FirstOrDefault(line => line.Number == number) is not { } message) return "no_such_message";
        realm.Log($"Player {call.Player.Id} reports a chat message of player {message.Author}: {PlayerText.ToLogLine(message.Text)}");
        return "";
    }

    /// <summary>Returns the messages in the league's room (the public chat room) of the player's language.</summary>
    public IReadOnlyList<ChatLine> LeagueMessages(Player player) => Find(player, League)!.Lines;

    /// <summary>
    /// Returns the key of a chat room, such as "2-15" for the clan with the id 15. "type" is 1 for the public room of a language, and 2 for the room
    /// of a clan.
    /// </summary>
    static string PlaceOf(int type, int ownerId) => $"{type}-{ownerId}";

    /// <summary>
    /// Returns a chat room of the player: that of his language if "type" is <see cref="League"/>, or of his clan if it is <see cref="Clan"/>. Null if
    /// he is in no clan.
    /// </summary>
    ChatRoom? Find(Player player, int type)
    {
        var ownerId = type switch { League => player.Language, Clan => player.Clan, _ => 0 };
        if (ownerId == 0) return null;
        var place = PlaceOf(type, ownerId);
        if (rooms.TryGetValue(place, out var room)) return room;
        room = documents.First("Place = $place", ("$place", place)) ?? documents.Add(new ChatRoom { Place = place });
        rooms[place] = room;
        if (room.Lines.LastOrDefault() is { } last) numbers.ContinueAfter(last.Number);
        return room;
    }
}
