namespace Vexillora.Areas.Tests;

/// <summary>Each button of the developer panel sends exactly its record.</summary>
public class DeveloperPanelTests : Play
{
    [Fact]
    public void Buttons_send_what_the_server_expects()
    {
        Be("""{"flags64":8}""");
        Go("StartScene");
        Sent();
        Dropdown Combo(string name) => World.Find<Dropdown>(name)!;
        (Combo("typeCombo").Choice, Combo("stateCombo").Choice, Combo("indexCombo").Choice, Combo("mapCombo").Choice) = (1, 3, 3, 1);
        foreach (var (button, expected) in new[]
        {
            ("long_start", "startgame 21 WAR 1 0 HU false"),
            ("duel_start", "startgame 41 WAR 1 0 HU false"),
            ("islands", "islands_start"),
            ("reset_optional_quests", "reset_optional_quests"),
            ("TOURNAMENT", "wq5r minitour 14 0 false false"),
            ("DAILYGOLD_5_PRO", "wq5r reward DAILYGOLD 5 gold:3000  pro"),
            ("WEEKCHANGE", "wq5r reward 31 0 WEEKCHANGE save1:1,save2:1,save3:1,save4:1,save5:1 999,10   0"),
            ("DAILY_SEVEN_GAMES", "wq5r reward 31 0 DAILY_SEVEN_GAMES  tutorial   0"),
            ("QUEST-GROUP-CLOSE-5", "wq5r reward 31 0 QUEST-GROUP-CLOSE-5 emerald:1,sapphire:1,ruby:1,rang:1,build:1,wings:1,save1:1,save2:1,save3:1,save4:1,save5:1    0"),
            ("clan_recommend", "wq5r clan_recommend 31 0  emerald:1,sapphire:1,ruby:1,rang:1,build:1,wings:1,save1:1,save2:1,save3:1,save4:1,save5:1    0"),
            ("LOGINSTREAK", "wq5r loginstreak_save 2 1"),
        })
        {
            World.Find<Button>(button)!.Click();
            Assert.Equal([expected], Sent());
        }
    }

    [Fact]
    public void Another_server_is_one_press_away()
    {
        Be("""{"flags64":8}""");
        ConnectionManager.connectionConfigJson["tester_address"] = "wss://tests.example/game";
        Go("StartScene");
        World.Find<Button>("TEST")!.Click();
        Assert.Equal(("wss://tests.example/game", "DEV-TEST-SWITCH"), (ConnectionManager.server_address, ConnectionManager.conn_reason));
        Assert.Equal("wss://tests.example/game", Main.clientStateText);
        Until("WaitingScene");
        Assert.Equal("wss://tests.example/game", ConnectionManager.server_address);
    }
}
