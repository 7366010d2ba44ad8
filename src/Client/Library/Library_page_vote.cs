namespace Vexillora.Client.Library;

/// <summary>
/// Review page on which the player judges what another player has done with a question: improved it ("newgood") or rejected it ("unfit").
/// </summary>
public sealed class Library_page_vote : ReviewPage
{
    /// <summary>Maximum number of check boxes with reasons for reporting abuse.</summary>
    const int Reasons = 7;

    /// <summary>
    /// Reasons for reporting another player's review of a question, by what he has done: rejected the question ("unfit") or improved it ("newgood").
    /// "Vote" is the verdict that follows from the reason, "Troll" whether the review is abuse.
    /// </summary>
    static readonly Dictionary<string, (string Vote, bool Troll)[]> abuseReasons = new()
    {
        ["unfit"] = [("unfit", true), ("oldgood", false), ("oldgood", true), ("oldgood", true), ("oldgood", true)],
        ["newgood"] = [("newgood", false), ("oldgood", false), ("oldgood", true), ("oldgood", true), ("oldgood", true), ("oldgood", true), ("oldgood", true)],
    };

    /// <summary>
    /// Buttons for judging another player's review, with the text keys of their labels. "ToggleGroup2" is the group for rejected questions,
    /// "ToggleGroup4" the one for improved questions.
    /// </summary>
    static readonly Dictionary<string, (string Toggle, string Key)[]> verdicts = new()
    {
        ["ToggleGroup2"] =
        [
            ("unfit", "library_action_unfit_2"),
            ("oldgood", "library_action_oldgood_2"),
            ("notgood", "library_action_notgood_2"),
            ("troll", "troll_vote_reason_unfit"),
        ],
        ["ToggleGroup4"] =
        [
            ("unfit", "library_action_unfit"),
            ("newgood", "library_action_newgood"),
            ("oldgood", "library_action_oldgood"),
            ("notgood", "library_action_notgood"),
            ("troll", "troll_vote_reason_newgood"),
        ],
    };

    /// <summary>Layouts for multiple-choice questions and for those whose answer is a number, and panel for reporting abuse.</summary>
    public Element pageVoteMcq = null!, pageVoteGuess = null!, trollCommentPage = null!;

    /// <summary>Panel with the reason for which another player has rejected the question.</summary>
    public Element unfit = null!,
        unfitWhenNewGood = null!, // label that appears when the player rejects an improved question
        oldGood = null!, notGood = null!, newGood = null!; // stamps that show the player's verdict

    public Text panelLabelLeft = null!, panelLabelRight = null!;
    /// <summary>Button that sends the player's report of abuse.</summary>
    public Button trollOkBtn = null!;

    /// <summary>
    /// Panels for sending each verdict: the question was good before the review, is unusable, still needs to be improved, or is good now.
    /// </summary>
    public Element commandPanelOldgood = null!, commandPanelUnfit = null!, commandPanelNotgood = null!, commandPanelNewgood = null!;

    /// <summary>Text field for the player's comment when he reports another player's review as abuse.</summary>
    public TextField trollInput => trollCommentPage.Need<TextField>("INPUT");

    /// <summary>What the other player has done with the question: rejected it ("unfit") or improved it ("newgood").</summary>
    static string Reason => Library_helper.qVoteData["reason"].Text;

    /// <summary>Check boxes with the reasons for reporting another player's review as abuse.</summary>
    IEnumerable<Toggle> ReasonToggles => abuseReasons.ContainsKey(Reason) ? trollCommentPage.Need<Element>(Reason + "-toggles").GetAll<Toggle>() : [];

    public override void Draw()
    {
        DrawLayout(pageVoteMcq, pageVoteGuess);
        foreach (var (group, toggles) in verdicts)
            foreach (var (toggle, key) in toggles) commandPanel.SetText($"{group}/Toggle_{toggle}/Label", Lang.Get(key));
        panelLabelLeft.Value = Lang.Get("library_qvote_panel_left");
        panelLabelRight.Value = Lang.Get("library_qvote_panel_right");
        commandPanel.SetText("SKIP_BTN/label", Lang.Get("library_action_skip"));
        (Element Panel, string Verdict)[] panels =
        [
            (commandPanelOldgood, "oldgood"),
            (commandPanelUnfit, "unfit"),
            (commandPanelNewgood, "newgood"),
            (commandPanelNotgood, "notgood"),
        ];
        foreach (var (panel, verdict) in panels)
        {
            panel.SetText("OK_BTN/label", Lang.Get("library_action_send"));
            panel.SetText("Text", Lang.Get($"Library_vote_{verdict}_desc"));
        }
        CloseTrollPanel();
    }

    protected override void Frame()
    {
        if (!Answer.Exists) return;
        var vote = Answer["vote"].Text;
        if (vote is "" or "unfit" or "notgood" or "oldgood" or "newgood")
        {
            ShowStamp(oldGood, vote == "oldgood");
            ShowStamp(notGood, vote is "unfit" or "notgood");
            ShowStamp(newGood, vote == "newgood");
        }
        if (vote is "notgood" or "oldgood" && Reason == "unfit") unfit.SetActive(true);
        ShowVerdictPanel(("unfit", commandPanelUnfit), ("notgood", commandPanelNotgood), ("oldgood", commandPanelOldgood), ("newgood", commandPanelNewgood));
        trollOkBtn.Enabled = Answer["comment"].Text != "" && ReasonToggles.Any(checkBox => checkBox.IsOn);
    }

    /// <summary>Selects the verdict that the question is unusable.</summary>
    public void OnUnfitToggleClick(Toggle toggle)
    {
        Choose("unfit", toggle);
        unfit.SetActive(Reason == "unfit");
        unfitWhenNewGood.SetActive(toggle.IsOn && Reason == "newgood");
    }

    /// <summary>Selects the verdict that the question still needs to be improved.</summary>
    public void OnNotgoodToggleClick(Toggle toggle)
    {
        Choose("notgood", toggle);
        unfit.SetActive(false);
    }

    /// <summary>Selects the verdict that the question was already good before another player changed or rejected it.</summary>
    public void OnOldgoodToggleClick(Toggle toggle)
    {
        Choose("oldgood", toggle);
        if (Reason == "unfit") unfit.SetActive(true);
    }

    /// <summary>Selects the verdict that another player's changes have improved the question.</summary>
    public void OnNewgoodToggleClick(Toggle toggle)
    {
        Choose("newgood", toggle);
        unfit.SetActive(false);
    }

    /// <summary>Opens or closes the panel for reporting the other player's review as abuse.</summary>
    public void OnTrollToggleClick(Toggle toggle)
    {
        Answer["comment"] = "";
        Answer["troll"] = false;
        if (toggle.IsOn) OpenTrollPanel();
        else CloseTrollPanel();
    }

    /// <summary>Clears the player's verdict and closes the panel for sending it, so that he can select another verdict.</summary>
    public void OnOldgoodCommandBackBtn()
    {
        OffAllToggle();
        if (Reason == "unfit") unfit.SetActive(true);
    }

    public void OnCommentClick() => Main.AlertDraw("", Library_helper.qVoteData["comment"].Text, true, false, "");

    /// <summary>Opens the panel for reporting that the other player's review is abuse.</summary>
    public void OpenTrollPanel()
    {
        trollCommentPage.SetActive(true);
        foreach (var reason in abuseReasons.Keys) trollCommentPage.Show(reason + "-toggles", reason == Reason);
        if (abuseReasons.ContainsKey(Reason)) trollCommentPage.SetText("Text", Lang.Get("Library_vote_troll_desc_" + Reason));
        foreach (var (index, checkBox) in ReasonToggles.Index())
        {
            checkBox.IsOn = false;
            checkBox.Node.SetText("Label", Lang.Get($"qvote_troll_{Reason}_r{index + 1}"));
        }
        trollInput.Placeholder.Value = Lang.Get("library_comment");
        trollInput.Value = "";
    }

    /// <summary>Closes the panel for reporting the other player's review as abuse, and clears what the player has entered there.</summary>
    public void CloseTrollPanel()
    {
        trollCommentPage.SetActive(false);
        Answer["comment"] = "";
        Answer["troll"] = false;
        for (var number = 1; number <= Reasons; number++) Answer[$"reason{number}"] = false;
        trollInput.Value = "";
        OffAllToggle();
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
        Answer["vote"] = "oldgood";
        Answer["troll"] = false;
        foreach (var (index, checkBox) in ReasonToggles.Index())
        {
            Answer[$"reason{index + 1}"] = checkBox.IsOn;
            if (checkBox.IsOn) (Answer["vote"], Answer["troll"]) = abuseReasons[Reason][index]; // the last reason that is ticked decides
        }
        Library_helper.SaveQuestion();
    }
}

public abstract class VoteLayout : ReviewLayout
{
    public override void Draw()
    {
        var task = Library_helper.qVoteData;
        var page = Node.FindAbove<Library_page_vote>()!;
        Old.Draw(task["old"]);
        New.Draw(task["new"], describes: false);
        New.Compare(task["new"], task["old"]);
        var commentBtn = Node.Need<Element>("commentBtn");
        commentBtn.SetText("Text", task["comment"].Text);

        // A rejected question has no new version, so a panel with the comment takes its place.
        var isReport = task["reason"] == "unfit";
        commentBtn.SetActive(!isReport);
        page.unfit.SetActive(isReport);
        page.unfitWhenNewGood.SetActive(false);
        if (isReport)
        {
            for (var line = 1; line <= 3; line++) page.unfit.SetText($"Text{line}", Lang.Get($"library_vote_unfit_panel_{line}"));
            page.unfit.SetText("Comment", task["comment"].Text);
        }
        if (!isReport && task["reason"] != "newgood") return;
        page.commandPanel.Show("ToggleGroup2", isReport);
        page.commandPanel.Show("ToggleGroup4", !isReport);
    }
}

/// <summary>Layout for judging another player's review of a multiple-choice question.</summary>
public sealed class Library_page_vote_mcq : VoteLayout;
/// <summary>Layout for judging another player's review of a question whose answer is a number.</summary>
public sealed class Library_page_vote_guess : VoteLayout;
