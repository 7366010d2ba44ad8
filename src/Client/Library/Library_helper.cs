namespace Vexillora.Client.Library;

/// <summary>The question library's last message of each kind.</summary>
public static class Library_helper
{
    public static JsonValue libraryStatData = JsonValue.Missing, qMarkData = JsonValue.Missing, qVoteData = JsonValue.Missing, qDuplingData = JsonValue.Missing,
        qReadData = JsonValue.Missing, qTestData = JsonValue.Missing, qRateData = JsonValue.Missing, qPrivData = JsonValue.Missing,
        qPrivCountData = JsonValue.Missing, qListsData = JsonValue.Missing;

    static int owner;

    /// <summary>Somebody else's questions are nobody's business: they go when another player logs in.</summary>
    public static void BelongTo(int userid)
    {
        if (owner != userid && owner != 0)
            libraryStatData = qMarkData = qVoteData = qDuplingData = qReadData = qTestData = qRateData = qPrivData = qPrivCountData = qListsData = JsonValue.Missing;
        owner = userid;
    }

    /// <summary>The request that the screens fill before it is sent.</summary>
    public static JsonValue qSendData = new();
}
