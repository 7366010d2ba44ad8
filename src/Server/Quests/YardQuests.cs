using Vexillora.Server.Players;

namespace Vexillora.Server.Quests;

/// <summary>Determines which objects other players see in a player's castle yard: one for each of the seven series of quests.</summary>
static class YardQuests
{
    /// <summary>Id of the first series of successive quests (such as collecting 100, 200 and 500 stars), and number of series.</summary>
    const int FirstSeries = 11, SeriesCount = 7;

    /// <summary>
    /// Returns the id of the player's current quest in each series of successive quests (such as collecting 100, 200 and 500 stars); 0 for a finished
    /// series.
    /// </summary>
    public static IEnumerable<int> Of(Player player) => Enumerable.Range(FirstSeries, SeriesCount)
        .Select(series => Quest.All.FirstOrDefault(quest => quest.IsSeries && quest.Series == series && !player.QuestsDone.Contains(quest.Id))?.Id ?? 0);
}
