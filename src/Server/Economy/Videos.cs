using System.Text.Json.Nodes;
using Vexillora.Server.Matches;
using Vexillora.Server.Quests;
using Vexillora.Server.Rewards;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Economy;

/// <summary>Videos that earn a gift, and breaks after matches, for players who have switched them on.</summary>
sealed class Videos(Realm realm, RewardDesk rewards, OwnQuests own) : IInMyData, IAtLogin, IAtLeaving, IAtResult, IAroundMatch
{
    static readonly TimeSpan Length = TimeSpan.FromSeconds(15), ShortAbsence = TimeSpan.FromMinutes(1);

    /// <summary>A break comes with every third result, and not for beginners.</summary>
    const int ResultsToBreak = 3, FirstSoldier = 4;

    /// <summary>What the videos of a day pay, one after the other.</summary>
    static readonly string[] Gifts = ["gold:500", "half:1", "gold:1000", "aver:1", "emerald:2"];

    /// <summary>The first is open at once, and each ranked match opens one more.</summary>
    static int OpenTo(Player player) => Math.Min(Gifts.Length, 1 + player.Today.Kinds.Values.Sum(day => day.Matches));

    /// <summary>Since when each player could have begun his next video, and when he left.</summary>
    readonly Dictionary<int, (long Since, long Left)> free = [];

    /// <summary>Who was cut off while he watched comes back and has seen it to its end.</summary>
    public void Greet(Call call)
    {
        if (!free.TryGetValue(call.Player.Id, out var last) || realm.Time.GetElapsedTime(last.Left) > ShortAbsence) Begin(call.Player);
    }

    public void Leave(Player player) => free[player.Id] = (free.GetValueOrDefault(player.Id).Since, realm.Time.GetTimestamp());

    void Begin(Player player) => free[player.Id] = (realm.Time.GetTimestamp(), 0);

    [Command("enable_adsystem")]
    public static string SwitchOn(Call call)
    {
        call.Player.WatchesVideos = true;
        call.Changed(call.Player);
        return "";
    }

    [Command("videoad")]
    public string Reward(Call call)
    {
        var player = call.Player;
        if (player.Today.Videos >= OpenTo(player) || realm.Time.GetElapsedTime(free.GetValueOrDefault(player.Id).Since) < Length) return "no_video";
        Begin(player);
        var gift = Gifts[player.Today.Videos++];
        player.Did("video");
        own.Count(player, QuestFamily.Videos);
        rewards.Give(player, new Reward("VIDEOAD", gift));
        call.Changed(player);
        return "";
    }

    public void Book(Player player, MatchResult result)
    {
        Begin(player);
        player.IsBreakDue = ++player.Results % ResultsToBreak == 0 && player.WatchesVideos && player.Level >= FirstSoldier;
    }

    public void Sit(Player player) => player.IsBreakDue = false;

    public void Return(Player player) { }

    public void Describe(Player player, JsonObject data)
    {
        var market = data["market"]!;
        market["rewarded_daily"] = Gifts.Length;
        market["rewarded_available"] = OpenTo(player);
        market["rewarded_used"] = player.Today.Videos;
        market["adsystem_enabled"] = player.WatchesVideos;
        market["interstitial_enabled"] = player.IsBreakDue && player.VipUntil <= realm.Calendar.Now;
    }
}
