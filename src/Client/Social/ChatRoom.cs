namespace Vexillora.Client.Social;

/// <summary>A chat room, or a private conversation with a friend.</summary>
public sealed class Room
{
    /// <summary>Id of the chat room.</summary>
    public int id;

    /// <summary>Id of the friend in a private conversation.</summary>
    public int friend_id;

    public string name = "";

    /// <summary>Messages in the room, oldest first.</summary>
    public List<Message> messages = [];

    /// <summary>Highest id of all messages that this client has received in the room.</summary>
    public int lastSeen;
}

/// <summary>A message in a chat room or conversation.</summary>
public sealed class Message
{
    /// <summary>Kinds of message: from the game, from a player, and information that only this player sees, such as an invitation code.</summary>
    public enum MessageType { systemMessage, playerMessage, info }

    /// <summary>Id of the message on the server; 0 for messages that this client has created.</summary>
    public int id;

    /// <summary>Whether the player can save the message: yes if 0 (his own) or 1 (a friend's), no if 10 or more.</summary>
    public int flag;
    public string text = "", fromName = "";
    public int fromId;

    /// <summary>Id of the player whose profile the message's context menu opens; 0 for the sender's.</summary>
    public int profile;

    /// <summary>Unix time at which the message was written.</summary>
    public int time;

    /// <summary>
    /// Unix time at which the sender's membership of the Dragon Order (paying players) ends; 0 if unknown, as in a friend's private messages.
    /// </summary>
    public int vip_expire;

    public MessageType messageType;
    public int roomid;

    /// <summary>Id of the player whose profile the message's context menu opens: the one in "profile", or else the sender.</summary>
    public int Author => profile >= 1 ? profile : fromId;
}
