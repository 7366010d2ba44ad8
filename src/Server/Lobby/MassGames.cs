using Vexillora.Server.Matches;
using Vexillora.Server.Players;
using Vexillora.Server.Questions;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Lobby;

/// <summary>Two teams of any size: somebody opens the game, the others join by its three digits.</summary>
sealed class MassGames(Realm realm, MatchHall hall, WaitingLine waiting, QuestionChoice questions)
{
    private const int LongestName = 20;

    [Command("massgame_create")]
    public string Create(Call call)
    {
        var (player, ask) = (call.Player, call.Ask);
        if (call.Account.IsGuest) return "email_reg_required";
        if (call.Account.NeedsPassword) return "change_password";
        if (player.VipUntil <= realm.Calendar.Now && !player.Has(Flags.Streamer) && !player.Has(Flags.Developer)) return "streamer_required";
        if (player.Today.Offer is not null) return "daily_season_offer";
        if (hall.MatchOf(player) != 0) return "already_in_game";
        if (!IsTeamName(ask.Text("p1name"))) return "p1name_error";
        if (!IsTeamName(ask.Text("p2name"))) return "p2name_error";
        if (ask.Number("soloid") is not 0 and var solo && realm.Players.Find(solo) is null) return "solo_doesnt_exists";
        if (Choose(player, ask, out var source) is not "" and var error) return error;

        var plan = new MassPlan(player.Id)
        {
            IsHosted = ask.Flag("host"),
            Solo = ask.Number("soloid"),
            Robots = Math.Clamp(ask.Number("robots"), 0, 100),
            Teams = [(ask.Text("p1name"), ask.Text("p1skin"), ask.Text("p1cols")), (ask.Text("p2name"), ask.Text("p2skin"), ask.Text("p2cols"))],
            Map = ask.Text("mapid"),
            Source = source,
            Script = player.Has(Flags.Developer) ? ask.Text("state") : "",
        };
        waiting.Remove(player);
        hall.Open(plan);
        return "";
    }

    /// <summary>Whoever can't choose sends no topics: he gets them all.</summary>
    private string Choose(Player player, Request ask, out QuestionSource source)
    {
        var wish = new Wish(ask.Number("themes")) { Own = ask.Flag("private_questions"), List = ask.Number("public_questions"), Weight = ask.Number("listweight") };
        if (wish is { Own: false, List: 0, Topics: 0 }) wish = wish with { Topics = QuestionStore.EveryTopic };
        return questions.Settle(player, wish, out source);
    }

    private static bool IsTeamName(string name) => name.Trim().Length is > 0 and <= LongestName && PlayerNames.IsDecent(name);

    [Command("massgame_join")]
    public string Join(Call call)
    {
        if (call.Account.NeedsPassword) return "change_password";
        if (call.Player.Today.Offer is not null) return "daily_season_offer";
        waiting.Remove(call.Player);
        return hall.Join(call.Player, call.Ask.Text("code").Trim());
    }
}
