namespace Vexillora.Areas.Tests;

/// <summary>Tests rewarded videos, which are puppet plays. The player must get his reward exactly once.</summary>
public class VideoTests : ClientTest
{
    protected override string Configuration => """{"minimal_client_version_google":"1.0.0","client_log_days":3,"ad_provider":"admob","advert_google":true}""";

    /// <summary>Opens the home screen with one available video. "trial" simulates a problem with the video, such as "slow" or "fail".</summary>
    void OpenHome(string trial)
    {
        ConnectionManager.connectionConfigJson["ad_trial"] = trial;
        Storage.Settings.Set("ad_consent", "yes");
        LogInAs("""{"market":{"adsystem_enabled":true,"rewarded_daily":5,"rewarded_available":1,"rewarded_used":0}}""");
        Main.clientState = "CLIENT_READY";
        VexilloraAdManager.AdInit();
        Wait(.5);
        ((Element)World.All<VideoAd>().First().Node).ScrollIntoView();
        TakeSentCommands();
    }

    string Stage => World.All<VideoAd>().First().state;

    int Claims => TakeSentCommands().Count(command => command == "videoad");

    [Fact]
    public void Only_a_complete_video_gives_its_reward_and_only_once()
    {
        OpenHome("");
        Click("VideoAd");
        WaitUntil(() => IsShown("AdTheatre"));
        Wait(4);
        Main.instance.OnApplicationPause(true); // the window is minimised during the video
        Main.instance.OnApplicationPause(false);
        Click("AdTheatre/closeBtn");
        Wait(2);
        Assert.Equal((0, "HomeScene"), (Claims, Screen));

        Click("VideoAd");
        WaitUntil(() => IsShown("AdTheatre"));
        Wait(18);
        Assert.Equal((1, "HomeScene", false), (Claims, Screen, VexilloraAdManager.appearRewardedAd));
    }

    /// <summary>Such as the prize of a tournament whose last match ends meanwhile.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_reward_that_fills_the_screen_waits_for_the_end_of_the_video(bool isWatchedToEnd)
    {
        OpenHome("");
        Click("VideoAd");
        WaitUntil(() => IsShown("AdTheatre"));
        ReceiveMessage("""{"type":"reward","id":9,"reward":"TOURNAMENT","info":"1","description":"gold:5000"}""");
        Wait(2);
        Assert.True(IsShown("AdTheatre"));
        if (isWatchedToEnd) Wait(15);
        else Click("AdTheatre/closeBtn");
        WaitUntil("RewardSceneV2");
        Assert.Equal(isWatchedToEnd ? 1 : 0, Claims);
    }

    [Theory]
    [InlineData("slow", true)]
    [InlineData("fail", false)]
    [InlineData("unshowable", false)]
    public void A_video_that_was_loading_when_the_player_left_plays_or_can_be_retried(string trial, bool plays)
    {
        OpenHome(trial);
        Click("VideoAd");
        OpenScene("MarketScene");
        Wait(4);
        OpenScene("HomeScene");
        Wait(12);
        Assert.Equal(plays, IsShown("AdTheatre"));
        if (plays) return;
        Assert.False(VideoAd.requested || VexilloraAdManager.appearRewardedAd);
        Assert.StartsWith("VIDEO_ENABLED", Stage);
    }
}
