using System.Text.Json.Nodes;
using Vexillora.Server.Matches;
using Vexillora.Server.Quests;
using Vexillora.Server.Rewards;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Economy;

/// <summary>Rewards players for watching advertising videos, and plans advertising breaks after matches.</summary>
sealed class Videos(Realm realm, RewardQueue rewards, OptionalQuests optionalQuests) : IMyDataContributor, ILoginHandler, ILogoutHandler, IMatchResultHandler, IMatchObserver
{
    /// <summary>Length of an advertising video, and how long a player can be offline without having to start it again.</summary>
    static readonly TimeSpan Length = TimeSpan.FromSeconds(15), ShortAbsence = TimeSpan.FromMinutes(1);

    /// <summary>Number of matches after which an advertising break follows.</summary>
    const int MatchesPerBreak = 3;

    /// <summary>Lowest level (see Player.Level) at which players get advertising breaks.</summary>
    const int MinLevel = 4;

    /// <summary>Rewards for the first to fifth advertising video of a day. <see cref="Goods"/> explains kinds such as "half".</summary>
    static readonly string[] Gifts = ["gold:500", "half:1", "gold:1000", "aver:1", "emerald:2"];

    /// <summary>
    /// Returns how many videos can bring a player a reward today: one, and one more for each ranked match that he has played today, up to five.
    /// </summary>
    static int CountAvailable(Player player) => Math.Min(Gifts.Length, 1 + player.Today.Kinds.Values.Sum(day => day.Matches));

    /// <summary>
    /// By player id: when he last logged in, finished a match or got a video's reward (Since), and when he last logged out (Left). The next reward is
    /// possible 15 seconds after Since.
    /// </summary>
    readonly Dictionary<int, (long Since, long Left)> videoStarts = [];

    /// <summary>Restarts the player's waiting time for the next video's reward, unless he was offline only briefly.</summary>
    public void OnLogin(Call call)
    {
        // After a short disconnection, he may still be watching the same video.
        if (!videoStarts.TryGetValue(call.Player.Id, out var last) || realm.Time.GetElapsedTime(last.Left) > ShortAbsence) SetVideoStart(call.Player);
    }

    /// <summary>Stores when the player logged out, so that a short absence doesn't restart his waiting time for the next video's reward.</summary>
    public void OnLogout(Player player) => videoStarts[player.Id] = (videoStarts.GetValueOrDefault(player.Id).Since, realm.Time.GetTimestamp());

    /// <summary>Restarts the 15 seconds that must pass before the player can get a reward for an advertising video.</summary>
    void SetVideoStart(Player player) => videoStarts[player.Id] = (realm.Time.GetTimestamp(), 0);

    /// <summary>Switches on advertising videos for the player. They bring him rewards, but also advertising breaks after some matches.</summary>
    [Command("enable_adsystem")]
    public static string SwitchOn(Call call)
    {
        call.Player.WatchesVideos = true;
        call.SaveAndSend(call.Player);
        return "";
    }

    [Command("videoad")]
    public string Reward(Call call)
    {
        var player = call.Player;
        if (player.Today.Videos >= CountAvailable(player) || realm.Time.GetElapsedTime(videoStarts.GetValueOrDefault(player.Id).Since) < Length) return "no_video";
        SetVideoStart(player);
        var gift = Gifts[player.Today.Videos++];
        player.CountDeed("video");
        optionalQuests.Count(player, OptionalQuestKind.Videos);
        rewards.Give(player, new Reward("VIDEOAD", gift));
        call.SaveAndSend(player);
        return "";
    }

    /// <summary>Restarts the waiting time for the next video's reward, and plans an advertising break after every third match.</summary>
    public void OnMatchResult(Player player, MatchResult result)
    {
        SetVideoStart(player);
        player.Results++;
        player.IsBreakDue = player.Results % MatchesPerBreak == 0 && player.WatchesVideos && player.Level >= MinLevel;
    }

    /// <summary>Cancels the advertising break that was planned after the player's previous match.</summary>
    public void OnMatchStart(Player player) => player.IsBreakDue = false;

    public void OnMatchLeft(Player player) { }

    public void AddToMyData(Player player, JsonObject data)
    {
        var market = data["market"]!;
        market["rewarded_daily"] = Gifts.Length;
        market["rewarded_available"] = CountAvailable(player);
        market["rewarded_used"] = player.Today.Videos;
        market["adsystem_enabled"] = player.WatchesVideos;
        market["interstitial_enabled"] = player.IsBreakDue && player.VipUntil <= realm.Calendar.Now;
    }
}
