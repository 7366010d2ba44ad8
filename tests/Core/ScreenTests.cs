namespace Vexillora.Core.Tests;

/// <summary>The screens of the start, of seasons, and the page for areas that are still being built.</summary>
public class ScreenTests : Play
{
    void Show(string scene)
    {
        Main.ChangeScene(scene);
        Wait(1.5);
        Ui.Painter.Type.Misfits.Clear();
        Photo(scene + "-" + Lang.langId);
        Ui.Handle(new InputFrame());
        Assert.Equal(scene, Screen);
        Assert.DoesNotContain(Texts, text => text.StartsWith("missing: "));
        Assert.Empty(Ui.Painter.Type.Misfits);
    }

    [Theory]
    [InlineData("xe")]
    [InlineData("hu")]
    [InlineData("de")]
    public void Every_screen_stands_complete(string language)
    {
        Lang.langId = language;
        Main.myData = JsonValue.Parse("""{"userid":1,"week_close":1766966400,"scores":{"season_id":173,"season_points":58200}}""");
        Main.seasonCloseData = JsonValue.Parse("""{"id":4,"reward":"gold:2000,emerald:12,ruby:3"}""");
        foreach (var scene in new[] { "WaitingScene", "MaintenanceScene", "SeasonOpenScene", "SeasonCloseScene", "RateScene", "ClanV2MyClan_InfoPage", "HomeScene" }) Show(scene);
    }
}
