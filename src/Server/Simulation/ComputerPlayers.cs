using System.Reflection;
using System.Text.Json.Nodes;
using Vexillora.Server.Accounts;
using Vexillora.Server.Data;
using Vexillora.Server.Lobby;
using Vexillora.Server.Players;

namespace Vexillora.Server.Simulation;

/// <summary>
/// The server's computer players. They are players like any other and act only by sending commands, so that all checks apply to them, too.
/// What they do is defined in the folder of each area (see README.md).
/// </summary>
sealed class ComputerPlayers : IAtLogin, IAtLogout, IDisposable
{
    public const int First = 101, Count = 900;
    const int Hour = 3600, Minute = 60;

    /// <summary>Maximum number of actions that a computer player plans for one person, who may send him any number of messages while he is asleep.</summary>
    const int MostPlanned = 30;

    readonly Realm realm;
    readonly MatchHall hall;
    readonly Documents<PlannedAction> deeds;
    readonly Random luck;
    readonly Alarm alarm;
    readonly Dictionary<(int For, int Me), int> planned;
    long reckoned;

    /// <summary>Last result of <see cref="AsOf"/>. It is kept, because at midnight the lists of all online players need the same one.</summary>
    (long Moment, Player[] People) earlier = (-1, []);

    public ComputerPlayers(Realm realm, MatchHall hall)
    {
        (this.realm, this.hall) = (realm, hall);
        luck = realm.Options.Seed is { } seed ? new Random(seed) : new Random();
        deeds = realm.Database.Open<PlannedAction>("deeds", firstId: 1, "At");
        planned = deeds.All("id > 0").CountBy(action => (action.For, action.Me)).ToDictionary();
        var changed = realm.Players.All("id < $end", ("$end", First + Count)).ToDictionary(player => player.Id);
        All = [.. Enumerable.Range(First, Count).Select(id => changed.GetValueOrDefault(id) ?? SimulatedLife.Begin(id))];
        realm.Players.Include(All);
        alarm = new Alarm(realm, RunDueActions);
        UpdateStats();
    }

    public IReadOnlyList<Player> All { get; }

    public static bool Is(int id) => id is >= First and < First + Count;

    /// <summary>Gets a session for a computer player who is awake; null if he is asleep. Nothing is sent over it.</summary>
    public Session? SessionOf(Player player) =>
        realm.Options.ComputerPlayersAct && Is(player.Id) && SimulatedLife.IsAwake(player.Id, realm.Calendar.Now) ? Speak(player) : null;

    Session Speak(Player player) => new(realm, null, 0) { Player = player, Account = new Account() };

    /// <summary>Creates copies of all computer players as they were at an earlier time, for ranking lists.</summary>
    public IReadOnlyList<Player> AsOf(long moment)
    {
        if (earlier.Moment == moment) return earlier.People;
        Player[] then =
            [.. All.Select(player => new Player { Id = player.Id, Name = player.Name, Language = player.Language, Registered = player.Registered })];
        realm.Calendar.RunAsIfAt(moment, () =>
        {
            foreach (var player in then) SimulatedLife.UpdateStats(player, realm.Calendar);
        });
        earlier = (moment, then);
        return then;
    }

    /// <summary>
    /// Gets the computer players who could now play with a person, best suited first. They speak his language, are free, and stay awake
    /// for another hour.
    /// </summary>
    public IEnumerable<Player> PartnersFor(Player company)
    {
        if (!realm.Options.ComputerPlayersAct) return [];
        return All.Where(player => Suits(player, company)).OrderBy(player => Math.Abs(player.Soldier - company.Soldier) + 4 * luck.NextDouble());
    }

    bool Suits(Player player, Player company)
    {
        if (player.Language != company.Language || !SimulatedLife.IsAwake(player.Id, realm.Calendar.Now, stays: Hour)) return false;
        if (hall.MatchOf(player) != 0 || realm.Modules.Get<FriendlyRooms>().RoomOf(player) is not null) return false;
        return !company.Foes.Contains(player.Id) && !player.Foes.Contains(company.Id);
    }

    public Player? Pick(Player company) => PartnersFor(company).FirstOrDefault();

    /// <summary>Sends a command as a computer player. Returns the error code, or "" if it succeeded.</summary>
    public string Send(Player me, string command, JsonObject ask) => realm.Modules.Get<Commands>().Do(Speak(me), command, ask);

    /// <summary>Plans an action of a computer player for a person. The delay in seconds begins when the computer player is awake.</summary>
    public void Plan(Action<Player, PlannedAction> what, Player me, int player, int seconds) => Plan(what.Method, me, player, seconds, []);

    void Plan(MethodInfo what, Player me, int player, int seconds, JsonObject asked)
    {
        var begins = SimulatedLife.Wakes(me.Id, realm.Calendar.Now);
        deeds.Add(new PlannedAction { At = begins + seconds, What = $"{what.DeclaringType!.FullName}.{what.Name}", Me = me.Id, For = player, Asked = asked });
        planned[(player, me.Id)] = planned.GetValueOrDefault((player, me.Id)) + 1;
        Wait();
    }

    ILookup<string, (RespondToAttribute After, MethodInfo Method)>? answers;

    /// <summary>Plans how computer players respond to a person's successful command.</summary>
    public void PlanResponses(Call call, string command)
    {
        if (!realm.Options.ComputerPlayersAct) return;
        answers ??= realm.Modules.With<RespondToAttribute>().ToLookup(one => one.Join.Name, one => (one.Join, one.Method));
        foreach (var (after, method) in answers[command])
        {
            if (ResponderTo(call) is not { } me || planned.GetValueOrDefault((call.Player.Id, me.Id)) >= MostPlanned) continue;
            Plan(method, me, call.Player.Id, luck.Next(after.Least, after.Most + 1), Remember(call.Request));
        }
    }

    /// <summary>Chooses who responds to a command: the computer player whom it names, or else one who suits the sender. Null if it names a person.</summary>
    Player? ResponderTo(Call call)
    {
        var named = call.Request.Number("friendid");
        if (named == 0) named = call.Request.Number("userid");
        if (named == 0) return Pick(call.Player);
        return Is(named) ? realm.Players.Find(named) : null;
    }

    /// <summary>Copies those parameters of a command that planned actions need. Others aren't stored.</summary>
    static JsonObject Remember(Request ask) => new()
    {
        ["roomtype"] = ask.Number("roomtype"), ["message"] = ask.Text("message") is { Length: <= Plain.LongestMessage } message ? message : "",
    };

    /// <summary>Chooses a computer player's answer to a person's text; empty if he doesn't understand it.</summary>
    public static string Answer(string text, Player me, Player you) => Sentences.FindTopic(text, you, "robot", "play", "points", "thanks", "greeting") switch
    {
        "robot" => Sentences.In(you, "tin"),
        "points" => Sentences.In(you, "points", me.Season.Points),
        "greeting" => Sentences.In(you, "greeting", you.Name),
        "" => "",
        var topic => Sentences.In(you, topic),
    };

    public void OnLogin(Call call) => Wait();

    public void OnLogout(Player player)
    {
        if (realm.Online.Count == 0) alarm.Set(null);
    }

    /// <summary>Performs all actions that are due, also those that became due while nobody was online.</summary>
    public void RunDueActions()
    {
        var now = realm.Calendar.Now;
        if (Math.Abs(now - reckoned) >= Minute) UpdateStats();
        while (deeds.First("At <= $now ORDER BY At, id", ("$now", now)) is { } action) Do(action);
        Wait();
    }

    void UpdateStats()
    {
        reckoned = realm.Calendar.Now;
        foreach (var player in All) SimulatedLife.UpdateStats(player, realm.Calendar);
    }

    /// <summary>Sets the alarm for the next action. It is off while no person is online.</summary>
    void Wait()
    {
        if (realm.Online.Count == 0) alarm.Set(null);
        else alarm.Set(Math.Min(deeds.First("id > 0 ORDER BY At")?.At ?? long.MaxValue, reckoned + Minute));
    }

    /// <summary>Performs all planned actions at once, but not those that they cause.</summary>
    public void Hurry()
    {
        foreach (var action in deeds.All("id > 0 ORDER BY At, id")) Do(action);
        Wait();
    }

    void Do(PlannedAction action)
    {
        deeds.Delete(action);
        planned[(action.For, action.Me)]--;
        if (planned[(action.For, action.Me)] == 0) planned.Remove((action.For, action.Me));
        var what = action.What.Replace("Residents.", "ComputerPlayers."); // older versions have stored these names
        var dot = what.LastIndexOf('.');
        var (type, name) = (what[..dot], what[(dot + 1)..]);
        // An older version of the game may have planned an action that no longer exists.
        if (typeof(ComputerPlayers).Assembly.GetType(type) is not { } area || area.GetMethod(name) is not { } method) return;
        if (realm.Players.Find(action.Me) is not { } me || realm.Players.Find(action.For) is null) return;
        // The action runs with the date on which it was due, so that its messages show that date.
        realm.Try($"What {me.Name} had planned", () => realm.Calendar.RunAsIfAt(Math.Min(action.At, realm.Calendar.Now),
            () => method.Invoke(realm.Modules.Get(area), BindingFlags.DoNotWrapExceptions, null, [me, action], null)));
    }

    public void Dispose() => alarm.Dispose();
}
