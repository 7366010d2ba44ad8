namespace Vexillora.Client.Library;

/// <summary>Screen on which the player compares two versions of a question. In the 3D background, they hang from a pair of scales.</summary>
public sealed class Library_question_rating : Component
{
    /// <summary>Distance in layout units by which the two versions of a question rise or sink when the pair of scales behind them tips.</summary>
    const float TipDistance = 35;

    public Element page = null!, pageMcq = null!, pageGuess = null!;

    /// <summary>Buttons for the player's verdict: the old version is better, the new one is better, both are good, or neither is.</summary>
    public Button oldGoodBtn = null!, newGoodBtn = null!, allGoodBtn = null!, notGoodBtn = null!;

    /// <summary>Type of the question: "mcq" for multiple choice, or "guess" if its answer is a number.</summary>
    public string actType = "";

    /// <summary>Whether the player has already skipped the comparison, so that a double click sends the command only once.</summary>
    bool isLeaving;

    /// <summary>Element that shows the old and the new version of the question.</summary>
    Element Versions => actType == "guess" ? pageGuess : pageMcq;

    /// <summary>The two versions of a question that the player compares.</summary>
    static JsonValue Task => Library_helper.qRateData;

    protected override void FirstFrame() => Load();

    public void Load()
    {
        LoadingRibbon.Hide();
        page.SetActive(false);
        if (Main.myData["question_rating"] != 0) Library_helper.LoadRate(Main.myData["question_rating"].Int);
        else Main.ChangeScene("HomeScene");
    }

    void OnRateLoaded()
    {
        Library_helper.qSendData = new JsonValue { ["qid"] = Task["qid"].Int };
        Draw();
    }

    public void Draw()
    {
        page.SetActive(true);
        actType = Task["qtype"].Int switch { 1 => "mcq", 2 => "guess", _ => actType };
        pageMcq.SetActive(actType == "mcq");
        pageGuess.SetActive(actType == "guess");
        if (actType == "") return;
        foreach (var (side, version) in ((string, string)[])[("QUESTION_OLDGOOD", "old"), ("QUESTION_NEWGOOD", "new")])
        {
            Versions.Need<QuestionSheet>(side + "/SHEET").Draw(Task[version], describes: false);
            DrawMarking(Versions.Need<Element>(side), Main.myData["question_marking"] == 0);
        }
        Versions.Need<QuestionSheet>("QUESTION_NEWGOOD/SHEET").Compare(Task["new"], Task["old"]);
    }

    /// <summary>Enables or disables the button that reports this version of the question as faulty.</summary>
    static void DrawMarking(Element version, bool isEnabled)
    {
        version.Show("QUESTION_MARKING_BUTTON", isEnabled);
        version.Show("QUESTION_MARKING_BUTTON_OFF", !isEnabled);
    }

    /// <summary>Sends which version is better: "oldgood", "newgood", "allgood" (both are good) or "notgood" (neither is).</summary>
    public void OnCommandBtnClick(string vote)
    {
        Library_helper.qSendData["vote"] = vote;
        ConnectionManager.SendSaveRate(Library_helper.qSendData);
        Main.AlertDraw("", Lang.Get("library_miniquiz_send_save"), true, false, "RATE_SEND_SAVE");
        foreach (var button in (Button[])[oldGoodBtn, newGoodBtn, allGoodBtn, notGoodBtn]) button.Enabled = false;
        TipScales(vote switch { "oldgood" => -1, "newgood" => 1, _ => 0 });
    }

    /// <summary>Tips the scales in the 3D background: -1 towards the old version, 1 towards the new one, 0 for neither.</summary>
    void TipScales(int side)
    {
        Places.Library.TipScales(World, side);
        Versions.Need<Element>("QUESTION_OLDGOOD").MoveTo(0, -side * TipDistance, 1.1);
        Versions.Need<Element>("QUESTION_NEWGOOD").MoveTo(0, side * TipDistance, 1.1);
    }

    /// <summary>Leaves the screen when the player has closed the message that thanks him for his verdict.</summary>
    [OnOk("RATE_SEND_SAVE")]
    void RATE_SEND_SAVE() => Main.ChangeScene("HomeScene");

    public void OnSkipBtnClick()
    {
        if (isLeaving) return;
        isLeaving = true;
        ConnectionManager.SendSkipRate(Library_helper.qSendData);
        Main.ChangeScene("HomeScene");
    }

    /// <summary>Reports one of the two versions of the question as faulty. The server then asks the player to improve it.</summary>
    public void OnQuestionMarking(Button pressed)
    {
        var side = pressed.Node.Parent?.Parent?.Name;
        foreach (var version in Versions.Elements) DrawMarking(version, false);
        if (side is not ("QUESTION_OLDGOOD" or "QUESTION_NEWGOOD")) return;
        var reported = Task[side == "QUESTION_OLDGOOD" ? "old" : "new"];
        ConnectionManager.SendQuestionMarking2(reported["id"].Int);
    }
}
