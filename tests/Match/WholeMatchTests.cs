namespace Vexillora.Match.Tests;

/// <summary>Plays whole matches of every kind, from the first message to the screen after the results.</summary>
public class WholeMatchTests
{
    static readonly string[] questions = ["GQREAD", "GQANSWER", "GQREADY", "GQEVALUATE", "MCQREAD", "MCQANSWER", "MCQREADY", "MCQEVALUATE"];

    [Theory]
    [InlineData(31, 1), InlineData(31, 2), InlineData(31, 3)]
    [InlineData(21, 1), InlineData(21, 2), InlineData(21, 3)]
    [InlineData(11, 1), InlineData(11, 2)]
    [InlineData(41, 1), InlineData(41, 2)]
    [InlineData(14, 1), InlineData(34, 2), InlineData(99, 3), InlineData(42, 2)]
    public void A_match_is_played_to_its_end(int gametype, int seat)
    {
        using var session = new GameSession();
        session.RunTestOrder($$"""{"do":"match","userid":$me,"gametype":{{gametype}},"seat":{{seat}}}""");
        session.WaitUntil(() => session.World.ActiveScene.Name == "GameEngineV2Scene", "the match");
        Assert.Equal(seat, GameEngineV2Main.myPlayer!.gpId);
        Assert.Equal(1, GameEngineV2Main.myPlayer.pid);
        session.Play(() => GameSession.Game is { state: "END", phase: "RESULTS" }, () => CheckScreen(session));

        Assert.True(GameEngineV2Main.myPlayer.mcq_answ > 0);
        session.Wait(1);
        Assert.True(session.World.IsOpen("resultsWindow"));
        Assert.Equal(GameSession.Game.Seats.Count(), GameSession.Game.Seats.Count(player => player.place > 0));
        session.Click("CloseResults");
        session.WaitUntil(() => session.World.ActiveScene.Name != "GameEngineV2Scene", "the next screen");
        Assert.Null(GameEngineV2Main.gameData);
    }

    /// <summary>Checks that the screen agrees with the state of the match.</summary>
    static void CheckScreen(GameSession session)
    {
        var (game, world) = (GameSession.Game, session.World);
        var isQuestion = questions.Contains(game.phase);
        Assert.Equal(game.phase == "STATECHANGE", world.IsOpen("stateChangesWindow"));
        Assert.False(isQuestion && world.IsOpen("OpenMarks"));
        var rows = UICanvas.instance!.playerbox.act!.GetAll<UICanvasPlayerBoxPlayerRow>().ToList();
        foreach (var player in game.Seats)
        {
            var row = rows.Single(row => row.gpId == player.gpId);
            Assert.Equal(player.name, row.Node.Need<Text>("Name").Value);
            Assert.Equal(player.color, game.gamerule == "coop" && player.gpId == 3 ? "black" : player.color);
        }
        Assert.DoesNotContain(world.All<Text>(), text => text.Active && text.Value.Contains("missing: "));
    }
}
