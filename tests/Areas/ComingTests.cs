namespace Vexillora.Areas.Tests;

/// <summary>Areas that are still being built.</summary>
public class ComingTests
{
    [Fact]
    public void A_screen_that_isnt_there_yet_leads_back_home()
    {
        using var evening = new Evening();
        Main.ChangeScene("NobodyHasBuiltThis");
        evening.Until("NobodyHasBuiltThis");
        evening.Wait(1);
        evening.Click("BackButton");
        evening.Until("HomeScene");
    }
}
