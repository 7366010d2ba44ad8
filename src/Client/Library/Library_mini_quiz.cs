namespace Vexillora.Client.Library;

/// <summary>Screen for testing new questions. The player answers each question as in a match, and then judges it.</summary>
public sealed class Library_mini_quiz : Component
{
    const string TimerId = "timer";

    /// <summary>Largest number of digits in an answer that is a number.</summary>
    const int MaxDigits = 9;

    /// <summary>Seconds to wait until the server sends the next question's id. After that, the quiz ends.</summary>
    const double NextQuestionTimeout = 3;

    /// <summary>
    /// Pages that are shown between questions, by name (see <see cref="phase"/>): the page's element, and the text keys of its labels.
    /// </summary>
    static readonly Dictionary<string, (string Page, (string Part, string Key)[] Texts)> phases = new()
    {
        ["start"] = ("startPage",
        [
            ("Words", "pstart"), ("GO_BTN/Text", "pstart_s_btn"), ("DISABLE_BTN/Text", "pstart_d_btn"),
            ("DISABLE_DAILY_BTN/Text", "pstart_dd_btn"), ("FooterText", "pstart_footer"),
        ]),
        ["ingame"] = ("inGamePage", [("Words", "pingame"), ("GO_BTN/Text", "pingame_n_btn"), ("DISABLE_DAILY_BTN/Text", "pingame_dd_btn")]),
        ["gameover"] = ("gameOverPage", [("Words", "pgameover")]),
        ["rate"] = ("ratePage",
        [
            ("Words", "rate"), ("DISLIKE_BTN/Text", "rate_dislike"), ("NATURAL_BTN/Text", "rate_natural"), ("LIKE_BTN/Text", "rate_like"),
        ]),
    };

    public Text guessGoodBtnText = null!;

    /// <summary>
    /// Button that sends the report of abuse, and the buttons for the verdicts: unusable, needs to be improved, good, and written to annoy others.
    /// </summary>
    public Button trollOkBtn = null!, unfitBtn = null!, notGoodBtn = null!, oldGoodBtn = null!, trollBtn = null!;

    public Element page = null!, timer = null!, commandPanel = null!, pageMcq = null!, mcqQuestionBtn = null!, pageGuess = null!, guessQuestionBtn = null!;
    public Element mcqAnswer1Btn = null!, mcqAnswer2Btn = null!, mcqAnswer3Btn = null!, mcqAnswer4Btn = null!;
    public Element guessAnswerGoodBtn = null!, guessAnswerGoodEaluateBtn = null!, guessNumPad = null!;
    /// <summary>Panel between two questions ("phasePage"), its pages, and the panel for reporting abuse ("trollCommentPage").</summary>
    public Element phasePage = null!, startPage = null!, inGamePage = null!, gameOverPage = null!, trollCommentPage = null!, ratePage = null!;
    public Bar timerBar = null!;

    /// <summary>Type of the current question: "mcq" for multiple choice, or "guess" if its answer is a number.</summary>
    public string actType = "";

    /// <summary>Seconds that the player has for each answer.</summary>
    public float qTime = 15;

    /// <summary>
    /// Name of the visible page: "start", "ingame" (break between two questions), "gameover" (no more questions) or "rate" (rate a question). It is
    /// "hide" while the next question loads, and empty during a question.
    /// </summary>
    public string phase = "";

    /// <summary>Positions of the four answers in the layout, among which the answers are shuffled.</summary>
    public List<(float X, float Y)> mcqButtonsPos = [];

    /// <summary>Id of the task that the player has finished or skipped last. The next question is ready when the server sends another id.</summary>
    int lastJudgedId;

    /// <summary>Id of the task whose question was loaded last.</summary>
    int loadedId;

    /// <summary>Text field for the player's comment when he reports that a question was written to annoy others.</summary>
    public TextField trollInput => trollCommentPage.Need<TextField>("INPUT");

    Element[] Answers => [mcqAnswer1Btn, mcqAnswer2Btn, mcqAnswer3Btn, mcqAnswer4Btn];

    /// <summary>The player's verdict on the current question, which is sent to the server.</summary>
    static JsonValue Result => Library_helper.qSendData;

    /// <summary>The question that the player is testing. The server calls it "old", as in tasks that also contain a new version.</summary>
    static JsonValue Question => Library_helper.qTestData["old"];

    protected override void FirstFrame()
    {
        mcqButtonsPos = [.. Answers.Select(answer => (answer.X, answer.Y))];
        foreach (var (button, key) in ((Button, string)[])[(trollBtn, "troll"), (unfitBtn, "unfit"), (notGoodBtn, "notgood"), (oldGoodBtn, "oldgood")])
            button.Node.SetText("Text", Lang.Get("library_miniquiz_comm_" + key));
        trollCommentPage.SetText("Text", Lang.Get("miniquiz_troll_comment_text"));
        trollInput.Placeholder.Value = Lang.Get("library_comment");
        DrawPhase("");
        ResetTimer();
        Load();
    }

    protected override void Frame() => trollOkBtn.Enabled = Result["comment"].Text != "";

    // From one question to the next

    /// <summary>
    /// Requests the next question from the server. If the server hasn't sent the id of this question yet, waits a few seconds for it.
    /// </summary>
    void Load()
    {
        LoadingRibbon.Hide();
        page.SetActive(false);
        var next = Main.myData["question_testing"];
        if (next == 0) Main.ChangeScene("HomeScene");
        else if (next.Int == lastJudgedId) CallLater(nameof(Skip), NextQuestionTimeout);
        else Library_helper.LoadMiniquiz(next.Int);
    }

    /// <summary>Requests the next question as soon as the server has sent its id, which is part of the player's data.</summary>
    void OnMyDataChanged()
    {
        if (!IsCallPending(nameof(Skip)) || Main.myData["question_testing"].Int == lastJudgedId) return;
        CancelCall(nameof(Skip));
        Load();
    }

    void OnMiniquizLoaded()
    {
        var id = Library_helper.qTestData["qid"].Int;
        if (id == loadedId) return; // it was requested twice, because the player has left the quiz and come back
        loadedId = id;
        Library_helper.qSendData = new JsonValue { ["qid"] = id, ["comment"] = "", ["rate"] = 0 };
        if (phase == "") DrawPhase("start");
        else Draw();
    }

    /// <summary>
    /// Shows one of the quiz's pages: "start", "ingame" (break between two questions), "gameover" (no more questions) or "rate" (rate a question).
    /// Any other name hides them all.
    /// </summary>
    void DrawPhase(string newPhase)
    {
        phase = newPhase;
        foreach (var part in (Element[])[page, phasePage, startPage, inGamePage, gameOverPage, ratePage, trollCommentPage]) part.SetActive(false);
        if (!phases.TryGetValue(newPhase, out var content)) return;
        phasePage.SetActive(true);
        var pageElement = phasePage.Need<Element>(content.Page);
        pageElement.SetActive(true);
        foreach (var (part, key) in content.Texts) pageElement.SetText(part, Lang.Get("library_miniquiz_" + key));
    }

    /// <summary>Shows the break before the next question, after the player has closed the message that his time is up.</summary>
    [OnOk("MINIQUIZ_TIME_LEFT")]
    void MINIQUIZ_TIME_LEFT() => NextPhase();
    /// <summary>Shows the break before the next question, after the player has closed the message that thanks him for his verdict.</summary>
    [OnOk("MINIQUIZ_SEND_SAVE")]
    void MINIQUIZ_SEND_SAVE() => NextPhase();

    /// <summary>Shows the break before the next question, or the last page if there are no more questions.</summary>
    void NextPhase() => DrawPhase(Main.myData["question_testing"] != 0 ? "ingame" : "gameover");

    public void OnGoBtnClick()
    {
        switch (phase)
        {
            case "start":
                DrawPhase("");
                Draw();
                break;
            case "ingame":
                DrawPhase("hide");
                Load();
                break;
            case "gameover": Main.ChangeScene("HomeScene"); break;
        }
    }

    public void Skip() => Main.ChangeScene("HomeScene");

    // Showing a question, and checking the answer

    void Draw()
    {
        trollCommentPage.SetActive(false);
        phasePage.SetActive(false);
        page.SetActive(true);
        trollInput.Value = "";
        actType = Library_helper.qTestData["qtype"].Int switch { 1 => "mcq", 2 => "guess", _ => actType };
        var isGuess = actType == "guess";
        foreach (var part in (Element[])[pageMcq, mcqQuestionBtn]) part.SetActive(!isGuess);
        foreach (var part in (Element[])[pageGuess, guessQuestionBtn]) part.SetActive(isGuess);
        var question = isGuess ? guessQuestionBtn : mcqQuestionBtn;
        question.SetText("Text", Question["question"].Text);
        ThemeButton.DrawStats(question.Need<Element>("STATS"), Question["theme"]);
        if (isGuess)
        {
            guessAnswerGoodBtn.Show("good frame", false);
            guessAnswerGoodEaluateBtn.SetActive(false);
            guessGoodBtnText.Value = "";
            Enable(guessNumPad, true);
        }
        else
        {
            foreach (var (index, answer) in Answers.Index())
            {
                answer.SetText("Text", Question[$"a{index + 1}"].Text);
                answer.Show("good frame", false);
                answer.Style = "answer";
            }
            Enable(pageMcq, true);
            ShuffleMcqButtons();
        }
        SoundManager.Play(SoundManager.instance.questionAppearSounds);
        StartTimer();
        Enable(commandPanel, false);
    }

    static void Enable(Element buttons, bool on)
    {
        foreach (var button in buttons.GetAll<Button>()) button.Enabled = on;
    }

    void ShuffleMcqButtons()
    {
        var positions = Enumerable.Range(0, mcqButtonsPos.Count).ToList();
        ShuffleList(positions);
        foreach (var (answer, position) in Answers.Zip(positions))
        {
            (answer.X, answer.Y) = mcqButtonsPos[position];
            var letter = "ABCD"[position].ToString();
            answer.SetText("Place", letter);
            answer.Get<Button>()!.Shortcuts = [Keyboard.Parse($"{position + 1}"), Keyboard.Parse(letter)];
        }
    }

    static void ShuffleList<T>(List<T> list)
    {
        for (var i = list.Count; i >= 2; i--)
        {
            var j = Random.Shared.Next(i);
            (list[j], list[i - 1]) = (list[i - 1], list[j]);
        }
    }

    void StartTimer()
    {
        ResetTimer();
        World.Tweens.Number(timerBar, 1, 0, qTime, left => timerBar.Value = left).With(Ease.Linear).Id(TimerId).Then(TimeLeft);
    }

    /// <summary>Stops the countdown for the answer. It can't be resumed, only restarted.</summary>
    void PauseTimer() => World.Tweens.Stop(TimerId);

    void ResetTimer()
    {
        PauseTimer();
        timerBar.Value = 1;
    }

    /// <summary>Skips the question, because the time for its answer is over.</summary>
    void TimeLeft()
    {
        Enable(commandPanel, true);
        Enable(guessNumPad, false);
        Enable(pageMcq, false);
        SkipQuestion(daily: false);
        Main.AlertDraw("", Lang.Get("library_miniquiz_time_left"), true, false, "MINIQUIZ_TIME_LEFT");
    }

    public void McqAnswerChanged(int answer)
    {
        Result["answer"] = answer;
        Enable(pageMcq, false);
        Answers[answer - 1].Style = "answer.wrong"; // Evaluate() changes it if the answer is right
        SoundManager.Play(answer == 1 ? SoundManager.instance.goodAnswerSounds : SoundManager.instance.wrongAnswerSounds);
        Evaluate();
    }

    /// <summary>Handles a key of the number pad: a digit, "BACK" (delete the last digit) or "ENTER".</summary>
    public void GuessGoodChanged(string key)
    {
        var typed = guessGoodBtnText.Value;
        switch (key)
        {
            case "ENTER":
                Enable(guessNumPad, false);
                Evaluate();
                return;
            case "BACK": typed = typed.Length > 1 ? typed[..^1] : ""; break;
            default:
                if (typed.Length < MaxDigits) typed += key;
                break;
        }
        guessGoodBtnText.Value = typed;
        Result["answer"] = typed == "" ? (string?)null : int.Parse(typed, System.Globalization.CultureInfo.InvariantCulture);
    }

    void Evaluate()
    {
        Enable(commandPanel, true);
        PauseTimer();
        if (actType == "mcq")
        {
            mcqAnswer1Btn.Show("good frame", true);
            mcqAnswer1Btn.Style = "answer.good";
            return;
        }
        guessAnswerGoodBtn.Show("good frame", Result["answer"] == Question["good"]);
        guessAnswerGoodEaluateBtn.SetActive(true);
        guessAnswerGoodEaluateBtn.SetText("Text", Question["good"].Text);
    }

    // The verdict

    /// <summary>
    /// Stores the player's verdict on the question: "unfit" (unusable), "notgood" (needs to be improved), "oldgood" (good), or "troll" (written to
    /// annoy others).
    /// </summary>
    public void OnCommandBtnClick(string verdict)
    {
        Result["vote"] = verdict == "troll" ? "unfit" : verdict;
        Result["troll"] = verdict == "troll";
        switch (verdict)
        {
            case "troll":
                var (title, body) = (Lang.Get("library_miniquiz_troll_a_title"), Lang.Get("library_miniquiz_troll_a_body"));
                Main.AlertDraw(title, body, true, true, "MINIQUIZ_TROLL_COMMENT");
                break;
            case "unfit": Send(); break;
            default:
                DrawPhase("rate");
                Enable(commandPanel, false);
                break;
        }
    }

    /// <summary>Stores how much the player likes the question (1 for a like, 2 for so-so, 3 for a dislike), and sends his verdict on it.</summary>
    public void OnRateClick(int rate)
    {
        Result["rate"] = rate;
        DrawPhase("");
        Send();
    }

    void Send()
    {
        Save();
        Thank();
    }

    /// <summary>Sends the player's verdict on the question to the server.</summary>
    void Save()
    {
        lastJudgedId = Result["qid"].Int;
        ConnectionManager.SendSaveQuestionTest(Result);
    }

    void Thank()
    {
        Main.AlertDraw("", Lang.Get("library_miniquiz_send_save"), true, false, "MINIQUIZ_SEND_SAVE");
        Enable(commandPanel, false);
    }

    /// <summary>Opens the panel on which the player explains why he reports the question as trolling.</summary>
    [OnOk("MINIQUIZ_TROLL_COMMENT")]
    void MINIQUIZ_TROLL_COMMENT() => trollCommentPage.SetActive(true);

    public void CommentChanged(TextField field) => Result["comment"] = field.Value;

    /// <summary>Reports the question as trolling, with the player's comment.</summary>
    public void OnTrollCommentOk()
    {
        trollCommentPage.SetActive(false);
        MINIQUIZ_SEND_TROLL();
    }

    /// <summary>Reports the question as trolling, and thanks the player.</summary>
    [OnOk("MINIQUIZ_SEND_TROLL")]
    void MINIQUIZ_SEND_TROLL()
    {
        Enable(commandPanel, false);
        Save();
        CallLater(nameof(Thank), .5);
    }

    /// <summary>Closes the panel for reporting a question as trolling.</summary>
    public void CloseTrollPanel() => trollCommentPage.SetActive(false);

    // Switching the quiz off

    /// <summary>Skips the question. If "daily" is true, the player gets no more questions to test today.</summary>
    void SkipQuestion(bool daily)
    {
        LoadingRibbon.Show();
        lastJudgedId = Library_helper.qTestData["qid"].Int;
        ConnectionManager.SendSkipQuestionTest(lastJudgedId, daily);
    }

    /// <summary>Handles the button with which the player declines to test any more questions today.</summary>
    public void QTestDisableDailyOnClick()
    {
        SkipQuestion(daily: true);
        foreach (var pageElement in (Element[])[startPage, inGamePage]) pageElement.Need<Button>("DISABLE_DAILY_BTN").Enabled = false;
        Main.AlertDraw("", Lang.Get("library_miniquiz_daily_skip"), true, false, "MINIQUIZ_QTEST_DISABLE_DAILY");
    }

    /// <summary>Handles the button with which the player declines to test questions from now on.</summary>
    public void QTestDisableOnClick()
    {
        ConnectionManager.SetFlag("qtest_disabled", true);
        startPage.Need<Button>("DISABLE_BTN").Enabled = false;
        Main.AlertDraw("", Lang.Get("library_miniquiz_disable"), true, false, "MINIQUIZ_QTEST_DISABLE");
    }

    /// <summary>Leaves the screen after the player has declined to test questions from now on.</summary>
    [OnOk("MINIQUIZ_QTEST_DISABLE")]
    void MINIQUIZ_QTEST_DISABLE() => Main.ChangeScene("HomeScene");
    /// <summary>Leaves the screen after the player has declined to test any more questions today.</summary>
    [OnOk("MINIQUIZ_QTEST_DISABLE_DAILY")]
    void MINIQUIZ_QTEST_DISABLE_DAILY() => Main.ChangeScene("HomeScene");
}
