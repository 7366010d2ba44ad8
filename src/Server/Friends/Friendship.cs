using Vexillora.Server.Data;

namespace Vexillora.Server.Friends;

/// <summary>What a player keeps about one friend.</summary>
sealed class Friendship
{
    public long LastMessage { get; set; }
    public bool HasUnread { get; set; }
}

/// <summary>An offer of friendship. Without a receiver it is a code that its maker hands to somebody himself.</summary>
sealed class Invitation : Document
{
    public string Code { get; set; } = "";
    public int Sender { get; set; }
    public int Receiver { get; set; }
}

/// <summary>What two friends wrote to each other.</summary>
sealed class Conversation : Document
{
    public string Friends { get; set; } = "";
    public List<Letter> Letters { get; set; } = [];

    public static string Between(int one, int other) => $"{Math.Min(one, other)}-{Math.Max(one, other)}";
}

sealed record Letter(int Number, int Sender, string Text, long Time);

/// <summary>A message that a player keeps for good.</summary>
sealed record KeptLetter(int Number, string Sender, string Text, long Time);
