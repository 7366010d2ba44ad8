namespace Vexillora.Server.Library;

/// <summary>A player's stored data about his reviews of questions: points, reputation, bans, and the questions that he is reviewing now.</summary>
sealed class LibraryCard
{
    const int
        HistoryLength = 10, // latest results that are kept
        MaxFame = 7, MinFame = -7, // limits of the reputation
        AcceptedPerFame = 5, // accepted questions, improvements, translations or reports that raise the reputation by 1
        FameLostByMisuse = 2;

    /// <summary>Number of days for which the first and the second ban last. The third ban is permanent.</summary>
    static readonly int[] BanDays = [3, 30];

    const int Day = 24 * 60 * 60;

    /// <summary>
    /// Points that the player has earned, by kind of work: "send" (new questions), "mark" (improvements, translations and reports), "vote" (votes
    /// on improvements, reports and possible duplicates), "tran" (votes on translations), "test" (votes on new questions) and "rate" (comparisons
    /// of two versions).
    /// </summary>
    public Dictionary<string, int> Points { get; set; } = [];

    /// <summary>Points that the player has earned this week, for which he gets gold at its end.</summary>
    public int WeekPoints { get; set; }

    /// <summary>
    /// The player's reputation for his questions and reviews, up to 7 (helpful). At -7 (misuse), he is banned, and it restarts at 0.
    /// </summary>
    public int Fame { get; set; }

    /// <summary>Number of the player's questions, improvements, translations and reports that have been accepted.</summary>
    public int Accepted { get; set; }

    /// <summary>Number of times that the player has been banned from the question library.</summary>
    public int Bans { get; set; }

    /// <summary>
    /// End of the player's latest ban from the question library (Unix time in seconds); 0 if he was never banned, or if the ban is permanent.
    /// <see cref="BanCount"/> tells which.
    /// </summary>
    public long BannedUntil { get; set; }

    /// <summary>Whether the player was banned, and none of his questions, improvements, translations or reports has been accepted since.</summary>
    public bool IsOnTrial { get; set; }

    /// <summary>Results of the player's latest questions and reviews (such as "question accepted"), newest first.</summary>
    public List<Judgement> History { get; set; } = [];

    /// <summary>The day for which the counters of today, such as <see cref="Reviews"/>, are valid (days since 1970).</summary>
    public int Today { get; set; }

    /// <summary>Questions that the player has sent today, with one bit for each topic and kind of question. He can send only one of each.</summary>
    public int Sent { get; set; }

    /// <summary>
    /// Number of questions that the player has improved, voted on or skipped today. Tests of new questions and comparisons of two versions are
    /// counted separately.
    /// </summary>
    public int Reviews { get; set; }

    /// <summary>Number of new questions that the player has tested today: answered in a mini quiz and then judged, or skipped.</summary>
    public int Tests { get; set; }

    /// <summary>Number of comparisons of two versions of a question that the player has made or skipped today.</summary>
    public int Ratings { get; set; }

    /// <summary>Whether the player wants no more new questions to test today.</summary>
    public bool NoMoreTests { get; set; }

    /// <summary>Id of the review in which the player is to improve a question or vote on it; 0 for none.</summary>
    public int Review { get; set; }

    /// <summary>
    /// Ids of the reviews whose questions the player has opened to improve them, but neither sent nor skipped. He can finish them even if another
    /// player takes them over.
    /// </summary>
    public List<int> Opened { get; set; } = [];

    /// <summary>Id of the review in which the player is to test a new question; 0 for none.</summary>
    public int Test { get; set; }

    /// <summary>Id of the review in which the player is to compare two versions of a question; 0 for none.</summary>
    public int Rating { get; set; }

    /// <summary>Ids of questions whose translation by a computer player was given to this player to check. He doesn't get them again.</summary>
    public HashSet<int> Read { get; set; } = [];

    /// <summary>
    /// Kind of the player's latest review (see <see cref="QuestionReview.Kind"/>), except for tests and comparisons. The next one is of another
    /// kind, if possible.
    /// </summary>
    public string LastReview { get; set; } = "";

    /// <summary>Resets today's counters if a new day has begun. "today" is in days since 1970.</summary>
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
    /// Returns the player's bans as a number that clients read: 11 for his first ban, 12 for the second, 13 for a permanent one, 1 if he is on
    /// trial after a ban, 0 for none.
    /// </summary>
    public int BanCount(long now)
    {
        var isBannedForGood = Bans > BanDays.Length;
        if (isBannedForGood || BannedUntil > now) return 10 + Bans;
        return IsOnTrial ? 1 : 0;
    }

    /// <summary>Whether the player is banned from the question library. "now" is a Unix time in seconds.</summary>
    public bool IsBanned(long now) => BanCount(now) > 10;

    /// <summary>Adds the result of the player's work, such as a review, to his points and history.</summary>
    public void AddResult(Judgement judgement)
    {
        Points[judgement.Action] = Points.GetValueOrDefault(judgement.Action) + judgement.Points;
        WeekPoints += judgement.Points;
        History.Insert(0, judgement);
        if (History.Count > HistoryLength) History.RemoveAt(HistoryLength);
    }

    /// <summary>Counts an accepted question, improvement, translation or report. Every fifth one raises the player's reputation.</summary>
    public void CountAccepted()
    {
        IsOnTrial = false;
        Accepted++;
        if (Accepted % AcceptedPerFame == 0) Fame = Math.Min(MaxFame, Fame + 1);
    }

    /// <summary>
    /// Lowers the player's reputation because he has misused the question library, for example to annoy others. If it is then too low, bans him from
    /// the library.
    /// </summary>
    public void PunishMisuse(long now)
    {
        Fame -= FameLostByMisuse;
        if (Fame > MinFame) return;
        Fame = 0;
        BannedUntil = Bans < BanDays.Length ? now + BanDays[Bans] * Day : 0;
        Bans++;
        IsOnTrial = true;
    }
}

/// <summary>Result of a player's work in the question library.</summary>
/// <param name="Action">Kind of work, such as "vote". <see cref="LibraryCard.Points"/> lists all.</param>
/// <param name="Result">Number of the text that clients show, such as 1 for "library_stat_vote_1" (most players judged as he did).</param>
/// <param name="Rating">Colour of the wax seal beside the text: 1 is red, 2 yellow, 3 green; 0 for no seal.</param>
sealed record Judgement(string Action, int Result, int Rating, string Question, int Points);
