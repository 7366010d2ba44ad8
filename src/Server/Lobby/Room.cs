using System.Text.Json.Nodes;
using Vexillora.Server.Net;
using Vexillora.Server.Players;
using Vexillora.Server.Questions;

namespace Vexillora.Server.Lobby;

/// <summary>A table for friends: three seats, settled rules, and what was said at it.</summary>
sealed class Room(string code, int gameType, string map)
{
    public const int Seats = 3;

    public string Code => code;
    public int GameType => gameType;
    public string Map => map;
    public QuestionSource Source { get; init; } = new();

    /// <summary>A person, the one who opened the room, plays the dark lord.</summary>
    public bool HasHumanLord { get; init; }
    public bool IsPublic { get; set; }
    public Guest?[] Guests { get; } = new Guest?[Seats];
    public List<JsonObject> Messages { get; } = [];

    /// <summary>How many people find a seat; the others are bots' or don't exist.</summary>
    public int Open => GameType / 10 is 2 or 3 || HasHumanLord ? Seats : 2;

    public IEnumerable<Player> People => Guests.OfType<Guest>().Select(guest => guest.Player);

    public Guest? Find(Player player) => Array.Find(Guests, guest => guest?.Player == player);

    public int FreeSeat => Array.FindIndex(Guests, 0, Open, guest => guest is null);

    public Message Show(Func<Player, bool> isOnline) => new(new JsonObject
    {
        ["type"] = "room",
        ["gametype"] = GameType,
        ["mapid"] = Map,
        ["themes"] = Source.Topics,
        ["lord"] = HasHumanLord,
        ["public"] = IsPublic,
        ["code"] = Code,
        ["users"] = new JsonArray([.. Guests.Select(guest => new JsonObject
        {
            ["id"] = guest?.Player.Id ?? 0,
            ["name"] = guest?.Player.Name ?? "",
            ["entered"] = guest?.HasEntered ?? false,
            ["online"] = guest is not null && isOnline(guest.Player),
            ["season_best"] = guest?.Player.Season.Best ?? 0,
            ["vip_expire"] = guest?.Player.VipUntil ?? 0,
        })]),
        ["messages"] = new JsonArray([.. Messages.Select(message => message.DeepClone())]),
        ["error"] = "",
    });

    /// <summary>Without a room the client goes home, with a word for the reason if there is one.</summary>
    public static Message None(string error = "") =>
        new(new JsonObject { ["type"] = "room", ["gametype"] = 0, ["users"] = new JsonArray(), ["messages"] = new JsonArray(), ["error"] = error });
}

/// <summary>Who has a seat; an invited friend must still take it.</summary>
sealed class Guest(Player player)
{
    public Player Player => player;
    public bool HasEntered { get; set; }
}
