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
        Become(guide, "onboarding_fox", """{"Trials":["onboarding1"],"Matches":{}}""");
        guide.Photograph("Home-newcomer", 1.5);
        Become(guide, "onboarding_fox_2", """{"Trials":["onboarding1"],"Matches":{"practice":1}}""");
        guide.Photograph("Home-second-visit", 1.5);
        Become(guide, "beginner", """{"Trials":["beginner"],"Soldier":4,"Gold":312480,"Emerald":38,"Sapphire":12,"Ruby":5}""");
        guide.Photograph("Home-beginner", 1.5);
        Become(guide, "default", """{"Trials":[],"Soldier":11,"Gold":1212480,"Emerald":38,"Sapphire":12,"Ruby":5,"Streak":{"Days":27},"Today":{"Kinds":{"short":{"Matches":2,"Stars":3}}}}""");
        guide.TakeRewards();
        guide.Photograph("Home", 2);
        guide.Click("play");
        guide.Photograph("Home-play");
        guide.Click("play"); // closes it again
        guide.Open("SavePointsScene");
        guide.Photograph("SavePoints-nothing");
    }

    /// <summary>Takes screenshots of a new player's first match, before and after a reconnect.</summary>
    public static void FirstMatch(Guide guide)
    {
        guide.Become("""{"Trials":["onboarding1"],"Matches":{}}""");
        if (!guide.Until("a newcomer's home", () => guide.IsOpen("start"))) return;
        guide.Wait(2);
        guide.Click("start");
        guide.Until("the match", () => guide.Game.World.ActiveScene.Name == Main.MatchScene);
        guide.Photograph("FirstMatch", 3);
        ConnectionManager.Close();
        guide.Until("the line again", () => ConnV2.connected && Main.clientState == "CLIENT_READY");
        guide.Photograph("FirstMatch-rejoined", 3);
    }

    public static void Selection(Guide guide)
    {
        Become(guide, "default", """{"Trials":[],"Soldier":6,"VipUntil":4102444800,"Today":{"Kinds":{"long":{"Matches":2,"Stars":2,"Points":740}}}}""");
        foreach (var mode in (string[])["practice", "ranked"])
        {
            Main.startGameType = mode;
            guide.Open("StartSelectGameScene");
            guide.Photograph("Selection-" + mode, 1);
            if (mode == "ranked") guide.Click("enabled"); // answers the question which opponents the player accepts
        }
        guide.Photograph("Selection");
        guide.Click("GM_HELP");
        foreach (var tab in (string[])["btnShort", "btnLong", "btnCoop", "btnDuel"])
        {
            guide.Click(e => e.Name == tab && e.Above<StartSelectSceneGM_Help>() is not null, tab); // buttons behind the help window have the same names
            guide.Photograph("Selection-help-" + tab[3..]);
        }
        guide.Click("close");
        guide.Click("BOOSTERS_HELP");
        guide.Photograph("Selection-boosters");
        guide.Click("fortressBtn");
        guide.Photograph("Selection-boosters-map");
    }

    /// <summary>Changes the player on the server, and waits until the home screen shows this stage of his progress, such as "beginner".</summary>
    static void Become(Guide guide, string phase, string player)
    {
        guide.Become(player);
        guide.Until(phase, () => HomeSceneV2.instance?.drawPhase == phase);
    }
}
