using static Vexillora.Client.Library.Library_helper;

namespace Vexillora.Client.Library;

/// <summary>
/// Stores the server's messages about the question library, where players write and review questions, and passes them to the screens.
/// </summary>
static class LibraryMessages
{
    [HandlesMessage("library")] static void HandleLibrary(JsonValue message) => Main.BroadcastToAll("OnLibraryLoaded", libraryStatData = message);
    [HandlesMessage("qmark")] static void HandleMarking(JsonValue message) => Main.BroadcastToAll("OnQMarkData", qMarkData = message);
    [HandlesMessage("qvote")] static void HandleVoting(JsonValue message) => Main.BroadcastToAll("OnQVoteData", qVoteData = message);
    [HandlesMessage("qdupl")] static void HandleDuplicates(JsonValue message) => Main.BroadcastToAll("OnQDuplingData", qDuplingData = message);
    [HandlesMessage("qread")] static void HandleReading(JsonValue message) => Main.BroadcastToAll("OnQReadData", qReadData = message);
    [HandlesMessage("qtest")] static void HandleQuiz(JsonValue message) => Main.BroadcastToAll("OnMiniquizLoaded", qTestData = message);
    [HandlesMessage("qrate")] static void HandleRating(JsonValue message) => Main.BroadcastToAll("OnRateLoaded", qRateData = message);
    [HandlesMessage("qpriv")] static void HandlePrivateQuestions(JsonValue message) => Main.BroadcastToAll("OnPrivQuestionsLoaded", qPrivData = message);
    [HandlesMessage("qpriv_count")]
    static void HandlePrivateCount(JsonValue message) => Main.BroadcastToAll("OnPrivQuestionsCountLoaded", qPrivCountData = message);
    [HandlesMessage("qlists")] static void HandleQuestionLists(JsonValue message) => Main.BroadcastToAll("OnQlistsDataLoaded", qListsData = message);
}
