using static Vexillora.Client.Core.ReplyActions;

namespace Vexillora.Client.Library;

/// <summary>Handles the server's replies to commands about the question library, where players write and review questions.</summary>
static class LibraryReplies
{
    /// <summary>Tells the player that the question no longer exists on the server, and removes it from his tasks.</summary>
    static readonly Action<JsonValue> invalidId = IfOnSameScreen(reply =>
    {
        Library_helper.FreeInvalidQuestion();
        Alert("library_invalid_question_id", "LIBRARY_INVALID_QUESTION_ID")(reply);
    });

    [OnOk("LIBRARY_INVALID_QUESTION_ID")]
    static void OpenLibrary() => Main.ChangeScene("Library_stat");

    /// <summary>Ends the reviews of a player who may no longer review questions, such as after the end of his time as a VIP (paying player).</summary>
    static readonly Action<JsonValue> endReviews = EndReviews("library_alert_9000");

    static readonly Action<JsonValue> endReviewsOfBanned = EndReviews("library_banned_or_daily_limit_reached");

    /// <summary>Reloads the player's private questions after the server has refused a change, because the list on the screen may be wrong.</summary>
    static readonly Action<JsonValue> reloadAfterRefusal = BroadcastAfterError("OnPrivQuestionsRefused");

    static readonly Dictionary<string, ReplyRule> rules = new()
    {
        ["qmark_skip"] = new() { Done = ClearTaskAndBroadcast(() => Library_helper.qMarkData = JsonValue.Missing, "OnQMarkSkipCallback") },
        ["qread_skip"] = new() { Done = ClearTaskAndBroadcast(() => Library_helper.qReadData = JsonValue.Missing, "OnQReadSkipCallback") },
        ["qvote_skip"] = new() { Done = ClearTaskAndBroadcast(() => Library_helper.qVoteData = JsonValue.Missing, "OnQVoteSkipCallback") },
        ["qdupl_skip"] = new() { Done = ClearTaskAndBroadcast(() => Library_helper.qDuplingData = JsonValue.Missing, "OnQDupliSkipCallback") },

        ["qmark_save"] = new()
        {
            Lost = ShowReplyLost,
            Done = ClearTaskAndBroadcast(() => Library_helper.qMarkData = JsonValue.Missing, "OnQMarkSaveCallback"),
            Errors = new(NewQuestion())
            {
                ["duplicate_question"] = Alert("library_tran_duplicate_question"),
                ["invalid_question_id"] = invalidId,
                ["library_banned_or_daily_limit_reached"] = endReviewsOfBanned,
            },
            OtherError = ShowError,
        },
        ["qvote_save"] = Save(() => Library_helper.qVoteData = JsonValue.Missing, "OnQVoteSaveCallback"),
        ["qdupl_save"] = Save(() => Library_helper.qDuplingData = JsonValue.Missing, "OnQDuplingSaveCallback"),
        ["qread_save"] = Save(() => Library_helper.qReadData = JsonValue.Missing, "OnQDuplingSaveCallback"),

        ["library"] = new() { Errors = { ["library_unopened"] = endReviews } },
        ["qmark_load"] = Load(),
        ["qvote_load"] = Load(),
        ["qdupl_load"] = Load(),
        ["qread_load"] = Load(),
        ["qrate_load"] = Load(),
        ["qtest_load"] = new()
        {
            Errors = { ["library_unopened"] = ClearTasks, ["library_banned_or_daily_limit_reached"] = ClearTasks, ["invalid_question_id"] = invalidId },
        },
        ["qmark_mark"] = new() { Errors = { ["library_banned_or_daily_limit_reached"] = Alert("library_banned_or_daily_limit_reached") } },

        ["qsend_save"] = new() { Lost = ShowReplyLost, Done = EndWriting("OnQSendSaveCallback"), Errors = NewQuestion() },
        ["qpriv_save"] = new()
        {
            Lost = ShowReplyLost,
            Done = EndWriting("OnQSendSavePrivateCallback"),
            Errors = new(NewQuestion())
            {
                ["private_question_limit_reached"] = Alert("private_question_limit_reached"),
                ["invalid_active"] = Alert("private_question_invalid_active"),
            },
            Finally = reloadAfterRefusal,
        },
        ["qpriv_delete"] = new()
        {
            Done = BroadcastOnly("OnQDeletePrivateQuesionDoneCallback"),
            Errors = { ["invalid_qid"] = Alert("library_del_priv_q_no_id") },
            Finally = reloadAfterRefusal,
        },

        ["qtest_save"] = new() { Errors = ReviewErrors(), OtherError = ShowError },
        ["qtest_skip"] = new(),
        ["qrate_save"] = new() { Errors = ReviewErrors(), OtherError = ShowError },
        ["qrate_skip"] = new(),

        ["qpriv_list"] = new(),
        // No message after an error: the player can open a room without private questions.
        ["qpriv_count"] = new() { OtherError = BroadcastOnly("OnPrivQuestionsCountLoaded") },
        ["qlists"] = new(),
    };

    /// <summary>
    /// The client's reactions to all replies about the question library. Every reply also hides the loading indicator and lets the player send
    /// again.
    /// </summary>
    [Replies]
    static readonly Dictionary<string, ReplyRule> all = rules.ToDictionary(rule => rule.Key, rule => rule.Value with
    {
        Done = EndWaitingAndRun(rule.Value.Done),
        Errors = rule.Value.Errors.ToDictionary(error => error.Key, error => KeepDraftAndRun(error.Value)),
        OtherError = KeepDraftAndRun(rule.Value.OtherError ?? ShowUnexpectedError),
    });

    static Action<JsonValue> KeepDraftAndRun(Action<JsonValue> act) => EndWaitingAndRun(reply =>
    {
        Drafts.KeepSent();
        act(reply);
    });

    static Action<JsonValue> EndWaitingAndRun(Action<JsonValue>? act) => reply =>
    {
        Library_helper.EndWaiting();
        act?.Invoke(reply);
    };

    /// <summary>Returns the rule for handling the server's reply to a request for a review task.</summary>
    static ReplyRule Load() => new() { Errors = ReviewErrors() };

    /// <summary>Returns the rule for handling the server's reply to a review.</summary>
    /// <param name="clearTask">Removes the review from the player's tasks. It runs if the server has accepted the review.</param>
    /// <param name="broadcast">Name of the method that is then called on all screens.</param>
    static ReplyRule Save(Action clearTask, string broadcast) => new()
    {
        Done = ClearTaskAndBroadcast(clearTask, broadcast),
        Errors = ReviewErrors(),
        OtherError = ShowError,
    };

    /// <summary>
    /// Returns the action for a review that the player has finished or skipped: removes it with "clearTask", and calls the method "broadcast" on all
    /// screens. If the player has left the review's page meanwhile, only deletes its draft, and replaces the review if it is loading again.
    /// </summary>
    static Action<JsonValue> ClearTaskAndBroadcast(Action clearTask, string broadcast) => reply =>
    {
        if (ReplyRules.HasLeftScreen(reply))
        {
            Drafts.DeleteSent();
            Library_helper.ReplaceOutdatedTask();
            return;
        }
        clearTask();
        Main.BroadcastToAll(broadcast);
    };

    /// <summary>
    /// Returns the action for a new question that the server has accepted: calls the method "broadcast" on all screens. If the player has left the
    /// question's page meanwhile, only deletes its draft.
    /// </summary>
    static Action<JsonValue> EndWriting(string broadcast) => reply =>
    {
        if (!ReplyRules.HasLeftScreen(reply) || Drafts.IsSentOpen) Main.BroadcastToAll(broadcast);
        else Drafts.DeleteSent();
    };

    /// <summary>Returns the reactions to errors that can occur when a player sends a review.</summary>
    static Dictionary<string, Action<JsonValue>> ReviewErrors() => new()
    {
        ["invalid_question_id"] = invalidId,
        ["library_unopened"] = endReviews,
        ["library_banned_or_daily_limit_reached"] = endReviewsOfBanned,
    };

    /// <summary>Returns an action that opens the home screen and explains, with the text of "key", why the player can't review questions any more.</summary>
    static Action<JsonValue> EndReviews(string key) => reply =>
    {
        ClearTasks(reply);
        Alert(key)(reply);
    };

    /// <summary>Returns the reactions to all errors that can occur when a player sends a new question.</summary>
    static Dictionary<string, Action<JsonValue>> NewQuestion() => new(ForEachError(errorCode => Alert("library_newq_" + errorCode),
        "invalid_qtype", "invalid_theme", "theme_already_sent", "invalid_question", "invalid_a1", "invalid_a2", "invalid_a3", "invalid_a4",
        "invalid_answers", "invalid_good", "duplicate_question"))
    {
        ["library_unopened"] = endReviews,
        ["library_banned_or_daily_limit_reached"] = Alert("library_newq_ban_or_daily_limit"),
        ["internal"] = Alert("internal_alert"),
    };

    /// <summary>
    /// Clears the player's review tasks, because the server gives him no more tasks now. Also opens the home screen, unless he has opened another one
    /// meanwhile.
    /// </summary>
    static void ClearTasks(JsonValue reply)
    {
        foreach (var kind in (string[])["voting", "marking", "dupling", "reading", "testing", "rating"]) Main.ChangeMyData("question_" + kind, 0);
        if (!ReplyRules.HasLeftScreen(reply)) Main.ChangeScene("HomeScene");
    }
}
