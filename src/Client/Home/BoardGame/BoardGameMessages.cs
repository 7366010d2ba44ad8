using static Vexillora.Client.Core.Acts;

namespace Vexillora.Client.Home;

/// <summary>Handles the server's messages about questions for the board game.</summary>
static class BoardGameMessages
{
    [Told("season_qlist_question")] static void TakeQuestion(JsonValue question) => Main.BroadcastToAll("OnSeasonQListQuestion", question);

    [Replies]
    static readonly Dictionary<string, ReplyRule> rules = new()
    {
        ["season_qlist_question"] = new() { OtherError = Alert("season_qlist_unavailable") },
        ["season_qlist_info"] = new() { Finally = TellReply("OnSeasonQListInfo") },
    };
}
