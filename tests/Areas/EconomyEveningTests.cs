using Vexillora.Client.Economy;

namespace Vexillora.Areas.Tests;

/// <summary>Trading and rising at the real server.</summary>
public class EconomyEveningTests
{
    [Fact]
    public void The_card_of_the_day_is_lived_through()
    {
        using var evening = new Evening();
        evening.Order("""{"do":"player","userid":$me,"set":{"Trials":[],"QuestsDone":[0],"Today":{"Kinds":{"short":{"Matches":1,"Stars":1}}}}}""");
        MarketScene.autoOpenDailyCardRerwardWindow = true;
        Main.ChangeScene("MarketScene");
        evening.Until("MarketScene");
        evening.Click("CardHighlight");
        evening.Until(() => evening.Shows("CardRewardContent"), "the card");
    }
}
