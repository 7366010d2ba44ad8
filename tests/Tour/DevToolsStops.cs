using Vexillora.Client.Core;
using Vexillora.Client.DevTools;
using Vexillora.Engine;

namespace Vexillora.Tour;

/// <summary>Takes screenshots of the developer screens.</summary>
static class DevToolsStops
{
    public static void Gallery(Guide guide)
    {
        if (!guide.Open("Gallery")) return;
        foreach (var page in (string[])["Controls", "Lists", "Motion", "Buttons", "Look"])
        {
            guide.Click("tab" + page);
            guide.TakeScreenshot("Gallery-" + page);
        }
    }

    /// <summary>Takes screenshots of the developer panel, and of screens that only this panel opens.</summary>
    public static void Developer(Guide guide)
    {
        guide.ChangePlayer("""{"Flags":8}""");
        if (!guide.Open("StartScene")) return;
        guide.TakeScreenshot("Developer", 2);
        Press(guide, "ASSETBUNDLE");
        guide.WaitUntil("the downloaded window", () => guide.IsOpen("TestUIWindow"));
        guide.TakeScreenshot("Developer-window");
        Press(guide, "CharTest");
        guide.WaitUntil("the sample", () => guide.IsOpen("swAttackDD"));
        guide.TakeScreenshot("Developer-soldier", 2);
        guide.Open("StartScene");
        Press(guide, "TEST");
        guide.WaitUntil("the other server", () => Main.clientState == "CLIENT_READY" && guide.Game.World.ActiveScene.Name == "HomeScene");
        guide.Open("StartScene");
        Press(guide, "Gallery");
        guide.WaitUntil("the gallery", () => guide.IsOpen("tabControls"));
    }

    /// <summary>Scrolls the developer panel to a button and clicks it.</summary>
    static void Press(Guide guide, string button)
    {
        var scene = guide.Game.World.ActiveScene.Root;
        scene.GetAll<ScrollArea>().First().JumpTo(scene.Need<Element>(button));
        guide.Wait(.1);
        guide.Click(button);
    }

    public static void Frames(Guide guide)
    {
        if (!guide.Open("FrameSheet")) return;
        guide.Wait(1); // until the scene transition has ended
        guide.Click("wait");
        guide.TakeScreenshot("Frames", 2);
        guide.Click("open");
        guide.TakeScreenshot("Frames-window", 1);
        guide.Click("closeBtn");
    }

    public static void Cards(Guide guide)
    {
        if (!guide.Open("Gallery")) return;
        guide.Click("tabPieces");
        guide.Click("act_deal");
        guide.TakeScreenshot("Cards-flying", .3);
        guide.TakeScreenshot("Cards", 3);
        guide.Type("rewards", ",save2:3,save4:1,free:free,vipdragon:?,gold:0,sapphire:2,ruby:1");
        guide.Click("act_deal");
        guide.TakeScreenshot("Cards-many", 4);
        guide.Click("act_collect");
        guide.TakeScreenshot("Cards-collected", .45);
    }

    public static void WorldSheets(Guide guide)
    {
        if (!guide.Open("WorldSheets")) return;
        if (guide.Game.World.All<WorldSheets>().FirstOrDefault() is not { } sheets) return;
        for (var i = 0; i < (guide.IsShort ? 1 : Client.DevTools.WorldSheets.Count); i++)
        {
            guide.WaitUntil("everything on the sheet", () => sheets.Ready, TimeSpan.FromMinutes(3));
            guide.TakeScreenshot($"WorldSheets-{i + 1:00}");
            guide.Click("next");
        }
    }

    public static void MapSheets(Guide guide)
    {
        if (!guide.Open("MapSheets") || guide.Game.World.All<MapSheets>().FirstOrDefault() is not { } sheets) return;
        for (var i = 0; i < (guide.IsShort ? 1 : Client.DevTools.MapSheets.Count); i++)
        {
            guide.WaitUntil("every map on the sheet", () => sheets.Ready, TimeSpan.FromMinutes(1));
            guide.TakeScreenshot($"MapSheets-{i + 1}", 1.5);
            guide.Click("next");
        }
    }
}
