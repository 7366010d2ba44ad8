using Vexillora.Client.Places;

namespace Vexillora.Client.Library;

/// <summary>Screen for reviewing questions, with a page for each kind of task.</summary>
public sealed class Library_question_mark_vote : Component
{
    /// <summary>Text keys of the titles for each kind of task.</summary>
    static readonly Dictionary<string, string> titleKeys = new()
    {
        ["marking"] = "library_toggle_question_mark",
        ["voting"] = "library_toggle_question_vote",
        ["dupling"] = "library_toggle_question_dupli",
        ["reading"] = "library_toggle_question_qread",
    };

    /// <summary>
    /// Messages that ask the player for confirmation, by kind of task and by verdict (or "skip"). Each has a text key, and the id that selects the
    /// method to run after OK (see OnOkAttribute).
    /// </summary>
    static readonly Dictionary<(string Kind, string Verdict), (string Text, string Id)> confirmations = new()
    {
        [("marking", "skip")] = ("library_qmark_skip_alert", "QMARK_SKIP_ALERT"),
        [("marking", "skip global")] = ("library_qmark_skip_alert_tran", "QMARK_SKIP_ALERT"),
        [("voting", "skip")] = ("library_qvote_skip_alert", "QVOTE_SKIP_ALERT"),
        [("dupling", "skip")] = ("library_qdupli_skip_alert", "QDUPLI_SKIP_ALERT"),
        [("qread", "skip")] = ("library_qread_skip_alert", "QREAD_SKIP_ALERT"),
        [("marking", "global")] = ("library_qmark_save_alert_tran", "QMARK_SAVE_ALERT"),
        [("marking", "unfit")] = ("library_qmark_unfit_save_alert", "QMARK_SAVE_ALERT"),
        [("marking", "")] = ("library_qmark_save_alert", "QMARK_SAVE_ALERT"),
        [("voting", "unfit")] = ("library_qvote_save_alert_unfit", "QVOTE_SAVE_ALERT"),
        [("voting", "notgood")] = ("library_qvote_save_alert_notgood", "QVOTE_SAVE_ALERT"),
        [("voting", "oldgood")] = ("library_qvote_save_alert_oldgood", "QVOTE_SAVE_ALERT"),
        [("voting", "newgood")] = ("library_qvote_save_alert_newgood", "QVOTE_SAVE_ALERT"),
        [("dupling", "unfit")] = ("library_qdupli_save_alert_unfit", "QDUPLI_SAVE_ALERT"),
        [("dupling", "oldgood")] = ("library_qdupli_save_alert_oldg", "QDUPLI_SAVE_ALERT"),
        [("qread", "unfit")] = ("library_qread_save_alert_unfit", "QREAD_SAVE_ALERT"),
        [("qread", "oldgood")] = ("library_qread_save_alert_oldg", "QREAD_SAVE_ALERT"),
    };

    public Text title = null!;
    /// <summary>
    /// Review pages: to improve a question, judge another player's review, compare two questions, translate a question, and check a translation.
    /// </summary>
    public ReviewPage pageMark = null!, pageVote = null!, pageDupli = null!, pageMarkTranGlobal = null!, pageQRead = null!;
    public Library_page_nothing pageNothing = null!;
    public Library_dialog_error_theme dialogErrorTheme = null!;

    /// <summary>Whether there is a question that the player is asked to review.</summary>
    public bool haveActQuestion;

    /// <summary>Picture of a book that is shown while the next question to review is loading.</summary>
    Element Loading = null!;

    /// <summary>Page of the book that is turned while a task is loading.</summary>
    Element Leaf = null!;

    PlaceView place = null!;

    /// <summary>Kind of the current task, such as "voting".</summary>
    static string Kind => Library_helper.actQuestionTaskType;

    protected override void FirstFrame()
    {
        Show(null);
        haveActQuestion = Library_helper.CheckActQuestion();
        Draw();
        if (haveActQuestion) AnimateLoading();
        else DrawNothing();
        CallEvery(nameof(SaveDraft), Drafts.SaveInterval, Drafts.SaveInterval);
    }

    protected override void Destroyed() => SaveDraft();

    void SaveDraft() => Library_helper.SaveDraft();

    public void Draw()
    {
        LoadingRibbon.Hide();
        DrawTitle(titleKeys.GetValueOrDefault(Kind, ""));
        LibraryV2_page_toggle_group_menu.Select(Node, 2);
    }

    void DrawTitle(string tab) => title.Value = Lang.Get("library_title") + (tab == "" ? "" : " - " + Lang.Get(tab).Replace('\n', ' '));

    /// <summary>Animates a book whose pages are turned, while a task is loading.</summary>
    void AnimateLoading()
    {
        Loading.SetActive(true);
        World.Tweens.Number(Leaf, 1, -1, .9, t => (Leaf.ScaleX, Leaf.ShiftX) = (t, (t - 1) * Leaf.Bounds.Width / 2)).With(Ease.InOutSine).Loop();
    }

    /// <summary>Shows the page that tells the player that there is nothing to review.</summary>
    public void DrawNothing() => Show(pageNothing.Node);

    /// <summary>Shows the page for improving a question or, if the task is a translation, the page for translating it into English.</summary>
    public void DrawMark()
    {
        if (Library_helper.qMarkData["reason"] == "global") DrawMarkTranGlobal();
        else Open(pageMark);
    }

    /// <summary>Shows the page for translating a question into English.</summary>
    public void DrawMarkTranGlobal()
    {
        Show(pageMarkTranGlobal.Node);
        DrawTitle("library_toggle_question_tran");
        Library_helper.qSendData["reason"] = "global";
        pageMarkTranGlobal.Draw();
    }

    /// <summary>Shows the page for judging another player's review of a question.</summary>
    public void DrawVote() => Open(pageVote);
    /// <summary>Shows the page for comparing two questions.</summary>
    public void DrawDupli() => Open(pageDupli);
    /// <summary>Shows the page for checking a translation.</summary>
    public void DrawQRead() => Open(pageQRead);

    void Open(ReviewPage page)
    {
        Show(page.Node);
        page.Draw();
    }

    void Show(Node? page)
    {
        Loading.SetActive(false);
        dialogErrorTheme.Node.SetActive(false);
        Component[] pages = [pageMark, pageVote, pageDupli, pageMarkTranGlobal, pageQRead, pageNothing];
        foreach (var other in pages) other.Node.SetActive(other.Node == page);
    }

    // Skipping and sending ask for a confirmation first. Without a verdict, sending does nothing.

    public void OnSkipQuestionClick() => Ask(Library_helper.qSendData["reason"] == "global" ? "skip global" : "skip");

    public void OnSaveQuestionClick()
    {
        var answer = Library_helper.qSendData;
        if (Kind != "marking")
        {
            Ask(answer["vote"].Text);
            return;
        }
        var reason = answer["reason"].Text;
        Ask(reason is "global" or "unfit" ? reason : "");
    }

    /// <summary>
    /// Asks the player to confirm that he sends his review or skips the task. "verdict" is his verdict, such as "unfit" (the question is unusable),
    /// or "skip".
    /// </summary>
    static void Ask(string verdict)
    {
        if (confirmations.TryGetValue((Kind, verdict), out var question)) Main.AlertDraw("", Lang.Get(question.Text), true, true, question.Id);
    }

    // Called when the player has confirmed. Each kind of task has its short name: "Qmark" is improving a question, "Qvote" judging another player's
    // review, "Qdupli" comparing two questions, and "QRead" checking a translation.

    [OnOk("QMARK_SKIP_ALERT")]
    void OnQmarkSkipAlertCallback() => Library_helper.SkipQuestion();
    [OnOk("QVOTE_SKIP_ALERT")]
    void OnQvoteSkipAlertCallback() => Library_helper.SkipQuestion();
    [OnOk("QDUPLI_SKIP_ALERT")]
    void OnQdupliSkipAlertCallback() => Library_helper.SkipQuestion();
    [OnOk("QREAD_SKIP_ALERT")]
    void OnQReadSkipAlertCallback() => Library_helper.SkipQuestion();
    [OnOk("QMARK_SAVE_ALERT")]
    void OnQmarkSaveAlertCallback() => Library_helper.SaveQuestion();
    [OnOk("QVOTE_SAVE_ALERT")]
    void OnQvoteSaveAlertCallback() => Library_helper.SaveQuestion();
    [OnOk("QDUPLI_SAVE_ALERT")]
    void OnQdupliSaveAlertCallback() => Library_helper.SaveQuestion();
    [OnOk("QREAD_SAVE_ALERT")]
    void OnQReadSaveAlertCallback() => Library_helper.SaveQuestion();

    /// <summary>Animates the page, which flies away after the player has improved, translated or rejected a question.</summary>
    void OnQMarkSaveCallback() => AnimateSending();
    /// <summary>Animates the page, which flies away after the player has judged another player's review.</summary>
    void OnQVoteSaveCallback() => AnimateSending();
    /// <summary>Animates the page, which flies away after the player has compared two questions or checked a translation.</summary>
    void OnQDuplingSaveCallback() => AnimateSending();

    /// <summary>Animates a review that was sent: the page shrinks and flies to a shelf in the 3D background.</summary>
    void AnimateSending()
    {
        SoundManager.Play(SoundManager.instance.questionDisappearSound);
        foreach (var (number, page) in ((ReviewPage[])[pageMark, pageVote, pageDupli, pageMarkTranGlobal, pageQRead]).Index())
        {
            if (!page.Node.Active) continue;
            var pageElement = (Element)page.Node;
            pageElement.ScaleTo(.5f, .08f, .3).Then(() =>
            {
                var shelf = place.ToPagePoint(Places.Library.Pigeonhole(number));
                pageElement.ScaleTo(.06f, .04f, .5);
                pageElement.MoveTo(shelf.X - pageElement.Bounds.MidX, shelf.Y - pageElement.Bounds.MidY, .5);
                pageElement.FadeTo(0, .15).After(.4);
            });
        }
    }
}
