namespace Vexillora.Server.Chat;

/// <summary>
/// One count for everything that is said anywhere: clients keep one list of what they have hidden.
/// It begins at the clock, so that it never falls behind after a restart.
/// </summary>
sealed class MessageNumbers(Realm realm)
{
    int last = (int)Math.Max(0, realm.Calendar.Now - new DateTimeOffset(2024, 1, 1, 0, 0, 0, TimeSpan.Zero).ToUnixTimeSeconds());

    public int Next() => ++last;

    /// <summary>Something with this number is there already, from a day when the clock stood later.</summary>
    public void Follow(int known) => last = Math.Max(last, known);
}
