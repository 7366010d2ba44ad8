namespace Vexillora.Client.Match;

/// <summary>
/// The local player's own data in a mass duel, a match of two teams that vote. The property "game" contains the state of the match.
/// </summary>
public sealed class MassGameState
{
    /// <summary>Type of the message; always "mass".</summary>
    public string type = "";

    /// <summary>Number of the player's team: 1 or 2, 0 for none.</summary>
    public int index;

    /// <summary>
    /// Whether the player can choose an area now. If he is the host (who leads the match): whether he can continue it, for example show the result of
    /// a question.
    /// </summary>
    public bool action;

    /// <summary>1 if the player has joined a team, otherwise 0.</summary>
    public int joined;

    /// <summary>Whether the player is the host, who leads the match and reads the questions out.</summary>
    public bool host;
    /// <summary>Whether the player has created the match.</summary>
    public bool owner;

    /// <summary>Unused. "mastermind" counts the player's right answers, and "sharpshooter" his close guesses.</summary>
    public int mcq_good, gq_good;

    /// <summary>The player's own answer (1 to 4) or guess, which may differ from his team's.</summary>
    public int answer;
    /// <summary>Time that the player took for his answer, in milliseconds.</summary>
    public int anstime;

    /// <summary>Number of times that the player voted for what his team then chose.</summary>
    public int teamplayer;
    /// <summary>The player's score for right answers.</summary>
    public int mastermind;
    /// <summary>The player's score for close guesses.</summary>
    public int sharpshooter;

    /// <summary>
    /// State of the match, the same object as <see cref="GameEngineV2Main.gameData"/>. A property, so that the server's messages, which are read into
    /// the fields, don't overwrite it.
    /// </summary>
    public GameState? game { get; set; }
}

/// <summary>
/// Best members of one team in a mass duel: who voted most often like the team ("teamplayer"), had the most right answers ("mastermind"), and
/// the most close guesses ("sharpshooter").
/// </summary>
public sealed class MassGameResultToplist
{
    public string teamplayer_name = "";
    public int teamplayer_id, teamplayer_points;
    public string mastermind_name = "";
    public int mastermind_id, mastermind_points;
    public string sharpshooter_name = "";
    public int sharpshooter_id, sharpshooter_points;
}

/// <summary>
/// State of a mass duel after the previous message. If a new message changes any of these values, the whole match screen is redrawn.
/// </summary>
public sealed class LastGameState
{
    /// <summary>Stage of the match, as in <see cref="GameState.state"/>.</summary>
    public string state = "";
    public int round = -1, turn = -1;
    /// <summary>Step of a turn, as in <see cref="GameState.phase"/>.</summary>
    public string phase = "";
    /// <summary>Number of the local player's team in the mass duel: 1 or 2, 0 for none, -1 before the first message.</summary>
    public int index = -1;
}
