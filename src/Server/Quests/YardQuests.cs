using Vexillora.Server.Players;

namespace Vexillora.Server.Quests;

/// <summary>Determines which objects other players see in a player's castle yard: one for each of the seven series of quests.</summary>
static class YardQuests
{
    /// <summary>Id of the first series of quests, and how many series there are.</summary>
    const int FirstSeries = 11, SeriesCount = 7;

    /// <summary>Returns the id of the player's current quest of each series; 0 if the series is finished.</summary>
    public static IEnumerable<int> Of(Player player) => Enumerable.Range(FirstSeries, SeriesCount)
        .Select(series => Quest.All.FirstOrDefault(quest => quest.IsSeries && quest.Series == series && !player.QuestsDone.Contains(quest.Id))?.Id ?? 0);
}
