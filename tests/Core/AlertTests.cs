namespace Vexillora.Core.Tests;

public class AlertTests : Play
{
    [Fact]
    public void A_second_message_replaces_the_first()
    {
        Wait(1.2);
        Assert.Equal("WaitingScene", Screen);
        Photo("waiting");
        Main.AlertDraw("", "first", true, false, "CONN_ON_CLOSED");
        Main.AlertDraw("No connection", "The connection to the server is lost. Check your internet connection, then press OK to try again.", true, true, "");
        Wait(.5);
        Photo("alert");
        Assert.DoesNotContain("first", Texts);
        Click("OK_BTN");
        Assert.Null(Main.actAlertDialog);
        Assert.False(World.IsOpen("AlertDialog"));
    }
}
