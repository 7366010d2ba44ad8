using Vexillora.Server.Data;

namespace Vexillora.Server.Friends;

/// <summary>What is stored for a player about one of his friends.</summary>
sealed class Friendship
{
    public long LastMessage { get; set; }
    public bool HasUnread { get; set; }
}

/// <summary>An invitation to become friends. Without a receiver, its sender can give the code to anybody.</summary>
sealed class Invitation : Document
{
    public string Code { get; set; } = "";
    public int Sender { get; set; }
    public int Receiver { get; set; }
}

/// <summary>The messages between two friends.</summary>
sealed class Conversation : Document
{
    public string Friends { get; set; } = "";
    public List<FriendMessage> Letters { get; set; } = [];

    public static string Between(int one, int other) => $"{Math.Min(one, other)}-{Math.Max(one, other)}";
}

sealed record FriendMessage(int Number, int Sender, string Text, long Time);

/// <summary>Copy of a message that a player has put into his archive.</summary>
sealed record ArchivedMessage(int Number, string Sender, string Text, long Time);
