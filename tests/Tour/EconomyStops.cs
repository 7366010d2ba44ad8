using Vexillora.Client.Core;
using Vexillora.Client.Economy;

namespace Vexillora.Tour;

/// <summary>The market, the barracks, the save points and the videos.</summary>
static class EconomyStops
{
    const string Rich = """{"Trials":[],"Soldier":11,"Gold":812480,"Emerald":38,"Sapphire":12,"Ruby":0,"Streak":{"Days":20,"LastDay":0},"Boosters":{"half":12,"answ":3,"aver":0,"rang":7,"build":1,"save1":4,"save2":1}""";

    /// <summary>Such a leap earns rewards, which wait at home.</summary>
    static void Become(Guide guide, string player)
    {
        guide.Become(player);
        guide.Wait(2);
        while (Main.rewardData.Exists && guide.Until("the next reward", () => guide.IsOpen("RewardContent")))
        {
            guide.Wait(1);
            guide.Click("OkButton");
            guide.Wait(3);
        }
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
        guide.Wait(3);
        guide.Click("closeBtn");
        guide.Wait(1);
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
        guide.Wait(1);
        guide.Click("closeBtn");
        guide.Wait(1);
        guide.Photograph("Market-card", 1.5);
        guide.Click("yesCardReward");
        guide.Photograph("CardOfTheDay", 3);
        guide.Click("CardHighlight");
        guide.Until("the card", () => guide.IsOpen("RewardContent"));
        guide.Wait(1);
        guide.Click("OkButton");
        guide.Photograph("CardOfTheDay-second", 3);
    }
}
