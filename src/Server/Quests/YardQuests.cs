using Vexillora.Server.Players;

namespace Vexillora.Server.Quests;

/// <summary>What others see in a player's castle yard: one thing for each of the seven great series of quests.</summary>
static class YardQuests
{
    const int First = 11, Spots = 7;

    /// <summary>The quest at which he is in each series; 0 where there is none (any more).</summary>
    public static IEnumerable<int> Of(Player player) => Enumerable.Range(First, Spots)
        .Select(series => Quest.All.FirstOrDefault(quest => quest.IsSeries && quest.Series == series && !player.QuestsDone.Contains(quest.Id))?.Id ?? 0);
}
