namespace Vexillora.Client.Library;

/// <summary>Base class of the layouts on a review page. Each page has two: for multiple-choice questions, and for questions whose answer is a number.</summary>
public abstract class ReviewLayout : QuestionWriter
{
    protected QuestionSheet Old => Node.Need<QuestionSheet>("OLD");
    protected QuestionSheet New => Node.Need<QuestionSheet>("NEW");

    public abstract void Draw();
}

/// <summary>Base class of pages for reviewing a question. They show two versions of the question, and buttons for choosing and sending a verdict.</summary>
public abstract class ReviewPage : Component
{
    /// <summary>Panel with the buttons for the player's verdict.</summary>
    public Element commandPanel = null!;

    protected static JsonValue Answer => Library_helper.qSendData;

    /// <summary>Field of the player's answer in which his verdict is stored.</summary>
    protected virtual string VerdictField => "vote";

    public abstract void Draw();

    protected static void DrawLayout(Element mcq, Element guess)
    {
        if (Library_helper.actQuestionType is not ("mcq" or "guess")) return;
        var isGuess = Library_helper.actQuestionType == "guess";
        mcq.SetActive(!isGuess);
        guess.SetActive(isGuess);
        (isGuess ? guess : mcq).Get<ReviewLayout>()!.Draw();
    }

    /// <summary>Shows the panel for sending the chosen verdict. If none is chosen yet, shows the buttons for choosing one.</summary>
    protected void ShowVerdictPanel(params ReadOnlySpan<(string Word, Element Panel)> panels)
    {
        var verdict = Answer[VerdictField].Text;
        var isKnown = verdict == "";
        foreach (var (word, _) in panels) isKnown |= word == verdict;
        if (!isKnown) return;
        commandPanel.SetActive(verdict == "");
        foreach (var (word, panel) in panels) panel.SetActive(word == verdict);
    }

    /// <summary>Shows or hides the stamp for a verdict. It appears with an animation.</summary>
    protected static void Stamp(Element mark, bool on)
    {
        if (mark.ActiveSelf == on) return;
        mark.SetActive(on);
        if (on) mark.Stamp();
    }

    protected void Choose(string verdict, Toggle toggle)
    {
        if (Answer.Exists) Answer[VerdictField] = toggle.On ? verdict : "";
    }

    /// <summary>Deselects all verdict buttons.</summary>
    public void OffAllToggle()
    {
        foreach (var toggle in commandPanel.GetAll<Toggle>().ToArray()) toggle.Change(false);
    }

    public void OnCommandBackBtn() => OffAllToggle();

    void OnSaveQuestionClick() => Node.Above<Library_question_mark_vote>()?.OnSaveQuestionClick();
    void OnSkipQuestionClick() => Node.Above<Library_question_mark_vote>()?.OnSkipQuestionClick();
}

/// <summary>Base class of review pages with only two verdicts: "oldgood" if everything is right, "unfit" if the question is unusable.</summary>
public abstract class TwoVerdictPage : ReviewPage
{
    public Element commandPanelOldgood = null!, commandPanelUnfit = null!;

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

    public virtual void OnUnfitToggleClick(Toggle toggle) => Choose("unfit", toggle);
    public virtual void OnOldgoodToggleClick(Toggle toggle) => Choose("oldgood", toggle);
}
