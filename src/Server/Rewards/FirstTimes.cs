using System.Text.Json.Nodes;
using Vexillora.Server.Matches;
using Vexillora.Server.Season;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Rewards;

/// <summary>
/// Explains things to players when they happen for the first time: a place in a ranking list, seven stars in a day, seven matches in a day, and
/// an eighth match, which doesn't count.
/// </summary>
sealed class FirstTimes(RewardQueue rewards) : IMatchResultHandler
{
    /// <summary>Number of stars that a player must win in ranked matches on one day to get a gift. He gets it only once.</summary>
    const int Stars = 7;

    /// <summary>Explains what the match has brought the player for the first time, such as a place in a ranking list.</summary>
    public void OnMatchResult(Player player, MatchResult result)
    {
        var today = player.Today;
        // Beginners have a ranking list of their own as soon as they have points. After the very first match, quests are explained instead.
        var isListed = player.Soldier < SoldierLevels.FirstOfLeague && player.Quests.Row > 0 && today.Kinds.Values.Any(day => day.Points > 0);
        if (isListed && player.Heard.Add("FIRST_TIME_RANKLIST")) rewards.Give(player, new Reward("FIRST_TIME_RANKLIST", Info: "tutorial"));
        if (today.Stars >= Stars) Explain(player, "DAILY_SEVEN_STARS", "get7stars");
        if (today.Counted.Count == SeasonResults.CountedADay) Explain(player, "DAILY_SEVEN_GAMES", "tacticalboost");
        if (today.CameTooLate) Explain(player, "DAILY_SEVEN_COMPLETE", "surprise");
    }

    /// <summary>Explains something to a player, only once, and then gives him a gift.</summary>
    /// <param name="kind">Name of the client's screen with the explanation, such as "DAILY_SEVEN_STARS".</param>
    /// <param name="icon">Name of the gift's image, such as "get7stars".</param>
    void Explain(Player player, string kind, string icon)
    {
        if (!player.Heard.Add(kind)) return;
        rewards.Give(player, new Reward(kind, Info: "tutorial"));
        // The advisor's screen with the explanation can't show what the player wins, so the gift is a second reward.
        var texts = new JsonObject { ["title"] = "daily_seven_gift", ["description"] = "daily_seven_gift_info", ["icon"] = icon };
        rewards.Give(player, new Reward("QUEST", "save1:1", Info: "custom", Data: texts.ToJsonString(), Icon: icon));
    }
}
