namespace Vexillora.Server.Library;

/// <summary>What the library knows about a player.</summary>
sealed class LibraryCard
{
    const int HistoryLength = 10, Best = 7, Worst = -7, WorksForPraise = 5, Mischief = 2;

    /// <summary>How long the bans last; the last one has no end.</summary>
    static readonly int[] BanDays = [3, 30];

    const int Day = 24 * 60 * 60;

    /// <summary>By the words of the clients: mark, vote, send, tran, test, rate.</summary>
    public Dictionary<string, int> Points { get; set; } = [];
    public int WeekPoints { get; set; }

    /// <summary>From mischief (-7) to help (7).</summary>
    public int Fame { get; set; }
    public int Accepted { get; set; }
    public int Bans { get; set; }
    public long BannedUntil { get; set; }

    /// <summary>His ban is over, and nothing of his has been accepted since.</summary>
    public bool IsOnTrial { get; set; }

    /// <summary>The last judgements on his work, newest first.</summary>
    public List<Judgement> History { get; set; } = [];

    /// <summary>The day that the counts below belong to.</summary>
    public int Today { get; set; }

    /// <summary>Topics and kinds of the questions that he has sent, as bits.</summary>
    public int Sent { get; set; }
    public int Reviews { get; set; }
    public int Tests { get; set; }
    public int Ratings { get; set; }
    public bool NoMoreTests { get; set; }

    /// <summary>The cases that wait for him; 0 for none.</summary>
    public int Review { get; set; }
    public int Test { get; set; }
    public int Rating { get; set; }

    /// <summary>Questions whose translations by residents he has read: there aren't many, and each comes once.</summary>
    public HashSet<int> Read { get; set; } = [];

    /// <summary>The kinds take turns.</summary>
    public string LastReview { get; set; } = "";

    public void Turn(int today)
    {
        if (Today == today) return;
        (Today, Sent, Reviews, Tests, Ratings, NoMoreTests) = (today, 0, 0, 0, 0, false);
    }

    /// <summary>The count as clients read it: 13 for good, 11 and 12 for some time, 1 on trial.</summary>
    public int BanCount(long now) => Bans > BanDays.Length ? 10 + Bans : BannedUntil > now ? 10 + Bans : IsOnTrial ? 1 : 0;

    public bool IsBanned(long now) => BanCount(now) > 10;

    public void Note(Judgement judgement)
    {
        Points[judgement.Action] = Points.GetValueOrDefault(judgement.Action) + judgement.Points;
        WeekPoints += judgement.Points;
        History.Insert(0, judgement);
        if (History.Count > HistoryLength) History.RemoveAt(HistoryLength);
    }

    public void Accept()
    {
        IsOnTrial = false;
        if (++Accepted % WorksForPraise == 0) Fame = Math.Min(Best, Fame + 1);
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

/// <summary>What became of a work. The result chooses the client's text; the rating is its seal: 1 red, 2 yellow, 3 green.</summary>
sealed record Judgement(string Action, int Result, int Rating, string Question, int Points);
