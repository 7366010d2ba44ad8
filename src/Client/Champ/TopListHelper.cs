namespace Vexillora.Client.Champ;

/// <summary>
/// Calculates which reward (gems) the player's current rank earns in each ranking, and which reward is the next higher one. There are rankings for
/// the season, and for today in each kind of match.
/// </summary>
public static partial class TopListHelper
{
    /// <summary>
    /// Gems for ranks, as rows of four numbers: last rank that gets them, rubies, sapphires, emeralds. In a season's last week, the "season" tables
    /// replace the "weekly" ones.
    /// </summary>
    public static readonly int[][]
        gem_season_rewards = ToRows(RankingGems.Season), gem_season_rewards_local = ToRows(RankingGems.SeasonLocal),
        gem_weekly_rewards = ToRows(RankingGems.Week), gem_weekly_rewards_local = ToRows(RankingGems.WeekLocal),
        gem_daily_rewards = ToRows(RankingGems.Day), gem_daily_rewards_local = ToRows(RankingGems.DayLocal);

    static int[][] ToRows((int Place, int Emerald, int Sapphire, int Ruby)[] table) =>
        [.. table.Select(row => (int[])[row.Place, row.Ruby, row.Sapphire, row.Emerald])];

    /// <summary>The player's current reward (gems) in one of the rankings, and the next higher one.</summary>
    public sealed class Board
    {
        /// <summary>The player's reward tier, as the last rank in the tier: 10 for ranks 4 to 10, or 0 if he gets no reward.</summary>
        public int ActPos;

        /// <summary>
        /// Kind of the player's current reward: "global" for his rank among all players, "local" for his rank among players of his language.
        /// </summary>
        public string ActPosType = "";

        /// <summary>Minimum points for the player's current reward, or his own points if he gets no reward.</summary>
        public int ActPosPoints;

        /// <summary>The player's current reward, as four numbers: last rank that gets this reward, rubies, sapphires, emeralds.</summary>
        public int[] ActGems = new int[4];

        /// <summary>Rank that the player must reach for the next higher reward: 10 if he is on rank 11 to 50.</summary>
        public int NextPos;

        /// <summary>
        /// Kind of the next higher reward: "global" for a rank among all players, "local" for a rank among players of the player's language.
        /// </summary>
        public string NextPosType = "";

        /// <summary>Total points that the player needs for the next higher reward.</summary>
        public int NextPosPoints;

        /// <summary>The next higher reward, as four numbers: last rank that gets this reward, rubies, sapphires, emeralds.</summary>
        public int[] NextGems = new int[4];
    }

    public static readonly Dictionary<string, Board> boards =
        new() { ["season"] = new(), ["coop"] = new(), ["short"] = new(), ["long"] = new(), ["duel"] = new() };

    /// <summary>The server's last "season_positions" message. It tells how many points a player needs for each reward.</summary>
    public static JsonValue topListJson = JsonValue.Missing;

    /// <summary>
    /// Minimum points for each reward, from the highest to the lowest. Rewards for ranks among all players come first, then those for ranks among
    /// players of the player's language.
    /// </summary>
    public static List<JsonValue> topListData = [];

    /// <summary>Whether the server's reply to the last request has arrived and was evaluated.</summary>
    public static bool ready;

    public static void LoadTopList()
    {
        ready = false;
        ConnectionManager.SendLoadToplist();
    }

    [HandlesMessage("season_positions")]
    public static void OnTopListData(JsonValue message)
    {
        topListJson = message;
        topListData = [.. RankThresholds("xx", "global"), .. RankThresholds(Lang.langId, "local")];
        var scores = Main.myData["scores"];
        foreach (var (name, board) in boards)
        {
            if (name == "season") FillBoard(board, scores["season_points"].Int, "pts", CoopUtil.GetActWeekNum() == 4);
            else FillBoard(board, scores[$"daily_{name}_points"].Int, name, false);
        }
        ready = true;
        Main.BroadcastToAll("OnTopListDataReady");
    }

    /// <summary>Returns the minimum points for each reward, as listed in <see cref="topListJson"/>.</summary>
    /// <param name="language">
    /// List to return: "xx" for the ranking of all players, or the id of a language, such as "hu", for the ranking of its players.
    /// </param>
    /// <param name="type">Value for the field "type" of each returned object: "global" or "local".</param>
    static IEnumerable<JsonValue> RankThresholds(string language, string type)
    {
        foreach (var row in topListJson["languages"][language].Where(row => row.Kind == JsonKind.Object))
        {
            row["type"] = type;
            yield return row;
        }
    }

    /// <summary>Calculates the player's current reward in one ranking, and the next higher one.</summary>
    /// <param name="points">The player's points in this ranking.</param>
    /// <param name="field">Name of the ranking in <see cref="topListData"/>: "pts" for the season, or "coop", "short", "long" or "duel".</param>
    /// <param name="isLastWeek">Whether this is the season's last week, in which the season ranking brings more gems.</param>
    static void FillBoard(Board board, int points, string field, bool isLastWeek)
    {
        var isSeason = field == "pts";
        var worldwide = gem_daily_rewards;
        var ownLanguage = gem_daily_rewards_local;
        if (isSeason)
        {
            worldwide = gem_weekly_rewards;
            ownLanguage = gem_weekly_rewards_local;
        }
        if (isSeason && isLastWeek)
        {
            worldwide = gem_season_rewards;
            ownLanguage = gem_season_rewards_local;
        }

        // A daily rank with 0 points doesn't count as reached.
        var reachedIndex = topListData.FindIndex(row => row[field].Int <= points && (isSeason || row[field].Int > 0));
        if (reachedIndex < 0)
        {
            board.ActPos = 0;
            board.ActPosType = "local";
            board.ActPosPoints = points;
            board.ActGems = new int[4];
            SetNext(topListData.LastOrDefault() ?? JsonValue.Missing);
            board.NextGems = [.. (isSeason ? gem_season_rewards_local : gem_daily_rewards_local)[^1]];
            return;
        }

        var reached = topListData[reachedIndex];
        board.ActPos = reached["pos"].Int;
        board.ActPosType = reached["type"].Text;
        board.ActPosPoints = reached[field].Int;
        SetNext(topListData[Math.Max(0, reachedIndex - 1)]);
        var isLocal = board.ActPosType == "local";
        var table = isLocal ? ownLanguage : worldwide;
        var tableRow = Array.FindIndex(table, row => row[0] == board.ActPos);
        if (tableRow < 0) return;
        board.ActGems = [.. table[tableRow]];
        if (tableRow > 0) board.NextGems = [.. table[tableRow - 1]];
        else if (!isLocal) board.NextGems = board.ActGems;
        // The player has the best reward for a rank within his language, so the next one is the lowest for a rank among all players. Daily rankings
        // promise fewer gems than he would get: those of the lowest reward within his language.
        else board.NextGems = [.. (isSeason ? worldwide : ownLanguage)[^1]];

        /// <summary>Stores the reward that the player can reach next. "row" is its entry in <see cref="topListData"/>.</summary>
        void SetNext(JsonValue row)
        {
            board.NextPos = row["pos"].Int;
            board.NextPosType = row["type"].Text;
            board.NextPosPoints = row[field].Int;
        }
    }
}
