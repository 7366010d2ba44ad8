namespace Vexillora.Client.Social;

/// <summary>Passes the server's messages about friends, chats and profiles to the screens.</summary>
static class SocialMessages
{
    [HandlesMessage("profiles")] static void HandleProfiles(JsonValue players) => Main.BroadcastToAll("OnProfileDataLoaded", players);
    [HandlesMessage("mygames")] static void HandleGameLog(JsonValue games) => Main.BroadcastToAll("OnGameLogLoaded", games);

    [HandlesMessage("chatroom")]
    static void HandleChatRoom(JsonValue room)
    {
        Main.chatData = room;
        Main.BroadcastToAll("OnChatDataChanged", room);
    }

    [HandlesMessage("chatmessage")]
    static void HandleChatMessage(JsonValue message)
    {
        Main.chatMsgData = message;
        Main.BroadcastToAll("OnChatMsgDataChanged", message);
    }

    [HandlesMessage("friend_messages")]
    static void HandleFriendMessages(JsonValue messages)
    {
        Main.friendMsgData = messages;
        Main.BroadcastToAll("OnFriendMsgDataChanged", messages);
    }

    [HandlesMessage("archive_messages")]
    static void HandleArchivedMessages(JsonValue messages)
    {
        Main.archiveMsgData = messages;
        Main.BroadcastToAll("OnArchiveMsgDataChanged", messages);
    }

    [HandlesMessage("friend_list")]
    static void HandleFriendList(JsonValue list)
    {
        Main.messagesChanged = false;
        Main.friendlistData = list;
        Main.BroadcastToAll("OnFriendlistData", list);
    }

    /// <summary>Events that are sent to all screens, by the type of the server's notification about friends.</summary>
    static readonly Dictionary<string, string> notificationEvents = new()
    {
        ["friend_list_changed"] = "OnFriendlistChanged",
        ["friend_messages_changed"] = "OnFriendMessagesChanged",
        ["friend_online_changed"] = "OnFriendOnlineChanged",
        ["friend_archives_changed"] = "OnFriendArchivesChanged",
    };

    [HandlesMessage("notification")]
    static void HandleNotification(JsonValue message)
    {
        var notification = message["notification"].Text;
        if (!notificationEvents.TryGetValue(notification, out var broadcast)) return;
        Main.BroadcastToAll(broadcast, message);
        if (notification != "friend_messages_changed") return;
        var isFromFriend = message["message"].Any(line => line["userid"] != Main.myData["userid"]);
        if (isFromFriend) Main.messagesChanged = true;
    }
}
