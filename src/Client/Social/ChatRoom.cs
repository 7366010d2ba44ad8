namespace Vexillora.Client.Social;

/// <summary>One chat room, or the conversation with one friend.</summary>
public sealed class Room
{
    public int id, friend_id;
    public string name = "";

    /// <summary>Oldest first.</summary>
    public List<Message> messages = [];

    /// <summary>The highest number of a message that ever came into it.</summary>
    public int lastSeen;
}

/// <summary>One chat line.</summary>
public sealed class Message
{
    public enum MessageType { systemMessage, playerMessage, info }

    /// <summary>The server's number; 0 for lines that the client makes.</summary>
    public int id;

    /// <summary>100 in rooms. Between friends 0 or 1 tells who wrote, and 10 more that the message is kept.</summary>
    public int flag;
    public string text = "", fromName = "";
    public int fromId;

    /// <summary>Whose profile it leads to instead of its author's.</summary>
    public int profile;
    public int time, vip_expire;
    public MessageType messageType;
    public int roomid;

    /// <summary>Who is meant by its menu.</summary>
    public int Author => profile >= 1 ? profile : fromId;
}
