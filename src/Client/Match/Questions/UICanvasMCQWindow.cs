namespace Vexillora.Client.Match;

/// <summary>Window for questions with four answers.</summary>
public sealed class UICanvasMCQWindow : QuestionWindow
{
    public Element Question = null!, Corners = null!, Sheet = null!, Time = null!, Answers = null!;

    UIMCQBtn[] answers = [];

    protected override void Created()
    {
        base.Created();
        answers = [.. Answers.GetAll<UIMCQBtn>()];
    }

    UIMCQBtn? Answer(int number) => answers.ElementAtOrDefault(number - 1);

    void EnableAnswers(bool on)
    {
        foreach (var answer in answers) answer.button.Enabled = on;
    }

    public override void Draw()
    {
        if (GameEngineV2Main.gameData is not { } game || !BeginDraw()) return;
        Arrange(isResult: false);
        DrawAnswers(game.question);
        DrawHeader();
        HideBoosters();
        DrawDistribution();
        EnableAnswers(IsMyMove);
        if (IsMyMove) ShowBoosters();
        StartCountdown();
        DrawAttack();
        DrawTopAnswers();
    }

    void DrawAnswers(GameQuestion question)
    {
        string[] texts = [question.a1, question.a2, question.a3, question.a4];
        foreach (var (answer, text) in answers.Zip(texts))
        {
            answer.SetText(text);
            answer.DrawDefault();
        }
    }

    protected override void HideBoosters()
    {
        base.HideBoosters();
        foreach (var answer in answers) answer.HidePoll();
    }

    public void OnAnswerClick(int number)
    {
        Lock();
        Answer(number)!.ShowPressed();
        ConnectionManager.SendVXGameAnswer(number);
        GameLagLogger.UserActionMcqAnswer(number);
        ConnectionManager.ShowNetworkTresholdAlert();
    }

    protected override void Lock()
    {
        base.Lock();
        EnableAnswers(false);
    }

    /// <summary>Uses a booster: "half" removes two wrong answers, "answ" shows how many percent of players chose each answer.</summary>
    public void OnBoosterClick(string kind) => UseBooster(kind);

    public override void DrawInfoChange()
    {
        if (GameEngineV2Main.infoData is not { type: "info", info: "action", action: "answer" } info || info.userid != Me?.userid) return;
        if (!answered) Lock(); // the player has answered before he reconnected
        if (IsMassGame) Answer(info.value)?.ShowMyChoose();
        else Answer(info.value)?.ShowNormalGamesMyChoose();
        if (Game.gamerule != "coop") return;
        // The player's fight begins at once, even if his partner is still thinking.
        Arrange(isResult: true);
        foreach (var answer in answers) answer.Restore();
        Answer(info.good)?.ShowGoodHighlight();
    }

    public override void DrawBoosterDataChange()
    {
        if (ConsumeBoosterReply() is not { } booster) return;
        if (booster.booster == "half")
            foreach (var number in booster.wrongs.Take(2)) Answer(number)?.ShowWrong();
        if (booster.booster == "answ")
            foreach (var (answer, percent) in answers.Zip(booster.answers)) answer.ShowPoll(percent);
    }

    /// <summary>Shows the question's result: the right answer flashes, and bars in the players' colours show who chose which answer.</summary>
    public override void Evaluate()
    {
        base.Evaluate();
        EnableAnswers(false);
        Arrange(isResult: true);
        var question = Game.question;
        int[] given = [question.p1ans, question.p2ans, question.p3ans];
        var mine = question.AnswerOf(Me);
        if (mine != question.good && !IsMassGame) Answer(mine)?.ShowMistake();
        Answer(question.good)?.ShowGoodHighlight();
        // Partners don't compete, so the player only sees his own answer.
        var shown = Game.Seats.Zip(given, (player, answer) => (Player: player, Answer: answer))
            .Where(seat => Game.gamerule != "coop" || seat.Player.userid == Main.myData["userid"].Int)
            .ToArray();
        for (var number = 1; number <= answers.Length; number++)
        {
            var choosers = shown.Where(seat => seat.Answer == number).Select(seat => seat.Player);
            Answer(number)!.Evaluate([.. choosers.Select(player => new EvaluateData(player.color, 100))]);
        }
        DrawMyChoose();
    }

    /// <summary>
    /// Arranges the window for the question or its result. While the result is shown, the window is less high, so that the fight behind it can be
    /// seen.
    /// </summary>
    void Arrange(bool isResult)
    {
        if (isResult)
        {
            Question.Anchor = "bottom";
            Question.Y = Game.gamerule == "coop" ? -138 : -112;
            Question.Height = Length.Fit;
            Corners.Y = -18;
            questionRateButton.Y = -46;
            Sheet.Padding = new(24, 14, 24, 12);
            Sheet.Gap = Answers.Gap = IsMassGame ? 16 : 6; // room for the percentages of a mass duel, which overlap the upper edges of the answers
            questionText.Height = 42;
            questionText.Size = 17;
        }
        else
        {
            Question.Anchor = "top";
            Question.Y = 60;
            Question.Height = 520;
            Corners.Y = 44;
            questionRateButton.Y = 64;
            Sheet.Padding = new(30, 82, 30, 26);
            Sheet.Gap = Answers.Gap = 14;
            questionText.Height = Length.Rest;
            questionText.Size = 0;
        }
        Time.SetActive(!isResult);
        foreach (var answer in answers) answer.Arrange(isResult);
    }

    void DrawMyChoose()
    {
        if (Mass is { } mass) Answer(mass.answer)?.ShowMyChoose();
    }

    public override void DrawReadyState() => DrawMyChoose();

    public override void DrawReadState()
    {
        if (GameEngineV2Main.gameData is not { } game) return;
        var isNew = questionText.Value != game.question.question;
        SoundManager.Play(SoundManager.instance.questionAppearSounds);
        foreach (var part in (Node[])[themes, privIcon, questionMarkingButton, questionMarkingButtonOff, timer, questionRateButton, hostTopAnswers, attackerDefenderArea.Node])
            part.SetActive(false);
        if (isNew)
        {
            questionText.Value = game.question.question;
            Arrange(isResult: false);
            DrawAnswers(game.question);
            HideBoosters();
        }
        EnableAnswers(false);
    }

    /// <summary>Shows for each answer which percentage of each team's members has chosen it in a mass duel.</summary>
    public override void DrawDistribution()
    {
        if (Distribution("MCQ") is not { } counts) return;
        for (var i = 0; i < answers.Length; i++)
            answers[i].ShowShares([Share(Game.p1, counts.ElementAtOrDefault(i)), Share(Game.p2, counts.ElementAtOrDefault(i + 4))]);

        static EvaluateData Share(GamePlayer team, int count) => new(team.color, UICanvas.GetPercent(count, team.users));
    }
}
