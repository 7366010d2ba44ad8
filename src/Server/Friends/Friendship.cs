using Vexillora.Server.Data;

namespace Vexillora.Server.Friends;

/// <summary>A player's stored data about one of his friends.</summary>
sealed class Friendship
{
    /// <summary>When one of the two friends last wrote to the other (Unix time in seconds).</summary>
    public long LastMessage { get; set; }
    public bool HasUnread { get; set; }
}

/// <summary>
/// An invitation to become friends, which is accepted with its code. If it has no receiver, anybody to whom the sender gives the code can accept it.
/// </summary>
sealed class Invitation : Document
{
    public string Code { get; set; } = "";
    public int Sender { get; set; }
    public int Receiver { get; set; }
}

/// <summary>The messages between two friends.</summary>
sealed class Conversation : Document
{
    /// <summary>Key of the conversation: the ids of both friends, the smaller one first, such as "1001-1005".</summary>
    public string Friends { get; set; } = "";

    /// <summary>The messages, oldest first.</summary>
    public List<FriendMessage> Letters { get; set; } = [];

    /// <summary>Returns the key of the conversation between two players, as stored in <see cref="Friends"/>.</summary>
    public static string Between(int player, int friend) => $"{Math.Min(player, friend)}-{Math.Max(player, friend)}";
}

/// <summary>A message from one friend to another.</summary>
/// <param name="Sender">Id of the player who wrote the message.</param>
/// <param name="Time">When the message was sent (Unix time in seconds).</param>
sealed record FriendMessage(int Number, int Sender, string Text, long Time);

/// <summary>Copy of a message that a player has put into his archive.</summary>
/// <param name="Sender">Name of the player who wrote the message.</param>
/// <param name="Time">When the message was sent (Unix time in seconds).</param>
sealed record ArchivedMessage(int Number, string Sender, string Text, long Time);
