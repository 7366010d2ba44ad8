using Vexillora.Client.Core;
using Vexillora.Client.Net;
using Vexillora.Engine;

namespace Vexillora.Tour;

/// <summary>Takes screenshots of what the game shows while it starts, and of messages that may appear at any time.</summary>
static class StartStops
{
    public static void WaitingScene(Guide guide) => guide.TakeScreenshot("WaitingScene", 1.5);

    public static void Alert(Guide guide)
    {
        guide.AwaitStart();
        Main.AlertDraw(Lang.Get("AlertDraw_title_CONN_ON_CLOSED"), Lang.Get("AlertDraw_msg_CONN_ON_CLOSED"), true, true, "");
        guide.TakeScreenshot("Alert");
        Main.AlertOnNo("");
    }

    /// <summary>Takes screenshots of the longest error messages about servers.</summary>
    public static void Refusals(Guide guide)
    {
        guide.AwaitStart();
        foreach (var (name, text, asks) in new[]
        {
            ("login", Lang.Get("refused_unknown") + "\n" + Lang.Get("login_refused_choice"), true),
            ("key", Lang.Get("server_key_strange"), false),
            ("address", Lang.Get("address_unopened") + "\nhttp://127.0.0.1:41234/pages/xe/terms#house-rules", true),
            ("keyring", Lang.Get("login_locked_GUID"), true),
            ("friend", Lang.Get("visit_lost").Replace("#address", "192.168.178.120"), true),
            ("posing", Lang.Get("visit_key_wrong").Replace("#address", "192.168.178.120"), false),
        })
        {
            Main.AlertDraw("", text, true, asks, "");
            guide.TakeScreenshot("Refusal-" + name);
        }
        Main.AlertOnNo("");
    }

    /// <summary>Takes a screenshot of a reward of an unknown kind, which has no screen of its own.</summary>
    public static void RewardPage(Guide guide)
    {
        guide.OpenHome();
        guide.ReceiveMessage("""{"type":"reward","id":1,"reward":"DRAGON_EGG","description":"gold:2000,emerald:2"}""");
        guide.WaitUntil("the reward", () => guide.IsOpen("okBtn"));
        guide.TakeScreenshot("RewardPage", 3);
        guide.Click("okBtn");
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
        guide.WaitUntil("the notice of a slow server", () => guide.IsOpen("SlowNetwork"));
        guide.TakeScreenshot("SlowNetwork");
        ConnectionManager.HideNetworkTresholdAlert();
    }
}
