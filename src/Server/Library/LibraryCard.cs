namespace Vexillora.Server.Library;

/// <summary>What is stored about a player's reviews of questions: points, reputation, bans, and his current tasks.</summary>
sealed class LibraryCard
{
    const int HistoryLength = 10, Best = 7, Worst = -7, WorksForPraise = 5, Mischief = 2;

    /// <summary>Days for which the first two bans last. The third one is permanent.</summary>
    static readonly int[] BanDays = [3, 30];

    const int Day = 24 * 60 * 60;

    /// <summary>Points by action, as clients call it: mark, vote, send, tran, test, rate.</summary>
    public Dictionary<string, int> Points { get; set; } = [];
    public int WeekPoints { get; set; }

    /// <summary>Reputation, from -7 (misuse) to 7 (helpful).</summary>
    public int Fame { get; set; }
    public int Accepted { get; set; }
    public int Bans { get; set; }
    public long BannedUntil { get; set; }

    /// <summary>Whether the player was banned, and nothing of his has been accepted since.</summary>
    public bool IsOnTrial { get; set; }

    /// <summary>The latest results of the player's work, newest first.</summary>
    public List<Judgement> History { get; set; } = [];

    /// <summary>The day for which today's counts, such as <see cref="Reviews"/>, are valid (days since 1970).</summary>
    public int Today { get; set; }

    /// <summary>Topics and kinds of the questions that the player has sent today, as bits.</summary>
    public int Sent { get; set; }
    public int Reviews { get; set; }
    public int Tests { get; set; }
    public int Ratings { get; set; }
    public bool NoMoreTests { get; set; }

    /// <summary>Id of the question that the player is to review (any kind but "testing" and "rating"); 0 for none.</summary>
    public int Review { get; set; }

    /// <summary>Id of the new question that the player is to test; 0 for none.</summary>
    public int Test { get; set; }

    /// <summary>Id of the case in which the player is to compare two versions of a question; 0 for none.</summary>
    public int Rating { get; set; }

    /// <summary>Ids of questions for which the player has checked a computer player's translation. There are few of them, so he gets each only once.</summary>
    public HashSet<int> Read { get; set; } = [];

    /// <summary>Kind of the player's last review. The kinds alternate.</summary>
    public string LastReview { get; set; } = "";

    public void RollOver(int today)
    {
        if (Today == today) return;
        Today = today;
        Sent = 0;
        Reviews = 0;
        Tests = 0;
        Ratings = 0;
        NoMoreTests = false;
    }

    /// <summary>
    /// The player's bans, as clients read them: 11 for his first ban, 12 for the second, 13 for a permanent one, 1 if he is on trial after
    /// a ban, 0 for none.
    /// </summary>
    public int BanCount(long now)
    {
        var isBannedForGood = Bans > BanDays.Length;
        if (isBannedForGood || BannedUntil > now) return 10 + Bans;
        return IsOnTrial ? 1 : 0;
    }

    public bool IsBanned(long now) => BanCount(now) > 10;

    public void AddResult(Judgement judgement)
    {
        Points[judgement.Action] = Points.GetValueOrDefault(judgement.Action) + judgement.Points;
        WeekPoints += judgement.Points;
        History.Insert(0, judgement);
        if (History.Count > HistoryLength) History.RemoveAt(HistoryLength);
    }

    public void Accept()
    {
        IsOnTrial = false;
        Accepted++;
        if (Accepted % WorksForPraise == 0) Fame = Math.Min(Best, Fame + 1);
    }

    public void Punish(long now)
    {
        Fame -= Mischief;
        if (Fame > Worst) return;
        Fame = 0;
        BannedUntil = Bans < BanDays.Length ? now + BanDays[Bans] * Day : 0;
        Bans++;
        IsOnTrial = true;
    }
}

/// <summary>
/// Result of a player's work. Clients choose their text by <see cref="Result"/>, and the colour of a seal by <see cref="Rating"/>: 1 is
/// red, 2 yellow, 3 green.
/// </summary>
sealed record Judgement(string Action, int Result, int Rating, string Question, int Points);
