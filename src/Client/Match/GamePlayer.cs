namespace Vexillora.Client.Match;

/// <summary>
/// One player of a match, or one team of a mass duel. The object stays the same for the whole match, so references to it remain
/// valid.
/// </summary>
public sealed class GamePlayer
{
    /// <summary>Name of the player's colour: "red", "green", "blue" or "black".</summary>
    public string color = "none";

    public int alltime_global_pos;

    /// <summary>User id; 0 for an empty seat, below 100 for bots without an account.</summary>
    public int userid;

    public int langid;

    /// <summary>The name that is shown. In tournaments it hides who the opponents are.</summary>
    public string name = "";
    /// <summary>The player's real name, if <see cref="name"/> hides it.</summary>
    public string orig_name = "";

    /// <summary>
    /// Position on the screen, from 1 on the left. The local player has position 1, except in mass duels and as the dark lord of a coop match.
    /// </summary>
    public int pid;

    public int sex, season_best, season_points;
    public long vip_expire;
    public int clanid;
    public string clanname = "", clanshield = "";
    public int clanbest;

    /// <summary>Level of the player's soldier, 1 to 25; 100 for the dark lord, the opponent in coop matches.</summary>
    public int soldier;

    public string vipskin = "";

    /// <summary>A team's own colours as hexadecimal values, separated by commas: on parchment maps, on other maps, in the interface.</summary>
    public string colors = "";

    public int castle, points;

    /// <summary>Number of the area that the player has chosen in this turn; 0 for none.</summary>
    public int selection;

    /// <summary>Time that the player took for his last guess, in milliseconds.</summary>
    public int anstime;
    /// <summary>Accuracy of the last guess, in percent.</summary>
    public int accuracy;
    /// <summary>Rank of the last guess among those of all players, from 1.</summary>
    public int order;

    /// <summary>Number of members, if this is a team in a mass duel.</summary>
    public int users;

    /// <summary>Whether it is this player's turn to act.</summary>
    public bool action;

    /// <summary>Rank at the end of the match, from 1.</summary>
    public int place;

    /// <summary>State of the booster cards, one digit each: half, answ, aver, rang, build, wings. 0 is unavailable, 1 ready, 2 used.</summary>
    public string boosters = "";

    public bool left;

    /// <summary>Seat number, 1 to 3, with which the server identifies the players, for example as owners of areas.</summary>
    public int gpId;

    /// <summary>Whether the player attacks in this turn.</summary>
    public bool attacker;
    /// <summary>Whether the player is attacked in this turn.</summary>
    public bool defender;

    /// <summary>The team's answer, if this is a team in a mass duel.</summary>
    public int answer;

    /// <summary>Names of the first team members with the right answer in a mass duel. The server fills only the first three fields.</summary>
    public string top1good = "", top2good = "", top3good = "", top1answ = "", top2answ = "", top3answ = "";
    public MassGameResultToplist toplist = new();

    public int mcq_asked, mcq_answ, mcq_good, gq_asked, gq_answ, gq_hit, gq_win;

    /// <summary>The real name, even if a tournament hides it.</summary>
    public string RealName => orig_name != "" ? orig_name : name;
}
