using Vexillora.Client.Core;
using Vexillora.Client.Net;
using Vexillora.Engine;

namespace Vexillora.Tour;

/// <summary>What the game shows while it starts, and what may come in its way at any time.</summary>
static class StartStops
{
    public static void WaitingScene(Guide guide) => guide.Photograph("WaitingScene", 1.5);

    public static void Alert(Guide guide)
    {
        guide.AwaitStart();
        Main.AlertDraw(Lang.Get("AlertDraw_title_CONN_ON_CLOSED"), Lang.Get("AlertDraw_msg_CONN_ON_CLOSED"), true, true, "");
        guide.Photograph("Alert");
        Main.AlertOnNo("");
    }

    public static void MaintenanceScene(Guide guide) => guide.Show("MaintenanceScene");
    public static void RateScene(Guide guide) => guide.Show("RateScene");
    public static void SeasonOpenScene(Guide guide) => guide.Show("SeasonOpenScene");

    public static void SeasonCloseScene(Guide guide)
    {
        guide.AwaitStart();
        Main.seasonCloseData = JsonValue.Parse("""{"points":58200,"reward":"gold:2000,emerald:12,ruby:3"}""");
        guide.Show("SeasonCloseScene");
    }

    public static void SlowNetwork(Guide guide)
    {
        ConnectionManager.ShowNetworkTresholdAlert();
        guide.Until("the notice of a slow server", () => guide.IsOpen("SlowNetwork"));
        guide.Photograph("SlowNetwork");
        ConnectionManager.HideNetworkTresholdAlert();
    }
}
