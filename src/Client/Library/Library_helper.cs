namespace Vexillora.Client.Library;

/// <summary>The question library's last message of each kind.</summary>
public static class Library_helper
{
    [Belongs(Of.Player)]
    public static JsonValue libraryStatData = JsonValue.Missing, qMarkData = JsonValue.Missing, qVoteData = JsonValue.Missing, qDuplingData = JsonValue.Missing,
        qReadData = JsonValue.Missing, qTestData = JsonValue.Missing, qRateData = JsonValue.Missing, qPrivData = JsonValue.Missing,
        qPrivCountData = JsonValue.Missing, qListsData = JsonValue.Missing;

    /// <summary>The request that the screens fill before it is sent.</summary>
    public static JsonValue qSendData = new();
}
