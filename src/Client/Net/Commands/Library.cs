namespace Vexillora.Client.Net;

public class LoadLibraryData() : CommandRecord("library");
public class QuestionMarkingLoadData() : CommandRecord("qmark_load") { public int qid; }
public class QuestionVoteLoadData() : CommandRecord("qvote_load") { public int qid; }
public class QuestionDuplingLoadData() : CommandRecord("qdupl_load") { public int qid; }
public class QuestionReadingLoadData() : CommandRecord("qread_load") { public int qid; }
public class QuestionMarkingSkipData() : CommandRecord("qmark_skip") { public int qid; }
public class QuestionVoteSkipData() : CommandRecord("qvote_skip") { public int qid; }
public class QuestionDuplingSkipData() : CommandRecord("qdupl_skip") { public int qid; }
public class QuestionQReadSkipData() : CommandRecord("qread_skip") { public int qid; }
public class QuestionMarkingData2() : CommandRecord("qmark_mark") { public int qid; }
public class LoadMiniquizData() : CommandRecord("qtest_load") { public int qid; }
public class QuestionTestSkipData() : CommandRecord("qtest_skip") { public bool daily; public int qid; }
public class LoadRateData() : CommandRecord("qrate_load") { public int qid; }
public class LoadPrivateQuestionsData() : CommandRecord("qpriv_list");
public class LoadrivateQuestiosCountData() : CommandRecord("qpriv_count");
public class DeletePrivateQuestionsData() : CommandRecord("qpriv_delete") { public int qid; }
public class LoadQlistData() : CommandRecord("qlists");
public class LoadSeasonQListInfoData() : CommandRecord("season_qlist_info");
public class LoadSeasonQListMCQData() : CommandRecord("season_qlist_question") { public int qtype = 1; }
public class LoadSeasonQListGQData() : CommandRecord("season_qlist_question") { public int qtype = 2; }

/// <summary>Part of ConnectionManager that sends commands about the question library, where players check and write questions.</summary>
public partial class ConnectionManager
{
    public static void SendLoadLibrary() => ConnV2.Send(new LoadLibraryData());
    public static void SendLoadQuestionMarking(int qid) => ConnV2.Send(new QuestionMarkingLoadData { qid = qid });
    public static void SendLoadQuestionVote(int qid) => ConnV2.Send(new QuestionVoteLoadData { qid = qid });
    public static void SendLoadQuestionDupling(int qid) => ConnV2.Send(new QuestionDuplingLoadData { qid = qid });
    public static void SendLoadQuestionReading(int qid) => ConnV2.Send(new QuestionReadingLoadData { qid = qid });
    public static void SendSkipQuestionMarking(int qid) => ConnV2.Send(new QuestionMarkingSkipData { qid = qid });
    public static void SendSkipQuestionVote(int qid) => ConnV2.Send(new QuestionVoteSkipData { qid = qid });
    public static void SendSkipQuestionDupling(int qid) => ConnV2.Send(new QuestionDuplingSkipData { qid = qid });
    public static void SendSkipQuestionQRead(int qid) => ConnV2.Send(new QuestionQReadSkipData { qid = qid });

    public static void SendSaveQuestionMarking(JsonValue verdict) => SendCommand("qmark_save", verdict);
    public static void SendSaveQuestionVote(JsonValue verdict) => SendCommand("qvote_save", verdict);
    public static void SendSaveQuestionDupling(JsonValue verdict) => SendCommand("qdupl_save", verdict);
    public static void SendSaveQuestionQRead(JsonValue verdict) => SendCommand("qread_save", verdict);
    public static void SendSaveNewQuestion(JsonValue question) => SendCommand("qsend_save", question);

    /// <summary>
    /// Saves one of the player's own questions, or switches it on or off. These questions have no topic, so the field "theme" is removed.
    /// </summary>
    public static void SendSaveNewPrivateQuestion(JsonValue question)
    {
        question.Remove("theme");
        SendCommand("qpriv_save", question);
    }

    public static void SendQuestionMarking2(int qid) => ConnV2.Send(new QuestionMarkingData2 { qid = qid });
    public static void SendLoadRate(int qid) => ConnV2.Send(new LoadRateData { qid = qid });
    public static void SendSaveRate(JsonValue rating) => SendCommand("qrate_save", rating);
    public static void SendSkipRate(JsonValue rating) => SendCommand("qrate_skip", rating);

    public static void SendLoadMiniquiz(int qid) => ConnV2.Send(new LoadMiniquizData { qid = qid });
    public static void SendSkipQuestionTest(int qid, bool daily) => ConnV2.Send(new QuestionTestSkipData { daily = daily, qid = qid });
    public static void SendSaveQuestionTest(JsonValue answer) => SendCommand("qtest_save", answer);

    public static void SendLoadPrivateQuestions() => ConnV2.Send(new LoadPrivateQuestionsData());
    public static void SendLoadPrivateQuestionsCount() => ConnV2.Send(new LoadrivateQuestiosCountData());
    public static void SendDeletePrivateQuestion(int qid) => ConnV2.Send(new DeletePrivateQuestionsData { qid = qid });
    public static void SendLoadQlistsData() => ConnV2.Send(new LoadQlistData());

    public static void SendLoadSeasonQListInfo() => ConnV2.Send(new LoadSeasonQListInfoData());
    public static void SendLoadSeasonQListMCQ() => ConnV2.Send(new LoadSeasonQListMCQData());
    public static void SendLoadSeasonQListGQ() => ConnV2.Send(new LoadSeasonQListGQData());

    static void SendCommand(string command, JsonValue message)
    {
        message["type"] = "command";
        message["command"] = command;
        ConnV2.SendJson(message);
    }
}
