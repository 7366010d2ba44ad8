using Vexillora.Client.Core;
using Vexillora.Client.DevTools;
using Vexillora.Client.Net;
using Vexillora.Engine;

namespace Vexillora.Tour;

/// <summary>Every place there is to see, in the order of a first evening with the game. A new screen joins by one line.</summary>
public static class Stops
{
    public static readonly (string Name, Action<Guide> Visit)[] All =
    [
        ("WaitingScene", g => g.Photograph("WaitingScene", 1.5)),
        ("Account", AccountStops.Visit),
        ("Settings", AccountStops.Settings),
        ("Home", HomeStops.Visit),
        ("Selection", HomeStops.Selection),
        ("Questions", QuestionStops.Visit),
        ("Fights", FightStops.Visit),
        ("Match", MatchStops.Visit),
        ("MassDuel", MatchStops.MassDuel),
        ("MatchMap", MapStops.Visit),
        ("Alert", Alert),
        ("MaintenanceScene", Scene("MaintenanceScene")),
        ("RateScene", Scene("RateScene")),
        ("SeasonOpenScene", Scene("SeasonOpenScene")),
        ("SeasonCloseScene", guide =>
        {
            Main.seasonCloseData = JsonValue.Parse("""{"points":58200,"reward":"gold:2000,emerald:12,ruby:3"}""");
            Scene("SeasonCloseScene")(guide);
        }),
        ("Gallery", Gallery),
        ("Cards", Cards),
        ("Tutorial", AdvisorStops.Match),
        ("Advisor", AdvisorStops.Visit),
        ("SlowNetwork", SlowNetwork),
        ("WorldSheets", WorldSheets),
        ("MapSheets", MapSheets),
    ];

    /// <summary>The start changes screens by itself: places are looked at when it is over.</summary>
    static void Started(Guide guide)
    {
        if (guide.Until("the end of the start", () => Main.clientState is "NO_SAVED_USER_DATA" or "CLIENT_READY")) guide.Wait(.5);
    }

    static Action<Guide> Scene(string name) => guide =>
    {
        Started(guide);
        if (guide.Open(name)) guide.Photograph(name, 1.2);
    };

    static void Alert(Guide guide)
    {
        Started(guide);
        Main.AlertDraw(Lang.Get("AlertDraw_title_CONN_ON_CLOSED"), Lang.Get("AlertDraw_msg_CONN_ON_CLOSED"), true, true, "");
        guide.Photograph("Alert");
        Main.AlertOnNo("");
    }

    static void Cards(Guide guide)
    {
        if (!guide.Open("Gallery")) return;
        guide.Click("tabPieces");
        guide.Click("act_deal");
        guide.Photograph("Cards-flying", .3);
        guide.Photograph("Cards", 3);
        guide.Type("rewards", ",save2:3,save4:1,free:free,vipdragon:?,gold:0,sapphire:2,ruby:1");
        guide.Click("act_deal");
        guide.Photograph("Cards-many", 4);
        guide.Click("act_collect");
        guide.Photograph("Cards-collected", .45);
    }

    static void SlowNetwork(Guide guide)
    {
        ConnectionManager.ShowNetworkTresholdAlert();
        guide.Until("the notice of a slow server", () => guide.IsOpen("SlowNetwork"));
        guide.Photograph("SlowNetwork");
        ConnectionManager.HideNetworkTresholdAlert();
    }

    static void MapSheets(Guide guide)
    {
        if (!guide.Open("MapSheets") || guide.Game.World.All<MapSheets>().FirstOrDefault() is not { } sheets) return;
        for (var i = 0; i < (guide.IsShort ? 1 : Client.DevTools.MapSheets.Count); i++)
        {
            guide.Until("every map on the sheet", () => sheets.Ready, TimeSpan.FromMinutes(1));
            guide.Photograph($"MapSheets-{i + 1}", 1.5);
            guide.Click("next");
        }
    }

    static void WorldSheets(Guide guide)
    {
        if (!guide.Open("WorldSheets")) return;
        if (guide.Game.World.All<WorldSheets>().FirstOrDefault() is not { } sheets) return;
        for (var i = 0; i < (guide.IsShort ? 1 : Client.DevTools.WorldSheets.Count); i++)
        {
            guide.Until("everything on the sheet", () => sheets.Ready, TimeSpan.FromMinutes(3));
            guide.Photograph($"WorldSheets-{i + 1:00}");
            guide.Click("next");
        }
    }

    static void Gallery(Guide guide)
    {
        if (!guide.Open("Gallery")) return;
        foreach (var page in (string[])["Controls", "Lists", "Motion", "Buttons", "Look"])
        {
            guide.Click("tab" + page);
            guide.Photograph("Gallery-" + page);
        }
    }
}
