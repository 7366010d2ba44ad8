namespace Vexillora.Client.Home;

/// <summary>Shows questions for people who play the board game around a real table. There is no time limit; a button reveals the answer.</summary>
public sealed class SeasonQListBoardgameGame : Component
{
    /// <summary>The server's numbers for the types of question: multiple choice, and questions whose answer is a number.</summary>
    const int Choice = 1, Guess = 2;

    static readonly string[] answers = ["a1", "a2", "a3", "a4"];

    /// <summary>Start page, page with a multiple-choice question, and page with a question whose answer is a number.</summary>
    Element startPageGo = null!, mcqGo = null!, gqGo = null!;
    Text startPageTitle = null!, startPageDesc = null!;

    /// <summary>The server's last messages: name of the question list, a multiple-choice question, and a question whose answer is a number.</summary>
    JsonValue seasonQListInfoData = JsonValue.Missing, mcqData = JsonValue.Missing, gqData = JsonValue.Missing;

    protected override void FirstFrame()
    {
        LoadSeasonQListInfo();
        Draw();
    }

    /// <summary>Requests the name of the season's question list, unless it is already known.</summary>
    void LoadSeasonQListInfo()
    {
        if (!seasonQListInfoData.Exists) ConnectionManager.SendLoadSeasonQListInfo();
    }

    public void Draw()
    {
        startPageTitle.Value = seasonQListInfoData["qlistname"].Text;
        startPageDesc.Value = Lang.Get("season_qlist_start_desc");
        Show(mcqData.Exists || gqData.Exists ? null : startPageGo);
    }

    void Show(Element? page)
    {
        if (page is null) return; // keeps the question that is shown
        foreach (var other in (Element[])[startPageGo, mcqGo, gqGo]) other.SetActive(other == page);
    }

    void OnSeasonQListInfo(JsonValue reply)
    {
        seasonQListInfoData = reply;
        Draw();
    }

    /// <summary>Requests a multiple-choice question from the server.</summary>
    void GetMCQ() => ConnectionManager.SendLoadSeasonQListMCQ();

    /// <summary>Requests a question whose answer is a number.</summary>
    void GetGQ() => ConnectionManager.SendLoadSeasonQListGQ();

    void OnSeasonQListQuestion(JsonValue question)
    {
        if (question["qtype"] == Choice)
        {
            mcqData = question;
            DrawMcq(question);
        }
        else if (question["qtype"] == Guess)
        {
            gqData = question;
            DrawGq(question);
        }
    }

    /// <summary>Shows a multiple-choice question. The answers are shuffled, because the server always sends the right one first.</summary>
    void DrawMcq(JsonValue question)
    {
        Show(mcqGo);
        mcqGo.SetText("Question", question["question"].Text);
        var grid = mcqGo.Need<Element>("Answers");
        foreach (var id in answers)
        {
            var answer = grid.Need<Element>(id);
            foreach (var text in (string[])["Text", "Highlight/Text"]) answer.SetText(text, question[id].Text);
            answer.Show("Highlight", false);
            answer.FadeTo(1, 0); // replaces the fade that reveals the previous question's answer
        }
        var order = answers.ToArray();
        Random.Shared.Shuffle(order);
        foreach (var id in order) grid.Need<Element>(id).MoveToFront();
        mcqGo.Show("EvalBtn", true);
    }

    /// <summary>Reveals the right answer of the multiple-choice question.</summary>
    void EvalMcq()
    {
        mcqGo.Show("EvalBtn", false);
        var grid = mcqGo.Need<Element>("Answers");
        foreach (var answer in grid.Elements) if (answer.Name != answers[0]) answer.FadeTo(.45f, .5);
        Light(grid.Need<Element>(answers[0]).Need<Element>("Highlight"));
    }

    /// <summary>Shows a question whose answer is a number.</summary>
    void DrawGq(JsonValue question)
    {
        Show(gqGo);
        gqGo.SetText("Question", question["question"].Text);
        gqGo.SetText("Good/Text", question["good"].Text);
        gqGo.Show("Good", false);
        gqGo.Show("EvalBtn", true);
    }

    /// <summary>Reveals the answer of the question that asks for a number.</summary>
    void EvalGQ()
    {
        gqGo.Show("EvalBtn", false);
        Light(gqGo.Need<Element>("Good"));
    }

    /// <summary>Fades in the highlight of an answer.</summary>
    static void Light(Element answer)
    {
        answer.SetActive(true);
        answer.Opacity = 0;
        answer.FadeTo(1, .5);
        SoundManager.Play(SoundManager.instance.cardTurnSound);
    }
}
