using System.Text.Json.Nodes;
using Vexillora.Server.Questions;

namespace Vexillora.Server.Matches;

/// <summary>Runs all matches of the server. It isn't thread-safe, and <see cref="Tick"/> must be called whenever the time <see cref="Due"/> is reached.</summary>
public sealed class MatchHost
{
    readonly IMatchServices services;
    readonly QuestionStore questions;
    readonly IReadOnlyDictionary<string, GameMap> maps;
    readonly TimeProvider time;
    readonly Random random;
    readonly Dictionary<int, Match> byPlayer = [];
    readonly List<Match> matches = [];

    /// <summary>Ids of the players who are online.</summary>
    readonly HashSet<int> online = [];

    /// <summary>Players whose match ended while they were offline, with the reason that <see cref="Match.Close"/> gives.</summary>
    readonly Dictionary<int, string> missedEnds = [];

    readonly DateTimeOffset start;
    readonly long startTimestamp;
    long lastId;

    public MatchHost(IMatchServices services, QuestionStore questions, IReadOnlyDictionary<string, GameMap> maps, TimeProvider time, Random? random = null)
    {
        this.services = services;
        this.questions = questions;
        this.maps = maps;
        this.time = time;
        this.random = random ?? new Random();
        (start, startTimestamp) = (time.GetUtcNow(), time.GetTimestamp());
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
        var match = new Match(++lastId, plan, map, Seating.CreateSeats(plan, services, random), services, questions, random);
        Add(match, plan.People);
        return match.Id;
    }

    /// <summary>Starts a mass duel (a match between two teams) and returns the code with which others can join.</summary>
    public int Open(MassPlan plan)
    {
        var code = Enumerable.Range(0, int.MaxValue).Select(_ => random.Next(100, 1000)).First(code => FindMass(code) is null);
        Leave(plan.Owner);
        var match = new MassDuel(++lastId, code, plan, MapFor(plan.Map), services, questions, random);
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

    /// <summary>
    /// Passes a player's action, such as "answer" or "leave", to his match. <see cref="Match.Act(int, string, int, string, DateTimeOffset)"/>
    /// explains the parameters.
    /// </summary>
    public void Act(int userId, string action, int value, string message) =>
        RunInMatch(userId, match => match.Act(userId, action, value, message, Now), ifNone: () =>
        {
            if (action is "leave" or "close") SendClosed(userId);
        });

    /// <summary>Uses a player's booster in his match. "area" is where "build" adds a tower or "wings" attacks; other boosters ignore it.</summary>
    public void UseBooster(int userId, string booster, int area) =>
        RunInMatch(userId, match => match.UseBooster(userId, booster, area, Now));

    /// <summary>Sends a chat text or an emote to everybody in the player's match.</summary>
    /// <param name="message">The text, or the name of the emote, such as "Clapping".</param>
    /// <param name="value">Number that the receiving clients get with the message. The game's client always sends 0.</param>
    public void Say(int userId, string message, int value) => RunInMatch(userId, match => match.Say(userId, message, value));

    /// <summary>Sends a player who has logged in the state of his match, or tells him that it ended while he was away.</summary>
    public void Connect(int userId)
    {
        online.Add(userId);
        RunInMatch(userId, match => match.OnReconnected(userId, Now), ifNone: () =>
        {
            if (missedEnds.Remove(userId, out var reason)) SendClosed(userId, reason);
        });
    }

    public void Disconnect(int userId)
    {
        online.Remove(userId);
        RunInMatch(userId, match => match.OnConnectionLost(userId, Now));
    }

    /// <summary>Current time of the matches. It isn't affected by changes to the system's clock.</summary>
    DateTimeOffset Now => start + time.GetElapsedTime(startTimestamp);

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

    /// <summary>Updates all matches in which something must happen now, such as the end of a phase.</summary>
    public void Tick()
    {
        var now = Now;
        foreach (var match in matches.Where(match => match.Due <= now).ToList()) Guard(match, () => match.Tick(now));
    }

    void RunInMatch(int userId, Action<Match> action, Action? ifNone = null)
    {
        if (byPlayer.TryGetValue(userId, out var match)) Guard(match, () => action(match));
        else ifNone?.Invoke();
    }

    /// <summary>Runs an action in a match, and closes the match if the action throws. This way other matches go on, and nobody is stuck in a broken match.</summary>
    void Guard(Match match, Action action)
    {
        try
        {
            action();
        }
        catch (Exception error)
        {
            Log($"Match {match.Id} ({match.Kind.Word}, {match.State} {match.Phase}) failed and was closed: {error}");
            match.Close();
        }
        while (match.PlayersToRemove.TryDequeue(out var removed))
        {
            var (userId, reason) = removed;
            if (byPlayer.GetValueOrDefault(userId) == match) byPlayer.Remove(userId);
            if (!online.Contains(userId)) missedEnds[userId] = reason;
        }
        if (!match.IsOver) return;
        matches.Remove(match);
        // Only people were removed above. Computer players stay in a match until it is over.
        foreach (var member in match.Members.Where(member => byPlayer.GetValueOrDefault(member.UserId) == match)) byPlayer.Remove(member.UserId);
    }

    void Add(Match match, IEnumerable<int> people)
    {
        matches.Add(match);
        foreach (var userId in people)
        {
            byPlayer[userId] = match;
            missedEnds.Remove(userId);
        }
        Guard(match, () => match.Begin(Now, time.GetUtcNow()));
    }

    /// <summary>Takes the player out of his current match, if he has one.</summary>
    void Leave(int userId)
    {
        // "massgame_kill" is for the host of a mass duel, who can't leave it.
        foreach (var action in new[] { "leave", "close", "massgame_kill" }) RunInMatch(userId, match => match.Act(userId, action, 0, "", Now));
    }

    /// <summary>Returns the map with this id, or a random one if there is none.</summary>
    GameMap MapFor(string id) => maps.GetValueOrDefault(id.ToLowerInvariant()) ?? random.Pick([.. maps.Values]);

    void SendClosed(int userId, string reason = "") =>
        services.Send(userId, new JsonObject { ["type"] = "info", ["info"] = "gameclosed", ["gameid"] = 0, ["error"] = reason });
}
