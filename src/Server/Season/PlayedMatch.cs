using System.Text.Json.Nodes;
using Vexillora.Server.Matches;
using Vexillora.Server.Net;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Season;

/// <summary>A match in a player's history.</summary>
/// <param name="Table">Final standings of all players.</param>
/// <param name="GameType">Number of the match's type (see <see cref="GameTypes"/>).</param>
sealed record PlayedMatch(long Time, string Map, int GameType, IReadOnlyList<Standing> Table)
{
    const int MaxHistory = 30;

    /// <summary>Game type of short practice matches. The history also shows it for a newcomer's first match.</summary>
    const int ShortPractice = 33;

    public static void AddToHistory(Player player, MatchResult result)
    {
        player.History.Insert(0, new PlayedMatch(result.Began.ToUnixTimeSeconds(), result.Map, result.GameType, result.Table));
        if (player.History.Count > MaxHistory) player.History.RemoveAt(MaxHistory);
    }

    /// <summary>Sends the player the list of his latest matches.</summary>
    [Command("mygames")]
    public static string ShowAll(Call call)
    {
        var games = new JsonArray([.. call.Player.History.Select(match => match.ToJson())]);
        call.SendAfterReply(call.Player, new Message(new JsonObject { ["type"] = "mygames", ["games"] = games }));
        return "";
    }

    JsonObject ToJson()
    {
        var match = new JsonObject { ["start_time"] = Time, ["mapid"] = Map, ["gametype"] = GameType == GameTypes.Onboarding ? ShortPractice : GameType };
        foreach (var (seat, standing) in Table.Index())
        {
            match[$"p{seat + 1}"] = new JsonObject
            {
                ["userid"] = standing.UserId,
                ["name"] = standing.Name,
                ["soldier"] = standing.Soldier,
                ["langid"] = standing.LangId,
                ["game_points"] = standing.Points,
                ["daily_score"] = standing.DailyScore,
            };
        }
        return match;
    }
}
