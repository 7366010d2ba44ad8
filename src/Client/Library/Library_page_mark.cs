namespace Vexillora.Client.Library;

/// <summary>Review page on which the player improves a question, rejects it as unusable, or reports it as abuse.</summary>
public sealed class Library_page_mark : ReviewPage
{
    /// <summary>Number of check boxes with reasons for reporting a question as abuse.</summary>
    const int Reasons = 6;

    /// <summary>
    /// Layouts for the two types of question, stamp for the verdict "unusable", hint that tells the player what to do, and panel for reporting abuse.
    /// </summary>
    public Element pageMarkMcq = null!, pageMarkGuess = null!, unfit = null!, iFixIt = null!, trollCommentPage = null!;

    /// <summary>Panels for sending the review: the player has improved the question, or rejects it as unusable.</summary>
    public Element commandPaneliFixIt = null!, commandPanelUnfit = null!;

    /// <summary>Button that sends the player's report of abuse.</summary>
    public Button trollOkBtn = null!;

    protected override string VerdictField => "reason";

    /// <summary>The layout for the current type of question.</summary>
    MarkLayout Layout => (pageMarkGuess.ActiveSelf ? pageMarkGuess : pageMarkMcq).Get<MarkLayout>()!;

    TextField Input => trollCommentPage.Need<TextField>("INPUT");
    Toggle FindReasonToggle(int number) => trollCommentPage.Need<Toggle>($"Toggle{number}");

    protected override void Created() => iFixIt.SetText("Text", Lang.Get("library_i_fix_it_text"));

    public override void Draw()
    {
        var draft = Library_helper.ResumeDraft();
        DrawLayout(pageMarkMcq, pageMarkGuess);
        commandPanel.SetText("Toggle_unfit/Label", Lang.Get("library_action_unfit"));
        commandPanel.SetText("Toggle_newgood/Label", Lang.Get("library_action_newgood_2"));
        commandPanel.SetText("Toggle_troll/Label", Lang.Get("library_action_troll_mark"));
        commandPanel.SetText("SKIP_BTN/label", Lang.Get("library_action_skip"));
        foreach (var panel in (Element[])[commandPaneliFixIt, commandPanelUnfit]) panel.SetText("OK_BTN/label", Lang.Get("library_action_send"));
        commandPaneliFixIt.SetText("Text", Lang.Get("Library_mark_newgood_desc"));
        commandPanelUnfit.SetText("Text", Lang.Get("Library_mark_unfit_desc"));
        CloseTrollPanel();
        if (draft.Exists) Layout.RestoreDraft(draft);
    }

    protected override void Frame()
    {
        if (!Answer.Exists) return;
        if (Answer["reason"].Text is "" or "unfit" or "newgood") ShowStamp(unfit, Answer["reason"] == "unfit");
        ShowVerdictPanel(("unfit", commandPanelUnfit), ("newgood", commandPaneliFixIt));
        trollOkBtn.Enabled = Answer["comment"].Text.Trim() != "" && Enumerable.Range(1, Reasons).Any(number => FindReasonToggle(number).IsOn);
    }

    /// <summary>Selects "The question is unusable" as the player's verdict.</summary>
    public void OnUnfitToggleClick(Toggle toggle) => Choose("unfit", toggle);

    /// <summary>Selects "I have improved the question" as the player's verdict.</summary>
    public void OnNewgoodToggleClick(Toggle toggle) => Choose("newgood", toggle);

    /// <summary>Opens or closes the panel for reporting the question as abuse.</summary>
    public void OnTrollToggleClick(Toggle toggle)
    {
        ClearReport();
        if (toggle.IsOn) OpenTrollPanel();
        else CloseTrollPanel();
    }

    /// <summary>Opens the panel for reporting the question as abuse.</summary>
    public void OpenTrollPanel()
    {
        trollCommentPage.SetActive(true);
        trollCommentPage.SetText("Text", Lang.Get("Library_mark_troll_desc"));
        Input.Placeholder.Value = Lang.Get("library_comment");
        Input.Value = "";
        for (var number = 1; number <= Reasons; number++)
        {
            FindReasonToggle(number).IsOn = false;
            FindReasonToggle(number).Node.SetText("Label", Lang.Get($"qmark_troll_r{number}"));
        }
    }

    /// <summary>Closes the panel for reporting the question as abuse, and clears what the player has entered there.</summary>
    public void CloseTrollPanel()
    {
        trollCommentPage.SetActive(false);
        ClearReport();
        for (var number = 1; number <= Reasons; number++) Answer[$"reason{number}"] = false;
        Input.Value = "";
        OffAllToggle();
    }

    /// <summary>Clears the player's report of abuse and his comment.</summary>
    void ClearReport()
    {
        Answer["comment"] = "";
        Answer["troll"] = false;
        Layout.Comment.Value = "";
    }

    public void CommentChanged(TextField field) => Answer["comment"] = field.Value;

    /// <summary>Closes the panel for reporting abuse and sends the report.</summary>
    public void OnTrollCommentOk()
    {
        trollCommentPage.SetActive(false);
        QVOTE_SEND_TROLL();
    }

    /// <summary>Sends the player's report of abuse to the server.</summary>
    public void QVOTE_SEND_TROLL()
    {
        for (var number = 1; number <= Reasons; number++) Answer[$"reason{number}"] = FindReasonToggle(number).IsOn;
        int[] abuse = [1, 2, 3, 6];
        Answer["troll"] = abuse.Any(number => FindReasonToggle(number).IsOn);
        Answer["reason"] = "unfit";
        Library_helper.SaveQuestion();
    }
}

/// <summary>Base class of the layouts for improving a question. They show the question, and beside it a copy that the player can edit.</summary>
public abstract class MarkLayout : ReviewLayout
{
    static readonly string[] textMembers = ["question", "a1", "a2", "a3", "a4", "good"];

    /// <summary>Names of the question's JSON members that contain its answers: "a1" to "a4", or "good" if the answer is a number.</summary>
    protected abstract string[] Answers { get; }

    public TextField Comment => Node.Need<TextField>("commentBtn");

    /// <summary>Returns the button that sends the review, on the panel with this name.</summary>
    Button Send(string panel) => Node.FindAbove<Library_page_mark>()!.Node.Need<Button>(panel + "/OK_BTN");

    /// <summary>Button that sends the verdict that the question is unusable.</summary>
    public Button commandPanelUnfitOK => Send("commandPanelUnfit");
    /// <summary>Button that sends the player's improved version of the question.</summary>
    public Button commandPanelNewgoodOK => Send("commandPaneliFixIt");

    public override void Draw()
    {
        Old.Draw(Library_helper.qMarkData["old"]);
        New.Draw(Library_helper.qSendData, describes: false);
        Comment.Placeholder.Value = Lang.Get("library_comment");
    }

    /// <summary>Redraws the question after the player has chosen a topic for it.</summary>
    void OnDialogErrorThemeClose() => Draw();

    /// <summary>Shows a saved draft: the player's changes to the question, and his comment.</summary>
    public void RestoreDraft(JsonValue draft)
    {
        foreach (var member in (string[])[.. textMembers, "theme", "comment"]) Library_helper.qSendData[member] = draft[member];
        Comment.Value = draft["comment"].Text;
        Draw();
    }

    /// <summary>
    /// Enables the buttons for sending if the review is complete. An improvement needs a change and a comment, a rejection only a comment.
    /// </summary>
    protected override void Frame()
    {
        var now = Library_helper.qSendData;
        var old = Library_helper.qMarkData["old"];
        if (!now.Exists || !old.Exists)
        {
            commandPanelUnfitOK.Enabled = commandPanelNewgoodOK.Enabled = true;
            return;
        }
        string[] texts = ["question", .. Answers];
        var isComplete = texts.Concat(["reason", "comment"]).All(member => now[member].Text.Trim() != "");
        var isChanged = texts.Append("theme").Any(member => now[member] != old[member]);
        var isImproved = isComplete && isChanged;
        var isRejected = now["reason"] == "unfit" && now["comment"].Text.Trim() != "";
        commandPanelUnfitOK.Enabled = isImproved || isRejected;
        commandPanelNewgoodOK.Enabled = isImproved || isRejected;
        New.Compare(now, old);
    }
}

/// <summary>Layout for improving a multiple-choice question.</summary>
public sealed class Library_page_mark_mcq : MarkLayout
{
    protected override string[] Answers => ["a1", "a2", "a3", "a4"];

    /// <summary>Swaps answer 1, which is always the right one, with answer 2, 3 or 4. "id" is the number of the other answer.</summary>
    public void Swap(string id)
    {
        if (id is not ("2" or "3" or "4")) return;
        var answer = Library_helper.qSendData;
        (answer["a1"], answer["a" + id]) = (answer["a" + id], answer["a1"]);
        New.Draw(answer, describes: false);
    }
}

/// <summary>Layout for improving a question whose answer is a number.</summary>
public sealed class Library_page_mark_guess : MarkLayout
{
    protected override string FirstAnswerField => "good";
    protected override string[] Answers => ["good"];
}
