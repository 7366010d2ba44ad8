namespace Vexillora.Core.Tests;

/// <summary>Tests in several languages that no text is missing or cut off on the screens for the start, the season and some others.</summary>
public class ScreenTests : ClientTest
{
    void Show(string scene)
    {
        Main.ChangeScene(scene);
        Wait(1.5);
        Ui.Painter.Typesetter.Misfits.Clear();
        SaveScreenshot(scene + "-" + Lang.langId);
        Ui.Handle(new InputFrame());
        Assert.Equal(scene, Screen);
        Assert.DoesNotContain(Texts, text => text.StartsWith("missing: "));
        Assert.Empty(Ui.Painter.Typesetter.Misfits);
    }

    [Theory]
    [InlineData("xe")]
    [InlineData("hu")]
    [InlineData("de")]
    public void No_text_is_missing_or_cut_off(string language)
    {
        Lang.langId = language;
        Storage.Settings.Set("tos", "ok");
        Main.myData = JsonValue.Parse("""{"userid":1,"name":"Rowena","sex":2,"clanid":7,"week_close":1766966400,"scores":{"season_id":173,"season_points":58200}}""");
        Main.seasonCloseData = JsonValue.Parse("""{"id":4,"reward":"gold:2000,emerald:12,ruby:3"}""");
        foreach (var scene in new[] { "WaitingScene", "MaintenanceScene", "SeasonOpenScene", "SeasonCloseScene", "RateScene", "ClanV2MyClan_InfoPage", "HomeScene" }) Show(scene);
    }

    [Fact]
    public void A_rating_is_sent_with_its_comment()
    {
        ReceiveMessage("""{"type":"rate","id":9}""");
        Wait(1);
        Click("SendButton"); // does nothing until a star is chosen
        Click("2");
        Click("4");
        Click("Comment");
        Ui.Handle(new InputFrame { Pointer = new(1, 1), Typed = "More dragons" });
        SaveScreenshot("rated");
        Click("SendButton");
        Wait(.5);
        Assert.Equal("HomeScene", Screen);
        Assert.Single(Trace, line => line.Contains("\"apprating\",\"stars\":4,\"comment\":\"More dragons\""));
        Assert.Single(Trace, line => line.Contains("\"command\":\"rate\",\"id\":9"));
    }
}
