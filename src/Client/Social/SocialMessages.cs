namespace Vexillora.Client.Social;

/// <summary>Passes the server's messages about friends, chats and other players on to the screens.</summary>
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
    static void HandleChatMessage(JsonValue words)
    {
        Main.chatMsgData = words;
        Main.BroadcastToAll("OnChatMsgDataChanged", words);
    }

    [HandlesMessage("friend_messages")]
    static void HandleFriendMessages(JsonValue letters)
    {
        Main.friendMsgData = letters;
        Main.BroadcastToAll("OnFriendMsgDataChanged", letters);
    }

    [HandlesMessage("archive_messages")]
    static void HandleArchivedMessages(JsonValue letters)
    {
        Main.archiveMsgData = letters;
        Main.BroadcastToAll("OnArchiveMsgDataChanged", letters);
    }

    [HandlesMessage("friend_list")]
    static void HandleFriendList(JsonValue list)
    {
        Main.messagesChanged = false;
        Main.friendlistData = list;
        Main.BroadcastToAll("OnFriendlistData", list);
    }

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
        var word = message["notification"].Text;
        if (!notificationEvents.TryGetValue(word, out var broadcast)) return;
        Main.BroadcastToAll(broadcast, message);
        if (word != "friend_messages_changed") return;
        var isFromFriend = message["message"].Any(line => line["userid"] != Main.myData["userid"]);
        if (isFromFriend) Main.messagesChanged = true;
    }
}
