using System.Text.Json.Nodes;
using Vexillora.Server.Questions;

namespace Vexillora.Server.Matches;

/// <summary>
/// All matches of the server, and the people who wait for one. The house hands in what players do, and calls
/// <see cref="Tick"/> at <see cref="Due"/> or a few times a second. Everything may be called from any thread.
/// </summary>
public sealed class MatchHost(IMatchHouse house, QuestionStore questions, IReadOnlyDictionary<string, GameMap> maps, TimeProvider time, Random? luck = null)
{
    private readonly Random luck = luck ?? new Random();
    private readonly Lock gate = new();
    private readonly Dictionary<int, Match> byPlayer = [];
    private readonly List<Match> matches = [];
    private readonly HashSet<int> online = [], lost = [];
    private long lastId = time.GetUtcNow().ToUnixTimeSeconds();

    /// <summary>Receives a sentence about a match that broke; the match is closed for its players.</summary>
    public Action<string> Log { get; init; } = _ => { };

    /// <summary>The address of a picture that scripted matches show in place of a map.</summary>
    public string PictureUrl { get; set; } = "";

    /// <summary>Opens a match and begins it. People who still sit in another one are taken out of it.</summary>
    public long Open(MatchPlan plan)
    {
        lock (gate)
        {
            var match = Create(plan);
            Guard(match, () => match.Begin(time.GetUtcNow()));
            return match.Id;
        }
    }

    /// <summary>The match that a player belongs to, 0 for none: a login names it, so that he returns.</summary>
    public long MatchOf(int userId)
    {
        lock (gate) return byPlayer.GetValueOrDefault(userId)?.Id ?? 0;
    }

    /// <summary>An action of the match: "select", "answer", "guess", "ready", "leave", "close", "tutorial_step", "qmark", "qrate", "massgame_…".</summary>
    public void Act(int userId, string action, int value, string message) =>
        InMatch(userId, match => match.Act(userId, action, value, message, time.GetUtcNow()), otherwise: () =>
        {
            if (action is "leave" or "close") SayClosed(userId);
        });

    public void UseBooster(int userId, string booster, int area) =>
        InMatch(userId, match => match.UseBooster(userId, booster, area, time.GetUtcNow()));

    /// <summary>A message to everybody in the match.</summary>
    public void Say(int userId, string message, int value) => InMatch(userId, match => match.Say(userId, message, value));

    /// <summary>A player has logged in: he gets his match as it stands, or hears that it is over.</summary>
    public void Connect(int userId)
    {
        lock (gate) online.Add(userId);
        InMatch(userId, match => match.Return(userId, time.GetUtcNow()), otherwise: () =>
        {
            if (lost.Remove(userId)) SayClosed(userId);
        });
    }

    public void Disconnect(int userId)
    {
        lock (gate) online.Remove(userId);
        InMatch(userId, match => match.Lose(userId, time.GetUtcNow()));
    }

    /// <summary>When <see cref="Tick"/> has something to do next; null while nothing runs.</summary>
    public DateTimeOffset? Due
    {
        get
        {
            lock (gate) return matches.Count == 0 ? null : matches.Min(match => match.Due);
        }
    }

    /// <summary>Lets everything happen that is due.</summary>
    public void Tick()
    {
        var now = time.GetUtcNow();
        lock (gate)
        {
            foreach (var match in matches.Where(match => match.Due <= now).ToList()) Guard(match, () => match.Tick(now));
        }
    }

    private void InMatch(int userId, Action<Match> act, Action? otherwise = null)
    {
        lock (gate)
        {
            if (byPlayer.TryGetValue(userId, out var match)) Guard(match, () => act(match));
            else otherwise?.Invoke();
        }
    }

    /// <summary>A broken match must not take the others along, nor leave its players before a dead screen.</summary>
    private void Guard(Match match, Action act)
    {
        try
        {
            act();
        }
        catch (Exception error)
        {
            Log($"Match {match.Id} ({match.Kind.Word}, {match.State} {match.Phase}) broke and was closed: {error}");
            match.Close();
        }
        foreach (var userId in byPlayer.Where(entry => entry.Value == match && !match.Has(entry.Key)).Select(entry => entry.Key).ToList())
        {
            byPlayer.Remove(userId);
            if (!online.Contains(userId)) lost.Add(userId);
        }
        if (match.IsOver) matches.Remove(match);
    }

    private Match Create(MatchPlan plan)
    {
        foreach (var userId in plan.People)
            foreach (var action in new[] { "leave", "close" }) InMatch(userId, match => match.Act(userId, action, 0, "", time.GetUtcNow()));
        var kind = plan.Kind;
        var map = maps.GetValueOrDefault(plan.Map.ToLowerInvariant()) ?? luck.Pick([.. maps.Values]);
        var match = new Match(++lastId, plan, map, Seating.Deal(plan, house, luck), house, questions, luck);
        matches.Add(match);
        foreach (var userId in plan.People)
        {
            byPlayer[userId] = match;
            lost.Remove(userId);
        }
        return match;
    }

    private void SayClosed(int userId) =>
        house.Send(userId, new JsonObject { ["type"] = "info", ["info"] = "gameclosed", ["gameid"] = 0, ["error"] = "" });
}
