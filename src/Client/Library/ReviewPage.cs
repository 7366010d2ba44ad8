namespace Vexillora.Client.Library;

/// <summary>One of the two layouts of a review page, for choice or guess questions.</summary>
public abstract class ReviewLayout : QuestionWriter
{
    protected QuestionSheet Old => Node.Need<QuestionSheet>("OLD");
    protected QuestionSheet New => Node.Need<QuestionSheet>("NEW");

    public abstract void Draw();
}

/// <summary>A page of the review desk: the question on two sheets, verdicts to choose from, and what asks to send the chosen one.</summary>
public abstract class ReviewPage : Component
{
    /// <summary>The choice of verdicts.</summary>
    public Element commandPanel = null!;

    protected static JsonValue Answer => Library_helper.qSendData;

    /// <summary>The member of the answer that holds the verdict.</summary>
    protected virtual string Verdict => "vote";

    public abstract void Draw();

    protected static void DrawLayout(Element mcq, Element guess)
    {
        if (Library_helper.actQuestionType is not ("mcq" or "guess")) return;
        var isGuess = Library_helper.actQuestionType == "guess";
        mcq.SetActive(!isGuess);
        guess.SetActive(isGuess);
        (isGuess ? guess : mcq).Get<ReviewLayout>()!.Draw();
    }

    /// <summary>Shows the choice while there is no verdict, else the panel of the chosen one; an unknown word changes nothing.</summary>
    protected void FollowVerdict(params ReadOnlySpan<(string Word, Element Panel)> panels)
    {
        var verdict = Answer[Verdict].Text;
        var isKnown = verdict == "";
        foreach (var (word, _) in panels) isKnown |= word == verdict;
        if (!isKnown) return;
        commandPanel.SetActive(verdict == "");
        foreach (var (word, panel) in panels) panel.SetActive(word == verdict);
    }

    /// <summary>Verdicts are stamped on the sheet, or scratched off it.</summary>
    protected static void Stamp(Element mark, bool on)
    {
        if (mark.ActiveSelf == on) return;
        mark.SetActive(on);
        if (on) mark.Stamp();
    }

    protected void Choose(string verdict, Toggle toggle)
    {
        if (Answer.Exists) Answer[Verdict] = toggle.On ? verdict : "";
    }

    /// <summary>Takes back whatever is chosen.</summary>
    public void OffAllToggle()
    {
        foreach (var toggle in commandPanel.GetAll<Toggle>().ToArray()) toggle.Change(false);
    }

    public void OnCommandBackBtn() => OffAllToggle();

    void OnSaveQuestionClick() => Node.Above<Library_question_mark_vote>()?.OnSaveQuestionClick();
    void OnSkipQuestionClick() => Node.Above<Library_question_mark_vote>()?.OnSkipQuestionClick();
}

/// <summary>A page on which nothing is written, with two verdicts: is it all right or not?</summary>
public abstract class TwoVerdictPage : ReviewPage
{
    public Element commandPanelOldgood = null!, commandPanelUnfit = null!;

    protected void DrawTexts(string kind, string skip)
    {
        commandPanel.Say("Toggle_unfit/Label", Lang.Get("library_action_unfit_" + kind));
        commandPanel.Say("Toggle_oldgood/Label", Lang.Get("library_action_oldood_" + kind));
        commandPanel.Say("SKIP_BTN/label", Lang.Get(skip));
        foreach (var (panel, verdict) in ((Element, string)[])[(commandPanelOldgood, "oldgood"), (commandPanelUnfit, "unfit")])
        {
            panel.Say("OK_BTN/label", Lang.Get("library_action_send"));
            panel.Say("Text", Lang.Get($"Library_{kind}_{verdict}_desc"));
        }
    }

    protected override void Frame()
    {
        if (Answer.Exists) FollowVerdict(("unfit", commandPanelUnfit), ("oldgood", commandPanelOldgood));
    }

    public virtual void OnUnfitToggleClick(Toggle toggle) => Choose("unfit", toggle);
    public virtual void OnOldgoodToggleClick(Toggle toggle) => Choose("oldgood", toggle);
}
