using Vexillora.Client.Economy;

namespace Vexillora.Areas.Tests;

/// <summary>Tests trading, rewards and rewarded videos, with the real client and server.</summary>
public class EconomyEveningTests : IDisposable
{
    readonly Evening evening = new();

    public void Dispose() => evening.Dispose();

    void Become(string set) => evening.Order($$"""{"do":"player","userid":$me,"set":{"Trials":[],"Flags":128,"QuestsDone":[0],{{set}} } }""");

    void Go(string scene)
    {
        Main.ChangeScene(scene);
        evening.Until(scene);
    }

    /// <summary>Plays a short ranked match. Returns whether the camp fire follows, the game's advertising break.</summary>
    bool PlayMatch()
    {
        evening.Order("""{"do":"match","userid":$me,"gametype":41,"script":"WAR"}""");
        evening.Until(Main.MatchScene);
        evening.Play(() => evening.Shows("resultsWindow"));
        evening.Click("CloseResults");
        evening.Until(() => evening.Screen != Main.MatchScene);
        return evening.Screen == "GameEndPromoScene";
    }

    [Fact]
    public void The_card_of_the_day_waits_behind_a_promotion_and_both_are_handed_over()
    {
        Become("""
            "Soldier":9,"Season":{"Points":53999,"Best":53999},"Heard":["FIRST_TIME_RANKLIST"]
            """);
        PlayMatch();
        MarketScene.autoOpenDailyCardRerwardWindow = true;
        Go("MarketScene");
        Assert.Equal("LEVELUP", Main.rewardData["reward"].Text);
        evening.Click("CardHighlight");
        evening.Until(() => evening.Shows("CardPipe"), "the seal on the card");
        Assert.False(TutorialV2.IsOpen);

        Go("HomeScene");
        evening.Click("SoldierUpgrade/Window/closeBtn");
        evening.Until(() => evening.Shows("SoldierUpgradeContent"), "the gift for the new level");
        for (var step = 0; step < 5 && !evening.Shows("CardRewardContent"); step++)
        {
            evening.Click("OkButton");
            evening.Wait(2);
        }
        evening.Click("CardRewardContent/OkButton");
        evening.Until(() => !Main.rewardData.Exists && !TutorialV2.IsOpen, "an empty hand");
        Assert.Equal(10, Main.myData["soldier"].Int);
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(4102444800, 0)] // members of the Dragon Order have no breaks
    public void One_match_of_three_ends_at_the_camp_fire(long vipUntil, int breaks)
    {
        Become($$"""
            "Soldier":6,"WatchesVideos":true,"VipUntil":{{vipUntil}}
            """);
        var seen = 0;
        for (var match = 0; match < 3; match++)
        {
            if (!PlayMatch()) continue;
            seen++;
            evening.Wait(8.2); // the break can be closed after 8 seconds at the latest
            evening.Click("closeButton");
            evening.Until("HomeScene");
        }
        Assert.Equal(breaks, seen);
    }

    [Fact]
    public void A_good_eighth_match_waits_for_its_place_also_after_a_restart()
    {
        var counted = string.Join(',', ((int[])[900, 20, 900, 900, 900, 900, 900]).Select(points => $$"""{"Points":{{points}},"GameType":41,"Result":1}"""));
        Become($$"""
            "Soldier":6,"Quests":{"Row":2},"Gold":25000,"Today":{"Counted":[{{counted}}]}
            """);
        PlayMatch();
        Assert.Equal("SavePointsScene", evening.Screen);

        evening.End();
        evening.Begin();
        evening.Until("HomeScene");
        evening.Click("play");
        evening.Until("SavePointsScene");
        var (offer, day, season) = (Scores["daily_season_offer"].Int, Scores["daily_season_points"].Int, Scores["season_points"].Int);
        evening.Click("SaveButton");
        evening.Until(() => evening.Shows("SavePointsContent"), "the success");
        var more = offer - 20;
        Assert.Equal((offer, day + more, season + more), (Scores["daily_season_history"][1].Int, Scores["daily_season_points"].Int, Scores["season_points"].Int));
        Assert.Equal(5000, Main.myData["gold"].Int);
    }

    /// <summary>Starts a rewarded video from the home screen.</summary>
    void WatchVideo()
    {
        Storage.Settings.Set("ad_consent", "yes");
        Become("""
            "Soldier":6,"WatchesVideos":true
            """);
        evening.Until(() => Main.myData["market"]["adsystem_enabled"].Bool, "videos");
        VexilloraAdManager.AdInit();
        evening.Until(() => VexilloraAdManager.inited, "the puppets");
        evening.Wait(1); // until all data have arrived, because they redraw the tiles
        ((Element)evening.World.All<VideoAd>().First().Node).ScrollIntoView();
        evening.Click("VideoAd");
        evening.Until(() => evening.Shows("AdTheatre"), "the video");
    }

    static int Watched => Main.myData["market"]["rewarded_used"].Int;

    [Fact]
    public void A_video_plays_on_while_the_line_is_mended_and_brings_its_gift()
    {
        WatchVideo();
        evening.Wait(5);
        evening.LoseConnection();
        Assert.True(evening.Shows("AdTheatre"));
        evening.Until(() => evening.Shows("VideoAdContent"), "its gift");
        Assert.Equal(1, Watched);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_was_cut_off_at_the_end_of_a_video_reads_that_he_can_watch_it_again(bool isAway)
    {
        WatchVideo();
        if (isAway)
        {
            evening.CloseServer();
            evening.Until(() => Main.clientState == "CONN_ON_CLOSED", "the end of all attempts");
            Assert.True(evening.Shows("AdTheatre"));
            evening.Until(() => !evening.Shows("AdTheatre"), "the end of the video");
            evening.Wait(3);
            evening.OpenServer();
            evening.Click("OK_BTN");
        }
        else
        {
            evening.Order("""{"do":"answer","command":"videoad"}""");
            evening.Until(() => !evening.Shows("AdTheatre"), "its end");
            evening.LoseConnection();
        }
        evening.Until(() => evening.Reads("videoad_lost"), "what has become of the gift");
        evening.Click("OK_BTN");
        evening.Until("HomeScene");
        Assert.Equal(0, Watched);
    }

    [Fact]
    public void Who_buys_while_the_line_breaks_is_asked_to_look_at_what_he_has()
    {
        Become("""
            "Soldier":6,"Gold":5000
            """);
        Go("MarketScene");
        evening.Click("half");
        evening.Order("""{"do":"answer","command":"exchange"}"""); // the server's reply gets lost
        evening.Click("Plus1");
        evening.LoseConnection();
        evening.Until("HomeScene");
        evening.Answer("line_broke_unanswered");
        Assert.Equal(5000, Main.myData["gold"].Int);
        evening.LoseConnection();
        evening.Wait(1);
        Assert.False(evening.Shows("AlertDialog"));
    }

    static JsonValue Scores => Main.myData["scores"];
}
