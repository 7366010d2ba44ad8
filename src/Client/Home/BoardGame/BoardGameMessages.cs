using static Vexillora.Client.Core.ReplyActions;

namespace Vexillora.Client.Home;

/// <summary>Handles the server's quiz questions for players of the board game, a printed version of this game.</summary>
static class BoardGameMessages
{
    [HandlesMessage("season_qlist_question")] static void HandleQuestion(JsonValue question) => Main.BroadcastToAll("OnSeasonQListQuestion", question);

    [Replies]
    static readonly Dictionary<string, ReplyRule> rules = new()
    {
        ["season_qlist_question"] = new() { OtherError = Alert("season_qlist_unavailable") },
        ["season_qlist_info"] = new() { Finally = BroadcastReply("OnSeasonQListInfo") },
    };
}
