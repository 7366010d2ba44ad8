namespace Vexillora.Areas.Tests;

/// <summary>Tests trading, rewards and rewarded videos, with the real client and server.</summary>
public class EconomyEndToEndTests : IDisposable
{
    readonly GameSession session = new();

    public void Dispose() => session.Dispose();

    void ChangePlayer(string set) => session.RunTestOrder($$"""{"do":"player","userid":$me,"set":{"Trials":[],"Flags":128,"QuestsDone":[0],{{set}} } }""");

    void Go(string scene)
    {
        Main.ChangeScene(scene);
        session.WaitUntil(scene);
    }

    /// <summary>Plays a short ranked match. Returns whether an advertising break follows.</summary>
    bool PlayMatch()
    {
        session.RunTestOrder("""{"do":"match","userid":$me,"gametype":41,"script":"WAR"}""");
        session.WaitUntil(Main.MatchScene);
        session.Play(() => session.IsShown("resultsWindow"));
        session.Click("CloseResults");
        session.WaitUntil(() => session.Screen != Main.MatchScene);
        return session.Screen == "GameEndPromoScene";
    }

    [Fact]
    public void The_daily_card_is_given_after_the_reward_for_a_new_level()
    {
        ChangePlayer("""
            "Soldier":9,"Season":{"Points":53999,"Best":53999},"Heard":["FIRST_TIME_RANKLIST"]
            """);
        PlayMatch();
        MarketScene.autoOpenDailyCardRerwardWindow = true;
        Go("MarketScene");
        Assert.Equal("LEVELUP", Main.rewardData["reward"].Text);
        session.Click("CardHighlight");
        session.WaitUntil(() => session.IsShown("CardPipe"), "the seal on the card");
        Assert.False(TutorialV2.IsOpen);

        Go("HomeScene");
        session.Click("SoldierUpgrade/Window/closeBtn");
        session.WaitUntil(() => session.IsShown("SoldierUpgradeContent"), "the gift for the new level");
        for (var step = 0; step < 5 && !session.IsShown("CardRewardContent"); step++)
        {
            session.Click("OkButton");
            session.Wait(2);
        }
        session.Click("CardRewardContent/OkButton");
        session.WaitUntil(() => !Main.rewardData.Exists && !TutorialV2.IsOpen, "an empty hand");
        Assert.Equal(10, Main.myData["soldier"].Int);
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(4102444800, 0)] // members of the Dragon Order have no breaks
    public void One_of_three_matches_is_followed_by_an_advertising_break(long vipUntil, int breaks)
    {
        ChangePlayer($$"""
            "Soldier":6,"WatchesVideos":true,"VipUntil":{{vipUntil}}
            """);
        var seen = 0;
        for (var match = 0; match < 3; match++)
        {
            if (!PlayMatch()) continue;
            seen++;
            session.Wait(8.2); // the screen that announces the advertisement can be closed after 8 seconds
            session.Click("closeButton");
            session.WaitUntil("HomeScene");
        }
        Assert.Equal(breaks, seen);
    }

    [Fact]
    public void A_good_eighth_match_can_still_be_counted_after_a_restart()
    {
        var counted = string.Join(',', ((int[])[900, 20, 900, 900, 900, 900, 900]).Select(points => $$"""{"Points":{{points}},"GameType":41,"Result":1}"""));
        ChangePlayer($$"""
            "Soldier":6,"Quests":{"Row":2},"Gold":25000,"Today":{"Counted":[{{counted}}]}
            """);
        PlayMatch();
        Assert.Equal("SavePointsScene", session.Screen);

        session.CloseClient();
        session.StartClient();
        session.WaitUntil("HomeScene");
        session.Click("play");
        session.WaitUntil("SavePointsScene");
        var (offer, day, season) = (Scores["daily_season_offer"].Int, Scores["daily_season_points"].Int, Scores["season_points"].Int);
        session.Click("SaveButton");
        session.WaitUntil(() => session.IsShown("SavePointsContent"), "the success");
        var more = offer - 20;
        Assert.Equal((offer, day + more, season + more), (Scores["daily_season_history"][1].Int, Scores["daily_season_points"].Int, Scores["season_points"].Int));
        Assert.Equal(5000, Main.myData["gold"].Int);
    }

    [Fact]
    public void A_waiting_reward_can_pay_for_a_broken_login_streak()
    {
        var yesterday = session.Clock.GetUtcNow().ToUnixTimeSeconds() / 86400 - 1;
        ChangePlayer($$"""
            "Soldier":6,"Quests":{"Row":2},"Gold":15000,"Today":{"Day":{{yesterday}}},"Streak":{"Days":12,"LastDay":{{yesterday - 1}}},"Rewards":[{"Kind":"QUEST","Goods":"gold:5000","Info":"play10","Id":1}]
            """);
        session.CloseClient();
        session.StartClient();
        session.WaitUntil(() => TutorialV2.IsOpen, "the reward");
        while (!session.IsShown("LoginstreakOfferContent"))
        {
            session.Click("OkButton");
            session.Wait(2);
        }
        session.Click("okButton");
        session.Wait(1);
        Assert.Equal((13, 0), (Main.myData["loginstreak"].Int, Main.myData["gold"].Int));
    }

    /// <summary>Starts a rewarded video from the home screen.</summary>
    void WatchVideo()
    {
        Storage.Settings.Set("ad_consent", "yes");
        ChangePlayer("""
            "Soldier":6,"WatchesVideos":true
            """);
        session.WaitUntil(() => Main.myData["market"]["adsystem_enabled"].Bool, "videos");
        VexilloraAdManager.AdInit();
        session.WaitUntil(() => VexilloraAdManager.inited, "the puppets");
        session.Wait(1); // until all data have arrived, because they redraw the tiles
        ((Element)session.World.All<VideoAd>().First().Node).ScrollIntoView();
        session.Click("VideoAd");
        session.WaitUntil(() => session.IsShown("AdTheatre"), "the video");
    }

    /// <summary>Turns the guest into a registered player, who logs in with an e-mail address.</summary>
    void Register()
    {
        const string address = "rowena@vexillora.example";
        session.RunTestOrder($$"""{"do":"account","userid":$me,"set":{"IsGuest":false,"Login":"{{address}}"} }""");
        ChangePlayer("""
            "Name":"Rowena"
            """);
        session.WaitUntil(() => Main.myData["name"] == "Rowena", "the name");
        (ConnectionManager.loginAuth, ConnectionManager.loginEmail, ConnectionManager.loginPassword) = ("EMAIL", address, ConnectionManager.loginSecret);
    }

    static int Watched => Main.myData["market"]["rewarded_used"].Int;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_rewarded_video_continues_during_a_reconnect_and_gives_its_reward(bool isRegistered)
    {
        WatchVideo();
        if (isRegistered) Register();
        session.Wait(5);
        session.LoseConnection();
        Assert.True(session.IsShown("AdTheatre"));
        session.WaitUntil(() => session.IsShown("VideoAdContent"), "its gift");
        Assert.Equal(1, Watched);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_lost_connection_at_the_end_of_a_video_shows_that_it_can_be_watched_again(bool isAway)
    {
        WatchVideo();
        if (isAway)
        {
            session.CloseServer();
            session.WaitUntil(() => Main.clientState == "CONN_ON_CLOSED", "the end of all attempts");
            Assert.True(session.IsShown("AdTheatre"));
            session.WaitUntil(() => !session.IsShown("AdTheatre"), "the end of the video");
            session.Wait(3);
            session.OpenServer();
            session.Click("OK_BTN");
        }
        else
        {
            session.RunTestOrder("""{"do":"answer","command":"videoad"}""");
            session.WaitUntil(() => !session.IsShown("AdTheatre"), "its end");
            session.LoseConnection();
        }
        session.WaitUntil(() => session.IsTextShown("videoad_lost"), "what has become of the gift");
        session.Click("OK_BTN");
        session.WaitUntil("HomeScene");
        Assert.Equal(0, Watched);
    }

    [Fact]
    public void A_purchase_without_a_reply_shows_a_message_after_the_reconnect()
    {
        ChangePlayer("""
            "Soldier":6,"Gold":5000
            """);
        Go("MarketScene");
        session.Click("half");
        session.RunTestOrder("""{"do":"answer","command":"exchange"}"""); // the server's reply gets lost
        session.Click("Plus1");
        session.LoseConnection();
        session.WaitUntil("HomeScene");
        session.AnswerMessageBox("line_broke_unanswered");
        Assert.Equal(5000, Main.myData["gold"].Int);
        session.LoseConnection();
        session.Wait(1);
        Assert.False(session.IsShown("AlertDialog"));
    }

    [Fact]
    public void A_soldier_level_can_be_bought_after_a_reconnect_if_the_first_click_was_lost()
    {
        ChangePlayer("""
            "Soldier":14,"Emerald":100,"Quests":{"Row":4},"Season":{"Points":160000,"Best":160000}
            """);
        session.WaitUntil(() => Main.myData["emerald"].Int == 100, "his gems");
        session.RunTestOrder("""{"do":"answer","command":"upgrade_soldier"}"""); // the command gets lost
        BarrackV2_helper.UpdateSoldier(15);
        session.LoseConnection();
        session.AnswerMessageBox("line_broke_unanswered");
        BarrackV2_helper.UpdateSoldier(15);
        session.WaitUntil(() => Main.myData["soldier"].Int == 15, "the new level");
    }

    static JsonValue Scores => Main.myData["scores"];
}
