using Vexillora.Server.Data;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Ranklists;

/// <summary>How the people stood when a day was over: what the lists of that time are made of, whoever has played on since.</summary>
sealed class DayEnd : Document
{
    /// <summary>The beginners' board, among those of each kind of match.</summary>
    public const string Tutorial = "tutorial";

    public int Day { get; set; }
    public List<Count> People { get; set; } = [];

    /// <summary>What a player had on the last day on which he was here, and in that season.</summary>
    public sealed record Count(int Id, int Day, int Season, int SeasonPoints, Dictionary<string, Score> Kinds);

    /// <summary>Points and mark on one board.</summary>
    public sealed record Score(int Points, int Mark);

    public static Count Of(Player player) => new(player.Id, player.Today.Day, player.Season.Number, player.Season.Points,
        player.Today.Kinds.Keys.Append(Tutorial).ToDictionary(board => board, board => On(player, board)));

    /// <summary>Each kind of match has its own seven best; for beginners those of the season count, whatever their kind.</summary>
    public static Score On(Player player, string board) =>
        board == Tutorial ? new(player.Today.Counted.Sum(match => match.Points), player.Today.Counted.Sum(match => match.Result))
        : player.Today.Kinds.TryGetValue(board, out var kind) ? new(kind.Points, kind.Stars)
        : new(0, 0);
}
