using Vexillora.Client.Adviser;
using Vexillora.Client.Core;
using Vexillora.Client.Net;
using Vexillora.Engine;

namespace Vexillora.Tour;

/// <summary>Takes screenshots of the advisor, the character who explains the game and hands over rewards.</summary>
static class AdvisorStops
{
    static readonly string[] Illustrations = ["castle", "guess", "land", "choice", "attack", "defend", "boosters", "lord"];

    public static void Advisor(Guide guide)
    {
        if (!guide.Open("Gallery")) return;
        Lang.langId = guide.Language;
        foreach (var (page, steps) in new[] { ("wolforder_alert", 5), ("wolforder_alert_onboarding", 4) })
        {
            TutorialV2.Show(new TutorialV2DefaultData { id = page, character = "ADVISOR_TALK" }, false);
            for (var step = 1; step <= steps; step++)
            {
                guide.TakeScreenshot($"Advisor-{page}-{step}", 1);
                if (step < steps) guide.Click("OkButton");
            }
        }
        foreach (var picture in Illustrations.Take(guide.IsShort ? 1 : Illustrations.Length))
        {
            TutorialV2.Show(new TutorialV2DefaultData { message = Lang.Get("wolforder_alert_2"), character = "ADVISOR_TALK_2", picId = picture, duration = 12_000 }, false);
            guide.TakeScreenshot("Advisor-match-" + picture, 1);
        }
        // Shows each pose of the advisor. No page opens beside him, because the page's id is empty.
        var poses = TutorialV2.actCharacter!.Elements.Select(pose => pose.Name).ToList();
        foreach (var pose in poses.Take(guide.IsShort ? 0 : poses.Count))
        {
            TutorialV2.Show(new TutorialV2DefaultData { id = "", message = Lang.Get("acc_m_r_logged_out"), character = pose }, true);
            guide.WaitUntil("the figure", () => TutorialV2.actCharacter!.Need<Picture>(pose).Image is not null);
            guide.TakeScreenshot("Advisor-pose-" + pose, .1);
        }
        TutorialV2.Hide(true);
    }

    /// <summary>Opens every page of the advisor from the developer screen "AdvisorSheet", and takes screenshots of its steps.</summary>
    public static void Pages(Guide guide)
    {
        guide.ChangePlayer("""{"Trials":[],"Soldier":11,"Gold":900000,"Streak":{"Days":1,"Offer":12,"LastDay":99999}}""");
        guide.Wait(1);
        TutorialV2.Hide(true);
        if (!guide.Open("AdvisorSheet")) return;
        guide.Wait(1);
        foreach (var page in guide.Game.World.All<Element>().Single(e => e.Name == "Pages").Elements.Select(opener => opener.Name).Where(name => name != "PutTestScrollItems").ToList())
        {
            guide.Click(page);
            for (var step = 1; step <= 6 && TutorialV2.IsOpen; step++)
            {
                guide.TakeScreenshot($"Page-{page}-{step}", 2.2);
                if (guide.IsShort || guide.Game.World.ActiveScene.Name != "AdvisorSheet" || TutorialV2.actData.id is "market_daily_offer" or "join_clan" or "savepoints_success" || page.StartsWith("clan_merge") && step == 2) break;
                if (!guide.Game.World.All<Element>().Any(IsOk)) break; // the page closes automatically
                guide.Click(IsOk, "OK");
                guide.Wait(1.5);
            }
            TutorialV2.Hide(true);
            if (guide.Game.World.ActiveScene.Name != "AdvisorSheet") guide.Open("AdvisorSheet");
            guide.Wait(1);
        }
    }

    static bool IsOk(Element element) => element is { Active: true, Name: "OkButton" or "okButton" };

    /// <summary>Takes screenshots of a new player's first match, in which the advisor appears between the phases until he is clicked away.</summary>
    public static void Tutorial(Guide guide)
    {
        guide.OpenHome();
        guide.Wait(1);
        ConnectionManager.SendStartGame(Main.GAMETYPES.COMP_SHORT_PRACTICE, "START", 1, 0, "");
        for (var step = 1; step <= 2; step++)
        {
            guide.WaitUntil("the advisor", () => guide.IsOpen("InGameContent"), TimeSpan.FromMinutes(1));
            guide.TakeScreenshot($"Tutorial-{step}", 1.2);
            guide.Click("StepButton");
            guide.WaitUntil("the match without him", () => !guide.IsOpen("AdvisorPopup"));
        }
        ConnectionManager.SendVXLeaveCommand();
        guide.Wait(1);
        ConnectionManager.SendVXCloseCommand();
        guide.WaitUntil("the home screen", () => guide.Game.World.ActiveScene.Name == "HomeScene");
    }
}
