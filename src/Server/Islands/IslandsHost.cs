using System.Text.Json.Nodes;
using Vexillora.Server.Lobby;
using Vexillora.Server.Net;
using Vexillora.Server.Questions;
using Vexillora.Server.Testing;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Islands;

/// <summary>Manages the islands quiz, a game for one player. While he plays it, his actions and boosters go there, not to a match.</summary>
sealed class IslandsHost(Realm realm, MatchGateway gateway, QuestionPool pool) : ILoginHandler, ILogoutHandler, IMatchObserver, IDisposable
{
    /// <summary>Time for which a disconnected player can return to his islands quiz (a game for one player).</summary>
    static readonly TimeSpan ReconnectTime = TimeSpan.FromMinutes(2);

    /// <summary>Id of the islands quiz that was started last. Matches have much higher ids, so that a quiz and a match never share one.</summary>
    int lastId = 1000;

    sealed record ActiveRun(IslandsRun Run, ITimer Timer)
    {
        public bool IsOffline { get; set; }
    }

    readonly Dictionary<int, ActiveRun> activeRuns = [];
    readonly long start = realm.Time.GetTimestamp();

    /// <summary>Returns the id of the islands quiz that the player is playing; 0 for none.</summary>
    public int RunOf(Player player) => activeRuns.GetValueOrDefault(player.Id)?.Run.GameId ?? 0;

    /// <summary>Starts the islands quiz for the player. Returns an error code, or "" on success.</summary>
    [Command("islands_start", Who.Developer)]
    public string Start(Call call)
    {
        if (gateway.MatchOf(call.Player) != 0) return "already_in_game";
        call.RunAfterwards(() => Open(call.Player, run => run.Begin()));
        return "";
    }

    /// <summary>
    /// Starts the islands quiz for a test. "stage" and "step" choose the question with which it starts, and "seconds" the time that is left.
    /// </summary>
    [TestOrder("islands")]
    public void Open(TestOrder order) =>
        Open(order.Player, run => run.Begin(order.Number("stage", otherwise: 1), order.Number("step", otherwise: 1), order.Number("seconds", otherwise: 90)));

    void Open(Player player, Action<IslandsRun> begin)
    {
        Close(player.Id);
        ActiveRun active = null!;
        var run = new IslandsRun(
            ++lastId,
            pool.Store,
            QuestionPool.LanguageOf(player),
            send: message => realm.Send(player, new Message(message)),
            clock: () => realm.Time.GetElapsedTime(start),
            Random.Shared);
        active = activeRuns[player.Id] = new ActiveRun(run, realm.CreateTimer(() => OnTimer(player.Id, active)));
        RunStep(active, () => begin(run));
    }

    void OnTimer(int player, ActiveRun active)
    {
        if (activeRuns.GetValueOrDefault(player) != active) return;
        if (active.IsOffline) Close(player);
        else RunStep(active, active.Run.Tick);
    }

    void RunStep(ActiveRun active, Action step)
    {
        step();
        var now = realm.Time.GetElapsedTime(start);
        var wait = Timeout.InfiniteTimeSpan;
        if (active.Run.Due is { } due) wait = due > now ? due - now : TimeSpan.Zero;
        active.Timer.Change(wait, Timeout.InfiniteTimeSpan);
    }

    /// <summary>Passes an action, such as an answer, to the player's islands quiz. Returns false if he isn't playing it.</summary>
    public bool Act(Player player, Request request)
    {
        if (!activeRuns.TryGetValue(player.Id, out var active)) return false;
        if (request.Text("action") == "close")
        {
            Close(player.Id);
            realm.Send(player, new Message(new JsonObject { ["type"] = "islandsinfo", ["info"] = "gameclosed", ["gameid"] = active.Run.GameId, ["error"] = "" }));
        }
        else RunStep(active, () => active.Run.Act(request.Text("action"), request.Number("value")));
        return true;
    }

    /// <summary>
    /// Uses a booster, such as "half" (removes two wrong answers), in the player's islands quiz. Returns false if he isn't playing it.
    /// </summary>
    public bool UseBooster(Player player, Request request)
    {
        if (!activeRuns.TryGetValue(player.Id, out var active)) return false;
        active.Run.Use(request.Text("booster"));
        return true;
    }

    public void OnLogin(Call call) => call.RunAfterwards(() =>
    {
        if (!activeRuns.TryGetValue(call.Player.Id, out var active)) return;
        active.IsOffline = false;
        RunStep(active, active.Run.Resume);
    });

    public void OnLogout(Player player)
    {
        if (!activeRuns.TryGetValue(player.Id, out var active)) return;
        active.IsOffline = true;
        active.Run.Pause();
        active.Timer.Change(ReconnectTime, Timeout.InfiniteTimeSpan);
    }

    /// <summary>Ends the player's islands quiz when he starts a match.</summary>
    public void OnMatchStart(Player player) => Close(player.Id);

    public void OnMatchLeft(Player player)
    {
    }

    void Close(int player)
    {
        if (activeRuns.Remove(player, out var active)) active.Timer.Dispose();
    }

    public void Dispose()
    {
        foreach (var active in activeRuns.Values) active.Timer.Dispose();
    }
}
