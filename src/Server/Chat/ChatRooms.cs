using System.Text.Json.Nodes;
using Vexillora.Server.Net;
using Vexillora.Server.Players;

namespace Vexillora.Server.Chat;

/// <summary>The two rooms that are always open: everybody of one language meets in the first, a clan in the second.</summary>
sealed class ChatRooms(Realm realm, MessageNumbers numbers) : IAtLeaving
{
    private const int League = 1;
    private const int Clan = 2;
    private const int Kept = 100;

    private sealed class ChatRoom
    {
        public List<JsonObject> Messages { get; } = [];
        public HashSet<int> Readers { get; } = [];
    }

    private readonly Dictionary<(int Type, int Whose), ChatRoom> rooms = [];

    [Command("chat_enter")]
    public string Enter(Call call)
    {
        var type = call.Ask.Number("roomtype");
        if (Find(call.Player, type) is not { } room) return "no_such_room";
        room.Readers.Add(call.Player.Id);
        var seen = call.Ask.Number("lastseen");
        call.List(call.Player, new Message(new JsonObject
        {
            ["type"] = "chatroom",
            ["roomtype"] = type,
            ["messages"] = new JsonArray([.. room.Messages.Where(message => (int)message["msgid"]! > seen).Select(message => message.DeepClone())]),
        }));
        return "";
    }

    [Command("chat_exit")]
    public string Exit(Call call)
    {
        Find(call.Player, call.Ask.Number("roomtype"))?.Readers.Remove(call.Player.Id);
        return "";
    }

    public void Leave(Player player)
    {
        foreach (var room in rooms.Values) room.Readers.Remove(player.Id);
    }

    /// <summary>Who is no member any more hears nothing of what is said from now on.</summary>
    public void LeaveClan(Player player, int clan) => rooms.GetValueOrDefault((Clan, clan))?.Readers.Remove(player.Id);

    [Command("chat_message")]
    public string Say(Call call)
    {
        var (player, type, text) = (call.Player, call.Ask.Number("roomtype"), call.Ask.Text("message").Trim());
        if (Find(player, type) is not { } room) return "no_such_room";
        if (player.ChatBanUntil > realm.Calendar.Now) return "chat_banned";
        if (text is "" or { Length: > Plain.LongestMessage }) return "invalid_message";
        var message = new JsonObject
        {
            ["msgid"] = numbers.Next(),
            ["message"] = text,
            ["username"] = player.Name,
            ["userid"] = player.Id,
            ["msgtime"] = realm.Calendar.Now,
            ["vip_expire"] = player.VipUntil,
        };
        if (type == Clan)
        {
            player.Did("clanmessage");
            realm.Players.Save(player);
        }
        room.Messages.Add(message);
        if (room.Messages.Count > Kept) room.Messages.RemoveAt(0);
        var news = new Message(new JsonObject { ["type"] = "chatmessage", ["roomtype"] = type, ["message"] = message.DeepClone() });
        foreach (var reader in room.Readers) call.List(reader, news);
        return "";
    }

    /// <summary>Reports are for whoever runs the server: they go to its log.</summary>
    [Command("chat_report")]
    public string Report(Call call)
    {
        var number = call.Ask.Number("msgid");
        var message = rooms.Values.SelectMany(room => room.Messages).FirstOrDefault(message => (int)message["msgid"]! == number);
        if (message is null) return "no_such_message";
        realm.Log($"Player {call.Player.Id} reports a chat message of player {message["userid"]}: {Plain.Line((string)message["message"]!)}");
        return "";
    }

    private ChatRoom? Find(Player player, int type)
    {
        var whose = type switch { League => player.Language, Clan => player.Clan, _ => 0 };
        if (whose == 0) return null;
        if (!rooms.TryGetValue((type, whose), out var room)) rooms[(type, whose)] = room = new ChatRoom();
        return room;
    }
}
