using Vexillora.Client.Economy;

namespace Vexillora.Areas.Tests;

/// <summary>Trading, playing and rising at the real server.</summary>
public class EconomyEveningTests : IDisposable
{
    readonly Evening evening = new();

    public void Dispose() => evening.Dispose();

    void Become(string set) => evening.Order($$"""{"do":"player","userid":$me,"set":{"Trials":[],"Flags":128,"QuestsDone":[0],{{set}} } }""");

    void Go(string scene)
    {
        Main.ChangeScene(scene);
        evening.Until(scene);
    }

    /// <summary>A ranked match that lasts as short as can be; true when it ends at the camp fire.</summary>
    bool PlayMatch()
    {
        evening.Order("""{"do":"match","userid":$me,"gametype":41,"script":"WAR"}""");
        evening.Until(Main.MatchScene);
        evening.Play(() => evening.Shows("resultsWindow"));
        evening.Click("CloseResults");
        evening.Until(() => evening.Screen != Main.MatchScene);
        return evening.Screen == "GameEndPromoScene";
    }

    [Fact]
    public void The_card_of_the_day_waits_behind_a_promotion_and_both_are_handed_over()
    {
        Become("""
            "Soldier":9,"Season":{"Points":53999,"Best":53999},"Heard":["FIRST_TIME_RANKLIST"]
            """);
        PlayMatch();
        MarketScene.autoOpenDailyCardRerwardWindow = true;
        Go("MarketScene");
        Assert.Equal("LEVELUP", Main.rewardData["reward"].Text);
        evening.Click("CardHighlight");
        evening.Until(() => evening.Shows("CardPipe"), "the seal on the card");
        Assert.False(TutorialV2.IsOpen);

        Go("HomeScene");
        evening.Click("SoldierUpgrade/Window/closeBtn");
        evening.Until(() => evening.Shows("SoldierUpgradeContent"), "the gift for the new level");
        for (var step = 0; step < 5 && !evening.Shows("CardRewardContent"); step++)
        {
            evening.Click("OkButton");
            evening.Wait(2);
        }
        evening.Click("CardRewardContent/OkButton");
        evening.Until(() => !Main.rewardData.Exists && !TutorialV2.IsOpen, "an empty hand");
        Assert.Equal(10, Main.myData["soldier"].Int);
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(4102444800, 0)] // the Dragon Order plays without pauses
    public void One_match_of_three_ends_at_the_camp_fire(long vipUntil, int breaks)
    {
        Become($$"""
            "Soldier":6,"WatchesVideos":true,"VipUntil":{{vipUntil}}
            """);
        var seen = 0;
        for (var match = 0; match < 3; match++)
        {
            if (!PlayMatch()) continue;
            seen++;
            evening.Wait(8.2); // nobody waits longer
            evening.Click("closeButton");
            evening.Until("HomeScene");
        }
        Assert.Equal(breaks, seen);
    }

    [Fact]
    public void A_good_eighth_match_waits_for_its_place_also_after_a_restart()
    {
        var counted = string.Join(',', ((int[])[900, 20, 900, 900, 900, 900, 900]).Select(points => $$"""{"Points":{{points}},"GameType":41,"Result":1}"""));
        Become($$"""
            "Soldier":6,"Quests":{"Row":2},"Gold":25000,"Today":{"Counted":[{{counted}}]}
            """);
        PlayMatch();
        Assert.Equal("SavePointsScene", evening.Screen);

        evening.End();
        evening.Begin();
        evening.Until("HomeScene");
        evening.Click("play");
        evening.Until("SavePointsScene");
        var (offer, day, season) = (Scores["daily_season_offer"].Int, Scores["daily_season_points"].Int, Scores["season_points"].Int);
        evening.Click("SaveButton");
        evening.Until(() => evening.Shows("SavePointsContent"), "the success");
        var more = offer - 20;
        Assert.Equal((offer, day + more, season + more), (Scores["daily_season_history"][1].Int, Scores["daily_season_points"].Int, Scores["season_points"].Int));
        Assert.Equal(5000, Main.myData["gold"].Int);
    }

    static JsonValue Scores => Main.myData["scores"];
}
