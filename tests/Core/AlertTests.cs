namespace Vexillora.Core.Tests;

public class AlertTests : ClientTest
{
    [Fact]
    public void A_new_message_box_replaces_the_open_one_and_runs_only_its_own_action()
    {
        Main.AlertDraw("", "first", true, false, "NOT_ENOUGH_GOLD_FOR_EXCHANGE");
        Main.AlertDraw("A question", "second", true, true, "LIBRARY_INVALID_QUESTION_ID");
        Wait(.5);
        Assert.DoesNotContain("first", Texts);
        Click("OK_BTN");
        Wait(.5);
        Assert.False(World.IsOpen("AlertDialog"));
        Assert.Equal("Library_stat", Screen);

        Main.AlertDraw("", "third", true, true, "NOT_ENOUGH_GOLD_FOR_EXCHANGE");
        Click("NO_BTN");
        Wait(.5);
        Assert.Equal("Library_stat", Screen);
    }

    [Fact]
    public void A_message_during_a_screen_change_appears_on_the_new_screen()
    {
        Main.ChangeScene("HomeScene");
        ReceiveMessage("""{"type":"room","gametype":0,"error":"room_closed"}""");
        Wait(1);
        Assert.Equal("HomeScene", Screen);
        Assert.Contains(Lang.Get("room_closed"), Texts);
        Main.ChangeScene("MaintenanceScene"); // another screen opens before the player has read the message
        WaitUntil("MaintenanceScene");
        Wait(.5);
        Click("OK_BTN");
        Assert.False(World.IsOpen("AlertDialog"));
    }

    [Fact]
    public void An_unread_message_moves_to_the_reward_screen_that_opens_automatically()
    {
        LogInAs();
        Main.clientState = "CLIENT_READY";
        OpenScene("HomeScene");
        const string Reward = """{"type":"reward","id":9,"reward":"CLANRANKLIST","info":"4","description":"emerald:13"}""";
        Main.AlertDraw("", "To the market?", true, true, "NOT_ENOUGH_GOLD_FOR_EXCHANGE");
        ReceiveMessage(Reward);
        Wait(3);
        Assert.False(World.IsOpen("AlertDialog")); // a message box with a question is closed together with its screen

        Main.ForgetReward(Main.rewardData);
        OpenScene("HomeScene");
        ReceiveMessage("""{"type":"tournament","state":"close","reason":"called_off"}""");
        ReceiveMessage(Reward);
        Wait(3);
        Assert.Equal("RewardSceneV2", Screen);
        Assert.Contains(Lang.Get("champ_called_off"), Texts);
        Click("OK_BTN");
        Wait(5);
        Assert.Equal("RewardSceneV2", Screen);
        Assert.False(World.IsOpen("AlertDialog"));
        Assert.Equal(9, Main.rewardData["id"].Int);
    }

    [Fact]
    public void The_advisor_waits_until_a_message_is_closed()
    {
        LogInAs();
        OpenScene("HomeScene");
        ReceiveMessage("""{"type":"tournament","state":"close","reason":"called_off"}""");
        ReceiveMessage("""{"type":"reward","id":9,"reward":"DAILYGOLD","description":"gold:1000"}""");
        Wait(3);
        Assert.False(TutorialV2.IsOpen);
        Click("OK_BTN");
        Wait(3);
        Assert.True(TutorialV2.IsOpen);
    }

    [Fact]
    public void OK_doesnt_close_a_message_that_its_own_action_has_opened()
    {
        World.PersistentScene.Root.Add(new Node()).Add<Asker>();
        Main.AlertDraw("", "Leave the clan?", true, true, "LEAVE_CLAN");
        Click("OK_BTN");
        Assert.Contains("Really?", Texts);
    }

    [Fact]
    public void Enter_answers_a_message_even_if_a_text_field_had_the_focus()
    {
        Main.ChangeScene("RateScene");
        Wait(1);
        Click("Comment");
        Main.AlertDraw("", "To the market?", true, true, "NOT_ENOUGH_GOLD_FOR_EXCHANGE");
        Press(Key.Enter);
        Wait(.5);
        Assert.Equal("MarketScene", Screen);
    }

    [Fact]
    public void A_new_message_ignores_input_for_a_moment()
    {
        Main.ChangeScene("RateScene");
        Wait(1);
        Main.AlertDraw("", "To the market?", true, true, "NOT_ENOUGH_GOLD_FOR_EXCHANGE");
        Wait(.1);
        Ui.Handle(new InputFrame { Keys = [new(Key.Enter)] });
        var ok = World.Find<Element>("OK_BTN")!.MiddleInPixels;
        foreach (var down in new[] { false, true, false }) Ui.Handle(new InputFrame { Pointer = ok, Down = down });
        Wait(.5);
        Assert.True(World.IsOpen("AlertDialog"));
        Click("OK_BTN");
        Wait(.5);
        Assert.Equal("MarketScene", Screen);
    }

    [Fact]
    public void Enter_closes_the_seasons_results_only_once_they_are_visible()
    {
        LogInAs();
        ReceiveMessage("""{"type":"season_close","typeid":"SEASON_CLOSE","id":3,"points":60000,"reward":"gold:2000"}""");
        TakeSentCommands();
        WaitUntil(() => Screen == "SeasonCloseScene" && !Main.instance.sceneTransition.IsCovering);
        Ui.Handle(new InputFrame { Keys = [new(Key.Enter)] });
        Wait(.2);
        Assert.Empty(TakeSentCommands());
        Press(Key.Enter);
        Assert.Equal(["season_close 3"], TakeSentCommands());
        WaitUntil("HomeScene");
    }

    [Fact]
    public void Other_messages_wait_until_a_question_is_answered_and_then_appear_in_order()
    {
        LogInAs();
        Main.clientState = "CLIENT_READY";
        Main.AlertDraw("", "To the market?", true, true, "NOT_ENOUGH_GOLD_FOR_EXCHANGE");
        ReceiveMessage("""{"type":"tournament","state":"close","reason":"called_off"}""");
        ReceiveMessage("""{"type":"room","error":"room_closed"}""");
        Wait(.5);
        Assert.Contains("To the market?", Texts);
        Click("OK_BTN");
        ClickAgain(); // the second half of a double click must not close the next message, which has just appeared
        WaitUntil("MarketScene");
        Wait(.5);
        Assert.Contains(Lang.Get("champ_called_off"), Texts);
        Click("OK_BTN"); // leads home
        WaitUntil("HomeScene");
        Wait(.5);
        Assert.Contains(Lang.Get("room_closed"), Texts);
        Click("OK_BTN");
        Wait(.5);
        Assert.False(World.IsOpen("AlertDialog"));
    }

    [Fact]
    public void A_lost_connection_is_reported_at_once_and_discards_waiting_messages()
    {
        LogInAs();
        Main.clientState = "CLIENT_READY";
        Main.AlertDraw("", "To the market?", true, true, "NOT_ENOUGH_GOLD_FOR_EXCHANGE");
        ReceiveMessage("""{"type":"room","error":"room_closed"}""");
        Wait(.1);
        Main.AddTask("CONN_ON_CLOSED");
        Wait(.5);
        Assert.Contains(Lang.Get("AlertDraw_msg_CONN_ON_CLOSED"), Texts);
        Click("OK_BTN");
        Wait(1);
        Assert.Equal(("WaitingScene", false), (Screen, IsTextShown("room_closed")));
    }

    [Fact]
    public void The_message_about_a_silent_server_closes_when_the_server_replies()
    {
        var usual = ConnectionManager.AnswerTimeout;
        Main.clientState = "START_COMMUNICATION";
        ConnectionManager.AnswerTimeout = TimeSpan.Zero;
        WaitUntil(() => IsTextShown("server_silent"));
        ConnectionManager.AnswerTimeout = usual;
        Main.clientState = "LOGIN_READY";
        LogInAs(); // the server answers after all
        WaitUntil("HomeScene");
        Wait(.5);
        Assert.False(World.IsOpen("AlertDialog"));
    }

    [Fact]
    public void Returning_to_a_minimised_game_reconnects_without_an_error_message()
    {
        Main.AddTask("CONN_ON_CLOSED");
        Wait(.5);
        Assert.True(World.IsOpen("AlertDialog"));
        Main.instance.OnApplicationPause(true);
        Main.instance.OnApplicationPause(false);
        Wait(.5);
        Assert.Equal(("WaitingScene", false), (Screen, World.IsOpen("AlertDialog")));
    }

    [Fact]
    public void Typing_doesnt_answer_a_question_that_appears_meanwhile()
    {
        Main.ChangeScene("RateScene");
        Wait(1);
        Click("Comment");
        Main.AlertDraw("", "To the market?", true, true, "NOT_ENOUGH_GOLD_FOR_EXCHANGE");
        foreach (var letter in "so good")
        {
            Type(letter.ToString());
            Wait(.15);
        }
        Ui.Handle(new InputFrame { Keys = [new(Key.Enter)] });
        Wait(.5);
        Assert.Contains("To the market?", Texts);
        Press(Key.Enter);
        WaitUntil("MarketScene");
    }

    class Asker : Component
    {
        void OnClanLeaveAlertCallback() => Main.AlertDraw("", "Really?", true, true, "");
    }

    [Theory]
    [InlineData("https://vexillora.example/shop?a=b", true)]
    [InlineData("http://127.0.0.1:8080/news", true)]
    [InlineData("file:///etc/passwd", false)]
    [InlineData("javascript:alert(1)", false)]
    [InlineData("shop", false)]
    [InlineData("--help", false)]
    public void Only_web_addresses_are_opened(string address, bool opens)
    {
        var opened = new List<string>();
        WebAddress.Browser = uri => opened.Add(uri.ToString());
        WebAddress.Open(address);
        Assert.Equal(opens ? [address] : [], opened);
        Assert.Equal(!opens, Trace.Any(line => line.Contains("isn't opened")));
    }
}
