namespace Vexillora.Client.Social;

/// <summary>Passes the server's messages about friends, chats and other players to the screens.</summary>
static class SocialMessages
{
    [Told("chatroom")] static void TakeRoom(JsonValue room) => Main.BroadcastToAll("OnChatDataChanged", Main.chatData = room);
    [Told("chatmessage")] static void TakeWords(JsonValue words) => Main.BroadcastToAll("OnChatMsgDataChanged", Main.chatMsgData = words);
    [Told("friend_messages")] static void TakeLetters(JsonValue letters) => Main.BroadcastToAll("OnFriendMsgDataChanged", Main.friendMsgData = letters);
    [Told("archive_messages")] static void TakeOldLetters(JsonValue letters) => Main.BroadcastToAll("OnArchiveMsgDataChanged", Main.archiveMsgData = letters);
    [Told("profiles")] static void TakeProfiles(JsonValue players) => Main.BroadcastToAll("OnProfileDataLoaded", players);
    [Told("mygames")] static void TakeGames(JsonValue games) => Main.BroadcastToAll("OnGameLogLoaded", games);

    [Told("friend_list")]
    static void TakeFriends(JsonValue list)
    {
        Main.messagesChanged = false;
        Main.BroadcastToAll("OnFriendlistData", Main.friendlistData = list);
    }

    static readonly Dictionary<string, string> news = new()
    {
        ["friend_list_changed"] = "OnFriendlistChanged",
        ["friend_messages_changed"] = "OnFriendMessagesChanged",
        ["friend_online_changed"] = "OnFriendOnlineChanged",
        ["friend_archives_changed"] = "OnFriendArchivesChanged",
    };

    [Told("notification")]
    static void TakeNews(JsonValue message)
    {
        var word = message["notification"].Text;
        if (!news.TryGetValue(word, out var broadcast)) return;
        Main.BroadcastToAll(broadcast, message);
        if (word == "friend_messages_changed" && message["message"].Any(line => line["userid"] != Main.myData["userid"])) Main.messagesChanged = true;
    }
}
