using static Vexillora.Client.Core.ReplyActions;

namespace Vexillora.Client.Quests;

/// <summary>Handles the server's replies to commands about quests and rewards.</summary>
static class QuestReplies
{
    [Replies]
    static readonly Dictionary<string, ReplyRule> rules = new()
    {
        ["reward"] = new() { OtherError = reply => Main.TraceLog("Vexillora.Main.TASK reward error: " + reply["error"].Text) },
        ["legendbonus"] = new() { Lost = ShowReplyLost, OtherError = BroadcastOnly("OnLegendBonusRefused") },
        ["get_optional_quests"] = new() { OtherError = BroadcastOnly("OnOptionalQuestsRefused") },
        ["set_optional_quests"] = new()
        {
            Lost = ShowReplyLost,
            Errors = ForEachError(_ => ShowError, "not_available", "invalid_questid", "questid_doesnt_exists", "repeated_questid", "invalid_rewardid",
                "rewardid_doesnt_exists", "rewardid_level_mismatch", "repeated_list", "list_count_mismatch"),
        },
        ["reset_optional_quests"] = new()
        {
            Lost = ShowReplyLost,
            Errors = { ["not_available"] = _ => { } }, // the quest has just ended, and the player has paid nothing
            OtherError = ShowError,
        },
    };
}
