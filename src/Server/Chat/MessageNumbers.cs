namespace Vexillora.Server.Chat;

/// <summary>Numbers the messages of all chats in one sequence, because clients remember hidden messages only by their numbers.</summary>
sealed class MessageNumbers(Realm realm)
{
    /// <summary>Number of the latest message. It starts with the seconds since 2024, so that no number is used again after a restart.</summary>
    int last = (int)Math.Max(0, realm.Calendar.Now - new DateTimeOffset(2024, 1, 1, 0, 0, 0, TimeSpan.Zero).ToUnixTimeSeconds());

    public int Next() => ++last;

    /// <summary>Makes all following numbers higher than the given one, which an existing message has. This is needed if the clock was set back.</summary>
    public void ContinueAfter(int known) => last = Math.Max(last, known);
}
