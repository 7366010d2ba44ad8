namespace Vexillora.Client.Modes.Islands;

/// <summary>
/// User interface of the islands game, a quiz for one player in stages (series of questions). It shows the progress in the stage, the remaining time,
/// and the window with the question.
/// </summary>
public sealed class IslandsUICanvas : Component
{
    /// <summary>Seconds for which a badge shows how much extra time the last answer has brought.</summary>
    const double BadgeSeconds = 2;

    public IslandsUICanvasMCQWindow mcqWindow = null!;
    public IslandsUICanvasStageWindow stageWindow = null!;
    Element mainSteps = null!, mainStepsBg = null!, mainGameTime = null!;

    /// <summary>Seconds since the server last sent the remaining time.</summary>
    float gameTimeRepeat;
    Tween? timeAddedSequence;

    static IslandsGameState Game => GameEngineIslandsMain.gameData!;

    public void DrawGameSateChange()
    {
        DrawMainSteps();
        DrawGameTime();
        mcqWindow.Node.SetActive(false);
        stageWindow.Node.SetActive(false);
        switch (Game.state)
        {
            case "ANSWER" or "BROKEN" or "END":
                mcqWindow.Node.SetActive(true);
                mcqWindow.DrawAnswer();
                if (Game.state == "BROKEN") mcqWindow.DrawBroken();
                if (Game.state == "END") mcqWindow.DrawEnd();
                break;
            case "STAGE":
                stageWindow.Node.SetActive(true);
                stageWindow.Draw();
                break;
        }
        if (Game.state is not ("BROKEN" or "END" or "STAGE")) return;
        CancelCall(nameof(DrawGameTimeRepeat));
        DrawGameTimeRepeat();
    }

    /// <summary>Shows how many questions of the stage the player has answered.</summary>
    public void DrawMainSteps()
    {
        var width = mainStepsBg.Width.Units;
        mainSteps.Fill("step", Enumerable.Range(1, Math.Max(0, Game.maxsteps)).ToList(), (marker, step) =>
        {
            marker.Name = $"Step{step}";
            marker.Show("Step", step == Game.step);
            marker.Show("Done", step < Game.step);
            marker.SetText("Text", step.ToString());
            var fromMiddle = Game.maxsteps == 1 ? 0 : (float)(step - 1) / (Game.maxsteps - 1) - .5f;
            marker.X = width * fromMiddle;
        });
    }

    /// <summary>Shows the remaining time of the game, and a badge with the extra time that the last answer has brought.</summary>
    public void DrawGameTime()
    {
        gameTimeRepeat = 0;
        CancelCall(nameof(DrawGameTimeRepeat));
        CallEvery(nameof(DrawGameTimeRepeat), 0, 1);
        var badge = mainGameTime.Need<Element>("TimeAdded");
        timeAddedSequence?.Stop();
        badge.SetActive(Game.timeadded / 1000 > 0);
        if (!badge.ActiveSelf) return;
        badge.SetText("Field", $"+{(int)(Game.timeadded / 1000)}");
        badge.Appear(-14);
        timeAddedSequence = World.Tweens.Start(badge, new Sequence().Wait(BadgeSeconds).Call(() => badge.SetActive(false)));
    }

    /// <summary>Counts the remaining time down by a second.</summary>
    public void DrawGameTimeRepeat()
    {
        var secondsLeft = (int)(Game.gametime / 1000) - (int)gameTimeRepeat;
        mainGameTime.Children.OfType<Text>().Single(text => text.Name == "Field").Value = Math.Max(0, secondsLeft).ToString();
        gameTimeRepeat++;
    }

    public void DrawBoosterDataChange() => mcqWindow.DrawBoosterDataChange();
}

/// <summary>
/// Window at the end of a stage (series of questions) in the islands game, a quiz for one player. Its buttons start the next stage or end the game.
/// </summary>
public sealed class IslandsUICanvasStageWindow : Component
{
    Text title = null!;

    public void Draw()
    {
        title.Value = "STAGE: " + GameEngineIslandsMain.gameData!.stage;
        foreach (var button in Node.GetAll<Button>()) button.Enabled = true;
    }

    /// <summary>Starts the next stage if "id" is "continue", or ends the game if "id" is "end".</summary>
    public void OnClick(string id)
    {
        foreach (var button in Node.GetAll<Button>()) button.Enabled = false; // prevents a second click
        if (id == "end") ConnectionManager.SendIslandGameEnd();
        if (id != "continue") return;
        ConnectionManager.SendIslandGameContinue();
        IslandsArea3D.RestartAnimateAfterBroken();
    }
}
