using Vexillora.Server.Players;
using Vexillora.Server.Simulation;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Clans;

/// <summary>
/// Creates the clans of computer players on a new server: six in each language, each with players of similar strength. A third of the
/// computer players stay without a clan, so that they can be invited.
/// </summary>
static class ComputerClans
{
    static readonly int[] Sizes = [12, 8, 5, 4, 3, 3];

    static readonly Dictionary<string, string> Names = new()
    {
        ["xe"] = "Tin Guild", ["us"] = "Tin Company", ["hu"] = "Bádogvitézek", ["ro"] = "Breasla de tablă", ["xs"] = "Orden de Estaño",
        ["es"] = "Gremio de Estaño", ["ar"] = "Banda de Lata", ["bg"] = "Калаена гилдия", ["ru"] = "Оловянный полк", ["cz"] = "Cínová garda",
        ["de"] = "Zinngilde", ["rs"] = "Limena garda", ["si"] = "Kositrni ceh", ["fr"] = "Garde d'étain", ["pl"] = "Cynowa gwardia",
        ["tr"] = "Teneke Birliği", ["br"] = "Guarda de Lata",
    };

    public static IEnumerable<Clan> Create(ComputerPlayers computerPlayers, Calendar calendar)
    {
        var week = calendar.WeekNumber;
        var lastWeek = computerPlayers.CopyAllAsOf(Calendar.EndOf(week - 1) - 1);
        var weekBefore = computerPlayers.CopyAllAsOf(Calendar.EndOf(week - 2) - 1);
        var lastSeason = computerPlayers.CopyAllAsOf(Calendar.EndOf(week / 4 * 4 - 1) - 1);
        foreach (var people in computerPlayers.All.GroupBy(player => player.Language))
        {
            var strongest = people.Where(player => player.Id / Languages.Ids.Length % 3 != 0).OrderByDescending(player => player.Season.Best).ToList();
            for (var number = 1; number <= Sizes.Length && strongest.Count > 0; number++)
            {
                var members = strongest.Take(Sizes[number - 1]).ToArray();
                strongest.RemoveRange(0, members.Length);
                yield return Create(number, members);
            }
        }

        Clan Create(int number, Player[] members)
        {
            var leader = members[0];
            var clan = new Clan
            {
                Name = $"{Names[Languages.Ids[leader.Language]]} №{number}",
                Intro = Sentences.In(leader, "clan"),
                Shield = Shield(leader.Language * Sizes.Length + number),
                Language = leader.Language,
                Founded = members.Min(player => player.Registered),
                JoinMode = (JoinMode)(number % 3),
                JoinLevel = number % 3 == 0 ? 0 : Math.Max(1, members.Min(player => player.Soldier) - 1),
                Week = week,
            };
            foreach (var (place, player) in members.Index())
            {
                var index = player.Id - ComputerPlayers.First;
                var (matches, matchesBefore) = (ClanRegistry.MatchesOf(lastWeek[index]), ClanRegistry.MatchesOf(weekBefore[index]));
                var member = new Member
                {
                    Id = player.Id, Joined = player.Registered, Matches = matches, GoldBefore = (matches - matchesBefore) * ClanRegistry.GoldForMatch,
                    Rank = place switch { 0 => Rank.Leader, 1 => Rank.Deputy, < 4 => Rank.Officer, _ => Rank.Soldier },
                };
                member.UpdateSeason(lastSeason[index].Season);
                clan.Members.Add(member);
                clan.GoldTotal += (long)matches * ClanRegistry.GoldForMatch;
                clan.GoldBefore += member.GoldBefore;
            }
            (clan.Treasury, clan.GoldBest) = (clan.GoldBefore, clan.GoldBefore);
            clan.PointsBest = clan.PointsBefore = clan.Points(calendar.SeasonNumber - 1);
            return clan;
        }
    }

    /// <summary>Creates a simple shield (coat of arms), such as any new clan can have. "number" chooses its colours, pattern and emblem.</summary>
    public static long Shield(int number)
    {
        var color = 1 + number / 4 % 2; // the other colour is the second one
        return long.Parse($"{color:00}{3 - color:00}{number / 2 % 2:00}{1 + number * 7 % 23:000}0100");
    }
}
