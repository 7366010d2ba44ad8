using Vexillora.Server.Matches;
using Vexillora.Server.Season;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Rewards;

/// <summary>
/// Asks every player once for a rating of the game. This happens after his first week, when he has won a match and at least five stars on
/// that day.
/// </summary>
sealed class RatingRequest(Realm realm, RewardQueue rewards) : IMatchResultHandler, IMyDataSentHandler, ILogoutHandler
{
    /// <summary>Name of the client's screen that asks the player to rate the game.</summary>
    const string Question = "RATING";

    /// <summary>
    /// Length of a week in seconds, stars for a won match, and stars that a player must win on one day before he is asked for a rating.
    /// </summary>
    const int Week = 7 * 24 * 60 * 60, StarsForVictory = 2, MinStars = 5;

    /// <summary>Ids of players who will be asked to rate the game as soon as they have taken their rewards.</summary>
    readonly HashSet<int> readyToRate = [];

    public void OnMatchResult(Player player, MatchResult result)
    {
        var isGood = GameTypes.IsRanked(result.GameType) && result.DailyScore >= StarsForVictory && player.Today.Stars >= MinStars;
        if (isGood && realm.Calendar.Now - player.Registered >= Week && !player.Heard.Contains(Question)) readyToRate.Add(player.Id);
        else readyToRate.Remove(player.Id);
    }

    /// <summary>Asks the player to rate the game if his last match went well and he has no more rewards to take.</summary>
    public void OnMyDataSent(Player player)
    {
        // If the match has also brought a new level, the player isn't asked for a rating now, but after a later match.
        if (player.Rewards.Exists(reward => reward.Kind == Promotions.Kind)) readyToRate.Remove(player.Id);
        if (player.Rewards.Count > 0 || !readyToRate.Remove(player.Id)) return;
        player.Heard.Add(Question);
        realm.Players.Save(player);
        rewards.Give(player, new Reward(Question));
    }

    public void OnLogout(Player player) => readyToRate.Remove(player.Id);
}
