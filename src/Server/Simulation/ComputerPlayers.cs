using System.Reflection;
using System.Text.Json.Nodes;
using Vexillora.Server.Accounts;
using Vexillora.Server.Championships;
using Vexillora.Server.Data;
using Vexillora.Server.Lobby;
using Vexillora.Server.Players;

namespace Vexillora.Server.Simulation;

/// <summary>Manages the server's computer players. They act only by sending commands, as clients do, so that all checks apply to them, too.</summary>
sealed class ComputerPlayers : ILoginHandler, ILogoutHandler, IDisposable
{
    /// <summary>The first computer player's id, and the number of computer players. Their ids are consecutive.</summary>
    public const int First = 101, Count = 900;
    const int Hour = 3600, Minute = 60;

    /// <summary>
    /// Maximum number of actions, such as answers to messages, that a computer player plans for one person. Otherwise, a person could fill the
    /// database.
    /// </summary>
    const int MaxPlanned = 30;

    readonly Realm realm;
    readonly MatchGateway gateway;
    readonly Documents<PlannedAction> plannedActions;
    readonly Random random;
    readonly Alarm alarm;
    /// <summary>
    /// By the ids of a person and a computer player: number of actions, such as answers to messages, that the computer player has planned for the
    /// person.
    /// </summary>
    readonly Dictionary<(int For, int Me), int> planCounts;
    /// <summary>When the computer players' levels and points were last updated (Unix time in seconds).</summary>
    long lastUpdate;

    /// <summary>
    /// Copies of all computer players as they were at the Unix time "Moment". They are cached, because many ranking lists need the same ones at
    /// midnight.
    /// </summary>
    (long Moment, Player[] People) lastCopies = (-1, []);

    public ComputerPlayers(Realm realm, MatchGateway gateway)
    {
        (this.realm, this.gateway) = (realm, gateway);
        random = realm.Options.Seed is { } seed ? new Random(seed) : new Random();
        plannedActions = realm.Database.Open<PlannedAction>("deeds", firstId: 1, "At");
        planCounts = plannedActions.All("id > 0").CountBy(action => (action.For, action.Me)).ToDictionary();
        var changed = realm.Players.All("id < $end", ("$end", First + Count)).ToDictionary(player => player.Id);
        All = [.. Enumerable.Range(First, Count).Select(id => changed.GetValueOrDefault(id) ?? SimulatedLife.Create(id))];
        realm.Players.Include(All);
        alarm = new Alarm(realm, RunDueActions);
        UpdateStats();
    }

    public IReadOnlyList<Player> All { get; }

    public static bool Is(int id) => id is >= First and < First + Count;

    /// <summary>Returns a session, without a connection, for a computer player; null while he appears to be offline (16 hours a day).</summary>
    public Session? SessionOf(Player player) =>
        realm.Options.ComputerPlayersAct && Is(player.Id) && SimulatedLife.IsAwake(player.Id, realm.Calendar.Now) ? CreateSession(player) : null;

    Session CreateSession(Player player) => new(realm, null, 0) { Player = player, Account = new Account() };

    /// <summary>Creates copies of all computer players as they were at an earlier time, for ranking lists.</summary>
    public IReadOnlyList<Player> CopyAllAsOf(long moment)
    {
        if (lastCopies.Moment == moment) return lastCopies.People;
        Player[] copies =
            [.. All.Select(player => new Player { Id = player.Id, Name = player.Name, Language = player.Language, Registered = player.Registered })];
        realm.Calendar.RunAsIfAt(moment, () =>
        {
            foreach (var player in copies) SimulatedLife.UpdateStats(player, realm.Calendar);
        });
        lastCopies = (moment, copies);
        return copies;
    }

    /// <summary>
    /// Gets the computer players who could now play with a person, best suited first. They speak his language, are free, and stay awake
    /// for another hour.
    /// </summary>
    public IEnumerable<Player> PartnersFor(Player person)
    {
        if (!realm.Options.ComputerPlayersAct) return [];
        return All.Where(player => Suits(player, person)).OrderBy(player => Math.Abs(player.Soldier - person.Soldier) + 4 * random.NextDouble());
    }

    /// <summary>Whether a computer player could play with a person now.</summary>
    bool Suits(Player player, Player person)
    {
        if (player.Language != person.Language || !SimulatedLife.IsAwake(player.Id, realm.Calendar.Now, forSeconds: Hour)) return false;
        if (gateway.MatchOf(player) != 0 || realm.Modules.Get<FriendlyRooms>().RoomOf(player) is not null) return false;
        if (realm.Modules.Get<Tournaments>().IsInTournament(player)) return false;
        return !person.Foes.Contains(player.Id) && !player.Foes.Contains(person.Id);
    }

    public Player? Pick(Player person) => PartnersFor(person).FirstOrDefault();

    /// <summary>Sends a command as a computer player. Returns the error code, or "" if it succeeded.</summary>
    public string Send(Player actor, string command, JsonObject parameters) => realm.Modules.Get<Commands>().Execute(CreateSession(actor), command, parameters);

    /// <summary>Plans an action that a computer player will perform later, such as answering a person's message.</summary>
    /// <param name="actor">The computer player.</param>
    /// <param name="player">Id of the person whom the action concerns.</param>
    /// <param name="seconds">Delay. It begins when the computer player appears to be online.</param>
    public void Plan(Action<Player, PlannedAction> action, Player actor, int player, int seconds) => Plan(action.Method, actor, player, seconds, []);

    /// <summary>Stores an action that a computer player will perform later, such as answering a person's message.</summary>
    /// <param name="method">Method that performs the action. It has the parameters <c>(Player actor, PlannedAction action)</c>.</param>
    /// <param name="actor">The computer player.</param>
    /// <param name="player">Id of the person whom the action concerns.</param>
    /// <param name="seconds">Delay. It begins when the computer player appears to be online.</param>
    void Plan(MethodInfo method, Player actor, int player, int seconds, JsonObject parameters)
    {
        var awakeFrom = SimulatedLife.AwakeFrom(actor.Id, realm.Calendar.Now);
        var name = $"{method.DeclaringType!.FullName}.{method.Name}";
        plannedActions.Add(new PlannedAction { At = awakeFrom + seconds, What = name, Me = actor.Id, For = player, Asked = parameters });
        planCounts[(player, actor.Id)] = planCounts.GetValueOrDefault((player, actor.Id)) + 1;
        SetAlarm();
    }

    ILookup<string, (RespondToAttribute Attribute, MethodInfo Method)>? responses;

    /// <summary>Plans how computer players respond to a person's successful command.</summary>
    public void PlanResponses(Call call, string command)
    {
        if (!realm.Options.ComputerPlayersAct) return;
        responses ??= realm.Modules.FindMethods<RespondToAttribute>().ToLookup(response => response.Attribute.Name, response => (response.Attribute, response.Method));
        foreach (var (attribute, method) in responses[command])
        {
            if (ResponderTo(call) is not { } actor || planCounts.GetValueOrDefault((call.Player.Id, actor.Id)) >= MaxPlanned) continue;
            Plan(method, actor, call.Player.Id, random.Next(attribute.MinDelay, attribute.MaxDelay + 1), CopyParameters(call.Request));
        }
    }

    /// <summary>
    /// Chooses the computer player who responds to a person's command: the one whom the command names, or else one who could play with the person
    /// now. Null if there is none.
    /// </summary>
    Player? ResponderTo(Call call)
    {
        var named = call.Request.Number("friendid");
        if (named == 0) named = call.Request.Number("userid");
        if (named == 0) return Pick(call.Player);
        return Is(named) ? realm.Players.Find(named) : null;
    }

    /// <summary>Copies the parameters of a person's command that computer players need for their responses: "roomtype" and "message".</summary>
    static JsonObject CopyParameters(Request parameters) => new()
    {
        ["roomtype"] = parameters.Number("roomtype"), ["message"] = parameters.Text("message") is { Length: <= PlayerText.MaxMessageLength } message ? message : "",
    };

    /// <summary>Chooses a computer player's answer to a person's message, in the person's language; empty if he doesn't understand it.</summary>
    public static string Answer(string text, Player actor, Player person) => Sentences.FindTopic(text, person, "robot", "play", "points", "thanks", "greeting") switch
    {
        "robot" => Sentences.In(person, "tin"),
        "points" => Sentences.In(person, "points", actor.Season.Points),
        "greeting" => Sentences.In(person, "greeting", person.Name),
        "" => "",
        var topic => Sentences.In(person, topic),
    };

    /// <summary>Starts the timer for the actions of computer players, which is off while no person is online.</summary>
    public void OnLogin(Call call) => SetAlarm();

    /// <summary>Stops the actions of computer players when the last person has logged out.</summary>
    public void OnLogout(Player player)
    {
        if (realm.Online.Count == 0) alarm.Set(null);
    }

    /// <summary>Performs all actions that are due, including those that became due while nobody was online.</summary>
    public void RunDueActions()
    {
        var now = realm.Calendar.Now;
        if (Math.Abs(now - lastUpdate) >= Minute) UpdateStats();
        while (plannedActions.First("At <= $now ORDER BY At, id", ("$now", now)) is { } action) Run(action);
        SetAlarm();
    }

    void UpdateStats()
    {
        lastUpdate = realm.Calendar.Now;
        foreach (var player in All) SimulatedLife.UpdateStats(player, realm.Calendar);
    }

    /// <summary>
    /// Sets the alarm for the next action, or for the next update of levels and points if that is earlier. It is off while no person is online.
    /// </summary>
    void SetAlarm()
    {
        if (realm.Online.Count == 0) alarm.Set(null);
        else alarm.Set(Math.Min(plannedActions.First("id > 0 ORDER BY At")?.At ?? long.MaxValue, lastUpdate + Minute));
    }

    /// <summary>Performs all planned actions immediately, but not the actions that they cause.</summary>
    public void RunAllActions()
    {
        foreach (var action in plannedActions.All("id > 0 ORDER BY At, id")) Run(action);
        SetAlarm();
    }

    void Run(PlannedAction action)
    {
        plannedActions.Delete(action);
        planCounts[(action.For, action.Me)]--;
        if (planCounts[(action.For, action.Me)] == 0) planCounts.Remove((action.For, action.Me));
        var what = action.What.Replace("Residents.", "ComputerPlayers."); // older versions have stored these names
        var dot = what.LastIndexOf('.');
        var (type, name) = (what[..dot], what[(dot + 1)..]);
        // An older version of the game may have planned an action that no longer exists.
        if (typeof(ComputerPlayers).Assembly.GetType(type) is not { } area || area.GetMethod(name) is not { } method) return;
        if (realm.Players.Find(action.Me) is not { } actor || realm.Players.Find(action.For) is null) return;
        // The action runs with the date on which it was due, so that its messages show that date.
        realm.Try($"The planned action {what} of {actor.Name}", () => realm.Calendar.RunAsIfAt(Math.Min(action.At, realm.Calendar.Now),
            () => method.Invoke(realm.Modules.Get(area), BindingFlags.DoNotWrapExceptions, null, [actor, action], null)));
    }

    public void Dispose() => alarm.Dispose();
}
