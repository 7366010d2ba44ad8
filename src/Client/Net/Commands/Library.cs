namespace Vexillora.Client.Net;

public class LoadLibraryData() : CommandRecord("library");
/// <summary>Requests a question for the player to improve, reject or translate. "qid" is the id of this task.</summary>
public class QuestionMarkingLoadData() : CommandRecord("qmark_load") { public int qid; }
/// <summary>Requests a question that somebody else has improved or rejected, for the player to judge. "qid" is the id of this task.</summary>
public class QuestionVoteLoadData() : CommandRecord("qvote_load") { public int qid; }
/// <summary>Requests two similar questions, for the player to decide whether they are the same. "qid" is the id of this task.</summary>
public class QuestionDuplingLoadData() : CommandRecord("qdupl_load") { public int qid; }
/// <summary>Requests an English translation of a question, for the player to check. "qid" is the id of this task.</summary>
public class QuestionReadingLoadData() : CommandRecord("qread_load") { public int qid; }
/// <summary>Skips the task to improve, reject or translate a question. "qid" is the task's id.</summary>
public class QuestionMarkingSkipData() : CommandRecord("qmark_skip") { public int qid; }
/// <summary>Skips the task to judge how somebody else has improved or rejected a question. "qid" is the task's id.</summary>
public class QuestionVoteSkipData() : CommandRecord("qvote_skip") { public int qid; }
/// <summary>Skips the task to decide whether two similar questions are the same. "qid" is the task's id.</summary>
public class QuestionDuplingSkipData() : CommandRecord("qdupl_skip") { public int qid; }
/// <summary>Skips the task to check the English translation of a question. "qid" is the task's id.</summary>
public class QuestionQReadSkipData() : CommandRecord("qread_skip") { public int qid; }
/// <summary>Reports a faulty version of a question, after the player has compared two versions. "qid" is the faulty version's id.</summary>
public class QuestionMarkingData2() : CommandRecord("qmark_mark") { public int qid; }
/// <summary>Requests a newly written question, for the player to test. "qid" is the id of this task.</summary>
public class LoadMiniquizData() : CommandRecord("qtest_load") { public int qid; }
/// <summary>Skips the task to test a newly written question. If "daily" is true, the player gets no more such tasks today.</summary>
public class QuestionTestSkipData() : CommandRecord("qtest_skip") { public bool daily; public int qid; }
/// <summary>Requests two versions of a question, for the player to choose the better one. "qid" is the id of this task.</summary>
public class LoadRateData() : CommandRecord("qrate_load") { public int qid; }
public class LoadPrivateQuestionsData() : CommandRecord("qpriv_list");
public class LoadrivateQuestiosCountData() : CommandRecord("qpriv_count");
public class DeletePrivateQuestionsData() : CommandRecord("qpriv_delete") { public int qid; }
/// <summary>Requests the names of the public question lists.</summary>
public class LoadQlistData() : CommandRecord("qlists");
/// <summary>Requests the name of the question list that is featured this season.</summary>
public class LoadSeasonQListInfoData() : CommandRecord("season_qlist_info");
/// <summary>Requests a question with four answers ("qtype" 1) from the question list that is featured this season.</summary>
public class LoadSeasonQListMCQData() : CommandRecord("season_qlist_question") { public int qtype = 1; }
/// <summary>Requests a question whose answer is a number ("qtype" 2) from the question list that is featured this season.</summary>
public class LoadSeasonQListGQData() : CommandRecord("season_qlist_question") { public int qtype = 2; }

/// <summary>Part of ConnectionManager that sends commands about the question library, where players check and write questions.</summary>
public partial class ConnectionManager
{
    /// <summary>Requests the data for the start page of the question library.</summary>
    public static void SendLoadLibrary() => ConnV2.Send(new LoadLibraryData());
    /// <summary>Requests a question for the player to improve, reject or translate. "qid" is the id of this task.</summary>
    public static void SendLoadQuestionMarking(int qid) => ConnV2.Send(new QuestionMarkingLoadData { qid = qid });
    /// <summary>Requests a question that somebody else has improved or rejected, for the player to judge. "qid" is the id of this task.</summary>
    public static void SendLoadQuestionVote(int qid) => ConnV2.Send(new QuestionVoteLoadData { qid = qid });
    /// <summary>Requests two similar questions, for the player to decide whether they are the same. "qid" is the id of this task.</summary>
    public static void SendLoadQuestionDupling(int qid) => ConnV2.Send(new QuestionDuplingLoadData { qid = qid });
    /// <summary>Requests an English translation of a question, for the player to check. "qid" is the id of this task.</summary>
    public static void SendLoadQuestionReading(int qid) => ConnV2.Send(new QuestionReadingLoadData { qid = qid });
    /// <summary>Skips the task to improve, reject or translate a question. "qid" is the task's id.</summary>
    public static void SendSkipQuestionMarking(int qid) => ConnV2.Send(new QuestionMarkingSkipData { qid = qid });
    /// <summary>Skips the task to judge how somebody else has improved or rejected a question. "qid" is the task's id.</summary>
    public static void SendSkipQuestionVote(int qid) => ConnV2.Send(new QuestionVoteSkipData { qid = qid });
    /// <summary>Skips the task to decide whether two similar questions are the same. "qid" is the task's id.</summary>
    public static void SendSkipQuestionDupling(int qid) => ConnV2.Send(new QuestionDuplingSkipData { qid = qid });
    /// <summary>Skips the task to check the English translation of a question. "qid" is the task's id.</summary>
    public static void SendSkipQuestionQRead(int qid) => ConnV2.Send(new QuestionQReadSkipData { qid = qid });

    /// <summary>Sends a question that the player has improved, translated or rejected.</summary>
    /// <param name="verdict">
    /// Id of the task ("qid"), what the player has done ("reason": "newgood" for improved, "global" for translated, "unfit" for rejected), his
    /// explanation ("comment"), and the question's texts (see <see cref="Library_helper.ParseQuestionToQSendData"/>).
    /// </param>
    public static void SendSaveQuestionMarking(JsonValue verdict) => SendCommand("qmark_save", verdict);
    /// <summary>Sends the player's judgement of a question that somebody else has improved or rejected.</summary>
    /// <param name="verdict">
    /// Id of the task ("qid") and judgement ("vote"): "newgood" (now it is better), "oldgood" (it was good before), "notgood" (it needs improving) or
    /// "unfit" (it is useless).
    /// </param>
    public static void SendSaveQuestionVote(JsonValue verdict) => SendCommand("qvote_save", verdict);
    /// <summary>Sends whether two similar questions are the same.</summary>
    /// <param name="verdict">Id of the task ("qid") and decision ("vote"): "unfit" if the questions are the same, "oldgood" if they differ.</param>
    public static void SendSaveQuestionDupling(JsonValue verdict) => SendCommand("qdupl_save", verdict);
    /// <summary>Sends whether the English translation of a question is right.</summary>
    /// <param name="verdict">Id of the task ("qid") and decision ("vote"): "oldgood" if the translation is right, "unfit" if it is wrong.</param>
    public static void SendSaveQuestionQRead(JsonValue verdict) => SendCommand("qread_save", verdict);
    /// <summary>Submits a question that the player has written for the question library, so that it can appear in everybody's matches.</summary>
    public static void SendSaveNewQuestion(JsonValue question) => SendCommand("qsend_save", question);

    /// <summary>
    /// Saves a private question (one that the player has written for his own matches), or switches it on or off. Private questions have no topic, so
    /// the field "theme" is removed.
    /// </summary>
    public static void SendSaveNewPrivateQuestion(JsonValue question)
    {
        question.Remove("theme");
        SendCommand("qpriv_save", question);
    }

    /// <summary>Reports a faulty version of a question, after the player has compared two versions. "qid" is the faulty version's id.</summary>
    public static void SendQuestionMarking2(int qid) => ConnV2.Send(new QuestionMarkingData2 { qid = qid });
    /// <summary>Requests two versions of a question, for the player to choose the better one. "qid" is the id of this task.</summary>
    public static void SendLoadRate(int qid) => ConnV2.Send(new LoadRateData { qid = qid });
    /// <summary>Sends which of two versions of a question is better.</summary>
    /// <param name="rating">
    /// Id of the task ("qid") and decision ("vote"): "oldgood", "newgood", "allgood" (both are good) or "notgood" (neither is).
    /// </param>
    public static void SendSaveRate(JsonValue rating) => SendCommand("qrate_save", rating);
    /// <summary>Skips the task to compare two versions of a question. "rating" contains the task's id ("qid").</summary>
    public static void SendSkipRate(JsonValue rating) => SendCommand("qrate_skip", rating);

    /// <summary>Requests a newly written question, for the player to test. "qid" is the id of this task.</summary>
    public static void SendLoadMiniquiz(int qid) => ConnV2.Send(new LoadMiniquizData { qid = qid });
    /// <summary>Skips a newly written question that the player was asked to test. If "daily" is true, he isn't asked again today.</summary>
    public static void SendSkipQuestionTest(int qid, bool daily) => ConnV2.Send(new QuestionTestSkipData { daily = daily, qid = qid });
    /// <summary>Sends the player's judgement of a newly written question that he has tested.</summary>
    public static void SendSaveQuestionTest(JsonValue answer) => SendCommand("qtest_save", answer);

    /// <summary>Requests the questions that the player has written for his own matches.</summary>
    public static void SendLoadPrivateQuestions() => ConnV2.Send(new LoadPrivateQuestionsData());
    /// <summary>Requests how many of the player's private questions (for his own matches) are switched on.</summary>
    public static void SendLoadPrivateQuestionsCount() => ConnV2.Send(new LoadrivateQuestiosCountData());
    public static void SendDeletePrivateQuestion(int qid) => ConnV2.Send(new DeletePrivateQuestionsData { qid = qid });
    /// <summary>Requests the public question lists from which streamers choose the questions of a mass duel (two large teams).</summary>
    public static void SendLoadQlistsData() => ConnV2.Send(new LoadQlistData());

    /// <summary>Requests the name of the season's special subject, such as the sea, about which there is a public list of questions.</summary>
    public static void SendLoadSeasonQListInfo() => ConnV2.Send(new LoadSeasonQListInfoData());
    /// <summary>Requests a question with four answers about the season's special subject, such as the sea.</summary>
    public static void SendLoadSeasonQListMCQ() => ConnV2.Send(new LoadSeasonQListMCQData());
    /// <summary>Requests a question whose answer is a number, about the season's special subject, such as the sea.</summary>
    public static void SendLoadSeasonQListGQ() => ConnV2.Send(new LoadSeasonQListGQData());

    /// <summary>Sends a command whose other fields are already in "message".</summary>
    static void SendCommand(string command, JsonValue message)
    {
        message["type"] = "command";
        message["command"] = command;
        ConnV2.SendJson(message);
    }
}
