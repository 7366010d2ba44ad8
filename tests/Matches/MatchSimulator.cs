using System.Text.Json.Nodes;
using Microsoft.Extensions.Time.Testing;
using Vexillora.Server.Matches;
using Vexillora.Server.Questions;

namespace Vexillora.Matches.Tests;

/// <summary>Runs matches without a server and its network, on a simulated clock, and records what is sent to the players.</summary>
sealed class MatchSimulator : IMatchServices
{
    public static readonly IReadOnlyDictionary<string, GameMap> Maps = GameMap.LoadAll(Path.Combine(AppContext.BaseDirectory, "data", "maps"));

    readonly Dictionary<int, JsonObject> matchStates = [];

    public MatchSimulator(int seed = 1)
    {
        Random = new Random(seed);
        Host = new MatchHost(this, MakeQuestions(), Maps, Clock, Random) { Log = Faults.Add };
    }

    public FakeTimeProvider Clock { get; } = new(new DateTimeOffset(2027, 3, 1, 12, 0, 0, TimeSpan.Zero));
    public Random Random { get; }
    public MatchHost Host { get; }
    public List<string> Faults { get; } = [];

    /// <summary>All messages that were sent, in order, with the ids of their receivers.</summary>
    public List<(int UserId, JsonObject Message)> Sent { get; } = [];

    public Dictionary<int, MatchResult> Results { get; } = [];
    public Dictionary<(int, string), int> Stock { get; } = [];
    public List<(int UserId, string Word)> Judged { get; } = [];

    /// <summary>Called after each message with its receiver's id, so that a test can make the player answer.</summary>
    public Action<int, JsonObject>? OnSent { get; set; }

    /// <summary>Returns the state of the match, as the player's client has put it together from all messages.</summary>
    public JsonObject GetMatchState(int userId) => matchStates[userId];

    public IEnumerable<JsonObject> SentTo(int userId, string type) => Sent.Where(sent => sent.UserId == userId && sent.Message["type"]!.ToString() == type).Select(sent => sent.Message);

    /// <summary>Advances the clock to the next event of the match.</summary>
    public void Step()
    {
        Clock.SetUtcNow(Host.Due!.Value);
        Host.Tick();
    }

    /// <summary>Advances the clock by this time, with all events in between.</summary>
    public void Run(TimeSpan time)
    {
        var end = Clock.GetUtcNow() + time;
        while (Host.Due <= end) Step();
        Clock.SetUtcNow(end);
        Host.Tick();
    }

    /// <summary>Starts a match with this many people. The first one has seat 1; computer players take the free seats.</summary>
    /// <param name="gameType">Type of the match; see <see cref="GameTypes"/>.</param>
    /// <param name="script">Rare events to force, such as "WAR/RUIN"; see <see cref="Script"/>.</param>
    /// <param name="map">Id of the map, such as "cz" for Czechia.</param>
    public Guest[] StartMatch(int gameType, string script = "", int people = 2, string map = "cz")
    {
        Guest[] guests = [.. Enumerable.Range(2001, people).Select(id => new Guest(this, id))];
        Host.Open(new MatchPlan(gameType) { People = [.. guests.Select(guest => guest.Id)], Script = script, Map = map, Seat = 1 });
        return guests;
    }

    /// <summary>Advances the clock until the player's state of the match fulfils the condition.</summary>
    public JsonObject RunUntil(int userId, Func<JsonObject, bool> condition)
    {
        for (var steps = 0; !condition(GetMatchState(userId)); steps++)
        {
            if (steps == 100_000 || Host.Due is null) Assert.Fail($"It never came. {string.Join('\n', Faults)}\nThe last picture: {GetMatchState(userId)}");
            Step();
        }
        return GetMatchState(userId);
    }

    public JsonObject RunUntil(int userId, string phase, string? state = null) =>
        RunUntil(userId, picture => picture["phase"]!.ToString() == phase && (state is null || picture["state"]!.ToString() == state));

    /// <summary>Explanations of the advisor that each player has seen in any match. None is repeated.</summary>
    public Dictionary<int, HashSet<string>> SeenExplanations { get; } = [];

    public Dictionary<int, int> Soldiers { get; } = [];

    PlayerInfo IMatchServices.GetPlayerInfo(int userId)
    {
        if (!SeenExplanations.TryGetValue(userId, out var heard)) SeenExplanations[userId] = heard = [];
        return new(userId, "Player " + userId) { Soldier = Soldiers.GetValueOrDefault(userId, 9), LangId = 1, Heard = heard };
    }

    void IMatchServices.Send(int userId, JsonObject message)
    {
        Sent.Add((userId, message));
        if (message["type"]!.ToString() is "game" or "mass")
        {
            if (!matchStates.TryGetValue(userId, out var picture)) matchStates[userId] = picture = [];
            ApplyMessage(picture, message);
        }
        OnSent?.Invoke(userId, message);
    }

    int IMatchServices.CardCount(int userId, string booster) => Stock.GetValueOrDefault((userId, booster));
    bool IMatchServices.CostsNoCard(int userId, string booster) => false;
    void IMatchServices.UseCard(int userId, string booster) => Stock[(userId, booster)]--;
    void IMatchServices.Finish(int userId, MatchResult result) => Results.Add(userId, result);
    void IMatchServices.ReportOrRate(int userId, string action, string rating, Question question) => Judged.Add((userId, action + rating));

    /// <summary>Updates a client's state with a message. Members that the message leaves out keep their values.</summary>
    static void ApplyMessage(JsonObject picture, JsonObject message)
    {
        foreach (var (name, value) in message)
        {
            if (value is JsonObject inner && picture[name] is JsonObject old) ApplyMessage(old, inner);
            else picture[name] = value?.DeepClone();
        }
    }

    /// <summary>Creates questions whose correct answer is always "right", and guess questions whose correct number is always 100.</summary>
    public static QuestionStore MakeQuestions() => new(
        from topic in Enumerable.Range(1, 10)
        from number in Enumerable.Range(1, 12)
        from question in new[]
        {
            new Question(topic, "us", $"Choice {topic}/{number}", ["right", "wrong", "worse", "worst"]),
            new Question(topic, "us", $"Guess {topic}/{number}", [], Good: 100, Spread: 20),
        }
        select question);
}
