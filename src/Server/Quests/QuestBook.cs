using System.Text.Json.Nodes;
using Vexillora.Server.Net;
using Vexillora.Server.Rewards;
using Vexillora.Server.Season;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Quests;

/// <summary>Finds out which quests a player has and how far he is, and rewards what is done.</summary>
sealed class QuestBook(Realm realm, RewardDesk rewards) : IAfterMyData, IAtLeaving
{
    private const int Active = 1;
    private const int Ready = 2;

    /// <summary>The soldier's level from which on a player has the second and third row of first steps, and the league's.</summary>
    private const int Silver = 4, Gold = 7, League = 10, Legend = 14;

    /// <summary>What each player who is here has seen last.</summary>
    private readonly Dictionary<int, Message> shown = [];

    /// <summary>Rewards what is done and shows what has changed. Follows every new picture that a player gets of himself.</summary>
    public void Follow(Player player)
    {
        foreach (var quest in Of(player).Where(quest => !player.QuestsDone.Contains(quest.Id) && Progress(player, quest) >= quest.Target).ToArray())
        {
            player.QuestsDone.Add(quest.Id);
            rewards.Give(player, new Reward("QUEST", quest.Reward, Info: quest.Name, Data: new JsonObject { ["target"] = quest.Target }.ToJsonString()));
        }
        var now = Show(player);
        if (shown.TryGetValue(player.Id, out var last) && last.Text.Span.SequenceEqual(now.Text.Span)) return;
        shown[player.Id] = now;
        realm.Tell(player, now);
    }

    public void Leave(Player player) => shown.Remove(player.Id);

    private static IEnumerable<Quest> Of(Player player)
    {
        var row = player.Soldier switch { < Silver => 1, < Gold => 2, < League => 3, < Legend => 4, _ => 0 };
        var steps = Quest.All.Where(quest => !quest.IsSeries && quest.Series == row);
        var series = Quest.All.Where(quest => quest.IsSeries && !player.QuestsDone.Contains(quest.Id)).DistinctBy(quest => quest.Series);
        return steps.Concat(series);
    }

    private static int Progress(Player player, Quest quest) => quest.Deed switch
    {
        "level" => player.Soldier,
        "friends" => player.Friends.Count,
        "clan" => player.Clan == 0 ? 0 : 1,
        "registered" => player.HasChosenName ? 1 : 0,
        "bestday" => player.BestDay,
        "match" => player.Matches.Values.Sum(),
        "friendly" => player.Matches.Where(count => count.Key.StartsWith("friendly")).Sum(count => count.Value),
        "kinds" => player.Deeds.Keys.Count(deed => deed.StartsWith(SeasonBook.Kind)),
        ['p', 'l', 'a', 'c', 'e', .. var place] => player.BestPlace > 0 && player.BestPlace <= int.Parse(place) ? 1 : 0,
        var deed => player.Deeds.GetValueOrDefault(deed),
    };

    private static Message Show(Player player) => new(new JsonObject
    {
        ["type"] = "quests",
        ["items"] = new JsonArray([.. Of(player).Select(quest => new JsonObject
        {
            ["id"] = quest.Id,
            ["group"] = 0,
            ["name"] = quest.Name,
            ["bits"] = false,
            ["target"] = quest.Target,
            ["value"] = Math.Min(quest.Target, Progress(player, quest)),
            ["state"] = player.QuestsDone.Contains(quest.Id) ? Ready : Active,
            ["reward"] = quest.Reward,
            ["level"] = 0,
            ["lockedGraph"] = false,
            ["icon"] = "",
            ["title"] = "",
            ["description"] = "",
            ["levels"] = new JsonArray(),
        })]),
    });
}
