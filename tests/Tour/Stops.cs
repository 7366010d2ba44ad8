using Vexillora.Client.DevTools;
using Vexillora.Client.Net;

namespace Vexillora.Tour;

/// <summary>Every place there is to see, in the order of a first evening with the game. A new screen joins by one line.</summary>
public static class Stops
{
    public static readonly (string Name, Action<Guide> Visit)[] All =
    [
        ("WaitingScene", g => g.Photograph("WaitingScene", 1.5)),
        ("Gallery", Gallery),
        ("SlowNetwork", SlowNetwork),
        ("WorldSheets", WorldSheets),
    ];

    static void SlowNetwork(Guide guide)
    {
        ConnectionManager.ShowNetworkTresholdAlert();
        guide.Until("the notice of a slow server", () => guide.IsOpen("SlowNetwork"));
        guide.Photograph("SlowNetwork");
        ConnectionManager.HideNetworkTresholdAlert();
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
