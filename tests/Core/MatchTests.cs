namespace Vexillora.Core.Tests;

/// <summary>Tests which screens open after messages about matches and rooms, and that the client reconnects if a match gets no more messages.</summary>
public class MatchTests : ClientTest
{
    const string Game = """{"type":"game","gametype":31,"state":"WAR","phase":"MCQANSWER","duration":20000}""";

    void StandOn(string scene)
    {
        World.Load(scene);
        Wait(1);
        Trace.Clear();
    }

    [Fact]
    public void A_match_opens_its_screen_once_and_its_end_leads_home()
    {
        StandOn("HomeScene");
        ReceiveMessage(Game);
        ReceiveMessage(Game);
        Wait(1);
        Assert.Equal("GameEngineV2Scene", Screen);
        Assert.Single(World.Scenes);

        ReceiveMessage("""{"type":"info","info":"gameclosed","error":"match_ended"}""");
        ReceiveMessage("""{"type":"rate","id":9}""");
        World.Step(1 / 30.0);
        Assert.False(Main.rateData.Exists); // later messages wait for the next frame
        World.Step(1 / 30.0);
        Assert.True(Main.rateData.Exists);
        Wait(1);
        Assert.True(IsTextShown("massgame_a_ended"));
    }

    [Theory]
    [InlineData(true, "GameEngineV2Scene")]
    [InlineData(false, "AccountManagement")]
    public void Only_a_running_match_is_resumed_before_the_terms_are_accepted(bool goesOn, string scene)
    {
        Storage.Settings.Delete("tos");
        StandOn("GameEngineV2Scene");
        Main.reconnectToGame = goesOn;
        Main.SetClientState("LOGIN_READY");
        ReceiveMessage(MakePlayerData().ToString());
        Wait(1);
        Assert.Equal(scene, Screen);
    }

    [Fact]
    public void A_match_without_messages_reconnects_after_its_phase_and_a_delay()
    {
        ConnectionManager.network_latency_threshold = 3000;
        ConnV2.connected = true;
        ConnectionManager.OnLoggedIn(); // ends the wait for a login
        StandOn("GameEngineV2Scene");
        ReceiveMessage(Game);
        Wait(10);
        ReceiveMessage(Game);
        Wait(22.9);
        Assert.DoesNotContain(Trace, line => line.Contains("NetworkLatencyThreshold"));
        Wait(.2);
        Assert.Contains(Trace, line => line.Contains("NetworkLatencyThreshold"));

        // While the client is reconnecting, it gets no messages of the match. It must not restart because of that.
        ConnV2.connected = false;
        StandOn("GameEngineV2Scene");
        ReceiveMessage(Game);
        Wait(60);
        Assert.DoesNotContain("Vexillora.Main.StartClient", Trace);
        ConnV2.connected = true;
        Wait(5);
        Assert.Contains(Trace, line => line.Contains("NetworkLatencyThreshold"));

        StandOn("GameEngineV2Scene");
        ConnV2.connected = true;
        ReceiveMessage(Game);
        ReceiveMessage(Game.Replace("20000", "0"));
        Wait(40);
        Assert.DoesNotContain(Trace, line => line.Contains("NetworkLatencyThreshold"));
        ConnV2.connected = false;
    }

    [Theory]
    [InlineData("HomeScene", """{"type":"room","gametype":32}""", "FriendlyGameCreateScene")]
    [InlineData("MarketScene", """{"type":"room","gametype":32}""", "MarketScene")]
    [InlineData("GameEngineV2Scene", """{"type":"room","gametype":0}""", "GameEngineV2Scene")]
    [InlineData("HomeScene", """{"type":"info","info":"gamewait"}""", "GameEngineV2Scene")]
    [InlineData("HomeScene", """{"type":"info","info":"gameclosed"}""", "HomeScene")]
    [InlineData("HomeScene", """{"type":"mass","index":1}""", "GameEngineV2Scene")]
    [InlineData("HomeScene", """{"type":"game","duration":5}""", "HomeScene")]
    [InlineData("HomeScene", """{"type":"islands","gametype":1}""", "GameEngineIslandsScene")]
    [InlineData("GameEngineIslandsScene", """{"type":"islandsinfo","info":"gameclosed"}""", "HomeScene")]
    [InlineData("HomeScene", """{"type":"season_open","typeid":"SEASON_OPEN"}""", "SeasonOpenScene")]
    [InlineData("HomeScene", """{"type":"season_open","typeid":"OTHER"}""", "HomeScene")]
    [InlineData("HomeScene", """{"type":"reward","reward":"QUEST-GROUP-START-2"}""", "QuestsV2")]
    [InlineData("WaitingScene", """{"type":"reward","reward":"QUEST-GROUP-START-2"}""", "WaitingScene")]
    [InlineData("HomeScene", """{"type":"reward","reward":"LEVELUP"}""", "HomeScene")]
    [InlineData("HomeScene", """{"type":"reward","reward":"SEASON","info":"tutorial"}""", "HomeScene")]
    [InlineData("HomeScene", """{"type":"reward","reward":"SEASON"}""", "RewardSceneV2")]
    public void Messages_open_screens(string from, string message, string to)
    {
        StandOn(from);
        ReceiveMessage(message);
        Wait(.5);
        Assert.Equal(to, Screen);
    }

    [Fact]
    public void A_player_whose_room_is_gone_goes_home()
    {
        StandOn("MarketScene");
        ReceiveMessage("""{"type":"room","gametype":32}""");
        ReceiveMessage("""{"type":"room","gametype":0}""");
        Wait(.5);
        Assert.Equal("HomeScene", Screen);
    }

    [Fact]
    public void The_end_of_a_tournament_is_reported_only_outside_of_matches()
    {
        StandOn("HomeScene");
        ReceiveMessage("""{"type":"tournament","state":"close"}""");
        Wait(.1);
        Assert.Contains(Lang.Get("champ_closed"), Texts);
        StandOn("GameEngineV2Scene");
        ReceiveMessage("""{"type":"tournament","state":"close"}""");
        Wait(.1);
        Assert.DoesNotContain(Lang.Get("champ_closed"), Texts);
        Assert.False(Main.tournamentData.Exists);
    }

    [Theory]
    [InlineData("setname")]
    [InlineData("acc_pass_change")]
    [InlineData("acc_upgrade_verify")]
    public void Late_replies_to_account_commands_dont_lead_out_of_a_match(string command)
    {
        StandOn("GameEngineV2Scene");
        ReceiveMessage($$"""{"type":"command","command":"{{command}}","error":""}""");
        Wait(.5);
        if (IsShown("AlertDialog")) Click("OK_BTN");
        Wait(1);
        Assert.Equal("GameEngineV2Scene", Screen);
    }

    [Fact]
    public void Only_messages_of_others_count_as_unread()
    {
        Main.myData = JsonValue.Parse("""{"userid":7}""");
        ReceiveMessage("""{"type":"notification","notification":"friend_messages_changed","message":[{"userid":7}]}""");
        Wait(.1);
        Assert.False(Main.messagesChanged);
        ReceiveMessage("""{"type":"notification","notification":"friend_messages_changed","message":[{"userid":7},{"userid":8}]}""");
        Wait(.1);
        Assert.True(Main.messagesChanged);
        ReceiveMessage("""{"type":"friend_list"}""");
        Wait(.1);
        Assert.False(Main.messagesChanged);
    }
}
