using Vexillora.Server.Data;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Ranklists;

/// <summary>Results of all players, except computer players, at the end of a day. Ranking lists of past days are made from them.</summary>
sealed class DayEnd : Document
{
    /// <summary>Name of the beginners' ranking list. The other daily lists are named after kinds of matches.</summary>
    public const string Tutorial = "tutorial";

    /// <summary>Day to which the results belong, in days since 1970.</summary>
    public int Day { get; set; }

    /// <summary>Daily points, stars and season points of each player, except computer players.</summary>
    public List<Count> People { get; set; } = [];

    /// <summary>A player's results on the last day on which he was online.</summary>
    /// <param name="Season">Number of the season to which that day belongs.</param>
    /// <param name="SeasonPoints">The player's season points at the end of that day.</param>
    /// <param name="Kinds">By name of a daily ranking list, such as "duel": the player's result in it.</param>
    public sealed record Count(int Id, int Day, int Season, int SeasonPoints, Dictionary<string, Score> Kinds);

    /// <summary>A player's points in one ranking list, and his mark: the sum of his stars, minus skulls for bad results.</summary>
    public sealed record Score(int Points, int Mark);

    /// <summary>Returns a player's results in the form in which they are stored at the end of a day.</summary>
    public static Count Of(Player player) => new(player.Id, player.Today.Day, player.Season.Number, player.Season.Points,
        player.Today.Kinds.Keys.Append(Tutorial).ToDictionary(board => board, board => ScoreOf(player, board)));

    /// <summary>Returns a player's daily points and stars in a ranking list.</summary>
    /// <param name="board">"tutorial" for the beginners' list, or a kind of match: "short", "long", "coop" or "duel".</param>
    public static Score ScoreOf(Player player, string board)
    {
        var today = player.Today;
        if (board == Tutorial) return new(today.Counted.Sum(match => match.Points), today.Counted.Sum(match => match.Result));
        return today.Kinds.TryGetValue(board, out var kind) ? new(kind.Points, kind.Stars) : new(0, 0);
    }
}
