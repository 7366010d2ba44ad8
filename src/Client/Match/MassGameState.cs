namespace Vexillora.Client.Match;

/// <summary>The local player's view of a mass duel; the match itself stands in <see cref="game"/>.</summary>
public sealed class MassGameState
{
    public string type = "";

    /// <summary>The player's team: 1 or 2, 0 for none.</summary>
    public int index;

    /// <summary>The player may choose an area now; for the host: the step button works.</summary>
    public bool action;

    public int joined;

    /// <summary>The player leads the game, or has made it.</summary>
    public bool host, owner;

    public int mcq_good, gq_good;

    /// <summary>The player's own answer and its time in milliseconds.</summary>
    public int answer, anstime;

    /// <summary>How often the team followed the player, right answers, and close guesses.</summary>
    public int teamplayer, mastermind, sharpshooter;

    /// <summary>The same record as <see cref="GameEngineV2Main.gameData"/>, which alone is filled.</summary>
    public GameState? game { get; set; }
}

/// <summary>The best members of a team.</summary>
public sealed class MassGameResultToplist
{
    public string teamplayer_name = "";
    public int teamplayer_id, teamplayer_points;
    public string mastermind_name = "";
    public int mastermind_id, mastermind_points;
    public string sharpshooter_name = "";
    public int sharpshooter_id, sharpshooter_points;
}

/// <summary>Where a mass duel stood at the last message; only a difference is announced.</summary>
public sealed class LastGameState
{
    public string state = "";
    public int round = -1, turn = -1;
    public string phase = "";
    public int index = -1;
}
