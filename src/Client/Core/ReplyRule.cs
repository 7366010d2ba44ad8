using System.Reflection;

namespace Vexillora.Client.Core;

/// <summary>
/// Actions that run when the server answers a command: after success, after certain errors, or after both. Errors without an action are shown
/// only if the player is waiting for the answer.
/// </summary>
sealed record ReplyRule
{
    /// <summary>Runs if the command succeeded.</summary>
    public Action<JsonValue>? Done { get; init; }

    /// <summary>Actions for expected errors, by error code.</summary>
    public Dictionary<string, Action<JsonValue>> Errors { get; init; } = [];

    /// <summary>
    /// Runs for errors that have no other action. An answer without a field "error" counts as an error, because after success this field is empty.
    /// </summary>
    public Action<JsonValue>? OtherError { get; init; }

    /// <summary>Runs last, after success and errors alike.</summary>
    public Action<JsonValue>? Finally { get; init; }

    /// <summary>
    /// Runs after the next login if the connection broke before the answer came. Set it only if the player has to know that the command may have
    /// failed.
    /// </summary>
    public Action? Lost { get; init; }
}

/// <summary>
/// Runs the actions for the server's answers to commands. These actions are defined in dictionaries with the attribute
/// <see cref="RepliesAttribute"/>.
/// </summary>
static class ReplyRules
{
    static readonly Dictionary<string, ReplyRule> all = AttributeRegistry.ToUniqueDictionary(
        from table in AttributeRegistry.MembersWith<RepliesAttribute>()
        from rule in (Dictionary<string, ReplyRule>)((FieldInfo)table.Member).GetValue(null)!
        select (rule.Key, table.Member, rule.Value));

    /// <summary>Actions for error codes that have the same meaning for every command. They run before the command's own rule.</summary>
    static readonly Dictionary<string, Action<JsonValue>> common = new()
    {
        ["filtered_name"] = ReplyActions.BroadcastOnly("FilteredName"),
        ["no_such_friend_invite_code"] = ReplyActions.Alert("AlertDraw_msg_friend_invite_error_45_msg", title: "AlertDraw_title_friend_invite_error_45_title"),
    };

    /// <summary>
    /// Name of the latest unanswered command that has an action for a lost answer (see <see cref="ReplyRule.Lost"/>); empty if there is none.
    /// </summary>
    [ResetOn(ResetEvent.ClientEnd)] static string unanswered = "";

    /// <summary>Whether this is the latest command with an action for a lost answer, and the server hasn't answered it yet.</summary>
    public static bool IsUnanswered(string command) => command == unanswered;

    /// <summary>Forgets a command of the previous player, such as the one that has deleted his account.</summary>
    [ResetOn(ResetEvent.PlayerChange)] static void ForgetUnanswered() => unanswered = "";

    /// <summary>By command: the value of <see cref="Main.ScreenNumber"/> when it was last sent.</summary>
    [ResetOn(ResetEvent.Login)] static Dictionary<string, int> senders = [];

    /// <summary>Whether the player has left the screen on which he sent the command that "reply" answers.</summary>
    public static bool HasLeftScreen(JsonValue reply) => senders.TryGetValue(reply["command"].Text, out var screen) && screen != Main.ScreenNumber;

    /// <summary>
    /// Remembers a command that is being sent, and on which screen, so that its <see cref="ReplyRule.Lost"/> action can run if the answer is lost.
    /// </summary>
    public static void ExpectReply(string command)
    {
        senders[command] = Main.ScreenNumber;
        if (all.TryGetValue(command, out var rule) && rule.Lost is not null) unanswered = command;
    }

    /// <summary>Runs the <see cref="ReplyRule.Lost"/> action of the unanswered command. Called after a login, when its answer can't come any more.</summary>
    public static void RunLostAction()
    {
        var command = unanswered;
        unanswered = "";
        if (command != "") all[command].Lost!();
    }

    /// <summary>Runs the actions for the server's answer to a command.</summary>
    [HandlesMessage("command")]
    public static void Apply(JsonValue reply)
    {
        if (reply["command"] == unanswered) unanswered = "";
        var error = reply["error"];
        if (error != "") ConnectionManager.StopLoginTimeout();
        var isCommon = common.TryGetValue(error.Text, out var commonAct);
        commonAct?.Invoke(reply);
        if (!all.TryGetValue(reply["command"].Text, out var rule)) return;
        if (error == "") rule.Done?.Invoke(reply);
        else if (rule.Errors.TryGetValue(error.Text, out var act)) act(reply);
        else if (!isCommon) (rule.OtherError ?? ReplyActions.ShowUnexpectedError)(reply);
        rule.Finally?.Invoke(reply);
    }
}

/// <summary>Reactions to the server's replies that many commands share. Most of them show a message box to the player.</summary>
static class ReplyActions
{
    /// <summary>
    /// Returns an action that shows a message box with the texts of the keys "key" and "title". OK runs the method whose OnOk attribute has the id
    /// "callback"; "asks" adds a Cancel button.
    /// </summary>
    public static Action<JsonValue> Alert(string key, string callback = "", string title = "", bool asks = false) =>
        _ => Main.AlertDraw(title == "" ? "" : Lang.Get(title), Lang.Get(key), true, asks, callback);

    /// <summary>
    /// Shows a message about an error for which the command has no action in its <see cref="ReplyRule"/>. Does nothing unless the player is waiting
    /// for the answer.
    /// </summary>
    public static void ShowUnexpectedError(JsonValue reply)
    {
        if (Main.IsWaitingForServer) Main.AlertDraw("", ErrorText(reply), true, false, "");
    }

    /// <summary>Shows a message box that explains the error in the server's answer.</summary>
    public static void ShowError(JsonValue reply) => Main.AlertDraw("", ErrorText(reply), true, false, "");

    /// <summary>
    /// Shows a message that the connection broke before the server answered, and that the player should check whether his last action has
    /// succeeded.
    /// </summary>
    public static void ShowReplyLost() => Main.AlertDraw("", Lang.Get("line_broke_unanswered"), true, false, "");

    /// <summary>Keys of the texts that explain errors to the player, by error code.</summary>
    static readonly Dictionary<string, string> errorTextKeys = new()
    {
        [""] = "internal_alert",
        ["internal"] = "internal_alert",
        ["no_offer"] = "no_offer",
        ["questid_doesnt_exists"] = "no_offer", // such as an optional quest of last season
        ["insufficient_gems"] = "insufficient_gems",
        ["castle_already_unlocked"] = "barrack_castle_owned",
        ["no_more_saves_today"] = "savepoints_none",
        ["not_enough_gold"] = "AlertDraw_msg_NOT_ENOUGH_GOLD_FOR_EXCHANGE",
        ["already_in_game"] = "massgame_create_already_in_game",
        ["not_in_clan"] = "not_in_clan_alert",
        ["insufficient_rank"] = "insufficient_rank_alert",
        ["not_in_room"] = "room_closed",
        ["room_full"] = "massgame_create_game_full",
        ["not_online"] = "not_online",
        ["not_a_friend"] = "no_such_friend",
        ["no_such_friend"] = "no_such_friend",
    };

    /// <summary>Returns a sentence that explains an error code to the player. For an unknown code the sentence is general, and the code is logged.</summary>
    public static string ErrorText(string error)
    {
        if (errorTextKeys.TryGetValue(error, out var key)) return Lang.Get(key);
        Main.TraceLog("The server answered with an unknown error code: " + error);
        return Lang.Get("refused_unknown");
    }

    public static string ErrorText(JsonValue reply) => ErrorText(reply["error"].Text);

    /// <summary>
    /// Returns an action that does nothing if the player has meanwhile left the screen on which he sent the command. For actions that open a screen.
    /// </summary>
    public static Action<JsonValue> IfOnSameScreen(Action<JsonValue> act) => reply =>
    {
        if (!ReplyRules.HasLeftScreen(reply)) act(reply);
    };

    public static Action<JsonValue> OpenScene(string scene) => _ => Main.ChangeScene(scene);
    public static Action<JsonValue> BroadcastOnly(string broadcast) => _ => Main.BroadcastToAll(broadcast);
    public static Action<JsonValue> BroadcastReply(string broadcast) => reply => Main.BroadcastToAll(broadcast, reply);

    public static Action<JsonValue> BroadcastAfterError(string broadcast) => reply =>
    {
        if (reply["error"] != "") Main.BroadcastToAll(broadcast);
    };

    /// <summary>
    /// Creates a dictionary for <see cref="ReplyRule.Errors"/>, with an action for each of these error codes. "createAction" returns the action
    /// for a code.
    /// </summary>
    public static Dictionary<string, Action<JsonValue>> ForEachError(Func<string, Action<JsonValue>> createAction, params string[] errorCodes) =>
        errorCodes.ToDictionary(code => code, createAction);
}
