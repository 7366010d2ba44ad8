using Vexillora.Client.Core;
using Vexillora.Client.Home;
using Vexillora.Client.Modes;
using Vexillora.Client.Net;

namespace Vexillora.Tour;

/// <summary>Takes screenshots of the home screen at several stages of a player's progress.</summary>
static class HomeStops
{
    public static void Home(Guide guide)
    {
        ChangePlayer(guide, "onboarding_fox", """{"Trials":["onboarding1"],"Matches":{}}""");
        guide.TakeScreenshot("Home-newcomer", 1.5);
        ChangePlayer(guide, "onboarding_fox_2", """{"Trials":["onboarding1"],"Matches":{"practice":1}}""");
        guide.TakeScreenshot("Home-second-visit", 1.5);
        ChangePlayer(guide, "beginner", """{"Trials":["beginner"],"Soldier":4,"Gold":312480,"Emerald":38,"Sapphire":12,"Ruby":5}""");
        guide.TakeScreenshot("Home-beginner", 1.5);
        ChangePlayer(guide, "default", """{"Trials":[],"Soldier":11,"Gold":1212480,"Emerald":38,"Sapphire":12,"Ruby":5,"Streak":{"Days":27},"Today":{"Kinds":{"short":{"Matches":2,"Stars":3}}}}""");
        guide.CollectRewards();
        guide.TakeScreenshot("Home", 2);
        guide.Click("play");
        guide.TakeScreenshot("Home-play");
        guide.Click("play"); // closes it again
        guide.Open("SavePointsScene");
        guide.TakeScreenshot("SavePoints-nothing");
    }

    /// <summary>Takes screenshots of a new player's first match, before and after a reconnect.</summary>
    public static void FirstMatch(Guide guide)
    {
        guide.ChangePlayer("""{"Trials":["onboarding1"],"Matches":{}}""");
        if (!guide.WaitUntil("a newcomer's home", () => guide.IsOpen("start"))) return;
        guide.Wait(2);
        guide.Click("start");
        guide.WaitUntil("the match", () => guide.Game.World.ActiveScene.Name == Main.MatchScene);
        guide.TakeScreenshot("FirstMatch", 3);
        ConnectionManager.Close();
        guide.WaitUntil("the line again", () => ConnV2.connected && Main.clientState == "CLIENT_READY");
        guide.TakeScreenshot("FirstMatch-rejoined", 3);
    }

    public static void Selection(Guide guide)
    {
        ChangePlayer(guide, "default", """{"Trials":[],"Soldier":6,"VipUntil":4102444800,"Today":{"Kinds":{"long":{"Matches":2,"Stars":2,"Points":740}}}}""");
        foreach (var mode in (string[])["practice", "ranked"])
        {
            Main.startGameType = mode;
            guide.Open("StartSelectGameScene");
            guide.TakeScreenshot("Selection-" + mode, 1);
            if (mode == "ranked") guide.Click("enabled"); // answers the question which opponents the player accepts
        }
        guide.TakeScreenshot("Selection");
        guide.Click("GM_HELP");
        foreach (var tab in (string[])["btnShort", "btnLong", "btnCoop", "btnDuel"])
        {
            guide.Click(e => e.Name == tab && e.FindAbove<StartSelectSceneGM_Help>() is not null, tab); // buttons behind the help window have the same names
            guide.TakeScreenshot("Selection-help-" + tab[3..]);
        }
        guide.Click("close");
        guide.Click("BOOSTERS_HELP");
        guide.TakeScreenshot("Selection-boosters");
        guide.Click("fortressBtn");
        guide.TakeScreenshot("Selection-boosters-map");
    }

    /// <summary>Changes the player on the server, and waits until the home screen shows the phase that fits his progress.</summary>
    /// <param name="phase">"onboarding_fox" or "onboarding_fox_2" for new players, "beginner", or "default" for all others.</param>
    /// <param name="player">JSON with the properties of the player to change, such as his level ("Soldier").</param>
    static void ChangePlayer(Guide guide, string phase, string player)
    {
        guide.ChangePlayer(player);
        guide.WaitUntil(phase, () => HomeSceneV2.instance?.drawPhase == phase);
    }
}
