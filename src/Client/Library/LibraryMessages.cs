using static Vexillora.Client.Library.Library_helper;

namespace Vexillora.Client.Library;

/// <summary>Passes the server's messages about the question library, where players write and review questions, to the screens.</summary>
static class LibraryMessages
{
    [Told("library")] static void TakeLibrary(JsonValue m) => Main.BroadcastToAll("OnLibraryLoaded", libraryStatData = m);
    [Told("qmark")] static void TakeMarking(JsonValue m) => Main.BroadcastToAll("OnQMarkData", qMarkData = m);
    [Told("qvote")] static void TakeVoting(JsonValue m) => Main.BroadcastToAll("OnQVoteData", qVoteData = m);
    [Told("qdupl")] static void TakeDuplicates(JsonValue m) => Main.BroadcastToAll("OnQDuplingData", qDuplingData = m);
    [Told("qread")] static void TakeReading(JsonValue m) => Main.BroadcastToAll("OnQReadData", qReadData = m);
    [Told("qtest")] static void TakeQuiz(JsonValue m) => Main.BroadcastToAll("OnMiniquizLoaded", qTestData = m);
    [Told("qrate")] static void TakeRating(JsonValue m) => Main.BroadcastToAll("OnRateLoaded", qRateData = m);
    [Told("qpriv")] static void TakePrivate(JsonValue m) => Main.BroadcastToAll("OnPrivQuestionsLoaded", qPrivData = m);
    [Told("qpriv_count")] static void TakePrivateCount(JsonValue m) => Main.BroadcastToAll("OnPrivQuestionsCountLoaded", qPrivCountData = m);
    [Told("qlists")] static void TakeLists(JsonValue m) => Main.BroadcastToAll("OnQlistsDataLoaded", qListsData = m);
}
