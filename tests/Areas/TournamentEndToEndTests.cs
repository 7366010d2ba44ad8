using Vexillora.Client.Champ;

namespace Vexillora.Areas.Tests;

/// <summary>Tests whole tournaments, with the real client and server.</summary>
public class TournamentEndToEndTests
{
    [Fact]
    public void Each_tournament_round_opens_its_match_wherever_the_player_is()
    {
        using var session = new GameSession();
        session.RunTestOrder("""{"do":"tournament","userid":$me,"gametype":44,"rounds":2,"script":"WAR"}""");
        Main.ChangeScene("MarketScene");
        session.WaitUntil("MarketScene");
        session.WaitUntil(() => Main.tournamentData["state"].Text is "open" or "start");
        session.Wait(.2);
        Assert.True(session.World.IsOpen("stateStart")); // the badge shows the time until the start

        for (var round = 1; round <= 2; round++)
        {
            session.WaitUntil(() => session.Screen == Main.MatchScene && GameSession.Game is { state: not ("END" or "") }, "round " + round);
            Assert.False(session.World.IsOpen("stateGame"));
            if (round == 1) session.LoseConnection();
            session.Play(() => GameSession.Game is { state: "END", phase: "RESULTS" });
            session.Wait(1);
            session.Click("CloseResults");
            session.WaitUntil("ChampionshipScene");
            Assert.Equal("ACT", ChampionshipScene.instance!.actPage);
        }
        session.WaitUntil(() => Main.tournamentData["state"] == "end");
        Assert.Equal(2, Main.tournamentData["users"].First(user => user["id"].Int == GameSession.Me)["games"].Count);
        while (Main.tournamentData.Exists)
        {
            if (Main.rewardData.Exists) ConnectionManager.SendReward(Main.rewardData["id"].Int);
            session.Wait(5);
        }
        // Afterwards the player can start other matches.
        ConnectionManager.SendStartGame(Main.GAMETYPES.COMP_SHORT_PRACTICE, "", 1, 0, "");
        session.WaitUntil(() => session.Screen == Main.MatchScene, "a practice match");
    }

    [Fact]
    public void A_tournament_can_be_left_in_the_moment_when_it_starts()
    {
        using var session = new GameSession();
        session.RunTestOrder("""{"do":"player","userid":$me,"set":{"Name":"Rowena","Trials":[]}}""");
        session.WaitUntil(() => Main.rewardData.Exists, "thanks for the name");
        Main.TakeReward(Main.rewardData);
        session.Wait(2);
        TutorialV2.Hide(true);
        ConnectionManager.loginAuth = "EMAIL"; // guests are asked to register first
        session.Click("tournamentScrollItem");
        session.WaitUntil("ChampionshipScene");
        session.Click("OPEN/JOIN_BTN");
        session.AnswerMessageBox("AlertDraw_msg_join_champ");
        session.WaitUntil(() => ChampionshipScene.instance!.actPage == "ACT");
        session.RunTestOrder("""{"do":"tournament","userid":$me,"next":true}"""); // registration ends
        session.WaitUntil(() => Main.tournamentData["state"] == "start");
        session.Click("LEAVE_BTN");
        session.WaitUntil(() => session.IsTextShown("AlertDraw_msg_leave_champ"));
        session.Wait(1);
        session.RunTestOrder("""{"do":"answer","command":"tournament_leave"}"""); // the command to leave gets lost with the connection
        session.RunTestOrder("""{"do":"tournament","userid":$me,"next":true}"""); // the round begins, which the client can't know yet
        var ok = session.GetShown<Element>("OK_BTN").MiddleInPixels;
        foreach (var down in (bool[])[false, true, false]) session.Ui.Handle(new InputFrame { Pointer = ok, Down = down });
        session.Wait(.2);
        ConnectionManager.loginAuth = "GUID";
        session.LoseConnection();
        session.WaitUntil(() => OwnTournament.leavingId == 0, "the answer to his farewell");
        session.Wait(3);
        Assert.False(Main.tournamentData.Exists);
        ConnectionManager.SendStartGame(Main.GAMETYPES.COMP_SHORT_NORMAL, "", 0, 0, "");
        session.WaitUntil(() => session.Screen == Main.MatchScene && GameSession.Game is { state: not "END", gametype: 31 }, "a ranked match");
    }
}
