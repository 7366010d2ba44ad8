using Vexillora.Client.Adviser;
using Vexillora.Client.Core;
using Vexillora.Client.Home;
using Vexillora.Engine;

namespace Vexillora.Tour;

/// <summary>Takes screenshots of the tiles at the sides of the home screen.</summary>
static class TileStops
{
    public static void Tiles(Guide guide)
    {
        guide.ChangePlayer("""{"Trials":[],"Soldier":14,"Gold":90000,"Season":{"Points":150000,"Best":150000},"QuestsDone":[11,21,31],"Today":{"Offer":{"Points":700,"GameType":41,"Result":2} } }""");
        guide.WaitUntil("the full home screen", () => HomeSceneV2.instance?.drawPhase == "default");
        guide.Wait(2);
        Main.rewardData = JsonValue.Missing;
        TutorialV2.Hide(true);
        foreach (var (feast, offer) in new[] { ("NEWYEAR", ""), ("VALENTINE", "MERCHANT"), ("EASTER", "MESSENGER"), ("BLACKFRIDAY", "DRAGONMASTER"), ("DRAGONFOUNDATION", "") }.Take(guide.IsShort ? 1 : 5))
        {
            var me = JsonValue.Parse(Main.myData.ToString());
            me["market"]["salesoffer"]["name"] = feast;
            (me["market"]["dailyoffer"]["description"], me["market"]["dailyoffer"]["character"], me["market"]["dailyoffer"]["popup"]) = ("half:3", offer, false);
            (me["question_testing"], me["question_rating"]) = (1, 1);
            guide.ReceiveMessage(me.ToString());
            TutorialV2.Hide(true);
            guide.TakeScreenshot("Tiles-" + feast, 2.5);
        }
        HomeTiles.PutTestScrollItems();
        guide.TakeScreenshot("Tiles-many");
    }

    /// <summary>Takes screenshots of the older campaign poster, which only the developer panel opens.</summary>
    public static void Poster(Guide guide)
    {
        guide.OpenHome();
        guide.Wait(1);
        Main.DrawEventWindow(nameof(Campaign));
        guide.WaitUntil("the poster", () => guide.IsOpen("iconBtn"));
        guide.TakeScreenshot("Poster");
        guide.Click("iconBtn");
        guide.TakeScreenshot("Poster-open", 3.5);
    }
}
