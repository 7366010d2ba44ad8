using System.Text.Json.Nodes;
using Vexillora.Server.Questions;

namespace Vexillora.Server.Matches;

/// <summary>Runs all matches of the server. It isn't thread-safe, and <see cref="Tick"/> must be called when it is <see cref="Due"/>.</summary>
public sealed class MatchHost
{
    readonly IMatchServices services;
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

    public MatchHost(IMatchServices services, QuestionStore questions, IReadOnlyDictionary<string, GameMap> maps, TimeProvider time, Random? luck = null)
    {
        this.services = services;
        this.questions = questions;
        this.maps = maps;
        this.time = time;
        this.luck = luck ?? new Random();
        (start, startMark) = (time.GetUtcNow(), time.GetTimestamp());
        // Match ids stay unique after a restart of the server.
        lastId = start.ToUnixTimeSeconds();
    }

    /// <summary>Receives an error message when a match has failed and was closed.</summary>
    public Action<string> Log { get; init; } = _ => { };

    /// <summary>Address of the folder with 2D images of the maps. Developers can have one shown instead of the 3D map.</summary>
    public Uri? Pictures { get; set; }

    /// <summary>Starts a match and returns its id. Players who are still in another match leave that one.</summary>
    public long Open(MatchPlan plan)
    {
        foreach (var userId in plan.People) Leave(userId);
        var map = MapFor(plan.Map);
        if (new Script(plan.Script).HasPicture && Pictures is not null) plan = plan with { MapUrl = new Uri(Pictures, map.Id + ".png").ToString() };
        var match = new Match(++lastId, plan, map, Seating.CreateSeats(plan, services, luck), services, questions, luck);
        Add(match, plan.People);
        return match.Id;
    }

    /// <summary>Starts a mass duel (a match between two teams) and returns the code with which others can join.</summary>
    public int Open(MassPlan plan)
    {
        var code = Enumerable.Range(0, int.MaxValue).Select(_ => luck.Next(100, 1000)).First(code => FindMass(code) is null);
        Leave(plan.Owner);
        var match = new MassDuel(++lastId, code, plan, MapFor(plan.Map), services, questions, luck);
        Add(match, [plan.Owner]);
        return code;
    }

    /// <summary>Adds a player to a mass duel (a match between two teams) by its code. Returns an error code for the client, or an empty text on success.</summary>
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

    /// <summary>Returns the id of the player's current match; 0 for none. Clients get it at login, to return to the match.</summary>
    public long MatchOf(int userId) => byPlayer.GetValueOrDefault(userId)?.Id ?? 0;

    /// <summary>Passes a player's action, such as "answer" or "leave", to his match.</summary>
    public void Act(int userId, string action, int value, string message) =>
        InMatch(userId, match => match.Act(userId, action, value, message, Now), otherwise: () =>
        {
            if (action is "leave" or "close") SayClosed(userId);
        });

    public void UseBooster(int userId, string booster, int area) =>
        InMatch(userId, match => match.UseBooster(userId, booster, area, Now));

    /// <summary>Sends an emote or a short message to everybody in the player's match.</summary>
    public void Say(int userId, string message, int value) => InMatch(userId, match => match.Say(userId, message, value));

    /// <summary>Sends a player who has logged in the state of his match, or tells him that it ended while he was away.</summary>
    public void Connect(int userId)
    {
        online.Add(userId);
        InMatch(userId, match => match.OnReconnected(userId, Now), otherwise: () =>
        {
            if (lost.Remove(userId)) SayClosed(userId);
        });
    }

    public void Disconnect(int userId)
    {
        online.Remove(userId);
        InMatch(userId, match => match.OnConnectionLost(userId, Now));
    }

    /// <summary>Current time of the matches. It isn't affected by changes to the system's clock.</summary>
    DateTimeOffset Now => start + time.GetElapsedTime(startMark);

    /// <summary>Time until <see cref="Tick"/> must be called next; null without a running match.</summary>
    public TimeSpan? Wait
    {
        get
        {
            if (Due is not { } due) return null;
            var left = due - Now;
            return left > TimeSpan.Zero ? left : TimeSpan.Zero;
        }
    }

    /// <summary>When <see cref="Tick"/> must be called next; null without a running match.</summary>
    public DateTimeOffset? Due => matches.Select(match => (DateTimeOffset?)match.Due).Min();

    /// <summary>Continues all matches in which something is due.</summary>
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

    /// <summary>Runs an action in a match, and closes the match if it throws. This way other matches go on, and nobody is stuck in a broken one.</summary>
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
        // Computer players never close a match themselves.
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

    /// <summary>Takes the player out of his current match, if he has one.</summary>
    void Leave(int userId)
    {
        foreach (var action in new[] { "leave", "close", "massgame_kill" }) InMatch(userId, match => match.Act(userId, action, 0, "", Now));
    }

    GameMap MapFor(string id) => maps.GetValueOrDefault(id.ToLowerInvariant()) ?? luck.Pick([.. maps.Values]);

    void SayClosed(int userId) =>
        services.Send(userId, new JsonObject { ["type"] = "info", ["info"] = "gameclosed", ["gameid"] = 0, ["error"] = "" });
}
