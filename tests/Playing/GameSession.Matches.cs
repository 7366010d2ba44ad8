namespace Vexillora.Playing;

/// <summary>Plays matches for a test: makes a move whenever the match waits for the player.</summary>
public partial class GameSession
{
    string lastMove = "";

    public static GameState Game => GameEngineV2Main.gameData!;

    /// <summary>Plays the match until a condition is true. Calls "afterStep" after each step.</summary>
    public void Play(Func<bool> condition, Action? afterStep = null)
    {
        for (var passed = 0.0; !condition(); passed += FramesBetweenSyncs * Frame)
        {
            Assert.True(passed < 30 * 60, $"the match is stuck in {Game.state}/{Game.phase}");
            Move();
            Wait(FramesBetweenSyncs * Frame);
            afterStep?.Invoke();
        }
    }

    void Move()
    {
        if (GameEngineV2Main.gameData is not { } game) return;
        if (IsShown("massGameStepBtn")) Click("massGameStepBtn");
        if (GameEngineV2Main.myPlayer is not { } me) return;
        var now = $"{game.state}/{game.round}/{game.turn}/{game.phase}/{game.question.question}/{game.available}";
        if (now == lastMove) return;
        lastMove = now;
        switch (game.phase)
        {
            case "TUTORIAL": ConnectionManager.SendInGameTutorialStepData(); break;
            case "SELECTION" when GameEngineV2Main.massGameData?.action ?? me.action: ConnectionManager.SelectVXGameArea(1 + int.TrailingZeroCount(game.available)); break;
            case "MCQANSWER" when me.action: Click("A" + (1 + game.round % 4)); break;
            case "GQANSWER" when me.action:
                foreach (var key in "1900") Click("numberPanel/" + key);
                Click("OK");
                break;
        }
    }
}
