/*
 * Checks the market scene by feeding the client player data and server replies and comparing the
 * commands that its clicks send. Visit or LogInAs prepares the player, and the static fields of
 * MarketScene are set before OpenScene so that the scene starts with the right window.
 * ChangePlayer then plays the server's part while the scene is open. TakeSentCommands also empties
 * the list of commands, so each check sees only what was sent since the last one.
 */
namespace Vexillora.Areas.Tests;

public class MarketTests : ClientTest
{
    const string Days = """[{"cardreward":"gold:1000,half:1","bonusreward":"emerald:3","bonuslevel":7},{"cardreward":"half:1","bonusreward":"","bonuslevel":8}]""";

    /// <summary>
    /// Opens the market at the card of the given kind and drops the commands sent on the way, so
    /// that a test sees only those of its own clicks.
    /// </summary>
    void Visit(string kind, string player)
    {
        LogInAs(player);
        MarketScene.startCardId = kind;
        OpenScene("MarketScene");
        TakeSentCommands();
    }

    [Fact]
    public void The_daily_cards_change_at_midnight()
    {
        const string alone = """[{"cardreward":"half:1","bonusreward":"","bonuslevel":1,"nobonus":true}]""";
        LogInAs($$"""{"market":{"cardrewards":{{Days}}} }""");
        MarketScene.autoOpenDailyCardRerwardWindow = true;
        OpenScene("MarketScene");
        Assert.Equal("gold", GetShown<Card>("day 0/Card").mytype);
        // The new data arrive while the window is open, so it must replace the gold card of day 0
        // and remove the bonus card without being reopened.
        ChangePlayer($$"""{"market":{"cardrewards":{{alone}}} }""");
        Assert.Equal("half", GetShown<Card>("day 0/Card").mytype);
        Assert.False(IsShown("BonusCard") || IsShown("BonusCardPipe"));
    }

    /// <summary>Sends the client new data of the player.</summary>
    void ChangePlayer(string player)
    {
        ReceiveMessage(MakePlayerData(player).ToString());
        Wait(.3);
        Log.Tracing = true; // TakeSentCommands reads the detailed log, which the client turns off when it receives a player's data
    }

    /// <summary>
    /// The rows lie on both sides of a limit: one half costs 2000 and ten save5 cost 5,000,000, so
    /// one gold less sends nothing. Nine wings are enough to sell one but not ten.
    /// </summary>
    [Theory]
    [InlineData("half", 2000, 0, "Plus1", "exchange half 1")]
    [InlineData("half", 1999, 0, "Plus1", "")]
    [InlineData("save5", 5_000_000, 0, "Plus10", "exchange save5 10")]
    [InlineData("save5", 4_999_999, 0, "Plus10", "")]
    [InlineData("wings", 0, 9, "Minus1", "sell wings 1")]
    [InlineData("wings", 0, 9, "Minus10", "")]
    public void Cards_can_be_bought_and_sold_only_if_the_player_has_enough(string kind, int gold, int cards, string button, string sent)
    {
        Visit(kind, $$"""{"gold":{{gold}},"boosters":{"{{kind}}":{{cards}}} }""");
        Click(button);
        Assert.Equal(sent, string.Join(';', TakeSentCommands()));
        // Only a purchase that fails shows a dialog; a sale of too many cards does nothing.
        Assert.Equal(button.StartsWith("Plus") && sent == "", IsShown("AlertDialog"));
    }

    [Fact]
    public void A_double_click_buys_one_card_and_the_window_shows_the_new_amount()
    {
        const string bought = """{"type":"command","command":"exchange","error":""}""";
        Visit("half", """{"gold":9000,"boosters":{"half":1}}""");
        Click("Plus1");
        ClickAgain();
        Assert.Single(TakeSentCommands());
        // Even after four seconds a further click must send nothing, because the reply to the
        // first purchase is still missing.
        Wait(4);
        ClickAgain(); // the server is so slow that the player thinks that his first click was lost
        Assert.Empty(TakeSentCommands());
        ReceiveMessage(bought);
        ChangePlayer("""{"gold":7000,"boosters":{"half":2}}""");
        Assert.Equal("2", GetShown<Card>("exchangeWindow/card").myvalue);
        ClickAgain();
        Assert.Equal(["exchange half 1"], TakeSentCommands());
        ReceiveMessage(bought);
        ChangePlayer("""{"gold":5000,"boosters":{"half":3}}""");
        ClickAgain(); // the second half of a double click, after a quick reply
        Assert.Empty(TakeSentCommands());
        // The ignored click must not keep the other button from working.
        Click("Minus1");
        Assert.Equal(["sell half 1"], TakeSentCommands());
    }

    [Fact]
    public void A_double_click_on_a_card_only_opens_its_window()
    {
        Visit("", """{"gold":90000}""");
        Click("wings/Price");
        Assert.True(IsShown("Plus10"));
        Wait(.2);
        // This click hits the same place as the first, where the window is now open, and must not
        // buy anything there.
        ClickAgain();
        Assert.Empty(TakeSentCommands());
        Click("Plus10");
        Assert.Equal(["exchange wings 10"], TakeSentCommands());
    }

    [Fact]
    public void Save_cards_are_never_sold()
    {
        // Twenty cards would be enough for either sale, so a missing button can't be due to too
        // few cards.
        Visit("save3", """{"gold":9000,"boosters":{"save3":20}}""");
        Assert.False(IsShown("Minus1") || IsShown("Minus10"));
    }

    [Fact]
    public void The_second_daily_card_can_be_taken_after_the_first()
    {
        LogInAs($$"""{"scores":{"daily_long_score":2},"market":{"cardrewards":{{Days}}} }""");
        MarketScene.autoOpenDailyCardRerwardWindow = true;
        OpenScene("MarketScene");
        TakeSentCommands();
        // The bonus card can't be taken while the first card of the day is still waiting.
        Assert.False(IsShown("BonusCardHighlight"));
        Click("CardHighlight");
        ClickAgain();
        // The argument tells the cards apart: false takes the first one, true the bonus.
        Assert.Equal(["cardreward false"], TakeSentCommands());

        // The reward itself may wait behind another one, so only the player's data show that the card was taken.
        ChangePlayer($$"""{"scores":{"daily_long_score":2},"market":{"cardrewards":{{Days.Replace("gold:1000,half:1", "")}}} }""");
        Click("BonusCardHighlight");
        Assert.Equal(["cardreward true"], TakeSentCommands());

        // After a refusal the card can be taken again.
        ReceiveMessage("""{"type":"command","command":"cardreward","error":"no_match_today"}""");
        AnswerMessageBox("daily_card_reward_alert");
        Click("BonusCardHighlight");
        Assert.Equal(["cardreward true"], TakeSentCommands());
    }
}
