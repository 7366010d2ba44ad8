using static Vexillora.Client.Core.ReplyActions;

namespace Vexillora.Client.Social;

/// <summary>Handles the server's replies to commands about chats, friends and foes (blocked players).</summary>
static class SocialReplies
{
    [Replies]
    static readonly Dictionary<string, ReplyRule> rules = new()
    {
        ["chat_message"] = MessageRule(new()
        {
            ["chat_banned"] = Alert("warning_message_league_chat_ban"),
            ["insufficient_level"] = Alert("warning_message_league_chat_sp"),
        }),
        ["friend_message"] = MessageRule([]),
        ["room_message"] = MessageRule([]),
        ["tournament_message"] = MessageRule([]),

        ["friend_invite"] = new()
        {
            Errors = ForEachError(errorCode => Alert(errorCode),
                "autofriendship_denied", "user_doesnt_exists", "already_invited_or_pending",
                "friend_limit_reached", "their_friend_limit_reached", "invitation_limit_reached"),
        },
        ["friend_accept"] = new()
        {
            Done = BroadcastOnly("OnFriendAccepted"),
            Errors = new(ForEachError(errorCode => Alert(errorCode), "friend_limit_reached", "their_friend_limit_reached"))
            {
                ["no_such_code"] = Alert("acc_invalid_code"), ["autofriendship_denied"] = Alert("acc_invalid_code"),
            },
        },
        ["friend_archive"] = new() { Errors = { ["archive_limit_reached"] = Alert("archive_limit_reached") } },
        ["foe_add"] = new()
        {
            Errors = new(ForEachError(errorCode => Alert("foe_" + errorCode), "autofoeship_deined", "already_friend", "already_pending", "not_exists"))
            {
                ["internal"] = Alert("internal_alert"),
                ["foe_limit_reached"] = Alert("foe_limit_reached"),
            },
        },
        ["report_user"] = new() { Done = Alert("profile_report_thankyou"), OtherError = ShowError },
    };

    /// <summary>
    /// Creates the rule for the server's reply to a chat message that the player has sent. If the server refuses the message, its text returns to the
    /// input field.
    /// </summary>
    /// <param name="errors">Actions for error codes that need a message box of their own, such as "chat_banned".</param>
    static ReplyRule MessageRule(Dictionary<string, Action<JsonValue>> errors) => new()
    {
        Errors = errors,
        OtherError = ShowError,
        Finally = reply =>
        {
            ChatHub.HandleMessageReply(reply["error"] == "");
            if (reply["error"] != "") Main.BroadcastToAll("OnMessageRefused");
        },
    };

    /// <summary>Logs that the player has closed the message about sharing an invitation code. No screen shows this message at present.</summary>
    [OnOk("SHARE_AN_INVITATION_CODE")]
    static void NoteInvitation() => Main.TraceLog("Vexillora.Main.AlertOnOk: the invitation code was shared");
}
