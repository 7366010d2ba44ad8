using Vexillora.Client.Core;
using Vexillora.Client.Economy;
using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Client.Net;
using Vexillora.Engine;

namespace Vexillora.Tour;

/// <summary>Takes screenshots of the market, the barracks, the level track, the offer to save season points, and rewarded videos.</summary>
static class EconomyStops
{
    const string Rich = """{"Trials":[],"Soldier":11,"Gold":812480,"Emerald":38,"Sapphire":12,"Ruby":0,"Streak":{"Days":20,"LastDay":0},"Boosters":{"half":12,"answ":3,"aver":0,"rang":7,"build":1,"save1":4,"save2":1}""";

    /// <summary>
    /// Changes the player on the server, and collects the rewards that he gets for it. "player" is JSON with the changed properties, such as
    /// {"Gold":900}.
    /// </summary>
    static void ChangePlayer(Guide guide, string player)
    {
        guide.ChangePlayer(player);
        guide.CollectRewards();
    }

    public static void Stall(Guide guide)
    {
        ChangePlayer(guide, Rich + "}");
        guide.Open("MarketScene");
        guide.TakeScreenshot("Market", 1.5);
        guide.Click("half");
        guide.TakeScreenshot("Market-scales", 2.5);
        guide.Click("Plus1");
        guide.TakeScreenshot("Market-bought", .9);
        guide.Click("closeBtn");
        guide.Click("save3");
        guide.TakeScreenshot("Market-save", 2.5);
    }

    public static void CardOfTheDay(Guide guide)
    {
        ChangePlayer(guide, Rich + "}");
        MarketScene.autoOpenDailyCardRerwardWindow = true;
        guide.Open("MarketScene");
        guide.TakeScreenshot("CardOfTheDay-no-match", 3);
        guide.RunTestOrder("""{"do":"player","set":{"VipUntil":4102444800,"Today":{"Kinds":{"long":{"Matches":2,"Stars":2,"Points":740}}}}}""");
        guide.Click("closeBtn");
        guide.TakeScreenshot("Market-card", 1.5);
        guide.Click("yesCardReward");
        guide.TakeScreenshot("CardOfTheDay", 3);
        guide.Click("CardHighlight");
        guide.WaitUntil("the card", () => guide.IsOpen("CardRewardContent"));
        guide.Click("OkButton");
        guide.TakeScreenshot("CardOfTheDay-collected", .7);
        guide.TakeScreenshot("CardOfTheDay-second", 2);
        guide.RunTestOrder("""{"do":"player","set":{"Today":{"BonusTaken":true}}}""");
        guide.Click("closeBtn");
        guide.WaitUntil("an empty cord", () => guide.IsOpen("noCardReward"));
        guide.TakeScreenshot("Market-all-taken", 1.5);
    }

    public static void Barracks(Guide guide)
    {
        ChangePlayer(guide, """{"Trials":[],"Soldier":15,"Season":{"Points":158500,"Best":158500},"Emerald":38,"Sapphire":25,"Ruby":3,"VipUntil":4102444800}""");
        guide.Open("BarrackV2_soldier");
        guide.TakeScreenshot("Barracks-own", 2);
        guide.Click("RIGHT");
        guide.Click("RIGHT");
        guide.TakeScreenshot("Barracks-skin", 2);
        guide.Click("SOLDIER_UPDATE");
        guide.WaitUntil("the promotion", () => guide.Game.World.ActiveScene.Name == "BarrackV2_soldier_update");
        guide.TakeScreenshot("Barracks-promotion", 2);
        guide.Click("CASTLE");
        guide.WaitUntil("the own castle", () => guide.IsOpen("later"));
        guide.TakeScreenshot("Barracks-castle-later", 2);
        guide.RunTestOrder("""{"do":"player","like":"castle builder","set":{"Name":"Rowena"}}""");
        guide.WaitUntil("the builder", () => Main.myData["name"] == "Rowena");
        ConnectionManager.loginAuth = "EMAIL"; // guests can't enter the castle builder
        guide.Open("BarrackV2_castle");
        guide.WaitUntil("the castle on offer", () => guide.Game.World.All<Castle>().All(castle => castle.IsBuilt || !castle.Active));
        guide.TakeScreenshot("Barracks-castle", 2);
        guide.Click("updateBtn");
        guide.WaitUntil("the castle", () => BarrackV2_helper.CalcUnlocedCastle(23));
        guide.TakeScreenshot("Barracks-castle-rising", 1.6);
        guide.WaitUntil("the owner's message", () => guide.IsOpen("AlertDialog"));
        guide.Click("OK_BTN");
        guide.TakeScreenshot("Barracks-castle-owned", 1);
        ConnectionManager.loginAuth = "GUID";
        guide.RunTestOrder("""{"do":"player","set":{"Soldier":25}}""");
        guide.WaitUntil("the highest level", () => Main.myData["soldier"].Int == 25);
        guide.Open("BarrackV2_soldier_update");
        guide.TakeScreenshot("Barracks-highest", 2);
    }

    public static void LevelTrack(Guide guide)
    {
        ChangePlayer(guide, """{"Trials":[],"Soldier":12,"Season":{"Points":95000,"Best":95000},"Emerald":38,"Sapphire":25,"Ruby":3}""");
        guide.Click("myProgressScrollViewItem");
        guide.TakeScreenshot("LevelTrack-league", 3);
        guide.Click("closeBtn");
        ChangePlayer(guide, """{"Soldier":15,"Season":{"Points":158500,"Best":158500}}""");
        guide.Click("myProgressScrollViewItem");
        guide.TakeScreenshot("LevelTrack-legend", 3);
        guide.Click("closeBtn");
        ChangePlayer(guide, """{"Soldier":24,"Emerald":25095,"Sapphire":12040,"Ruby":6048,"Season":{"Points":212000,"Best":212000}}""");
        guide.Click("myProgressScrollViewItem");
        guide.TakeScreenshot("LevelTrack-dearest", 3);
        guide.Click("closeBtn");
        guide.RunTestOrder("""{"do":"player","set":{"Soldier":9,"Season":{"Points":54000,"Best":54000}}}""");
        guide.RunTestOrder("""{"do":"reward","reward":"LEVELUP","info":"54000,0","description":"gold:5000,save2:1"}""");
        guide.WaitUntil("the new level", () => guide.IsOpen("SoldierUpgrade"));
        guide.TakeScreenshot("LevelUp", 1.5);
        guide.Click("closeBtn");
        guide.WaitUntil("the advisor", () => guide.IsOpen("SoldierUpgradeContent"));
        guide.TakeScreenshot("LevelUp-advisor", 2);
    }

    public static void SavePoints(Guide guide)
    {
        ChangePlayer(guide, """{"Trials":[],"Soldier":11,"Gold":312480,"Boosters":{"save1":2,"save4":3}}""");
        guide.RunTestOrder("""{"do":"player","like":"first save"}""");
        guide.WaitUntil("the offer", () => Main.myData["scores"]["daily_season_offer"].Int > 0);
        guide.Open("SavePointsScene");
        guide.TakeScreenshot("SavePoints", 1.5);
        guide.Click("SaveButton");
        guide.TakeScreenshot("SavePoints-changed", 1);
        guide.WaitUntil("the success", () => guide.IsOpen("SavePointsContent"));
        guide.RunTestOrder("""{"do":"player","like":"third save"}""");
        guide.Open("SavePointsScene");
        guide.TakeScreenshot("SavePoints-third", 1.5);
        guide.RunTestOrder("""{"do":"player","like":"friendly among seven"}""");
        guide.Open("SavePointsScene");
        guide.TakeScreenshot("SavePoints-friendly", 1.5);
    }

    /// <summary>Takes screenshots of what a player sees who can't afford something.</summary>
    public static void LightPurse(Guide guide)
    {
        ChangePlayer(guide, """{"Trials":[],"Soldier":11,"Gold":900}""");
        guide.RunTestOrder("""{"do":"player","like":"third save"}""");
        guide.WaitUntil("the offer", () => Main.myData["scores"]["daily_season_offer"].Int > 0);
        guide.Open("SavePointsScene");
        guide.TakeScreenshot("LightPurse-points", 1.5);
        guide.Open("HomeScene");
        guide.RunTestOrder("""{"do":"offer","record":{"description":"half:3","cards":"half:3","price":5000,"listprice":8000}}""");
        guide.WaitUntil("the merchant's offer", () => Main.myData["market"]["dailyoffer"]["price"].Int == 5000);
        MarketDailyOfferWindow.Open();
        guide.Click("GetDailyOfferBtnGold");
        guide.TakeScreenshot("LightPurse-merchant", 1.5);
    }

    static void ScrollToVideoTile(Guide guide)
    {
        ((Element)guide.Game.World.All<VideoAd>().First().Node).ScrollIntoView();
        guide.Wait(.5);
    }

    public static void Videos(Guide guide)
    {
        ChangePlayer(guide, """{"Trials":[],"Soldier":11}""");
        ScrollToVideoTile(guide);
        guide.TakeScreenshot("Videos-off", 1);
        guide.Click("VideoAd");
        guide.Click("OK_BTN");
        guide.WaitUntil("the question", () => guide.IsOpen("AdConsent"));
        guide.TakeScreenshot("Videos-consent", 1);
        guide.Click("YES");
        guide.WaitUntil("the puppets", () => VexilloraAdManager.inited && Main.myData["market"]["adsystem_enabled"].Bool);
        ScrollToVideoTile(guide);
        guide.TakeScreenshot("Videos-on", .6);
        guide.Click("VideoAd");
        guide.WaitUntil("the video", () => guide.IsOpen("AdTheatre"));
        // the server only pays for a video that was watched long enough
        guide.WaitUntil("the puppets' words", () => guide.Game.World.Find("Speech") is { ActiveSelf: true });
        guide.TakeScreenshot("Videos-playing");
        guide.WaitUntil("its gift", () => guide.IsOpen("VideoAdContent"), TimeSpan.FromMinutes(1));
        guide.Open("GameEndPromoScene");
        guide.TakeScreenshot("Videos-camp-fire", 3);
    }

    /// <summary>Takes screenshots of screens that only the developer panel opens.</summary>
    public static void FromThePanel(Guide guide)
    {
        ChangePlayer(guide, Rich + "}");
        guide.RunTestOrder("""{"do":"player","like":"third save"}""");
        guide.WaitUntil("the offer", () => Main.myData["scores"]["daily_season_offer"].Int > 0);
        foreach (var scene in (string[])["WarehouseScene", "BankScene", "SeasonOfferScene"])
        {
            guide.Open(scene);
            guide.TakeScreenshot(scene, 3.5);
        }
        guide.Click("accept");
        guide.WaitUntil("the price", () => Main.myData["gold"].Int == 712480);
        guide.TakeScreenshot("SeasonOfferScene-saved", 2.7);
        guide.CollectRewards();
        guide.RunTestOrder("""{"do":"player","set":{"ExcludedTheme":4,"ExclusionUntil":4102444800,"Today":{"CardTaken":true}}}""");
        guide.RunTestOrder("""{"do":"offer","record":{"type":"barter","info":"half:3","description":"wings:3"}}""");
        foreach (var scene in (string[])["WarehouseScene", "BankScene"])
        {
            guide.Open(scene);
            guide.TakeScreenshot(scene + "-later", 3.5);
        }
        guide.Open("StartScene");
        Main.DrawEventWindow("SetSavePointsDatas");
        guide.TakeScreenshot("SetSavePointsDatas", 1);
        guide.Open("StartScene");
        Main.DrawEventWindow("Inventory");
        guide.TakeScreenshot("Inventory", 2);
    }
}
