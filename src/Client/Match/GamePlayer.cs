namespace Vexillora.Client.Match;

/// <summary>One seat of a match. The record stays the same object for the whole match, so others may hold on to it.</summary>
public sealed class GamePlayer
{
    /// <summary>"red", "green", "blue" or "black".</summary>
    public string color = "none";

    public int alltime_global_pos;

    /// <summary>0 for an empty seat, below 100 for computer players.</summary>
    public int userid;

    public int langid;

    /// <summary>The name that is shown, and the one behind the mask that opponents wear in tournaments.</summary>
    public string name = "", orig_name = "";

    /// <summary>The place on the screen: 1 is the local player, except in mass duels.</summary>
    public int pid;

    public int sex, season_best, season_points;
    public long vip_expire;
    public int clanid;
    public string clanname = "", clanshield = "";
    public int clanbest;

    /// <summary>The soldier's level, 100 for the dark lord.</summary>
    public int soldier;

    public string vipskin = "";

    /// <summary>A team's own colours: on parchment maps, on other maps, in the interface.</summary>
    public string colors = "";

    public int castle, points;

    /// <summary>The area that was chosen in this turn; 0 for none.</summary>
    public int selection;

    /// <summary>Time in milliseconds, accuracy in percent and place of the last guess.</summary>
    public int anstime, accuracy, order;

    /// <summary>Members of a mass duel's team.</summary>
    public int users;

    /// <summary>A move of this seat is awaited.</summary>
    public bool action;

    /// <summary>The place at the end of the match.</summary>
    public int place;

    /// <summary>One character each for half, answ, aver, rang, build and wings: 0 not at hand, 1 ready, 2 used.</summary>
    public string boosters = "";

    public bool left;

    /// <summary>The server's number of the seat: 1 to 3, and the owner number of its land.</summary>
    public int gpId;

    /// <summary>Attacks, or is attacked, in this turn.</summary>
    public bool attacker, defender;

    /// <summary>In a mass duel: the team's answer, and the fastest who were right.</summary>
    public int answer;
    public string top1good = "", top2good = "", top3good = "", top1answ = "", top2answ = "", top3answ = "";
    public MassGameResultToplist toplist = new();

    public int mcq_asked, mcq_answ, mcq_good, gq_asked, gq_answ, gq_hit, gq_win;

    /// <summary>The name without the tournament's mask; a computer player has no other than the one that is shown.</summary>
    public string RealName => orig_name != "" ? orig_name : name;
}
