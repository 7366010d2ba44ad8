using System.Text.Json.Nodes;
using Vexillora.Server.Clans;
using Vexillora.Server.Company;
using Vexillora.Server.Matches;
using Vexillora.Server.Net;
using Vexillora.Server.Players;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Ranklists;

/// <summary>Who is the best, by season, day and kind of match, in one language or everywhere.</summary>
sealed class Ranking(Realm realm, Residents residents, ClanLists clans) : IAtResult
{
    private const int Everywhere = 99;
    private const int Longest = 1000;
    private const int FirstInLeague = 10;
    private const int Day = 24 * 60 * 60;

    /// <summary>The places that bring gems: everywhere and in one's own language.</summary>
    private static readonly int[] GlobalPlaces = [1, 2, 3, 10, 50, 100, 200, 300, 400, 500, 600, 700, 800, 900, 1000];
    private static readonly int[] LocalPlaces = [200, 400, 600, 800, 1000];

    private sealed record Row(int Id, string Name, int Language, int Soldier, long VipUntil, int Points, int Stars);

    [Command("ranklist")]
    public string Show(Call call)
    {
        var (list, language) = (call.Ask.Text("ranklist"), call.Ask.Number("langid"));
        if (language != Everywhere && !Languages.Exists(language)) return "invalid_langid";
        if (clans.Ranklist(list, language) is { } ranked)
        {
            call.List(call.Player, new Message(new JsonObject { ["type"] = "ranklist", ["name"] = list, ["langid"] = language, ["close"] = 0, ["ranklist"] = ranked }, everybodys: true));
            return "";
        }
        if (RowsOf(list, language) is not { } rows) return "invalid_ranklist";
        var message = new JsonObject
        {
            ["type"] = "ranklist",
            ["name"] = list,
            ["langid"] = language,
            ["close"] = list.Contains("_prev") || list.StartsWith("rl_alltime") ? 0 : list is "rl_season" ? SeasonEnd : (realm.Calendar.Today + 1L) * Day,
            ["ranklist"] = new JsonArray([.. rows.Select(row => new JsonObject
            {
                ["id"] = row.Id,
                ["name"] = row.Name,
                ["vip_expire"] = row.VipUntil,
                ["avgpts"] = row.Points,
                ["score"] = list.Contains("season") || list.Contains("alltime") ? row.Points : row.Stars,
                ["langid"] = row.Language,
                ["shield"] = "",
                ["soldier"] = row.Soldier,
            })]),
        };
        if (list == "rl_tutorial") foreach (var (place, prize) in TutorialPrizes.Index()) message["desc" + (place + 1)] = prize;
        call.List(call.Player, new Message(message, everybodys: true));
        return "";
    }

    private static readonly string[] TutorialPrizes = ["gold:5000", "gold:3000", "gold:2000", "gold:1000"];

    private long SeasonEnd => realm.Calendar.WeekEnd + (4 - realm.Calendar.WeekOfSeason) * 7L * Day;

    private List<Row>? RowsOf(string list, int language)
    {
        var today = realm.Calendar.Today;
        var rows = list switch
        {
            "rl_season" => Rows(player => player.Season.Points),
            "rl_alltime" or "rl_alltime2" => Rows(player => player.Season.Best),
            "rl_short" or "rl_long" or "rl_coop" or "rl_duel" => Rows(player => player.Today.Day == today ? PointsOf(player, list[3..]) : 0),
            "rl_short_prev" or "rl_long_prev" or "rl_coop_prev" or "rl_duel_prev" => RowsAt(today * (long)Day, player => PointsOf(player, list[3..^5])),
            "rl_tutorial" => Rows(player => player.Soldier < FirstInLeague ? player.Season.Points : 0),
            "rl_season_prev" => RowsAt(SeasonEnd - 28L * Day, player => player.Season.Points),
            "rl_season_prevweek" => RowsAt(realm.Calendar.WeekEnd - 7L * Day, player => player.Season.Points),
            _ => null,
        };
        return rows?.Where(row => row.Points > 0 && (language == Everywhere || row.Language == language)).OrderByDescending(row => row.Points).Take(Longest).ToList();
    }

    private static int PointsOf(Player player, string kind) => player.Today.Kinds.GetValueOrDefault(kind)?.Points ?? 0;

    private IEnumerable<Row> Rows(Func<Player, int> points) =>
        Rows(realm.Players.All("id > $last AND data ->> '$.Season.Best' > 0", ("$last", residents.All[^1].Id)).Concat(residents.All), points);

    /// <summary>A list as it stood when a day, week or season ended.</summary>
    private IEnumerable<Row> RowsAt(long end, Func<Player, int> points) => Rows(residents.At(end - 1), points);

    private static IEnumerable<Row> Rows(IEnumerable<Player> players, Func<Player, int> points) =>
        players.Select(player => new Row(player.Id, player.Name, player.Language, player.Soldier, player.VipUntil, points(player), player.Today.Stars));

    /// <summary>Remembers a player's best place on any list of a day.</summary>
    public void Book(Player player, MatchResult result)
    {
        foreach (var (kind, day) in player.Today.Kinds)
        {
            var place = 1 + RowsOf("rl_" + kind, Everywhere)!.Count(row => row.Id != player.Id && row.Points > day.Points);
            if (day.Points > 0 && (player.BestPlace == 0 || place < player.BestPlace)) player.BestPlace = place;
        }
    }

    /// <summary>What it takes to reach the places that bring gems.</summary>
    [Command("season_positions")]
    public string ShowPositions(Call call)
    {
        var languages = new JsonObject { ["xx"] = Thresholds(Everywhere, GlobalPlaces) };
        languages[Languages.Ids[call.Player.Language]] = Thresholds(call.Player.Language, LocalPlaces);
        call.List(call.Player, new Message(new JsonObject { ["type"] = "season_positions", ["languages"] = languages }));
        return "";
    }

    private JsonArray Thresholds(int language, int[] places)
    {
        var season = RowsOf("rl_season", language)!;
        var days = ((string[])["coop", "short", "long", "duel"]).ToDictionary(kind => kind, kind => RowsOf("rl_" + kind, language)!);
        return new JsonArray([.. places.Select(place =>
        {
            var row = new JsonObject { ["pos"] = place, ["pts"] = PointsAt(season, place) };
            foreach (var (kind, rows) in days) row[kind] = PointsAt(rows, place);
            return row;
        })]);
    }

    /// <summary>A place that nobody holds is open to whoever has any points.</summary>
    private static int PointsAt(List<Row> rows, int place) => place <= rows.Count ? rows[place - 1].Points : 1;
}
