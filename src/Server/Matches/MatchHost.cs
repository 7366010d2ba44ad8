using System.Text.Json.Nodes;
using Vexillora.Server.Questions;

namespace Vexillora.Server.Matches;

/// <summary>
/// All matches of the server. The house hands in what players do, one call at a time, and calls <see cref="Tick"/>
/// at <see cref="Due"/>.
/// </summary>
public sealed class MatchHost
{
    readonly IMatchHouse house;
    readonly QuestionStore questions;
    readonly IReadOnlyDictionary<string, GameMap> maps;
    readonly TimeProvider time;
    readonly Random luck;
    readonly Dictionary<int, Match> byPlayer = [];
    readonly List<Match> matches = [];
    readonly HashSet<int> online = [], lost = [];
    readonly DateTimeOffset start;
    readonly long startMark;
    long lastId;

    public MatchHost(IMatchHouse house, QuestionStore questions, IReadOnlyDictionary<string, GameMap> maps, TimeProvider time, Random? luck = null)
    {
        (this.house, this.questions, this.maps, this.time, this.luck) = (house, questions, maps, time, luck ?? new Random());
        (start, startMark) = (time.GetUtcNow(), time.GetTimestamp());
        // Also after a restart no number comes twice.
        lastId = start.ToUnixTimeSeconds();
    }

    /// <summary>Receives a sentence about a match that failed; the match is closed for its players.</summary>
    public Action<string> Log { get; init; } = _ => { };

    /// <summary>Where pictures of the maps lie that scripted matches show in place of the map.</summary>
    public Uri? Pictures { get; set; }

    /// <summary>Opens a match and begins it. People who still sit in another one are taken out of it.</summary>
    public long Open(MatchPlan plan)
    {
        foreach (var userId in plan.People) Leave(userId);
        var map = MapFor(plan.Map);
        if (new Script(plan.Script).HasPicture && Pictures is not null) plan = plan with { MapUrl = new Uri(Pictures, map.Id + ".png").ToString() };
        var match = new Match(++lastId, plan, map, Seating.Deal(plan, house, luck), house, questions, luck);
        Add(match, plan.People);
        return match.Id;
    }

    /// <summary>Opens a mass duel; others join it by the code that comes back.</summary>
    public int Open(MassPlan plan)
    {
        var code = Enumerable.Range(0, int.MaxValue).Select(_ => luck.Next(100, 1000)).First(code => FindMass(code) is null);
        Leave(plan.Owner);
        var match = new MassDuel(++lastId, code, plan, MapFor(plan.Map), house, questions, luck);
        Add(match, [plan.Owner]);
        return code;
    }

    /// <summary>Joins a mass duel by its code; an error word, or empty when he is in.</summary>
    public string Join(int userId, string code)
    {
        if (!int.TryParse(code, out var number) || FindMass(number) is not { } match) return "no_such_game";
        if (byPlayer.ContainsKey(userId)) return "already_in_game";
        byPlayer[userId] = match;
        Guard(match, () => match.Join(userId, Now));
        return "";
    }

    MassDuel? FindMass(int code) => matches.OfType<MassDuel>().FirstOrDefault(match => match.Code == code);

    public Match? Find(long id) => matches.Find(match => match.Id == id);

    /// <summary>The match that a player belongs to, 0 for none: a login names it, so that he returns.</summary>
    public long MatchOf(int userId) => byPlayer.GetValueOrDefault(userId)?.Id ?? 0;

    /// <summary>An action of the match: "select", "answer", "guess", "ready", "leave", "close", "tutorial_step", "qmark", "qrate", "massgame_…".</summary>
    public void Act(int userId, string action, int value, string message) =>
        InMatch(userId, match => match.Act(userId, action, value, message, Now), otherwise: () =>
        {
            if (action is "leave" or "close") SayClosed(userId);
        });

    public void UseBooster(int userId, string booster, int area) =>
        InMatch(userId, match => match.UseBooster(userId, booster, area, Now));

    /// <summary>A message to everybody in the match.</summary>
    public void Say(int userId, string message, int value) => InMatch(userId, match => match.Say(userId, message, value));

    /// <summary>A player has logged in: he gets his match as it stands, or hears that it is over.</summary>
    public void Connect(int userId)
    {
        online.Add(userId);
        InMatch(userId, match => match.Return(userId, Now), otherwise: () =>
        {
            if (lost.Remove(userId)) SayClosed(userId);
        });
    }

    public void Disconnect(int userId)
    {
        online.Remove(userId);
        InMatch(userId, match => match.Lose(userId, Now));
    }

    /// <summary>The matches' own time. It only goes forward, whatever somebody does to the clock of the machine.</summary>
    DateTimeOffset Now => start + time.GetElapsedTime(startMark);

    /// <summary>How long until <see cref="Due"/>; null while nothing runs.</summary>
    public TimeSpan? Wait => Due is { } due ? due > Now ? due - Now : TimeSpan.Zero : null;

    /// <summary>When <see cref="Tick"/> has something to do next; null while nothing runs.</summary>
    public DateTimeOffset? Due => matches.Select(match => (DateTimeOffset?)match.Due).Min();

    /// <summary>Lets everything happen that is due.</summary>
    public void Tick()
    {
        var now = Now;
        foreach (var match in matches.Where(match => match.Due <= now).ToList()) Guard(match, () => match.Tick(now));
    }

    void InMatch(int userId, Action<Match> act, Action? otherwise = null)
    {
        if (byPlayer.TryGetValue(userId, out var match)) Guard(match, () => act(match));
        else otherwise?.Invoke();
    }

    /// <summary>A broken match must not take the others along, nor leave its players before a dead screen.</summary>
    void Guard(Match match, Action act)
    {
        try
        {
            act();
        }
        catch (Exception error)
        {
            Log($"Match {match.Id} ({match.Kind.Word}, {match.State} {match.Phase}) failed and was closed: {error}");
            match.Close();
        }
        while (match.Gone.TryDequeue(out var userId))
        {
            if (byPlayer.GetValueOrDefault(userId) == match) byPlayer.Remove(userId);
            if (!online.Contains(userId)) lost.Add(userId);
        }
        if (!match.IsOver) return;
        matches.Remove(match);
        // Residents never leave; the match lets them go.
        foreach (var member in match.Members.Where(member => byPlayer.GetValueOrDefault(member.UserId) == match)) byPlayer.Remove(member.UserId);
    }

    void Add(Match match, IEnumerable<int> people)
    {
        matches.Add(match);
        foreach (var userId in people)
        {
            byPlayer[userId] = match;
            lost.Remove(userId);
        }
        Guard(match, () => match.Begin(Now, time.GetUtcNow()));
    }

    /// <summary>Nobody plays two matches at once.</summary>
    void Leave(int userId)
    {
        foreach (var action in new[] { "leave", "close", "massgame_kill" }) InMatch(userId, match => match.Act(userId, action, 0, "", Now));
    }

    GameMap MapFor(string id) => maps.GetValueOrDefault(id.ToLowerInvariant()) ?? luck.Pick([.. maps.Values]);

    void SayClosed(int userId) =>
        house.Send(userId, new JsonObject { ["type"] = "info", ["info"] = "gameclosed", ["gameid"] = 0, ["error"] = "" });
}
