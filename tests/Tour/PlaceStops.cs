using Vexillora.Client.DevTools;
using Vexillora.Client.Places;

namespace Vexillora.Tour;

/// <summary>Takes screenshots of the 3D scenes that are used as backgrounds.</summary>
static class PlaceStops
{
    public static IEnumerable<(string, Action<Guide>)> Looks => Place.Names.Select(place => ("Place-" + place, (Action<Guide>)(guide => Visit(guide, place))));

    /// <summary>Takes screenshots of a 3D scene from each of its cameras: alone, in high quality, behind a panel, and with characters.</summary>
    static void Visit(Guide guide, string place)
    {
        if (!guide.Open("PlaceSheets") || guide.Game.World.All<PlaceSheets>().FirstOrDefault() is not { } sheets) return;
        guide.Game.World.Find("keys")!.SetActive(false);
        var views = Client.DevTools.PlaceSheets.Sheets.Index().Where(sheet => sheet.Item.Place == place).Select(sheet => (sheet.Index, sheet.Item.View)).ToList();
        foreach (var (number, view) in views)
        {
            sheets.Show(number);
            guide.WaitUntil("the place", () => sheets.Ready, TimeSpan.FromMinutes(1));
            guide.TakeScreenshot($"Place-{place}-{view}");
            if (guide.IsShort) return;
            With("fine", 2.5, sheets.Detail);
            With("panel", .6, sheets.Panel, sheets.Dim);
            if (Place.Find(place).Spots.Count > 0) With("people", 3, sheets.People);

            void With(string name, double settle, params Action[] changes)
            {
                foreach (var change in changes) change();
                guide.TakeScreenshot($"Place-{place}-{view}-{name}", settle);
                foreach (var change in changes) change();
            }
        }
    }
}
