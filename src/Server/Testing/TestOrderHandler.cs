using System.Reflection;
using System.Text.Json.Nodes;
using Vexillora.Server.Accounts;
using Vexillora.Server.Lobby;
using Vexillora.Server.Matches;
using Vexillora.Server.Net;
using Vexillora.Server.Questions;
using Vexillora.Server.Rewards;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Testing;

/// <summary>
/// Executes orders from tests, which make rare things happen so that every screen can be tested. An order is a JSON object: "do" names a
/// method with a <see cref="TestOrderAttribute"/>, and "userid" the player.
/// </summary>
sealed class TestOrderHandler(Realm realm, MatchGateway gateway, RewardQueue rewards, ClientLogs logs)
{
    /// <summary>By command: the error code with which it must be answered next; null for no answer.</summary>
    readonly Dictionary<string, string?> answers = [];

    /// <summary>Values that tests have set in place of those of the remote configuration.</summary>
    public JsonObject Configuration { get; } = [];

    /// <summary>
    /// Whether a test has set the answer to the next command of this name: an error code, or null for no answer at all. Each such answer is used
    /// only once.
    /// </summary>
    public bool TakeAnswer(string command, out string? error) => answers.Remove(command, out error);

    /// <summary>
    /// Executes a test's instruction to the server, such as {"do":"disconnect","userid":1001}, and returns its result. If the instruction is invalid,
    /// the exception's message explains why.
    /// </summary>
    public JsonObject Do(JsonObject order)
    {
        var testOrder = new TestOrder(realm, order);
        return Call<TestOrderAttribute>(testOrder.Text("do"), testOrder) as JsonObject ?? [];
    }

    /// <summary>Calls the method that is registered under this name, and returns its result.</summary>
    object? Call<T>(string name, object argument) where T : RegisteredMethodAttribute
    {
        var methods = realm.Modules.FindMethods<T>().ToArray();
        var (_, method, module) = methods.FirstOrDefault(registered => registered.Attribute.Name == name);
        if (method is null)
        {
            var names = string.Join(", ", methods.Select(registered => registered.Attribute.Name).Order());
            throw new ArgumentException($"\"{name}\" is unknown. There are: {names}.");
        }
        return method.Invoke(module, BindingFlags.DoNotWrapExceptions, null, [argument], null);
    }

    /// <summary>Creates an account with a player for tests. SCRIPTS.md lists the JSON members that the test can pass.</summary>
    [TestOrder("register")]
    public JsonObject Register(TestOrder order)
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

    /// <summary>
    /// Changes a player's stored data for tests. The test passes "like" (a prepared example, such as "vip" for a paying player), "set" (new values,
    /// such as {"Gold":500}), or both.
    /// </summary>
    [TestOrder("player")]
    public void ChangePlayer(TestOrder order)
    {
        Change(order.Player, order);
        realm.RollOverAndSendMyData(order.Player);
    }

    /// <summary>Changes stored values of the player's account, such as "IsGuest".</summary>
    [TestOrder("account")]
    public void ChangeAccount(TestOrder order)
    {
        realm.Accounts.Change(realm.Accounts.Find(order.Player.Account)!, order.Inner("set"));
        realm.RollOverAndSendMyData(order.Player);
    }

    /// <summary>
    /// Changes a player's stored data if the test has passed "like" (a prepared example, such as "vip" for a paying player) or "set" (new values,
    /// such as {"Gold":500}).
    /// </summary>
    void Change(Player player, TestOrder order)
    {
        if (!order.Has("like") && !order.Has("set")) return;
        realm.Calendar.RollOver(player);
        if (order.Has("like")) Call<ExampleAttribute>(order.Text("like"), player);
        realm.Players.Save(player);
        if (order.Has("set")) realm.Players.Change(player, order.Inner("set"));
    }

    /// <summary>Gives a player a reward for a test, and shows it at once. SCRIPTS.md lists the JSON members that the test can pass.</summary>
    [TestOrder("reward")]
    public void Reward(TestOrder order)
    {
        var reward = new Reward(
            order.Text("reward"), order.Text("description"), order.Text("info"), order.Text("message"), order.Text("data"), order.Text("icon"));
        rewards.Give(order.Player, reward, isAwaited: true);
    }

    /// <summary>Starts a match for tests, in which rare events can be forced to occur. SCRIPTS.md lists the JSON members that the test can pass.</summary>
    [TestOrder("match")]
    public JsonObject Match(TestOrder order)
    {
        var (gameType, player) = (order.Number("gametype", otherwise: GameTypes.Onboarding), order.Player);
        if (gameType == GameTypes.MassDuel)
        {
            var plan = new MassPlan(player.Id)
            {
                Map = order.Text("mapid"),
                Script = order.Text("script"),
                IsHosted = order.Flag("host"),
                Solo = order.Number("solo"),
            };
            return new() { ["code"] = gateway.Open(plan with { Robots = order.Number("robots", otherwise: plan.Robots) }) };
        }
        gateway.Open(new MatchPlan(gameType)
        {
            People = order.Has("other") ? [player.Id, order.Number("other")] : [player.Id],
            Seat = order.Number("seat"),
            Map = order.Text("mapid"),
            Script = order.Text("script"),
            Source = new QuestionSource { Topics = order.Number("topics") },
        });
        return [];
    }

    /// <summary>Sends any message to a client, for screens that tests can't open in another way.</summary>
    [TestOrder("send")]
    public void Send(TestOrder order) => realm.Send(order.Player, new Message(order.Inner("message")));

    /// <summary>
    /// Makes the server answer the next command of one name with an error, for tests. The test passes the command's name as "command" and the error
    /// code as "error"; without a code, the server doesn't answer.
    /// </summary>
    [TestOrder("answer")]
    public void Answer(TestOrder order) => answers[order.Text("command")] = order.Has("error") ? order.Text("error") : null;

    /// <summary>
    /// Replaces values in the remote configuration (settings that clients load before they connect), for tests. The test passes them as "set".
    /// </summary>
    [TestOrder("configure")]
    public void Configure(TestOrder order)
    {
        foreach (var (key, value) in order.Inner("set")) Configuration[key] = value?.DeepClone();
    }

    [TestOrder("disconnect")]
    public void Disconnect(TestOrder order)
    {
        if (realm.Online.FirstOrDefault(session => session.Player == order.Player) is { } session) realm.Disconnect(session);
    }

    /// <summary>Delays everything that is sent to a player, until he logs in again. The test passes the delay as "seconds".</summary>
    [TestOrder("slow")]
    public void Slow(TestOrder order)
    {
        if (realm.SessionOf(order.Player) is { } session) session.SendDelay = TimeSpan.FromSeconds(order.Double("seconds"));
    }

    /// <summary>Returns the latest reports that clients have sent, such as logs and measured delays.</summary>
    [TestOrder("logs")]
    public JsonObject Logs(TestOrder _) => new() { ["logs"] = logs.All };
}
