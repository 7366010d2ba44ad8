using Vexillora.Client.Champ;

namespace Vexillora.Areas.Tests;

/// <summary>Tests whole tournaments, with the real client and server.</summary>
public class TournamentEveningTests
{
    [Fact]
    public void A_round_fetches_its_player_from_the_market_and_lets_him_go_at_the_end()
    {
        using var evening = new Evening();
        evening.Order("""{"do":"tournament","userid":$me,"gametype":44,"rounds":2,"script":"WAR"}""");
        Main.ChangeScene("MarketScene");
        evening.Until("MarketScene");
        evening.Until(() => Main.tournamentData["state"].Text is "open" or "start");
        evening.Wait(.2);
        Assert.True(evening.World.IsOpen("stateStart")); // the badge shows the time until the start

        for (var round = 1; round <= 2; round++)
        {
            evening.Until(() => evening.Screen == Main.MatchScene && Evening.Game is { state: not ("END" or "") }, "round " + round);
            Assert.False(evening.World.IsOpen("stateGame"));
            if (round == 1) evening.LoseConnection();
            evening.Play(() => Evening.Game is { state: "END", phase: "RESULTS" });
            evening.Wait(1);
            evening.Click("CloseResults");
            evening.Until("ChampionshipScene");
            Assert.Equal("ACT", ChampionshipScene.instance!.actPage);
        }
        evening.Until(() => Main.tournamentData["state"] == "end");
        Assert.Equal(2, Main.tournamentData["users"].First(user => user["id"].Int == Evening.Me)["games"].Count);
        while (Main.tournamentData.Exists)
        {
            if (Main.rewardData.Exists) ConnectionManager.SendReward(Main.rewardData["id"].Int);
            evening.Wait(5);
        }
        // Afterwards the player can start other matches.
        ConnectionManager.SendStartGame(Main.GAMETYPES.COMP_SHORT_PRACTICE, "", 1, 0, "");
        evening.Until(() => evening.Screen == Main.MatchScene, "a practice match");
    }

    [Fact]
    public void The_tile_at_home_leads_into_a_tournament_which_one_may_leave_in_the_second_in_which_it_begins()
    {
        using var evening = new Evening();
        evening.Order("""{"do":"player","userid":$me,"set":{"Name":"Rowena","Trials":[]}}""");
        evening.Until(() => Main.rewardData.Exists, "thanks for the name");
        Main.TakeReward(Main.rewardData);
        evening.Wait(2);
        TutorialV2.Hide(true);
        ConnectionManager.loginAuth = "EMAIL"; // guests are asked to register first
        evening.Click("tournamentScrollItem");
        evening.Until("ChampionshipScene");
        evening.Click("OPEN/JOIN_BTN");
        evening.Answer("AlertDraw_msg_join_champ");
        evening.Until(() => ChampionshipScene.instance!.actPage == "ACT");
        evening.Order("""{"do":"tournament","userid":$me,"next":true}"""); // registration ends
        evening.Until(() => Main.tournamentData["state"] == "start");
        evening.Click("LEAVE_BTN");
        evening.Until(() => evening.Reads("AlertDraw_msg_leave_champ"));
        evening.Wait(1);
        evening.Order("""{"do":"answer","command":"tournament_leave"}"""); // the command to leave gets lost with the connection
        evening.Order("""{"do":"tournament","userid":$me,"next":true}"""); // the round begins, which the client can't know yet
        var ok = evening.Shown<Element>("OK_BTN").MiddleInPixels;
        foreach (var down in (bool[])[false, true, false]) evening.Ui.Handle(new InputFrame { Pointer = ok, Down = down });
        evening.Wait(.2);
        ConnectionManager.loginAuth = "GUID";
        evening.LoseConnection();
        evening.Until(() => OwnTournament.leavingId == 0, "the answer to his farewell");
        evening.Wait(3);
        Assert.False(Main.tournamentData.Exists);
        ConnectionManager.SendStartGame(Main.GAMETYPES.COMP_SHORT_NORMAL, "", 0, 0, "");
        evening.Until(() => evening.Screen == Main.MatchScene && Evening.Game is { state: not "END", gametype: 31 }, "a ranked match");
    }
}
