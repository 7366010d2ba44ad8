namespace Vexillora.Client.Match;

/// <summary>
/// One player of a match, or one team of a mass duel. The object stays the same for the whole match, so references to it remain
/// valid.
/// </summary>
public sealed class GamePlayer
{
    /// <summary>Name of the player's colour: "red", "green", "blue" or "black".</summary>
    public string color = "none";

    /// <summary>Place in the all-time ranking of the whole world; 0 for none.</summary>
    public int alltime_global_pos;

    /// <summary>User id; 0 for an empty seat, below 100 for bots without an account.</summary>
    public int userid;

    /// <summary>Language of the player, as an index in <see cref="Lang.langIds"/>.</summary>
    public int langid;

    /// <summary>Name that the match screen shows. In tournament matches, opponents have the names of bots here, to stay anonymous.</summary>
    public string name = "";
    /// <summary>The player's real name, which tournaments hide from his opponents. Empty for bots without a name of their own.</summary>
    public string orig_name = "";

    /// <summary>
    /// Position on the screen, from 1 on the left. The local player has position 1, except in mass duels (two large teams), or if he plays the dark
    /// lord (the opponent in coop matches).
    /// </summary>
    public int pid;

    /// <summary>Sex of the player's soldier: 2 for female, 1 or 0 (not chosen yet) for male.</summary>
    public int sex;
    /// <summary>Most points that the player has reached in a season.</summary>
    public int season_best;
    /// <summary>The player's points in the current season.</summary>
    public int season_points;

    /// <summary>Time until which the player is a member of the Dragon Order (paying players), as Unix time.</summary>
    public long vip_expire;

    public int clanid;
    public string clanname = "", clanshield = "";

    /// <summary>Most gold that the player's clan has won within a week. It determines the clan's level.</summary>
    public int clanbest;

    /// <summary>Level of the player's soldier, 1 to 25; 100 for the dark lord, the opponent in coop matches.</summary>
    public int soldier;

    /// <summary>Costume of the soldier; empty for his normal clothes.</summary>
    public string vipskin = "";

    /// <summary>
    /// Three hexadecimal colours that a team has chosen, such as "3A649B,3768A8,2C6CC6": two for its land, because there are two styles of maps, and
    /// one for the interface. Empty for single players.
    /// </summary>
    public string colors = "";

    /// <summary>Unused. What the castle looks like depends on the soldier's level.</summary>
    public int castle;
    /// <summary>The player's points in this match.</summary>
    public int points;

    /// <summary>Number of the area that the player has chosen in this turn; 0 for none.</summary>
    public int selection;

    /// <summary>Time that the player took for his last guess, in milliseconds.</summary>
    public int anstime;
    /// <summary>Accuracy of the last guess, in percent.</summary>
    public int accuracy;
    /// <summary>Rank of the player's guess while the result is shown, from 1; otherwise 0.</summary>
    public int order;

    /// <summary>Number of members, if this is a team in a mass duel.</summary>
    public int users;

    /// <summary>Whether it is this player's turn to act.</summary>
    public bool action;

    /// <summary>Rank at the end of the match, from 1.</summary>
    public int place;

    /// <summary>
    /// State of each booster card: 0 is unavailable, 1 ready, 2 used. The six digits stand for "half", "answ", "aver", "rang" (help with questions,
    /// see <see cref="BoosterCard.Kind"/>), "build" and "wings" (used on the map).
    /// </summary>
    public string boosters = "";

    /// <summary>Unused. An "info" message tells the client that a player has left.</summary>
    public bool left;

    /// <summary>Seat number, 1 to 3, with which the server identifies the players, for example as owners of areas.</summary>
    public int gpId;

    /// <summary>Whether the player has chosen an area in this turn, usually to attack it.</summary>
    public bool attacker;
    /// <summary>Whether the player's land is attacked in this turn. A player who rebuilds his own tower is both attacker and defender.</summary>
    public bool defender;

    /// <summary>The team's answer in a mass duel: 1 to 4, or the guessed number.</summary>
    public int answer;

    /// <summary>
    /// Names of the three best members of a team that votes: the first with the right answer, or those with the closest guesses. The fields that end
    /// in "answ" are unused.
    /// </summary>
    public string top1good = "", top2good = "", top3good = "", top1answ = "", top2answ = "", top3answ = "";
    public MassGameResultToplist toplist = new();

    /// <summary>
    /// Numbers of questions with four answers (asked, answered, answered correctly), and with a number to guess (asked, answered, hit exactly, won).
    /// </summary>
    public int mcq_asked, mcq_answ, mcq_good, gq_asked, gq_answ, gq_hit, gq_win;

    /// <summary>The real name, even if a tournament hides it.</summary>
    public string RealName => orig_name != "" ? orig_name : name;
}
