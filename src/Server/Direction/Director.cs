using System.Reflection;
using System.Text.Json.Nodes;
using Vexillora.Server.Accounts;
using Vexillora.Server.Lobby;
using Vexillora.Server.Matches;
using Vexillora.Server.Net;
using Vexillora.Server.Questions;
using Vexillora.Server.Rewards;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Direction;

/// <summary>
/// Makes rare things happen on demand, so that every screen can be lived through. An order is one object whose
/// member "do" names a method with an <see cref="OrderAttribute"/>, here or in any module; "userid" says for whom.
/// </summary>
sealed class Director(Realm realm, MatchHall hall, RewardDesk rewards, ClientLogs logs)
{
    readonly Dictionary<string, string?> answers = [];

    /// <summary>Keys that take the place of the usual ones in the remote configuration.</summary>
    public JsonObject Configuration { get; } = [];

    /// <summary>Whether a command gets an ordered answer instead of the real one; null keeps the server silent.</summary>
    public bool HasAnswer(string command, out string? error) => answers.Remove(command, out error);

    /// <summary>Carries out an order. What it brings back depends on the order; a mistake in it is told as an exception.</summary>
    public JsonObject Do(JsonObject order)
    {
        var asked = new Order(realm, order);
        return Call<OrderAttribute>(asked.Text("do"), asked) as JsonObject ?? [];
    }

    object? Call<T>(string name, object argument) where T : JoinAttribute
    {
        var known = realm.Modules.With<T>().ToArray();
        var (_, method, module) = known.FirstOrDefault(one => one.Join.Name == name);
        if (method is null) throw new ArgumentException($"\"{name}\" is unknown. There are: {string.Join(", ", known.Select(one => one.Join.Name).Order())}.");
        return method.Invoke(module, BindingFlags.DoNotWrapExceptions, null, [argument], null);
    }

    /// <summary>A ready player: "name", "email", "password", "langid", and in "like" and "set" whatever differs from a new one.</summary>
    [Order("register")]
    public JsonObject Register(Order order)
    {
        var email = Logins.Normalize(order.Text("email"));
        var hash = Secrets.Hash(order.Text("password"));
        var account = realm.Accounts.Add(new Account { Login = email, SecretHash = hash, Registered = realm.Calendar.Now });
        var player = realm.Players.Add(new Player
        {
            Account = account.Id,
            Name = order.Text("name"),
            Language = order.Number("langid", otherwise: 1),
            Sex = 1,
            Registered = realm.Calendar.Now,
        });
        Change(player, order);
        return new JsonObject { ["userid"] = player.Id };
    }

    /// <summary>Changes anything that is stored about a player; the members of "set" are named like those of the stored data.</summary>
    [Order("player")]
    public void ChangePlayer(Order order)
    {
        Change(order.Player, order);
        realm.TellMyData(order.Player);
    }

    /// <summary>The same for the account of the player, such as "IsGuest".</summary>
    [Order("account")]
    public void ChangeAccount(Order order)
    {
        realm.Accounts.Change(realm.Accounts.Find(order.Player.Account)!, order.Inner("set"));
        realm.TellMyData(order.Player);
    }

    void Change(Player player, Order order)
    {
        if (!order.Has("like") && !order.Has("set")) return;
        realm.Calendar.Turn(player);
        if (order.Has("like")) Call<ExampleAttribute>(order.Text("like"), player);
        realm.Players.Save(player);
        if (order.Has("set")) realm.Players.Change(player, order.Inner("set"));
    }

    [Order("reward")]
    public void Reward(Order order) =>
        rewards.Give(order.Player, new Reward(order.Text("reward"), order.Text("description"), order.Text("info"), order.Text("message"), order.Text("data"), order.Text("icon")), isAwaited: true);

    /// <summary>A match with a script, such as "WAR/RUIN/FORTRESS". A mass duel may have a "host", any number of "robots", and somebody who plays "solo".</summary>
    [Order("match")]
    public JsonObject Match(Order order)
    {
        var (gameType, player) = (order.Number("gametype", otherwise: GameTypes.Onboarding), order.Player);
        if (gameType == GameTypes.MassDuel)
        {
            var plan = new MassPlan(player.Id) { Map = order.Text("mapid"), Script = order.Text("script"), IsHosted = order.Flag("host"), Solo = order.Number("solo") };
            return new() { ["code"] = hall.Open(plan with { Robots = order.Number("robots", otherwise: plan.Robots) }) };
        }
        hall.Open(new MatchPlan(gameType) { People = [player.Id], Seat = order.Number("seat"), Map = order.Text("mapid"), Script = order.Text("script"), Source = new QuestionSource { Topics = order.Number("topics") } });
        return [];
    }

    /// <summary>Sends a client any message, for screens that no feature of this server leads to yet.</summary>
    [Order("send")]
    public void Send(Order order) => realm.Tell(order.Player, new Message(order.Inner("message")));

    /// <summary>The next "command", from whomever, is answered with this "error", or without one not at all.</summary>
    [Order("answer")]
    public void Answer(Order order) => answers[order.Text("command")] = order.Has("error") ? order.Text("error") : null;

    [Order("configure")]
    public void Configure(Order order)
    {
        foreach (var (key, value) in order.Inner("set")) Configuration[key] = value?.DeepClone();
    }

    [Order("disconnect")]
    public void Disconnect(Order order)
    {
        if (realm.Online.FirstOrDefault(session => session.Player == order.Player) is { } session) realm.SendAway(session);
    }

    /// <summary>Until he logs in again, all that a player hears comes so many "seconds" later.</summary>
    [Order("slow")]
    public void Slow(Order order)
    {
        if (realm.Where(order.Player) is { } session) session.Late = TimeSpan.FromSeconds(order.Real("seconds"));
    }

    [Order("logs")]
    public JsonObject Logs(Order _) => new() { ["logs"] = logs.All };
}
