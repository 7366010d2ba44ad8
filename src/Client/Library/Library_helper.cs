namespace Vexillora.Client.Library;

/// <summary>The question library's last message of each kind.</summary>
public static class Library_helper
{
    [Belongs(Of.Player)]
    public static JsonValue libraryStatData = JsonValue.Missing, qMarkData = JsonValue.Missing, qVoteData = JsonValue.Missing, qDuplingData = JsonValue.Missing,
        qReadData = JsonValue.Missing, qTestData = JsonValue.Missing, qRateData = JsonValue.Missing, qPrivData = JsonValue.Missing,
        qPrivCountData = JsonValue.Missing, qListsData = JsonValue.Missing;

    /// <summary>How many questions of his own the player can play with.</summary>
    public static void LoadPrivateQuestionsCount()
    {
        LoadingRibbon.Show();
        ConnectionManager.SendLoadPrivateQuestionsCount();
    }

    /// <summary>The public lists of questions.</summary>
    public static void LoadQlistsData()
    {
        LoadingRibbon.Show();
        ConnectionManager.SendLoadQlistsData();
    }

    /// <summary>The request that the screens fill before it is sent.</summary>
    public static JsonValue qSendData = new();
}
