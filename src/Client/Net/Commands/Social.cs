namespace Vexillora.Client.Net;

/// <summary>Requests the list of friends.</summary>
public class FriendlistData() : CommandRecord("friend_list");
/// <summary>Requests the friend list again, to learn which friends are online. "update" is always "online"; the server ignores it.</summary>
public class FriendlistUpdateData() : CommandRecord("friend_list") { public string update = ""; }
public class SendFriendInviteData() : CommandRecord("friend_invite") { public int friendid; }
/// <summary>Blocks a player (command "foe_add") or unblocks him ("foe_del").</summary>
public class SendAddFoeData(string command) : CommandRecord(command) { public int userid; }
public class SendFriendAcceptData(string command) : CommandRecord(command) { public string code = ""; }
public class SendFriendBreakData() : CommandRecord("friend_break") { public int friendid; }
/// <summary>Marks a friend's messages as read.</summary>
public class SendFriendSetMessagesData() : CommandRecord("friend_set_messages") { public int friendid; }
/// <summary>
/// Requests the messages exchanged with a friend. "limit" and "start" are always 0; the server ignores them and sends all messages.
/// </summary>
public class SendFriendMessagesData() : CommandRecord("friend_get_messages") { public int friendid, limit, start; }
public class SendFriendMessageData() : CommandRecord("friend_message") { public int friendid; public string message = ""; }
public class SendFriendArchiveMsgData(string command) : CommandRecord(command) { public int msgid; }
/// <summary>Requests the messages that the player has saved in his archive. The server ignores "limit" and "start", and sends all of them.</summary>
public class SendArchiveMessagesData() : CommandRecord("friend_get_archives") { public int limit, start; }
public class SendChatReportData() : CommandRecord("chat_report") { public int msgid; }
/// <summary>
/// Enters the chat room of the league ("roomtype" 1) or of the clan (2). "lastseen" is the id of the last message that the player has read there.
/// </summary>
public class ChatEnterData() : CommandRecord("chat_enter") { public int roomtype, lastseen; }
/// <summary>Leaves the chat room of the league ("roomtype" 1) or of the clan (2).</summary>
public class ChatExitData() : CommandRecord("chat_exit") { public int roomtype; }
/// <summary>Sends a message to the chat room of the league ("roomtype" 1) or of the clan (2).</summary>
public class ChatMessageData() : CommandRecord("chat_message") { public int roomtype; public string message = ""; }
public class SendRoomMessageData(string command) : CommandRecord(command) { public string message = ""; }
/// <summary>Requests the profiles of players. "profiles" contains their user ids.</summary>
public class PlayerProfileData() : CommandRecord("profiles") { public int[] profiles = []; }

public class ReportUserData() : CommandRecord("report_user")
{
    public int userid;
    /// <summary>Reasons for the report: insulting name, insulting messages, cheating, and others.</summary>
    public bool reason1, reason2, reason3, reason4;
    public string comment = "";
}

public class GameLogData() : CommandRecord("mygames");

/// <summary>Part of ConnectionManager that sends commands about friends, chats, profiles and reports.</summary>
public partial class ConnectionManager
{
    /// <summary>Requests the list of friends.</summary>
    public static void SendFriendList() => ConnV2.Send(new FriendlistData());

    /// <summary>Requests the friend list again, to learn which friends are online.</summary>
    public static void SendFriendListUpdate() => ConnV2.Send(new FriendlistUpdateData { update = "online" });

    public static void SendFriendInvite(int friendid) => ConnV2.Send(new SendFriendInviteData { friendid = friendid });
    public static void SendFriendAccept(string code) => ConnV2.Send(new SendFriendAcceptData("friend_accept") { code = code });
    public static void SendFriendReject(string code) => ConnV2.Send(new SendFriendAcceptData("friend_reject") { code = code });
    /// <summary>Ends the friendship with a player.</summary>
    public static void SendFriendBreak(int friendid) => ConnV2.Send(new SendFriendBreakData { friendid = friendid });
    /// <summary>Blocks a player.</summary>
    public static void SendAddFoe(int userid) => ConnV2.Send(new SendAddFoeData("foe_add") { userid = userid });
    /// <summary>Unblocks a player.</summary>
    public static void SendDeleteFoe(int userid) => ConnV2.Send(new SendAddFoeData("foe_del") { userid = userid });

    /// <summary>Marks a friend's messages as read.</summary>
    public static void SendFriendSetMessages(int friendid) => ConnV2.Send(new SendFriendSetMessagesData { friendid = friendid });
    /// <summary>Requests the messages exchanged with a friend. Clients always send 0 as "limit" and "start", and get all messages.</summary>
    public static void SendFriendMessages(int friendid, int limit, int start) =>
        ConnV2.Send(new SendFriendMessagesData { friendid = friendid, limit = limit, start = start });
    public static void SendFriendMessage(int friendid, string message) => ConnV2.Send(new SendFriendMessageData { friendid = friendid, message = message });
    /// <summary>Copies a message from the chat with a friend to the player's archive.</summary>
    public static void SendFriendArchiveMsg(int msgid) => ConnV2.Send(new SendFriendArchiveMsgData("friend_archive") { msgid = msgid });
    public static void SendFriendDeleteArchive(int msgid) => ConnV2.Send(new SendFriendArchiveMsgData("friend_del_archives") { msgid = msgid });
    /// <summary>Requests the messages that the player has saved in his archive. The server ignores "limit" and "start", and sends all of them.</summary>
    public static void SendFriendArchives(int limit, int start) => ConnV2.Send(new SendArchiveMessagesData { limit = limit, start = start });

    public static void SendChatReport(int msgid) => ConnV2.Send(new SendChatReportData { msgid = msgid });

    /// <summary>
    /// Enters a chat room: that of the league ("roomtype" 1) or of the clan (2). "lastseen" is the id of the last message that the player has
    /// read there.
    /// </summary>
    public static void SendChatEnter(int roomtype, int lastseen) => ConnV2.Send(new ChatEnterData { roomtype = roomtype, lastseen = lastseen });

    /// <summary>Leaves the chat room of the league ("roomtype" 1) or of the clan (2).</summary>
    public static void SendChatExit(int roomtype) => ConnV2.Send(new ChatExitData { roomtype = roomtype });
    /// <summary>Sends a message to the chat room of the league ("roomtype" 1) or of the clan (2).</summary>
    public static void SendChatMessage(int roomtype, string message) => ConnV2.Send(new ChatMessageData { roomtype = roomtype, message = message });
    public static void SendRoomMessage(string message) => ConnV2.Send(new SendRoomMessageData("room_message") { message = message });
    public static void SendTournamentMessage(string message) => ConnV2.Send(new SendRoomMessageData("tournament_message") { message = message });

    /// <summary>Requests the profiles of players.</summary>
    public static void SendPlayerProfile(int[] userids) => ConnV2.Send(new PlayerProfileData { profiles = userids });

    /// <summary>Reports a player. The reasons are an insulting name (1), insulting messages (2), cheating (3) and others (4).</summary>
    public static void SendProfileReport(int userid, bool reason1, bool reason2, bool reason3, bool reason4, string comment) =>
        ConnV2.Send(new ReportUserData { userid = userid, reason1 = reason1, reason2 = reason2, reason3 = reason3, reason4 = reason4, comment = comment });

    /// <summary>Requests the list of the player's last matches.</summary>
    public static void SendGetGameLog() => ConnV2.Send(new GameLogData());
}
