using Vexillora.Server.Matches;
using Vexillora.Server.Quests;
using Vexillora.Server.Rewards;
using Vexillora.Server.Simulation;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Clans;

/// <summary>Adds gold to clans for their members' ranked matches, and gives the members gems at the end of a week or season.</summary>
sealed class ClanWeeks : IMatchResultHandler, IPeriodEndHandler, IDisposable
{
    const int MaxWeeksBack = 52, WeeksOfSeason = 4;

    readonly Realm realm;
    readonly ClanRegistry registry;
    readonly ComputerPlayers computerPlayers;
    readonly RewardQueue rewards;
    readonly OptionalQuests quests;
    readonly Alarm alarm;

    public ClanWeeks(Realm realm, ClanRegistry registry, ComputerPlayers computerPlayers, RewardQueue rewards, OptionalQuests quests)
    {
        this.realm = realm;
        this.registry = registry;
        this.computerPlayers = computerPlayers;
        this.rewards = rewards;
        this.quests = quests;
        alarm = new Alarm(realm, OnWeekEnd);
        OnWeekEnd();
    }

    public void OnMatchResult(Player player, MatchResult result)
    {
        if (!GameTypes.IsRanked(result.GameType) || result.EarlyLeave) return;
        if (registry.ClanOf(player) is not { } clan || clan.Find(player.Id) is not { } member) return;
        clan.Earn(member, ClanRegistry.GoldForMatch);
        player.CountDeed("clangold", ClanRegistry.GoldForMatch);
        quests.Count(player, OptionalQuestKind.ClanGold, ClanRegistry.GoldForMatch);
        registry.SaveOnly(clan);
    }

    /// <summary>Rewards clan members for last week, unless that has already been done.</summary>
    public void OnPeriodEnd(Player player, Period period) => EndPastWeeks();

    /// <summary>Rewards clan members for last week, and sends those who are online the new data of their clan.</summary>
    void OnWeekEnd()
    {
        EndPastWeeks();
        registry.SendChanges();
        alarm.Set(realm.Calendar.WeekEnd);
    }

    /// <summary>Rewards clan members for last week, and for earlier weeks that ended while the server wasn't running.</summary>
    void EndPastWeeks()
    {
        var now = realm.Calendar.WeekNumber;
        // If the system's clock was wrong, a clan can be in a later week. One week more is normal after a small correction at the week's end.
        foreach (var clan in registry.All) clan.Week = Math.Clamp(clan.Week, now - MaxWeeksBack, now + 1);
        while (registry.All.Count > 0)
        {
            var week = registry.All.Min(clan => clan.Week);
            if (week >= now) break;
            var playersThen = computerPlayers.CopyAllAsOf(Players.Calendar.EndOf(week) - 1);
            foreach (var clan in registry.All) registry.UpdateComputerPlayers(clan, id => playersThen[id - ComputerPlayers.First]);
            End([.. registry.All.Where(clan => clan.Week == week)]);
        }
    }

    /// <summary>
    /// Ends a week for the given clans. Their members get gems for the gold that their clan has earned, and at the end of a season also for its
    /// season points.
    /// </summary>
    public void End(IReadOnlyList<Clan> clans)
    {
        var places = registry.All.OrderByDescending(clan => clan.Gold).ToList();
        foreach (var clan in clans)
        {
            var place = clan.Gold == 0 ? 0 : places.IndexOf(clan) + 1;
            Give(clan, ForPlace(place) ?? ForStars(ClanRules.StarsOf(clan.Gold)), member => member.Gold > 0);
        }
        var isEndOfSeason = clans.Count > 0 && clans[0].Week % WeeksOfSeason == WeeksOfSeason - 1;
        if (isEndOfSeason)
        {
            var season = clans[0].Week / WeeksOfSeason + 1;
            places = [.. registry.All.OrderByDescending(clan => clan.Points(season))];
            foreach (var clan in clans)
            {
                clan.PointsBefore = clan.Points(season);
                Give(clan, clan.PointsBefore == 0 ? null : ForPlace(places.IndexOf(clan) + 1), member => member.PointsIn(season) > 0);
            }
        }
        foreach (var clan in clans)
        {
            foreach (var member in clan.Members) (member.GoldBefore, member.Gold) = (member.Gold, 0);
            clan.GoldBefore = clan.Gold;
            clan.Gold = 0;
            clan.Week++;
            registry.SaveAndSendLater(clan);
        }
    }

    static Reward? ForPlace(int place)
    {
        if (place <= 0 || place > ClanRules.Places[^1].Place) return null;
        var (_, emerald, sapphire, ruby) = Array.Find(ClanRules.Places, row => place <= row.Place);
        return new Reward("CLANRANKLIST", Gems(emerald, sapphire, ruby), Info: place.ToString());
    }

    static Reward? ForStars(int stars)
    {
        if (stars == 0) return null;
        var (_, emerald, sapphire, ruby) = ClanRules.Stars[stars];
        return new Reward("CLANSTARS", Gems(emerald, sapphire, ruby), Info: stars.ToString());
    }

    static string Gems(int emerald, int sapphire, int ruby) => $"emerald:{emerald},sapphire:{sapphire},ruby:{ruby}";

    /// <summary>Gives a reward to the clan's members for whom "deserves" returns true, except computer players.</summary>
    void Give(Clan clan, Reward? reward, Predicate<Member> deserves)
    {
        if (reward is null) return;
        foreach (var member in clan.Members.FindAll(deserves).Where(member => !ComputerPlayers.Is(member.Id)))
            if (realm.Players.Find(member.Id) is { } player) rewards.Give(player, reward);
    }

    public void Dispose() => alarm.Dispose();
}
