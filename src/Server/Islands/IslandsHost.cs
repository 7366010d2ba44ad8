using System.Text.Json.Nodes;
using Vexillora.Server.Lobby;
using Vexillora.Server.Net;
using Vexillora.Server.Questions;
using Vexillora.Server.Testing;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Islands;

/// <summary>
/// Manages the players' runs in the islands game, a quiz for one player. While a player is in a run, his actions and boosters go there, not
/// to a match.
/// </summary>
sealed class IslandsHost(Realm realm, MatchHall hall, QuestionPool pool) : IAtLogin, IAtLogout, IAroundMatch, IDisposable
{
    /// <summary>Time for which a run is kept when its player has lost the connection.</summary>
    static readonly TimeSpan ReconnectTime = TimeSpan.FromMinutes(2);

    /// <summary>Id of the last run. The ids of matches are much higher, so that clients can't mix them up.</summary>
    int lastId = 1000;

    sealed record Trip(IslandsRun Run, ITimer Clock)
    {
        public bool IsAway { get; set; }
    }

    readonly Dictionary<int, Trip> trips = [];
    readonly long start = realm.Time.GetTimestamp();

    public int RunOf(Player player) => trips.GetValueOrDefault(player.Id)?.Run.GameId ?? 0;

    [Command("islands_start", Who.Developer)]
    public string Start(Call call)
    {
        if (hall.MatchOf(call.Player) != 0) return "already_in_game";
        call.Afterwards(() => Open(call.Player, run => run.Begin()));
        return "";
    }

    /// <summary>Starts a run for a player. The order's "stage" and "step" choose the question with which it starts, "seconds" the time that is left.</summary>
    [TestOrder("islands")]
    public void Open(TestOrder order) =>
        Open(order.Player, run => run.Begin(order.Number("stage", otherwise: 1), order.Number("step", otherwise: 1), order.Number("seconds", otherwise: 90)));

    void Open(Player player, Action<IslandsRun> begin)
    {
        Close(player.Id);
        Trip trip = null!;
        var run = new IslandsRun(
            ++lastId,
            pool.Store,
            QuestionPool.LanguageOf(player),
            send: message => realm.Send(player, new Message(message)),
            clock: () => realm.Time.GetElapsedTime(start),
            Random.Shared);
        trip = trips[player.Id] = new Trip(run, realm.Timer(() => OnTimer(player.Id, trip)));
        RunStep(trip, () => begin(run));
    }

    void OnTimer(int player, Trip trip)
    {
        if (trips.GetValueOrDefault(player) != trip) return;
        if (trip.IsAway) Close(player);
        else RunStep(trip, trip.Run.Tick);
    }

    void RunStep(Trip trip, Action step)
    {
        step();
        var now = realm.Time.GetElapsedTime(start);
        var wait = Timeout.InfiniteTimeSpan;
        if (trip.Run.Due is { } due) wait = due > now ? due - now : TimeSpan.Zero;
        trip.Clock.Change(wait, Timeout.InfiniteTimeSpan);
    }

    /// <summary>Passes an action to the player's run. Returns false if he isn't in a run.</summary>
    public bool Act(Player player, Request request)
    {
        if (!trips.TryGetValue(player.Id, out var trip)) return false;
        if (request.Text("action") == "close")
        {
            Close(player.Id);
            realm.Send(player, new Message(new JsonObject { ["type"] = "islandsinfo", ["info"] = "gameclosed", ["gameid"] = trip.Run.GameId, ["error"] = "" }));
        }
        else RunStep(trip, () => trip.Run.Act(request.Text("action"), request.Number("value")));
        return true;
    }

    /// <summary>Uses a booster in the player's run. Returns false if he isn't in a run.</summary>
    public bool UseBooster(Player player, Request request)
    {
        if (!trips.TryGetValue(player.Id, out var trip)) return false;
        trip.Run.Use(request.Text("booster"));
        return true;
    }

    public void OnLogin(Call call) => call.Afterwards(() =>
    {
        if (!trips.TryGetValue(call.Player.Id, out var trip)) return;
        trip.IsAway = false;
        RunStep(trip, trip.Run.Return);
    });

    public void OnLogout(Player player)
    {
        if (!trips.TryGetValue(player.Id, out var trip)) return;
        trip.IsAway = true;
        trip.Run.Pause();
        trip.Clock.Change(ReconnectTime, Timeout.InfiniteTimeSpan);
    }

    /// <summary>Ends the player's run when he starts a match.</summary>
    public void OnMatchStart(Player player) => Close(player.Id);

    public void OnMatchLeft(Player player)
    {
    }

    void Close(int player)
    {
        if (trips.Remove(player, out var trip)) trip.Clock.Dispose();
    }

    public void Dispose()
    {
        foreach (var trip in trips.Values) trip.Clock.Dispose();
    }
}
