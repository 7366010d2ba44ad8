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

    /// <summary>Changes the player on the server, and collects the rewards that he gets for it.</summary>
    static void Become(Guide guide, string player)
    {
        guide.Become(player);
        guide.TakeRewards();
    }

    public static void Stall(Guide guide)
    {
        Become(guide, Rich + "}");
        guide.Open("MarketScene");
        guide.Photograph("Market", 1.5);
        guide.Click("half");
        guide.Photograph("Market-scales", 2.5);
        guide.Click("Plus1");
        guide.Photograph("Market-bought", .9);
        guide.Click("closeBtn");
        guide.Click("save3");
        guide.Photograph("Market-save", 2.5);
    }

    public static void CardOfTheDay(Guide guide)
    {
        Become(guide, Rich + "}");
        MarketScene.autoOpenDailyCardRerwardWindow = true;
        guide.Open("MarketScene");
        guide.Photograph("CardOfTheDay-no-match", 3);
        guide.Order("""{"do":"player","set":{"VipUntil":4102444800,"Today":{"Kinds":{"long":{"Matches":2,"Stars":2,"Points":740}}}}}""");
        guide.Click("closeBtn");
        guide.Photograph("Market-card", 1.5);
        guide.Click("yesCardReward");
        guide.Photograph("CardOfTheDay", 3);
        guide.Click("CardHighlight");
        guide.Until("the card", () => guide.IsOpen("CardRewardContent"));
        guide.Click("OkButton");
        guide.Photograph("CardOfTheDay-collected", .7);
        guide.Photograph("CardOfTheDay-second", 2);
        guide.Order("""{"do":"player","set":{"Today":{"BonusTaken":true}}}""");
        guide.Click("closeBtn");
        guide.Until("an empty cord", () => guide.IsOpen("noCardReward"));
        guide.Photograph("Market-all-taken", 1.5);
    }

    public static void Barracks(Guide guide)
    {
        Become(guide, """{"Trials":[],"Soldier":15,"Season":{"Points":158500,"Best":158500},"Emerald":38,"Sapphire":25,"Ruby":3,"VipUntil":4102444800}""");
        guide.Open("BarrackV2_soldier");
        guide.Photograph("Barracks-own", 2);
        guide.Click("RIGHT");
        guide.Click("RIGHT");
        guide.Photograph("Barracks-skin", 2);
        guide.Click("SOLDIER_UPDATE");
        guide.Until("the promotion", () => guide.Game.World.ActiveScene.Name == "BarrackV2_soldier_update");
        guide.Photograph("Barracks-promotion", 2);
        guide.Click("CASTLE");
        guide.Until("the own castle", () => guide.IsOpen("later"));
        guide.Photograph("Barracks-castle-later", 2);
        guide.Order("""{"do":"player","like":"castle builder","set":{"Name":"Rowena"}}""");
        guide.Until("the builder", () => Main.myData["name"] == "Rowena");
        ConnectionManager.loginAuth = "EMAIL"; // guests can't enter the castle builder
        guide.Open("BarrackV2_castle");
        guide.Until("the castle on offer", () => guide.Game.World.All<Castle>().All(castle => castle.IsBuilt || !castle.Active));
        guide.Photograph("Barracks-castle", 2);
        guide.Click("updateBtn");
        guide.Until("the castle", () => BarrackV2_helper.CalcUnlocedCastle(23));
        guide.Photograph("Barracks-castle-rising", 1.6);
        guide.Until("the owner's message", () => guide.IsOpen("AlertDialog"));
        guide.Click("OK_BTN");
        guide.Photograph("Barracks-castle-owned", 1);
        ConnectionManager.loginAuth = "GUID";
        guide.Order("""{"do":"player","set":{"Soldier":25}}""");
        guide.Until("the highest level", () => Main.myData["soldier"].Int == 25);
        guide.Open("BarrackV2_soldier_update");
        guide.Photograph("Barracks-highest", 2);
    }

    public static void LevelTrack(Guide guide)
    {
        Become(guide, """{"Trials":[],"Soldier":12,"Season":{"Points":95000,"Best":95000},"Emerald":38,"Sapphire":25,"Ruby":3}""");
        guide.Click("myProgressScrollViewItem");
        guide.Photograph("LevelTrack-league", 3);
        guide.Click("closeBtn");
        Become(guide, """{"Soldier":15,"Season":{"Points":158500,"Best":158500}}""");
        guide.Click("myProgressScrollViewItem");
        guide.Photograph("LevelTrack-legend", 3);
        guide.Click("closeBtn");
        Become(guide, """{"Soldier":24,"Emerald":25095,"Sapphire":12040,"Ruby":6048,"Season":{"Points":212000,"Best":212000}}""");
        guide.Click("myProgressScrollViewItem");
        guide.Photograph("LevelTrack-dearest", 3);
        guide.Click("closeBtn");
        guide.Order("""{"do":"player","set":{"Soldier":9,"Season":{"Points":54000,"Best":54000}}}""");
        guide.Order("""{"do":"reward","reward":"LEVELUP","info":"54000,0","description":"gold:5000,save2:1"}""");
        guide.Until("the new level", () => guide.IsOpen("SoldierUpgrade"));
        guide.Photograph("LevelUp", 1.5);
        guide.Click("closeBtn");
        guide.Until("the advisor", () => guide.IsOpen("SoldierUpgradeContent"));
        guide.Photograph("LevelUp-advisor", 2);
    }

    public static void SavePoints(Guide guide)
    {
        Become(guide, """{"Trials":[],"Soldier":11,"Gold":312480,"Boosters":{"save1":2,"save4":3}}""");
        guide.Order("""{"do":"player","like":"first save"}""");
        guide.Until("the offer", () => Main.myData["scores"]["daily_season_offer"].Int > 0);
        guide.Open("SavePointsScene");
        guide.Photograph("SavePoints", 1.5);
        guide.Click("SaveButton");
        guide.Photograph("SavePoints-changed", 1);
        guide.Until("the success", () => guide.IsOpen("SavePointsContent"));
        guide.Order("""{"do":"player","like":"third save"}""");
        guide.Open("SavePointsScene");
        guide.Photograph("SavePoints-third", 1.5);
        guide.Order("""{"do":"player","like":"friendly among seven"}""");
        guide.Open("SavePointsScene");
        guide.Photograph("SavePoints-friendly", 1.5);
    }

    /// <summary>Takes screenshots of what a player sees who can't afford something.</summary>
    public static void LightPurse(Guide guide)
    {
        Become(guide, """{"Trials":[],"Soldier":11,"Gold":900}""");
        guide.Order("""{"do":"player","like":"third save"}""");
        guide.Until("the offer", () => Main.myData["scores"]["daily_season_offer"].Int > 0);
        guide.Open("SavePointsScene");
        guide.Photograph("LightPurse-points", 1.5);
        guide.Open("HomeScene");
        guide.Order("""{"do":"offer","record":{"description":"half:3","cards":"half:3","price":5000,"listprice":8000}}""");
        guide.Until("the merchant's offer", () => Main.myData["market"]["dailyoffer"]["price"].Int == 5000);
        MarketDailyOfferWindow.Open();
        guide.Click("GetDailyOfferBtnGold");
        guide.Photograph("LightPurse-merchant", 1.5);
    }

    /// <summary>Scrolls the home screen to the tile that offers a video.</summary>
    static void ShowStage(Guide guide)
    {
        ((Element)guide.Game.World.All<VideoAd>().First().Node).ScrollIntoView();
        guide.Wait(.5);
    }

    public static void Videos(Guide guide)
    {
        Become(guide, """{"Trials":[],"Soldier":11}""");
        ShowStage(guide);
        guide.Photograph("Videos-off", 1);
        guide.Click("VideoAd");
        guide.Click("OK_BTN");
        guide.Until("the question", () => guide.IsOpen("AdConsent"));
        guide.Photograph("Videos-consent", 1);
        guide.Click("YES");
        guide.Until("the puppets", () => VexilloraAdManager.inited && Main.myData["market"]["adsystem_enabled"].Bool);
        ShowStage(guide);
        guide.Photograph("Videos-on", .6);
        guide.Click("VideoAd");
        guide.Until("the video", () => guide.IsOpen("AdTheatre"));
        // the server only pays for a video that was watched long enough
        guide.Until("the puppets' words", () => guide.Game.World.Find("Speech") is { ActiveSelf: true });
        guide.Photograph("Videos-playing");
        guide.Until("its gift", () => guide.IsOpen("VideoAdContent"), TimeSpan.FromMinutes(1));
        guide.Open("GameEndPromoScene");
        guide.Photograph("Videos-camp-fire", 3);
    }

    /// <summary>Takes screenshots of screens that only the developer panel opens.</summary>
    public static void FromThePanel(Guide guide)
    {
        Become(guide, Rich + "}");
        guide.Order("""{"do":"player","like":"third save"}""");
        guide.Until("the offer", () => Main.myData["scores"]["daily_season_offer"].Int > 0);
        foreach (var scene in (string[])["WarehouseScene", "BankScene", "SeasonOfferScene"])
        {
            guide.Open(scene);
            guide.Photograph(scene, 3.5);
        }
        guide.Click("accept");
        guide.Until("the price", () => Main.myData["gold"].Int == 712480);
        guide.Photograph("SeasonOfferScene-saved", 2.7);
        guide.TakeRewards();
        guide.Order("""{"do":"player","set":{"ExcludedTheme":4,"ExclusionUntil":4102444800,"Today":{"CardTaken":true}}}""");
        guide.Order("""{"do":"offer","record":{"type":"barter","info":"half:3","description":"wings:3"}}""");
        foreach (var scene in (string[])["WarehouseScene", "BankScene"])
        {
            guide.Open(scene);
            guide.Photograph(scene + "-later", 3.5);
        }
        guide.Open("StartScene");
        Main.DrawEventWindow("SetSavePointsDatas");
        guide.Photograph("SetSavePointsDatas", 1);
        guide.Open("StartScene");
        Main.DrawEventWindow("Inventory");
        guide.Photograph("Inventory", 2);
    }
}
