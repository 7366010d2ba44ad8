namespace Vexillora.Client.Social;

/// <summary>A chat room, or the private conversation with a friend.</summary>
public sealed class Room
{
    public int id, friend_id;
    public string name = "";

    /// <summary>The room's messages, oldest first.</summary>
    public List<Message> messages = [];

    /// <summary>Highest id of all messages that the room has received.</summary>
    public int lastSeen;
}

/// <summary>A message in a chat.</summary>
public sealed class Message
{
    public enum MessageType { systemMessage, playerMessage, info }

    /// <summary>The server's id of the message; 0 for messages that the client creates.</summary>
    public int id;

    /// <summary>
    /// Origin of the message. In private conversations 0 for the player and 1 for his friend, plus 10 if the player has saved the message; in
    /// chat rooms always 100.
    /// </summary>
    public int flag;
    public string text = "", fromName = "";
    public int fromId;

    /// <summary>Id of the player whose profile a click on the message opens; 0 for the author.</summary>
    public int profile;
    public int time, vip_expire;
    public MessageType messageType;
    public int roomid;

    /// <summary>Id of the player whose profile a click on the message opens.</summary>
    public int Author => profile >= 1 ? profile : fromId;
}
