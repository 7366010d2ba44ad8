namespace Vexillora.Core.Tests;

public class NavigationTests : ClientTest
{
    void Go(string scene, SceneMode mode = SceneMode.Single)
    {
        Main.ChangeScene(scene, mode);
        Wait(.4);
    }

    void Back()
    {
        Main.HistoryBack();
        Wait(.4);
    }

    [Fact]
    public void The_back_button_leads_through_earlier_screens_to_the_home_screen()
    {
        Go("HomeScene");
        Go("RateScene");
        Go("MaintenanceScene");
        Go("RewardSceneV2");
        Back();
        Assert.Equal("RateScene", Screen); // reward screens aren't in the history
        Go("MaintenanceScene");
        Back();
        Back();
        Assert.Equal("HomeScene", Screen);
        Back();
        Assert.Equal(["HomeScene"], Main.history);

        Main.history = ["RateScene"];
        Go("RateScene");
        Go("RateScene");
        Assert.Equal(["RateScene", "RateScene"], Main.history);
    }

    [Theory]
    [InlineData(SceneMode.Single), InlineData(SceneMode.OnTop)]
    public void An_unknown_screen_leads_to_the_home_screen(SceneMode mode)
    {
        Go("RateScene");
        Go("NobodyHasBuiltThis", mode);
        Assert.Equal(["HomeScene"], World.Scenes.Select(scene => scene.Name));
        Assert.Equal(["HomeScene"], Main.history);
        Assert.Single(Trace, line => line.StartsWith("ERROR") && line.Contains("NobodyHasBuiltThis"));
        Wait(2);
        Assert.False(World.IsOpen("SceneTransition"));
    }

    [Fact]
    public void A_screen_on_top_keeps_the_state_of_the_screen_below()
    {
        Go("HomeScene");
        Go("RateScene");
        World.Find<TextField>("Comment")!.Value = "half a sentence";
        Go("ProfileV2_external");
        Go("ProfileV2_external", SceneMode.OnTop);
        Assert.Equal(["RateScene", "ProfileV2_external"], World.Scenes.Select(scene => scene.Name));
        Click("backBtn");
        Wait(.1);
        Assert.Equal("half a sentence", World.Find<TextField>("Comment")!.Value);
        Assert.Equal(["RateScene"], World.Scenes.Select(scene => scene.Name));
        Assert.Equal(["HomeScene", "RateScene"], Main.history);
    }

    [Fact]
    public void The_scene_transition_is_shown_except_before_the_waiting_screen()
    {
        Main.ChangeScene("RateScene");
        Wait(.05);
        Assert.True(World.IsOpen("SceneTransition"));
        SaveScreenshot("curtain");
        Wait(.6);
        Assert.False(World.IsOpen("SceneTransition"));
        Main.ChangeScene("WaitingScene");
        Wait(.05);
        Assert.False(World.IsOpen("SceneTransition"));
    }

    [Fact]
    public void The_configuration_selects_seasonal_decorations()
    {
        ConnectionManager.connectionConfigJson["season_event_design"] = "xmas";
        ConnectionManager.connectionConfigJson["extra_event_design"] = "birthday";
        Go("WaitingScene");
        Wait(1);
        Assert.True(World.IsOpen("Garland_xmas"));
        Assert.False(World.IsOpen("Garland_birthday")); // the configuration doesn't say for which languages
        ConnectionManager.connectionConfigJson["extra_event_design_lang"] = "xe";
        Go("WaitingScene");
        Wait(1);
        Assert.True(World.IsOpen("Garland_birthday"));
        SaveScreenshot("feast");
    }
}
