using System.Text.Json.Nodes;
using Vexillora.Server.Matches;
using Vexillora.Server.Rewards;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Ranklists;

/// <summary>The list of those who are on their way to the league: where somebody stands on it, and that he does for the first time.</summary>
sealed class FirstRanklist(Realm realm, Ranking ranking, RewardDesk rewards) : IAtResult, IInMyData
{
    private const string Reached = "FIRST_TIME_RANKLIST";

    /// <summary>People look at it often, and it changes slowly.</summary>
    private const int Fresh = 30;

    private readonly Dictionary<int, (long Until, int Place)> places = [];

    public void Book(Player player, MatchResult result)
    {
        places.Remove(player.Id);
        if (PlaceOf(player) > 0 && player.Heard.Add(Reached)) rewards.Give(player, new Reward(Reached, Info: "tutorial"));
    }

    public void Describe(Player player, JsonObject data) => data["tutorial_ranklist_position"] = PlaceOf(player);

    private int PlaceOf(Player player)
    {
        var now = realm.Calendar.Now;
        if (!places.TryGetValue(player.Id, out var known) || known.Until < now || known.Until > now + Fresh) places[player.Id] = known = (now + Fresh, ranking.PlaceAmongNewcomers(player));
        return known.Place;
    }
}
