using System.Reflection;

namespace Vexillora.Client.Core;

/// <summary>What the answer to one command does. Of words that no rule knows only those hear who wait for the answer.</summary>
sealed record ReplyRule
{
    /// <summary>The server has done it.</summary>
    public Action<JsonValue>? Done { get; init; }

    /// <summary>By the word with which the server refuses.</summary>
    public Dictionary<string, Action<JsonValue>> Errors { get; init; } = [];

    /// <summary>Any other word, and an answer that lacks one.</summary>
    public Action<JsonValue>? OtherError { get; init; }

    /// <summary>After all else, however it went.</summary>
    public Action<JsonValue>? Finally { get; init; }

    /// <summary>The line broke before the answer, and the player is in again. Only what he has to hear of then has it.</summary>
    public Action? Lost { get; init; }
}

/// <summary>The answers to all commands.</summary>
static class ReplyRules
{
    static readonly Dictionary<string, ReplyRule> all = Joining.Unique(
        from table in Joining.With<RepliesAttribute>()
        from rule in (Dictionary<string, ReplyRule>)((FieldInfo)table.Member).GetValue(null)!
        select (rule.Key, table.Member, rule.Value));

    /// <summary>Words that mean the same whatever was asked.</summary>
    static readonly Dictionary<string, Action<JsonValue>> common = new()
    {
        ["filtered_name"] = Acts.Tell("FilteredName"),
        ["no_such_friend_invite_code"] = Acts.Alert("AlertDraw_msg_friend_invite_error_45_msg", title: "AlertDraw_title_friend_invite_error_45_title"),
    };

    /// <summary>What the player did last and would miss, while the server hasn't answered it.</summary>
    [Belongs(Of.Run)] static string unanswered = "";

    /// <summary>A command is sent, or would be if there were a line.</summary>
    public static void Expect(string command)
    {
        if (all.TryGetValue(command, out var rule) && rule.Lost is not null) unanswered = command;
    }

    /// <summary>The player is in again: no answer of an earlier line will come any more.</summary>
    public static void TellLost()
    {
        var command = unanswered;
        unanswered = "";
        if (command != "") all[command].Lost!();
    }

    [Told("command")]
    public static void Apply(JsonValue reply)
    {
        if (reply["command"] == unanswered) unanswered = "";
        var error = reply["error"];
        if (error != "") ConnectionManager.LoginAnswered();
        var isCommon = common.TryGetValue(error.Text, out var commonAct);
        commonAct?.Invoke(reply);
        if (!all.TryGetValue(reply["command"].Text, out var rule)) return;
        if (error == "") rule.Done?.Invoke(reply);
        else if (rule.Errors.TryGetValue(error.Text, out var act)) act(reply);
        else if (!isCommon) (rule.OtherError ?? Acts.Unexpected)(reply);
        rule.Finally?.Invoke(reply);
    }
}

/// <summary>The few things that answers do, to write the tables with.</summary>
static class Acts
{
    /// <summary>The message box with the text of a key; the callback tells what its OK does.</summary>
    public static Action<JsonValue> Alert(string key, string callback = "", string title = "", bool asks = false) =>
        _ => Main.AlertDraw(title == "" ? "" : Lang.Get(title), Lang.Get(key), true, asks, callback);

    /// <summary>Who waits for the answer must hear of a refusal that no rule knows; everybody else has long gone on.</summary>
    public static void Unexpected(JsonValue reply)
    {
        if (Main.IsSomebodyWaiting) Main.AlertDraw("", Reason(reply), true, false, "");
    }

    /// <summary>The message box with a sentence about a refusal that no rule knows.</summary>
    public static void Sentence(JsonValue reply) => Main.AlertDraw("", Reason(reply), true, false, "");

    /// <summary>What the player sees now is how it stands; only he knows what he wanted.</summary>
    public static void Unsure() => Main.AlertDraw("", Lang.Get("line_broke_unanswered"), true, false, "");

    /// <summary>Words that can refuse many things, with the texts that tell why.</summary>
    static readonly Dictionary<string, string> reasons = new()
    {
        [""] = "internal_alert",
        ["internal"] = "internal_alert",
        ["no_offer"] = "no_offer",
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

    /// <summary>A sentence for a refusal. A program's word tells players nothing: one that means nothing to the game goes into the log.</summary>
    public static string Reason(string error)
    {
        if (reasons.TryGetValue(error, out var key)) return Lang.Get(key);
        Main.TraceLog("refused: " + error);
        return Lang.Get("refused_unknown");
    }

    public static string Reason(JsonValue reply) => Reason(reply["error"].Text);

    public static Action<JsonValue> Open(string scene) => _ => Main.ChangeScene(scene);
    public static Action<JsonValue> Tell(string broadcast) => _ => Main.BroadcastToAll(broadcast);
    public static Action<JsonValue> TellReply(string broadcast) => reply => Main.BroadcastToAll(broadcast, reply);

    /// <summary>The same for several words.</summary>
    public static Dictionary<string, Action<JsonValue>> Each(Func<string, Action<JsonValue>> act, params string[] words) => words.ToDictionary(word => word, act);
}
