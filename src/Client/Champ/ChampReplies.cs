using static Vexillora.Client.Core.ReplyActions;

namespace Vexillora.Client.Champ;

/// <summary>Handles the server's replies to commands about tournaments.</summary>
static class ChampReplies
{
    [Replies]
    static readonly Dictionary<string, ReplyRule> rules = new()
    {
        ["tournament_create"] = new()
        {
            Errors = new(ForEachError(_ => ShowError, "invalid_difficulty", "invalid_private_questions", "invalid_themes"))
            {
                ["out_of_daily_time_range"] = Alert("champ_out_of_daily_time_range"),
                ["already_in_tournament"] = Alert("champ_already_in_tournament"),
                ["invalid_gametype"] = Alert("champ_invalid_gametype"),
                ["seasonal_tournaments_used"] = Alert("champ_seasonal_tournaments_used"),
                ["name_utf8_violation"] = Alert("champ_name_utf8_violation"),
                ["name_character_limit_violation"] = Alert("champ_name_char_limit_violation"),
                ["invalid_tournament_rounds"] = Alert("champ_invalid_tournament_rounds"),
            },
        },
        ["tournament_leave"] = new() { Finally = _ => OwnTournament.leavingId = 0 },
        ["tournament_join"] = new() { Errors = ForEachError(errorCode => Alert(errorCode), "no_such_tournament", "already_qualified") },
    };
}
