using System.Text.Json.Nodes;
using Vexillora.Server.Accounts;
using Vexillora.Server.Lobby;
using Vexillora.Server.Matches;
using Vexillora.Server.Net;
using Vexillora.Server.Rewards;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Direction;

/// <summary>
/// Makes rare things happen on demand, so that every screen can be lived through. An order is one object whose
/// member "do" names one of the methods below in lower case; "userid" says for whom.
/// </summary>
sealed class Director(Realm realm, MatchHall hall, RewardDesk rewards, ClientLogs logs)
{
    private readonly Dictionary<string, string?> answers = [];

    /// <summary>Keys that take the place of the usual ones in the remote configuration.</summary>
    public JsonObject Configuration { get; } = [];

    /// <summary>Whether a command gets an ordered answer instead of the real one; null keeps the server silent.</summary>
    public bool HasAnswer(string command, out string? error) => answers.Remove(command, out error);

    /// <summary>Carries out an order. What it brings back depends on the order; a mistake in it is told as an exception.</summary>
    public JsonObject Do(JsonObject order) => Text(order, "do") switch
    {
        "register" => Register(order),
        "player" => ChangePlayer(order),
        "reward" => Reward(order),
        "match" => Match(order),
        "send" => Send(order),
        "answer" => Answer(order),
        "configure" => Configure(order),
        "disconnect" => Disconnect(order),
        "logs" => new JsonObject { ["logs"] = logs.All },
        var unknown => throw new ArgumentException($"There is no order \"{unknown}\"."),
    };

    /// <summary>A ready player: "name", "email", "password", "langid", and in "set" whatever differs from a new one.</summary>
    private JsonObject Register(JsonObject order)
    {
        var email = Logins.Normalize(Text(order, "email"));
        var hash = Secrets.Hash(Text(order, "password"));
        var account = realm.Accounts.Add(new Account { Login = email, SecretHash = hash, Registered = realm.Calendar.Now });
        var player = realm.Players.Add(new Player
        {
            Account = account.Id,
            Name = Text(order, "name"),
            Language = (int?)order["langid"] ?? 1,
            Sex = 1,
            Registered = realm.Calendar.Now,
        });
        Change(player, order);
        return new JsonObject { ["userid"] = player.Id };
    }

    /// <summary>Changes anything that is stored about a player; the members of "set" are named like those of the stored data.</summary>
    private JsonObject ChangePlayer(JsonObject order)
    {
        var player = Find(order);
        Change(player, order);
        realm.TellMyData(player);
        return [];
    }

    private void Change(Player player, JsonObject order)
    {
        if (order["set"] is not JsonObject set) return;
        realm.Calendar.Turn(player);
        realm.Players.Change(player, set);
    }

    private JsonObject Reward(JsonObject order)
    {
        rewards.Give(Find(order), new Reward(Text(order, "reward"), Text(order, "description"), Text(order, "info"), Text(order, "message"), Text(order, "data"), Text(order, "icon")));
        return [];
    }

    /// <summary>A match with a script, such as "WAR/RUIN/FORTRESS". A mass duel may have a "host" and any number of "robots".</summary>
    private JsonObject Match(JsonObject order)
    {
        if ((int?)order["gametype"] == GameTypes.MassDuel)
        {
            var plan = new MassPlan(Find(order).Id) { Map = Text(order, "mapid"), Script = Text(order, "script"), IsHosted = (bool?)order["host"] ?? false };
            hall.Open(plan with { Robots = (int?)order["robots"] ?? plan.Robots });
            return [];
        }
        hall.Open(new MatchPlan((int?)order["gametype"] ?? GameTypes.Onboarding)
        {
            People = [Find(order).Id],
            Seat = (int?)order["seat"] ?? 0,
            Map = Text(order, "mapid"),
            Script = Text(order, "script"),
        });
        return [];
    }

    /// <summary>Sends a client any message, for screens that no feature of this server leads to yet.</summary>
    private JsonObject Send(JsonObject order)
    {
        realm.Tell(Find(order), new Message(Inner(order, "message")));
        return [];
    }

    /// <summary>The next "command", from whomever, is answered with this "error", or without one not at all.</summary>
    private JsonObject Answer(JsonObject order)
    {
        answers[Text(order, "command")] = (string?)order["error"];
        return [];
    }

    private JsonObject Configure(JsonObject order)
    {
        foreach (var (key, value) in Inner(order, "set")) Configuration[key] = value?.DeepClone();
        return [];
    }

    private JsonObject Disconnect(JsonObject order)
    {
        realm.Where(Find(order))?.Close();
        return [];
    }

    private Player Find(JsonObject order) =>
        realm.Players.Find((int?)order["userid"] ?? 0) ?? throw new ArgumentException("The order names no player of this server.");

    private static JsonObject Inner(JsonObject order, string member) =>
        order[member] as JsonObject ?? throw new ArgumentException($"The order needs an object called {member}.");

    private static string Text(JsonObject order, string member) => (string?)order[member] ?? "";
}
