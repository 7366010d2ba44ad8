using static Vexillora.Client.Library.Library_helper;

namespace Vexillora.Client.Library;

/// <summary>Passes the server's messages about the question library, where players write and review questions, to the screens.</summary>
static class LibraryMessages
{
    [HandlesMessage("library")] static void HandleLibrary(JsonValue m) => Main.BroadcastToAll("OnLibraryLoaded", libraryStatData = m);
    [HandlesMessage("qmark")] static void HandleMarking(JsonValue m) => Main.BroadcastToAll("OnQMarkData", qMarkData = m);
    [HandlesMessage("qvote")] static void HandleVoting(JsonValue m) => Main.BroadcastToAll("OnQVoteData", qVoteData = m);
    [HandlesMessage("qdupl")] static void HandleDuplicates(JsonValue m) => Main.BroadcastToAll("OnQDuplingData", qDuplingData = m);
    [HandlesMessage("qread")] static void HandleReading(JsonValue m) => Main.BroadcastToAll("OnQReadData", qReadData = m);
    [HandlesMessage("qtest")] static void HandleQuiz(JsonValue m) => Main.BroadcastToAll("OnMiniquizLoaded", qTestData = m);
    [HandlesMessage("qrate")] static void HandleRating(JsonValue m) => Main.BroadcastToAll("OnRateLoaded", qRateData = m);
    [HandlesMessage("qpriv")] static void HandlePrivateQuestions(JsonValue m) => Main.BroadcastToAll("OnPrivQuestionsLoaded", qPrivData = m);
    [HandlesMessage("qpriv_count")] static void HandlePrivateCount(JsonValue m) => Main.BroadcastToAll("OnPrivQuestionsCountLoaded", qPrivCountData = m);
    [HandlesMessage("qlists")] static void HandleQuestionLists(JsonValue m) => Main.BroadcastToAll("OnQlistsDataLoaded", qListsData = m);
}
