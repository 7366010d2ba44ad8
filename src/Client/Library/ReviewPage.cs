namespace Vexillora.Client.Library;

/// <summary>
/// Base class of the layouts on a review page. Each page has one layout for multiple-choice questions, and one for questions whose answer is a
/// number.
/// </summary>
public abstract class ReviewLayout : QuestionWriter
{
    /// <summary>The original question, before it is improved or translated.</summary>
    protected QuestionSheet Old => Node.Need<QuestionSheet>("OLD");

    /// <summary>The question that the player compares with <see cref="Old"/>: an improved version, a translation, or a similar question.</summary>
    protected QuestionSheet New => Node.Need<QuestionSheet>("NEW");

    public abstract void Draw();
}

/// <summary>Base class of the pages on which the player reviews a question. Most show it beside another version or a similar question.</summary>
public abstract class ReviewPage : Component
{
    /// <summary>Panel with the buttons for the player's verdict, or for sending his translation.</summary>
    public Element commandPanel = null!;

    /// <summary>The player's review of the current question, which is sent to the server later.</summary>
    protected static JsonValue Answer => Library_helper.qSendData;

    /// <summary>Name of the field of Library_helper.qSendData that stores the player's verdict.</summary>
    protected virtual string VerdictField => "vote";

    public abstract void Draw();

    /// <summary>Shows the layout for the current type of question and hides the other one.</summary>
    protected static void DrawLayout(Element mcq, Element guess)
    {
        if (Library_helper.actQuestionType is not ("mcq" or "guess")) return;
        var isGuess = Library_helper.actQuestionType == "guess";
        mcq.SetActive(!isGuess);
        guess.SetActive(isGuess);
        (isGuess ? guess : mcq).Get<ReviewLayout>()!.Draw();
    }

    /// <summary>Shows the panel for sending the verdict that the player has chosen. Until he has chosen one, shows the buttons for choosing.</summary>
    protected void ShowVerdictPanel(params ReadOnlySpan<(string Verdict, Element Panel)> panels)
    {
        var verdict = Answer[VerdictField].Text;
        var isKnown = verdict == "";
        foreach (var (panelVerdict, _) in panels) isKnown |= panelVerdict == verdict;
        if (!isKnown) return;
        commandPanel.SetActive(verdict == "");
        foreach (var (panelVerdict, panel) in panels) panel.SetActive(panelVerdict == verdict);
    }

    /// <summary>Shows or hides the stamp for a verdict. A new stamp falls onto the page.</summary>
    protected static void ShowStamp(Element stamp, bool on)
    {
        if (stamp.ActiveSelf == on) return;
        stamp.SetActive(on);
        if (on) stamp.Stamp();
    }

    /// <summary>Stores the player's verdict, or deletes it if its button was switched off.</summary>
    /// <param name="verdict">
    /// "oldgood" (the question is good as it was), "newgood" (its improved version is good), "notgood" (it still needs to be improved), or "unfit"
    /// (it is unusable).
    /// </param>
    protected void Choose(string verdict, Toggle toggle)
    {
        if (Answer.Exists) Answer[VerdictField] = toggle.IsOn ? verdict : "";
    }

    /// <summary>Deselects all buttons for the player's verdict.</summary>
    public void OffAllToggle()
    {
        foreach (var toggle in commandPanel.GetAll<Toggle>().ToArray()) toggle.Change(false);
    }

    public void OnCommandBackBtn() => OffAllToggle();

    void OnSaveQuestionClick() => Node.FindAbove<Library_question_mark_vote>()?.OnSaveQuestionClick();
    void OnSkipQuestionClick() => Node.FindAbove<Library_question_mark_vote>()?.OnSkipQuestionClick();
}

/// <summary>Base class of review pages with only two verdicts: "oldgood" (the question is fine) and "unfit" (it isn't).</summary>
public abstract class TwoVerdictPage : ReviewPage
{
    /// <summary>Panels for sending the verdict "oldgood" (the question is fine), and the verdict "unfit" (it isn't).</summary>
    public Element commandPanelOldgood = null!, commandPanelUnfit = null!;

    /// <summary>
    /// Writes the labels of the buttons. "kind" is the player's task: "qread" (check a translation) or "dupli" (compare similar questions). "skip" is
    /// the text key for the button that skips the question.
    /// </summary>
    protected void DrawTexts(string kind, string skip)
    {
        commandPanel.SetText("Toggle_unfit/Label", Lang.Get("library_action_unfit_" + kind));
        commandPanel.SetText("Toggle_oldgood/Label", Lang.Get("library_action_oldood_" + kind));
        commandPanel.SetText("SKIP_BTN/label", Lang.Get(skip));
        foreach (var (panel, verdict) in ((Element, string)[])[(commandPanelOldgood, "oldgood"), (commandPanelUnfit, "unfit")])
        {
            panel.SetText("OK_BTN/label", Lang.Get("library_action_send"));
            panel.SetText("Text", Lang.Get($"Library_{kind}_{verdict}_desc"));
        }
    }

    protected override void Frame()
    {
        if (Answer.Exists) ShowVerdictPanel(("unfit", commandPanelUnfit), ("oldgood", commandPanelOldgood));
    }

    /// <summary>Selects the verdict that the question isn't fine: its translation is wrong, or it duplicates another question.</summary>
    public virtual void OnUnfitToggleClick(Toggle toggle) => Choose("unfit", toggle);

    /// <summary>Selects the verdict that the question is fine: its translation is right, or it doesn't duplicate another question.</summary>
    public virtual void OnOldgoodToggleClick(Toggle toggle) => Choose("oldgood", toggle);
}
