namespace Vexillora.Client.Match;

/// <summary>
/// State of a match, as the server sends it in "game" messages. The object lives as long as the match, and each message overwrites
/// only the fields that it contains.
/// </summary>
public sealed class GameState
{
    /// <summary>Type of the message; always "game".</summary>
    public string type = "";

    /// <summary>Kind of match, a value of <see cref="Main.GAMETYPES"/>.</summary>
    public int gametype;

    /// <summary>
    /// Rules of the match: "short" or "long" (three players), "coop" (two partners against the dark lord), "duel", or "duel_massgame"
    /// (two teams that vote).
    /// </summary>
    public string gamerule = "";

    public long gameid;

    /// <summary>
    /// Stage of the match: "START", "BASES" (castles appear), "AREAS" (free land is distributed), "REST" (the last free land of a long match), "WAR"
    /// (attacks), "DRAW" (a tie-break) or "END".
    /// </summary>
    public string state = "";

    /// <summary>Number of the current round in this stage of the match, and of the turn in this round.</summary>
    public int round, turn;

    /// <summary>Current step of a turn, such as "SELECTION" (an area is chosen) or "MCQANSWER" (a question with four answers is open).</summary>
    public string phase = "";

    /// <summary>Id of the map, such as "HU".</summary>
    public string mapid = "";
    /// <summary>Web address of an image that replaces the map's background; empty for none.</summary>
    public string mapurl = "";

    /// <summary>
    /// State of all areas, in two hexadecimal digits for each, from area 1 on. They contain owner, castle, towers and value;
    /// <see cref="Map.MapAreaData"/> reads them.
    /// </summary>
    public string areas = "";

    /// <summary>Bit mask of the areas that can be chosen now. The lowest bit stands for area 1.</summary>
    public int available;

    /// <summary>Milliseconds until the current phase (step of a turn) ends, counted from this message.</summary>
    public float duration;

    /// <summary>Milliseconds until a mass duel (a match of two teams that vote) starts.</summary>
    public int next;

    /// <summary>Seat numbers of the players who act in the turns of this stage, one digit per turn; 0 for a skipped turn.</summary>
    public string order = "";

    public GamePlayer p1 = new(), p2 = new();

    /// <summary>The third player; null in a duel. In a mass duel, his seat is empty (user id 0).</summary>
    public GamePlayer? p3 = new();

    public GameQuestion question = new();

    /// <summary>Booster cards that the player can use now, such as "HALF,ANSW:FREE". A free one isn't taken from his stock.</summary>
    public string boosters = "";

    public GameResult result = new();
    public MapEvent mapevent = new();

    /// <summary>Seconds that the player has until the current phase (step of a turn) ends, reduced by the network delay.</summary>
    public float Seconds => SecondsOf(duration);

    /// <summary>
    /// Converts the duration of a phase (step of a turn) from milliseconds to seconds. Subtracts the network delay, which shortens the time that the
    /// player has.
    /// </summary>
    public static float SecondsOf(float duration)
    {
        var delay = (float)ConnV2.RoundTrip.TotalSeconds;
        var subtracted = delay < MinDelay ? 0 : Math.Min(delay, MaxDelay);
        return Math.Max(.001f, duration / 1000 - subtracted);
    }

    /// <summary>
    /// Smallest and largest network delay that is subtracted from the duration of a phase, in seconds. A smaller delay is ignored, because a busy
    /// computer may have caused it.
    /// </summary>
    const float MinDelay = .3f, MaxDelay = 1.5f;

    /// <summary>
    /// Number of players who answer the current question, calculated by the client; 0 if there is none. Coop matches don't need this number, so it is
    /// always 0 there.
    /// </summary>
    public int actionPlayersNum;

    /// <summary>
    /// Advice for new players: "tut_chr" is the advisor's pose, "tut_msg" his text, and "tut_img" the name of an image. "tutorial" is unused.
    /// </summary>
    public string tutorial = "", tut_chr = "", tut_msg = "", tut_img = "";

    /// <summary>Code that players enter to join this mass duel.</summary>
    public int code = 975;

    /// <summary>Whether a mass duel has a host, who leads the game and reads the questions out.</summary>
    public bool hosted = true;

    /// <summary>Number of people in a mass duel (a match of two teams that vote), including spectators.</summary>
    public int users;

    /// <summary>
    /// Numbers of votes in a match of two teams, separated by commas: for each area, or for each answer (first from team 1, then from team 2). If a
    /// number is to be guessed, how many members of each team have guessed.
    /// </summary>
    public string distribution = "";

    /// <summary>Unused. The numbers of questions that were asked stand in each player's data.</summary>
    public int mcq_asked, gq_asked;

    /// <summary>Direction of the bar that shows the rounds: "horizontal" or "vertical".</summary>
    public string roundMarkerOrientation = "horizontal";

    /// <summary>Whether one player plays this mass duel alone against all others.</summary>
    public bool solo;

    /// <summary>Number of attacks by the dark lord, the players' opponent in coop matches.</summary>
    public int lord_attack;
    /// <summary>Number of attacks that the dark lord (the players' opponent in coop matches) has won.</summary>
    public int lord_occupy;

    /// <summary>
    /// The player who chose an area last, usually to attack it; set by the client. A property, so that the server's messages, which are read into the
    /// fields, don't overwrite it.
    /// </summary>
    public GamePlayer? attacker { get; set; }

    /// <summary>
    /// The player whose land was attacked last, or who last rebuilt his own tower; set by the client. A property, so that the server's messages,
    /// which are read into the fields, don't overwrite it.
    /// </summary>
    public GamePlayer? defender { get; set; }

    /// <summary>All players, ordered by seat number.</summary>
    public IEnumerable<GamePlayer> Seats => p3 is null ? [p1, p2] : [p1, p2, p3];

    /// <summary>Whether a question is being read, answered or evaluated.</summary>
    public bool IsQuestion => phase is "GQREAD" or "GQANSWER" or "GQREADY" or "GQEVALUATE" or "MCQREAD" or "MCQANSWER" or "MCQREADY" or "MCQEVALUATE";
}

/// <summary>The current question of a match. It is kept after its result, until the next question arrives.</summary>
public sealed class GameQuestion
{
    /// <summary>The question's text and its four answers, which are empty if a number is to be guessed. "type" is unused.</summary>
    public string type = "", question = "", a1 = "", a2 = "", a3 = "", a4 = "";

    /// <summary>The right answer: 1 to 4, or the number to guess; 0 while it is still secret.</summary>
    public int good;

    /// <summary>Number of the topic, 1 to 10; 21 to 40 for questions that players have written for their own matches.</summary>
    public int theme;

    /// <summary>Answers of the players with seat numbers 1 to 3. A missing answer is 0, or -1 if a number is to be guessed.</summary>
    public int p1ans, p2ans, p3ans;

    /// <summary>Returns a player's answer; -1 if there is no such player.</summary>
    public int AnswerOf(GamePlayer? player) => player?.gpId switch { 1 => p1ans, 2 => p2ans, 3 => p3ans, _ => -1 };

    /// <summary>Bit mask: 1 if players can't report the question as faulty, 2 if they can't translate it.</summary>
    public int flags;
}

/// <summary>A gift that lies on an area: a random booster card for the player who is the first to get this land.</summary>
public sealed class MapEvent
{
    /// <summary>
    /// Name of the gift, which decides what it looks like: usually "GIFT", or a holiday such as "EASTER". The field "icon" is unused.
    /// </summary>
    public string name = "", icon = "";

    /// <summary>Number of the area where the gift (a booster card) lies; 0 if there is none.</summary>
    public int area;

    /// <summary>Seat number of the player who got the gift (a booster card) because he won its area; 0 if nobody has it yet.</summary>
    public int pnum;
}

/// <summary>What the local player has achieved in the match.</summary>
public sealed class GameResult
{
    /// <summary>Season points that the player has won with this match. In a tournament, his tournament points (0 to 3).</summary>
    public int season_points;

    /// <summary>Stars that the player gets for the match (0 to 2); -1 if he has lost his castle, -2 if he left early.</summary>
    public int daily_score;

    /// <summary>Whether the player left the match before its end.</summary>
    public bool early_leave;

    /// <summary>
    /// Percentages from which the season points are calculated: (1) rank in the match, (2) soldier's level, (3) right answers, (4) share of the
    /// points of all players, (5) accuracy of guesses, or in coop matches, attacks repelled.
    /// </summary>
    public float points1, points2, points3, points4, points5;
}
