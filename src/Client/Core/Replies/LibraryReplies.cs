/*
 * Decides how the client reacts to the server's answers to the library's question commands, with
 * one ReplyRule per command name. In a rule that ReplyRules.Apply runs, an empty error leads to
 * Done, a listed error code to its own action, and other errors to OtherError or, without one, to
 * a general message. Save, Finished and NewQuestion build the parts that several rules have in
 * common. The pending questions lie in static fields of Library_helper, which the skip and save
 * rules empty after success.
 */
using static Vexillora.Client.Core.Replies.Acts;

namespace Vexillora.Client.Core.Replies;

/// <summary>Writing, judging and playing the community's questions.</summary>
static class LibraryReplies
{
    /// <summary>
    /// Must stay above Rules, as must "home": static fields are initialized from top to bottom, so
    /// Rules would otherwise store null as the action.
    /// </summary>
    static readonly Action<JsonValue> invalidId = Alert("library_invalid_question_id", "LIBRARY_INVALID_QUESTION_ID");
    static readonly Action<JsonValue> home = Open("HomeScene");

    public static readonly Dictionary<string, ReplyRule> Rules = new()
    {
        ["qmark_skip"] = new() { Done = Finished(() => Library_helper.qMarkData = JsonValue.Missing, "OnQMarkSkipCallback") },
        ["qread_skip"] = new() { Done = Finished(() => Library_helper.qReadData = JsonValue.Missing, "OnQReadSkipCallback") },
        ["qvote_skip"] = new() { Done = Finished(() => Library_helper.qVoteData = JsonValue.Missing, "OnQVoteSkipCallback") },
        ["qdupl_skip"] = new() { Done = Finished(() => Library_helper.qDuplingData = JsonValue.Missing, "OnQDupliSkipCallback") },

        ["qmark_save"] = new()
        {
            Done = Finished(() => Library_helper.qMarkData = JsonValue.Missing, "OnQMarkSaveCallback"),
            Errors = { ["duplicate_question"] = Alert("library_tran_duplicate_question"), ["invalid_question_id"] = invalidId },
            OtherError = Word(),
        },
        ["qvote_save"] = Save(() => Library_helper.qVoteData = JsonValue.Missing, "OnQVoteSaveCallback"),
        ["qdupl_save"] = Save(() => Library_helper.qDuplingData = JsonValue.Missing, "OnQDuplingSaveCallback"),
        ["qread_save"] = Save(() => Library_helper.qReadData = JsonValue.Missing, "OnQDuplingSaveCallback"),

        ["library"] = new() { Errors = { ["library_unopened"] = home } },
        ["qmark_load"] = new() { Errors = { ["library_unopened"] = home, ["invalid_question_id"] = invalidId } },
        ["qvote_load"] = new() { Errors = { ["library_unopened"] = home, ["invalid_question_id"] = invalidId } },
        ["qtest_load"] = new()
        {
            Errors = { ["library_unopened"] = NothingToDo, ["library_banned_or_daily_limit_reached"] = NothingToDo, ["invalid_question_id"] = invalidId },
        },
        ["qmark_mark"] = new() { Errors = { ["library_banned_or_daily_limit_reached"] = Alert("library_banned_or_daily_limit_reached") } },

        ["qsend_save"] = new() { Done = Tell("OnQSendSaveCallback"), Errors = NewQuestion() },
        ["qpriv_save"] = new()
        {
            Done = Tell("OnQSendSavePrivateCallback"),
            Errors = new(NewQuestion())
            {
                ["private_question_limit_reached"] = Alert("private_question_limit_reached"),
                ["invalid_active"] = Alert("private_question_invalid_active"),
            },
        },
        ["qpriv_delete"] = new() { Done = Tell("OnQDeletePrivateQuesionDoneCallback"), Errors = { ["invalid_qid"] = Alert("library_del_priv_q_no_id") } },

        ["qtest_save"] = new() { Errors = { ["invalid_question_id"] = invalidId }, OtherError = Word() },
        ["qrate_save"] = new() { Errors = { ["invalid_question_id"] = invalidId }, OtherError = Word() },
    };

    /// <summary>
    /// After an error the question stays in its field, because only Done empties it. For
    /// "qvote_save", success sets qVoteData to Missing, while "invalid_question_id" only runs
    /// invalidId.
    /// </summary>
    static ReplyRule Save(Action empty, string broadcast) => new()
    {
        Done = Finished(empty, broadcast),
        Errors = { ["invalid_question_id"] = invalidId },
        OtherError = Word(),
    };

    /// <summary>
    /// "empty" runs when the answer arrives, not when the rules are built.
    /// </summary>
    static Action<JsonValue> Finished(Action empty, string broadcast) => _ =>
    {
        // Comes before the broadcast, so that listeners find the old question gone and a new one
        // they may store isn't wiped.
        empty();
        Main.BroadcastToAll(broadcast);
    };

    /// <summary>
    /// Builds a new dictionary at each call, so the codes that "qpriv_save" adds don't reach
    /// "qsend_save". The text key follows from the code: "invalid_a1" shows
    /// "library_newq_invalid_a1".
    /// </summary>
    static Dictionary<string, Action<JsonValue>> NewQuestion() => new(Each(word => Alert("library_newq_" + word),
        "invalid_qtype", "invalid_theme", "theme_already_sent", "invalid_question", "invalid_a1", "invalid_a2", "invalid_a3", "invalid_a4",
        "invalid_answers", "invalid_good", "duplicate_question"))
    {
        // These codes don't follow the key pattern above.
        ["library_unopened"] = home,
        ["library_banned_or_daily_limit_reached"] = Alert("library_newq_ban_or_daily_limit"),
        ["internal"] = Alert("internal_alert"),
    };

    /// <summary>The library offers no work: the home screen must not promise any.</summary>
    static void NothingToDo(JsonValue reply)
    {
        // The counters become 0 before the home screen is opened, so that it doesn't start with
        // the old numbers.
        foreach (var counter in (string[])["question_voting", "question_marking", "question_dupling", "question_testing"]) Main.ChangeMyData(counter, 0);
        home(reply);
    }
}
