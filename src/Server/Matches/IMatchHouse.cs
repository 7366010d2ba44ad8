using System.Text.Json.Nodes;

namespace Vexillora.Server.Matches;

/// <summary>What matches need from the house around them.</summary>
public interface IMatchHouse
{
    /// <summary>Who that is, as the other players may see it.</summary>
    Portrait Player(int userId);

    /// <summary>Brings a message to a player, if he is there.</summary>
    void Send(int userId, JsonObject message);

    /// <summary>How many cards of a booster he has: "half", "answ", "aver", "rang", "build" or "wings".</summary>
    int Cards(int userId, string booster);

    /// <summary>His clan has bought him a time in which this booster costs nothing.</summary>
    bool IsFree(int userId, string booster);

    /// <summary>Takes one card from him.</summary>
    void UseCard(int userId, string booster);

    /// <summary>Books a result and sends him his new "mydata"; the results page reads it right after.</summary>
    void Finish(int userId, MatchResult result);

    /// <summary>Somebody has answered a choice question.</summary>
    void Note(Questions.Question question, bool isRight)
    {
    }

    /// <summary>He marked ("qmark") or rated ("qrate") a question with this word.</summary>
    void Judge(int userId, string action, string word, Questions.Question question);
}

/// <summary>A player as the others see him. The names of the members are those that clients read.</summary>
public record Portrait(int UserId, string Name)
{
    public int Sex { get; init; }
    public int LangId { get; init; }
    public int Soldier { get; init; } = 1;
    public string VipSkin { get; init; } = "";

    /// <summary>Colours of a team in a mass duel: three hexadecimal values, or empty for the usual ones.</summary>
    public string Colors { get; init; } = "";

    public long VipExpire { get; init; }
    public int AlltimeGlobalPos { get; init; }
    public int SeasonBest { get; init; }
    public int SeasonPoints { get; init; }

    /// <summary>What the account adds to every result.</summary>
    public int SeasonBonus { get; init; }

    public int ClanId { get; init; }
    public string ClanName { get; init; } = "";
    public string ClanShield { get; init; } = "";
    public int ClanBest { get; init; }

    /// <summary>A topic that he has paid not to be asked about, 0 for none.</summary>
    public int ExcludedTopic { get; init; }

    /// <summary>How well a resident plays; null for a person.</summary>
    public BotLevel? Plays { get; init; }

    /// <summary>He tests the game: he may end matches and force rare things.</summary>
    public bool IsDeveloper { get; init; }

    /// <summary>An advisor explains the practice matches of somebody who is new to them.</summary>
    public bool IsNew { get; init; }

    /// <summary>What the advisor has explained to him, also in earlier matches.</summary>
    public ISet<string> Heard { get; init; } = new HashSet<string>();
}

/// <summary>How a match went for one player.</summary>
/// <param name="Place">1 for the best; 0 for who left early.</param>
/// <param name="DailyScore">2 to -2, see RULES.md.</param>
/// <param name="Gauges">Five values from 0 to 100: place, soldier, knowledge, share of the points, accuracy.</param>
/// <param name="Gift">He found the map's gift: he gets a random booster card.</param>
public sealed record MatchResult(int GameType, long GameId, int Place, int SeasonPoints, int DailyScore, bool EarlyLeave, IReadOnlyList<double> Gauges, bool Gift)
{
    /// <summary>The choice questions that he answered himself: their topic, and whether he was right.</summary>
    public IReadOnlyList<(int Topic, bool IsRight)> Answers { get; init; } = [];

    /// <summary>Castles that he brought down, attacks that he held off, and towers that his own castle has left.</summary>
    public int CastlesTaken { get; init; }
    public int Held { get; init; }
    public int Towers { get; init; }

    /// <summary>It was open until the last round of the war.</summary>
    public bool IsLastRound { get; init; }

    public DateTimeOffset Began { get; init; }
    public string Map { get; init; } = "";

    /// <summary>All seats as they ended, for the player's own history.</summary>
    public IReadOnlyList<Standing> Table { get; init; } = [];
}

/// <summary>One seat at the end of a match.</summary>
public sealed record Standing(int UserId, string Name, int Soldier, int LangId, int Points, int DailyScore);
