using Vexillora.Server.Data;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Ranklists;

/// <summary>How the people stood when a day was over: what the lists of that time are made of, whoever has played on since.</summary>
sealed class DayEnd : Document
{
    public int Day { get; set; }
    public List<Count> People { get; set; } = [];

    /// <summary>What a player had on the last day on which he was here, and in that season.</summary>
    public sealed record Count(int Id, int Day, int Season, int SeasonPoints, Dictionary<string, Score> Kinds);

    /// <summary>Points and mark in one kind of match.</summary>
    public sealed record Score(int Points, int Mark);

    public static Count Of(Player player) => new(player.Id, player.Today.Day, player.Season.Number, player.Season.Points,
        player.Today.Kinds.ToDictionary(kind => kind.Key, kind => new Score(kind.Value.Points, kind.Value.Stars)));
}
