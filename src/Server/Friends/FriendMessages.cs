using System.Text.Json.Nodes;
using Vexillora.Server.Chat;
using Vexillora.Server.Data;
using Vexillora.Server.Net;
using Vexillora.Server.Players;

namespace Vexillora.Server.Friends;

/// <summary>Messages between friends, and each player's archive of messages.</summary>
sealed class FriendMessages(Realm realm, MessageNumbers numbers)
{
    public const int MaxArchived = 100;
    const int MaxMessages = 200;

    readonly Documents<Conversation> conversations = realm.Database.Open<Conversation>("conversations", firstId: 1, "Friends");

    [Command("friend_message")]
    public string Write(Call call)
    {
        var (player, friendId, text) = (call.Player, call.Request.Number("friendid"), call.Request.Text("message").Trim());
        if (text == "") return "empty_message";
        if (text.Length > PlayerText.MaxMessageLength) return "invalid_message";
        if (!player.Friends.TryGetValue(friendId, out var mine) || realm.Players.Find(friendId) is not { } friend) return "no_such_friend";
        var conversation = Find(player.Id, friendId) ?? conversations.Add(new Conversation { Friends = Conversation.Between(player.Id, friendId) });
        if (conversation.Letters.LastOrDefault() is { } last) numbers.ContinueAfter(last.Number);
        conversation.Letters.Add(new FriendMessage(numbers.Next(), player.Id, text, realm.Calendar.Now));
        if (conversation.Letters.Count > MaxMessages) conversation.Letters.RemoveAt(0);
        conversations.Save(conversation);

        player.CountDeed("letter");
        mine.LastMessage = realm.Calendar.Now;
        var theirs = friend.Friends[player.Id];
        (theirs.LastMessage, theirs.HasUnread) = (realm.Calendar.Now, true);
        realm.Players.Save(player);
        realm.Players.Save(friend);
        foreach (var (reader, other) in ((Player, Player)[])[(player, friend), (friend, player)])
        {
            call.SendAfterReply(reader, CreateConversationMessage(reader, other.Id));
            call.SendAfterReply(reader, CreateNotification(player.Id));
            call.SendAfterReply(reader, FriendLists.CreateNotification("friend_list_changed")); // the list marks unread messages
        }
        return "";
    }

    static Message CreateNotification(int writer) => new(new JsonObject
    {
        ["type"] = "notification",
        ["notification"] = "friend_messages_changed",
        ["userid"] = writer,
        ["message"] = new JsonArray(new JsonObject { ["userid"] = writer }),
    });

    /// <summary>Sends the player all messages between him and one of his friends.</summary>
    /// <returns>An error code, or "" on success.</returns>
    [Command("friend_get_messages")]
    public string Read(Call call)
    {
        call.SendAfterReply(call.Player, CreateConversationMessage(call.Player, call.Request.Number("friendid")));
        return "";
    }

    /// <summary>Marks a friend's messages as read.</summary>
    /// <returns>An error code, or "" on success.</returns>
    [Command("friend_set_messages")]
    public string MarkRead(Call call)
    {
        if (!call.Player.Friends.TryGetValue(call.Request.Number("friendid"), out var friendship)) return "no_such_friend";
        if (!friendship.HasUnread) return "";
        friendship.HasUnread = false;
        realm.Players.Save(call.Player);
        call.SendAfterReply(call.Player, FriendLists.CreateNotification("friend_list_changed"));
        return "";
    }

    Message CreateConversationMessage(Player reader, int friendId) => new(new JsonObject
    {
        ["type"] = "friend_messages",
        ["friendid"] = friendId,
        ["messages"] = new JsonArray([.. (Find(reader.Id, friendId)?.Letters ?? []).Select(letter => new JsonObject
        {
            // 10 is added for archived messages.
            ["incoming"] = (letter.Sender == friendId ? 1 : 0) + (reader.Kept.Exists(kept => kept.Number == letter.Number) ? 10 : 0),
            ["msgid"] = letter.Number,
            ["message"] = letter.Text,
            ["time"] = letter.Time,
        })]),
    });

    /// <summary>Returns the messages between two friends, oldest first.</summary>
    public IReadOnlyList<FriendMessage> Between(int player, int friend) => Find(player, friend)?.Letters ?? [];

    Conversation? Find(int player, int friend) => conversations.First("Friends = $friends", ("$friends", Conversation.Between(player, friend)));

    /// <summary>Copies a message to the player's archive. Returns an error code, or "" on success.</summary>
    [Command("friend_archive")]
    public string Archive(Call call)
    {
        var (player, number) = (call.Player, call.Request.Number("msgid"));
        var letter = player.Friends.Keys
            .Select(friend => Find(player.Id, friend)?.Letters.Find(letter => letter.Number == number))
            .FirstOrDefault(letter => letter is not null);
        if (letter is null) return "no_such_message";
        if (player.Kept.Count >= MaxArchived) return "archive_limit_reached";
        if (player.Kept.Exists(kept => kept.Number == number)) return "";
        player.Kept.Add(new ArchivedMessage(number, realm.Players.Find(letter.Sender)?.Name ?? "", letter.Text, letter.Time));
        return SaveArchive(call);
    }

    /// <summary>Deletes a message from the player's archive. Returns an error code, or "" on success.</summary>
    [Command("friend_del_archives")]
    public string DeleteArchived(Call call)
    {
        if (call.Player.Kept.RemoveAll(kept => kept.Number == call.Request.Number("msgid")) == 0) return "no_such_message";
        return SaveArchive(call);
    }

    string SaveArchive(Call call)
    {
        realm.Players.Save(call.Player);
        call.SendAfterReply(call.Player, FriendLists.CreateNotification("friend_archives_changed"));
        return "";
    }

    /// <summary>Sends the player the messages in his archive.</summary>
    /// <returns>An error code, or "" on success.</returns>
    [Command("friend_get_archives")]
    public string ListArchived(Call call)
    {
        call.SendAfterReply(call.Player, new Message(new JsonObject
        {
            ["type"] = "archive_messages",
            ["messages"] = new JsonArray([.. call.Player.Kept.Select(kept => new JsonObject
            {
                ["msgid"] = kept.Number,
                ["message"] = kept.Text,
                ["name"] = kept.Sender,
                ["time"] = kept.Time,
            })]),
        }));
        return "";
    }
}
