using Vexillora.Server.Players;

namespace Vexillora.Server.Quests;

/// <summary>The objects in a player's castle yard that other players see: one for each of the seven series of quests.</summary>
static class YardQuests
{
    const int First = 11, Spots = 7;

    /// <summary>Gets the id of the current quest of each series; 0 if the series is finished.</summary>
    public static IEnumerable<int> Of(Player player) => Enumerable.Range(First, Spots)
        .Select(series => Quest.All.FirstOrDefault(quest => quest.IsSeries && quest.Series == series && !player.QuestsDone.Contains(quest.Id))?.Id ?? 0);
}
