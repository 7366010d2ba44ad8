namespace Vexillora.Client.Library;

/// <summary>Review page on which the player translates a question into English.</summary>
public sealed class Library_page_mark_tran_global : ReviewPage
{
    /// <summary>Layouts for translating the two types of question: multiple choice, and questions whose answer is a number.</summary>
    public Element pageMarkMcq = null!, pageMarkGuess = null!;
    public Text panelLabelLeft = null!, panelLabelRight = null!;
    /// <summary>Flags above the two versions of the question: the player's language on the left, English on the right.</summary>
    public Flags leftFlag = null!, rightFlag = null!;

    public override void Draw()
    {
        Main.TraceLog($"Vexillora.Library_page_mark_tran_global.Draw: {Answer}");
        var draft = Library_helper.ResumeDraft();
        DrawLayout(pageMarkMcq, pageMarkGuess);
        commandPanel.SetText("OK_BTN/label", Lang.Get("library_action_send"));
        commandPanel.SetText("SKIP_BTN/label", Lang.Get("library_action_skip"));
        commandPanel.SetText("TEXT", Lang.Get("library_action_tran_global"));
        panelLabelLeft.Value = Lang.Get("library_tran_global_label_left");
        panelLabelRight.Value = Lang.Get("library_tran_global_label_right");
        leftFlag.Draw(Lang.langId);
        rightFlag.Draw("xe");
        var shown = pageMarkGuess.ActiveSelf ? pageMarkGuess : pageMarkMcq;
        if (draft.Exists) shown.Get<TranslationLayout>()!.RestoreDraft(draft);
    }
}

/// <summary>Base class of the layouts for translating a question into English. They show the question, and beside it the translation.</summary>
public abstract class TranslationLayout : ReviewLayout
{
    /// <summary>Seconds until the text fields for the English translation reject letters of other languages.</summary>
    const double EnglishOnlyDelay = .5;

    /// <summary>Names of the question's JSON members that must be translated, such as "question" or "a1".</summary>
    protected abstract string[] Texts { get; }

    public Button commandPanelOK => Node.FindAbove<Library_page_mark_tran_global>()!.commandPanel.Need<Button>("OK_BTN");

    public override void Draw()
    {
        var old = Library_helper.qMarkData["old"];
        Old.Draw(old);
        foreach (var field in New.TextFields) field.Placeholder.Value = Lang.Get("library_tran_global_same");
        var topic = New.Node.Need<Element>("newThemeBtn");
        ThemeButton.Draw(topic, old["theme"], "xe");
        ThemeButton.DrawStats(topic.Need<Element>("STATS"), Library_helper.qSendData["theme"]);
        CallLater(nameof(ForceToXe), EnglishOnlyDelay);
    }

    /// <summary>Redraws the question after the player has chosen a topic for it.</summary>
    void OnDialogErrorThemeClose() => Draw();

    /// <summary>Forbids the special letters of the player's language in the text fields.</summary>
    void ForceToXe()
    {
        foreach (var field in New.TextFields) field.Get<InputFieldRestriction>()!.ForceToXe();
    }

    /// <summary>Fills the page with the translated texts of a saved draft.</summary>
    public void RestoreDraft(JsonValue draft)
    {
        foreach (var member in Texts.Where(member => draft[member] != Library_helper.qSendData[member]))
        {
            Library_helper.qSendData[member] = draft[member];
            if (member != "good") New.FindField(member).Value = draft[member].Text;
        }
    }

    protected override void Frame()
    {
        var answer = Library_helper.qSendData;
        if (!answer.Exists || !Library_helper.qMarkData.Exists)
        {
            commandPanelOK.Enabled = true;
            return;
        }
        var placeholder = Lang.Get("library_tran_global_same");
        var isTranslated = Texts.All(member => answer[member].Text != "" && answer[member].Text != placeholder);
        commandPanelOK.Enabled = answer["reason"].Text != "" && isTranslated;
    }
}

/// <summary>Layout for the English translation of a multiple-choice question.</summary>
public sealed class Library_page_mark_tran_global_mcq : TranslationLayout
{
    protected override string[] Texts => ["question", "a1", "a2", "a3", "a4"];
}

/// <summary>Layout for the English translation of a question whose answer is a number.</summary>
public sealed class Library_page_mark_tran_global_guess : TranslationLayout
{
    protected override string FirstAnswerField => "good";
    protected override string[] Texts => ["question", "good"];

    public override void Draw()
    {
        base.Draw();
        New.Node.SetText("newAnswer1Btn/Text", Library_helper.qMarkData["old"]["good"].Text);
    }
}
