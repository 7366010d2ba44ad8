using System.Text.Json.Nodes;

namespace Vexillora.Server.Matches;

/// <summary>What matches need from the rest of the server: data about players, their boosters, and a way to send messages.</summary>
public interface IMatchServices
{
    /// <summary>Returns what a match needs to know about a player.</summary>
    PlayerInfo GetPlayerInfo(int userId);

    /// <summary>Sends a message to a player, if he is online.</summary>
    void Send(int userId, JsonObject message);

    /// <summary>Returns how many cards the player has of a booster, such as "half", which removes two wrong answers.</summary>
    int CardCount(int userId, string booster);

    /// <summary>Whether the booster costs the player no card at the moment, because his clan has paid for it.</summary>
    bool CostsNoCard(int userId, string booster);

    /// <summary>Takes one card of the booster from the player.</summary>
    void UseCard(int userId, string booster);

    /// <summary>Adds a result to the player's account and sends him his updated data, which the results page reads.</summary>
    void Finish(int userId, MatchResult result);

    /// <summary>Counts an answer to a multiple-choice question, to find out how difficult the question is.</summary>
    void CountAnswer(Questions.Question question, bool isRight)
    {
    }

    /// <summary>Handles a player's complaint about a question (action "qmark"), or his rating of it ("qrate").</summary>
    /// <param name="rating">The rating: "1" if the player likes the question, "3" if he doesn't. Unused for a complaint.</param>
    void ReportOrRate(int userId, string action, string rating, Questions.Question question);
}

/// <summary>What a match knows about a player. Most of it is shown to the other players.</summary>
public record PlayerInfo(int UserId, string Name)
{
    /// <summary>Sex of the player: 1 male, 2 female, 0 not chosen yet.</summary>
    public int Sex { get; init; }

    /// <summary>Number of the player's language (see <see cref="Languages"/>).</summary>
    public int LangId { get; init; }

    /// <summary>Level of the player's soldier, his figure in the game.</summary>
    public int Soldier { get; init; } = 1;

    /// <summary>Special outfit of the player's soldier; empty if he isn't a VIP (paying player).</summary>
    public string VipSkin { get; init; } = "";

    /// <summary>
    /// Colours of a team in a mass duel (a match between two teams): for land on parchment maps, for land on other maps, and for the interface, such
    /// as "7A2F3AFF,7E2E3CFF,8C2436FF". Empty for the usual colours.
    /// </summary>
    public string Colors { get; init; } = "";

    /// <summary>Until when the player is a VIP, a paying player (Unix time in seconds).</summary>
    public long VipExpire { get; init; }

    /// <summary>Place in the all-time worldwide ranking; 0 for none.</summary>
    public int AlltimeGlobalPos { get; init; }

    /// <summary>Most points that the player has ever reached in one season.</summary>
    public int SeasonBest { get; init; }
    public int SeasonPoints { get; init; }

    /// <summary>Extra season points that the player gets for each ranked or friendly match.</summary>
    public int SeasonBonus { get; init; }

    public int ClanId { get; init; }
    public string ClanName { get; init; } = "";

    /// <summary>Coat of arms of the player's clan, as a number of 13 digits; empty if he is in no clan.</summary>
    public string ClanShield { get; init; } = "";

    /// <summary>Most gold that the player's clan has ever earned in one week.</summary>
    public int ClanBest { get; init; }

    /// <summary>Number of a topic about which the player doesn't want to be asked; 0 for none.</summary>
    public int ExcludedTopic { get; init; }

    /// <summary>Strength of a computer player; null for a person.</summary>
    public BotLevel? BotLevel { get; init; }

    /// <summary>Whether the player is a developer, who can close any match at any time, except ranked ones.</summary>
    public bool IsDeveloper { get; init; }

    /// <summary>Whether the player is new, so that practice matches are explained to him.</summary>
    public bool IsNew { get; init; }

    /// <summary>
    /// Explanations of the rules that the player has already seen, such as "ATTACK" (see <see cref="Advice.Step"/>). He gets each only once.
    /// </summary>
    public ISet<string> Heard { get; init; } = new HashSet<string>();
}

/// <summary>Result of a match for one player.</summary>
/// <param name="Place">Final place, 1 for the best; 0 if he left early.</param>
/// <param name="DailyScore">Number of stars that the match adds to his total: 0 to 2, or -1 if his castle has fallen, -2 if he left early.</param>
/// <param name="Gauges">
/// Five percentages from which the season points are calculated: for his place, his soldier's level, right answers, share of all points, and accuracy
/// of guesses.
/// </param>
/// <param name="Gift">Whether he has found the gift on the map, which brings him a random booster card.</param>
public sealed record MatchResult(
    int GameType, long GameId, int Place, int SeasonPoints, int DailyScore, bool EarlyLeave, IReadOnlyList<double> Gauges, bool Gift)
{
    /// <summary>
    /// Topic of each multiple-choice question that the player answered, and whether he was right. Answers by a stand-in for him aren't included.
    /// </summary>
    public IReadOnlyList<(int Topic, bool IsRight)> Answers { get; init; } = [];

    /// <summary>Number of castles that the player has conquered.</summary>
    public int CastlesTaken { get; init; }

    /// <summary>Number of attacks that the player has repelled.</summary>
    public int AttacksRepelled { get; init; }

    /// <summary>Number of towers that the player's own castle still has.</summary>
    public int Towers { get; init; }

    /// <summary>Whether the war had reached its last round when the match ended for the player; false after a tie-break.</summary>
    public bool IsLastRound { get; init; }

    public DateTimeOffset Began { get; init; }
    public string Map { get; init; } = "";

    /// <summary>Final standings of all players, for the player's match history.</summary>
    public IReadOnlyList<Standing> Table { get; init; } = [];
}

/// <summary>A player's entry in the final standings of a match.</summary>
/// <param name="Points">Points in the match, for land and repelled attacks.</param>
/// <param name="DailyScore">Number of stars that the match adds to his total: 0 to 2, or -1 if his castle has fallen or he left early.</param>
public sealed record Standing(int UserId, string Name, int Soldier, int LangId, int Points, int DailyScore);
