namespace Vexillora.Client.Library;

/// <summary>
/// What the screens of the question library share: the task in hand, the server's last message of each kind, and the answer that
/// is being written. Each of these screens has one; it hears the server's answers and leads on to the next task.
/// </summary>
public sealed class Library_helper : Component
{
    /// <summary>Bits of "send_daily": the player has sent such a question on this topic today.</summary>
    [Flags]
    public enum libraryTopicsFlags
    {
        t1_mcq = 1, t2_mcq = 2, t3_mcq = 4, t4_mcq = 8, t5_mcq = 16, t6_mcq = 32, t7_mcq = 64, t8_mcq = 128, t9_mcq = 256, t10_mcq = 512,
        t1_guess = 1024, t2_guess = 2048, t3_guess = 4096, t4_guess = 8192, t5_guess = 16384, t6_guess = 32768, t7_guess = 65536,
        t8_guess = 131072, t9_guess = 262144, t10_guess = 524288,
    }

    /// <summary>What was sent can't be sent again before its answer, but for so long at most.</summary>
    const double Patience = 3;

    /// <summary>The members of "mydata" that name a waiting task. Of several review tasks the last one here comes first.</summary>
    static readonly (string Counter, string Kind)[] reviews =
        [("question_reading", "reading"), ("question_dupling", "dupling"), ("question_voting", "voting"), ("question_marking", "marking")];

    static readonly string[] counters = [.. reviews.Select(review => review.Counter), "question_testing", "question_rating"];

    public static Library_helper? instance;

    /// <summary>"marking", "voting", "dupling", "reading" (which is "qread" once it is loaded), "new" in the editor, or nothing.</summary>
    [Belongs(Of.Player)]
    public static string actQuestionTaskType = "";

    /// <summary>"mcq" or "guess".</summary>
    [Belongs(Of.Player)]
    public static string actQuestionType = "";

    [Belongs(Of.Player)]
    public static int actQuestionId;

    /// <summary>"loading" or "ready".</summary>
    [Belongs(Of.Player)]
    public static string actQuestionState = "";

    [Belongs(Of.Player)]
    public static JsonValue qMarkData = JsonValue.Missing, qVoteData = JsonValue.Missing, qDuplingData = JsonValue.Missing, qReadData = JsonValue.Missing,
        libraryStatData = JsonValue.Missing, qPrivData = JsonValue.Missing, qTestData = JsonValue.Missing, qPrivCountData = JsonValue.Missing,
        qListsData = JsonValue.Missing, qRateData = JsonValue.Missing;

    /// <summary>The answer that the screens write before it is sent.</summary>
    [Belongs(Of.Player)]
    public static JsonValue qSendData = JsonValue.Missing;

    /// <summary>The colours behind a line that was changed, and one that wasn't.</summary>
    public static string fixedColor = "ink.wet", defaultColor = "#FFFFFF";

    /// <summary>The question that was last asked for, and the moment until which a sent answer is awaited.</summary>
    [Belongs(Of.Run)] static int asked;
    [Belongs(Of.Run)] static double awaited;

    public string editedTextColor = "ink.wet";

    public Library_dialog_error_theme? dialogErrorTheme => Node.Find<Library_dialog_error_theme>(nameof(dialogErrorTheme));

    protected override void Created()
    {
        instance = this;
        Drafts.PutAside();
        fixedColor = editedTextColor;
    }

    // Asking

    /// <summary>Chooses the review task that comes next, and asks for it.</summary>
    public static bool CheckActQuestion()
    {
        (actQuestionTaskType, actQuestionState, actQuestionId) = ("", "", 0);
        foreach (var (counter, kind) in reviews)
            if (Main.myData[counter] is var waiting && waiting != 0) (actQuestionTaskType, actQuestionId) = (kind, waiting.Int);
        LoadQuestion();
        return actQuestionId > 0;
    }

    public static void LoadQuestion()
    {
        if (actQuestionId <= 0) return;
        LoadingRibbon.Show();
        (actQuestionState, qSendData, asked) = ("loading", JsonValue.Missing, actQuestionId);
        Send(actQuestionTaskType switch
        {
            "voting" => ConnectionManager.SendLoadQuestionVote,
            "marking" => ConnectionManager.SendLoadQuestionMarking,
            "dupling" => ConnectionManager.SendLoadQuestionDupling,
            "reading" => ConnectionManager.SendLoadQuestionReading,
            _ => null,
        });
    }

    public static void LoadLibrary()
    {
        LoadingRibbon.Show();
        libraryStatData = JsonValue.Missing;
        ConnectionManager.SendLoadLibrary();
    }

    public static void LoadPrivateQuestions()
    {
        LoadingRibbon.Show();
        qPrivData = JsonValue.Missing;
        ConnectionManager.SendLoadPrivateQuestions();
    }

    public static void LoadPrivateQuestionsCount()
    {
        LoadingRibbon.Show();
        ConnectionManager.SendLoadPrivateQuestionsCount();
    }

    public static void LoadQlistsData()
    {
        LoadingRibbon.Show();
        ConnectionManager.SendLoadQlistsData();
    }

    public static void LoadMiniquiz(int qid)
    {
        LoadingRibbon.Show();
        ConnectionManager.SendLoadMiniquiz(asked = qid);
    }

    public static void LoadRate(int qid)
    {
        LoadingRibbon.Show();
        ConnectionManager.SendLoadRate(asked = qid);
    }

    // Answering

    /// <summary>Whether something may be sent now; if so, nothing else may until the answer has come.</summary>
    public static bool MaySend()
    {
        if (World.Current.Time < awaited) return false;
        awaited = World.Current.Time + Patience;
        return true;
    }

    public static void SkipQuestion()
    {
        if (actQuestionId <= 0 || !MaySend()) return;
        Finish();
        LoadingRibbon.Show();
        Send(actQuestionTaskType switch
        {
            "voting" => ConnectionManager.SendSkipQuestionVote,
            "marking" => ConnectionManager.SendSkipQuestionMarking,
            "dupling" => ConnectionManager.SendSkipQuestionDupling,
            "qread" => ConnectionManager.SendSkipQuestionQRead,
            _ => null,
        });
    }

    public static void SaveQuestion()
    {
        if (actQuestionTaskType != "new" && actQuestionId <= 0 || !MaySend()) return;
        if (actQuestionTaskType == "new")
        {
            if (Library_new_question.isPrivate) ConnectionManager.SendSaveNewPrivateQuestion(qSendData);
            else ConnectionManager.SendSaveNewQuestion(qSendData);
            return;
        }
        LoadingRibbon.Show();
        switch (actQuestionTaskType)
        {
            case "voting": ConnectionManager.SendSaveQuestionVote(qSendData); break;
            case "marking": ConnectionManager.SendSaveQuestionMarking(qSendData); break;
            case "dupling": ConnectionManager.SendSaveQuestionDupling(qSendData); break;
            case "qread": ConnectionManager.SendSaveQuestionQRead(qSendData); break;
        }
    }

    public static void DeletePrivateQuestion(JsonValue question)
    {
        if (!MaySend()) return;
        LoadingRibbon.Show();
        ConnectionManager.SendDeletePrivateQuestion(question["id"].Int);
    }

    static void Send(Action<int>? request) => request?.Invoke(actQuestionId);

    /// <summary>What was written on the present task at the last visit.</summary>
    public static JsonValue TakeKept() => Drafts.Take(Task, qMarkData["old"]["question"].Text);

    static string Task => actQuestionTaskType + actQuestionId;

    /// <summary>Texts that were written on the present task and not sent wait for the next visit.</summary>
    public static void KeepReview()
    {
        if (actQuestionTaskType != "marking" || actQuestionState != "ready" || !qSendData.Exists) return;
        var isBegun = qSendData["comment"].Text != "" || taken.Any(member => qSendData[member] != qMarkData["old"][member]);
        if (isBegun) Drafts.Keep(Task, qSendData, qMarkData["old"]["question"].Text);
        else Drafts.Drop();
    }

    /// <summary>What an improvement takes over from the question.</summary>
    static readonly string[] taken = ["theme", "question", "a1", "a2", "a3", "a4", "good"];

    /// <summary>Begins the answer to a task with what it takes over from the task.</summary>
    public static void ParseQuestionToQSendData(JsonValue task)
    {
        qSendData = new JsonValue { ["qid"] = actQuestionId };
        if (actQuestionTaskType != "marking")
        {
            qSendData["vote"] = "";
            return;
        }
        (qSendData["reason"], qSendData["comment"]) = ("", "");
        foreach (var member in taken)
            qSendData[member] = task["old"].Has(member) ? task["old"][member] : (string?)null;
    }

    // The server's answers

    /// <summary>Any answer to a request of the library has come.</summary>
    public static void Answered()
    {
        awaited = 0;
        LoadingRibbon.Hide();
    }

    /// <summary>The question that was asked for is gone: it must not be offered again.</summary>
    public static void FreeInvalidQuestion() => FreeInvalidQuestion(asked);

    public static void FreeInvalidQuestion(int id)
    {
        foreach (var counter in counters.Where(counter => Main.myData[counter] == id)) Main.ChangeMyData(counter, 0);
    }

    void OnQMarkData() => Take("marking", qMarkData, host => host.DrawMark());
    void OnQVoteData() => Take("voting", qVoteData, host => host.DrawVote());
    void OnQDuplingData() => Take("dupling", qDuplingData, host => host.DrawDupli());
    void OnQReadData() => Take("qread", qReadData, host => host.DrawQRead());

    void Take(string kind, JsonValue task, Action<Library_question_mark_vote> draw)
    {
        LoadingRibbon.Hide();
        (actQuestionState, actQuestionTaskType) = ("ready", kind);
        actQuestionType = task["qtype"].Int switch { 1 => "mcq", 2 => "guess", _ => actQuestionType };
        ParseQuestionToQSendData(task);
        if (Node.Get<Library_question_mark_vote>() is { } host) draw(host);
    }

    void OnQMarkSkipCallback() => NextTask();
    void OnQVoteSkipCallback() => NextTask();
    void OnQReadSkipCallback() => NextTask();
    void OnQDupliSkipCallback() => NextTask();

    void OnQMarkSaveCallback() => Thank("Library_command_text2", "ON_QMARK_SAVE_READY");
    void OnQVoteSaveCallback() => Thank("Library_command_text2", "ON_QVOTE_SAVE_READY");
    void OnQDuplingSaveCallback() => Thank("Library_command_text2", "ON_QDUPLING_SAVE_READY");

    [OnOk("ON_QMARK_SAVE_READY")]
    void ON_QMARK_SAVE_READY() => NextTask();
    [OnOk("ON_QVOTE_SAVE_READY")]
    void ON_QVOTE_SAVE_READY() => NextTask();
    [OnOk("ON_QDUPLING_SAVE_READY")]
    void ON_QDUPLING_SAVE_READY() => NextTask();

    void OnQSendSaveCallback() => Thank("Library_command_text3", "ON_QSEND_SAVE_READY");
    [OnOk("ON_QSEND_SAVE_READY")]
    void ON_QSEND_SAVE_READY() => Main.ChangeScene("Library_stat");

    void OnQSendSavePrivateCallback()
    {
        LoadingRibbon.Hide();
        if (World.All<Library_my_questions>().Any()) LoadPrivateQuestions();
        else Thank("Library_command_text4", "ON_QSEND_SAVE_READY_PRIV");
    }

    [OnOk("ON_QSEND_SAVE_READY_PRIV")]
    void ON_QSEND_SAVE_READY_PRIV() => Main.ChangeScene("Library_my_questions");

    void OnLibraryLoaded() => LoadingRibbon.Hide();
    void OnMiniquizLoaded() => LoadingRibbon.Hide();
    void OnPrivQuestionsLoaded() => LoadingRibbon.Hide();
    void OnQDeletePrivateQuesionDoneCallback() => LoadingRibbon.Hide();
    void OnPrivQuestionsCountLoaded() => LoadingRibbon.Hide();
    void OnQlistsDataLoaded() => LoadingRibbon.Hide();
    void OnRateLoaded() => LoadingRibbon.Hide();

    /// <summary>The present work is done or given up: nothing of it is kept.</summary>
    public static void Finish()
    {
        actQuestionState = "";
        Drafts.Drop();
    }

    static void Thank(string key, string callback)
    {
        Finish();
        LoadingRibbon.Hide();
        Main.AlertDraw("", Lang.Get(key), true, false, callback);
    }

    static void NextTask()
    {
        LoadingRibbon.Hide();
        Main.ChangeScene("Library_question_mark_vote");
    }

    // The topic of a question

    public void OnErrorThemeClick(Element? pressed = null)
    {
        if (dialogErrorTheme is not { } dialog) return;
        if (pressed is not null) dialog.target = pressed.Name;
        dialog.Node.SetActive(true);
    }

    public void OnDialogErrorThemeOkClick()
    {
        if (dialogErrorTheme is not { } dialog) return;
        qSendData["theme"] = dialog.choosed;
        Main.BroadcastToAll("OnDialogErrorThemeClose");
        dialog.Node.SetActive(false);
    }
}
