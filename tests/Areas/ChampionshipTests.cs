using Vexillora.Client.Champ;

namespace Vexillora.Areas.Tests;

/// <summary>Tests the tournament screen: which commands it sends, and what it keeps when new data arrive.</summary>
public class ChampionshipTests : ClientTest
{
    static string Tournament(string more = "") => $$"""
        {"type":"tournament","id":9,"name":"Lances","tournament":"public","gametype":34,"lang":0,"state":"game","steps":2,"rounds":3,"next":4102444800,"themes":1023,
         "users":[{"id":5,"name":"Wilma","points":6,"joined":true,"lang":1},{"id":7,"name":"Rowena","points":3,"joined":true,"lang":1}],"games":[],"messages":[]{{more}} }
        """;

    const string Rope = """
        {"type":"tournaments","tournaments":[
          {"id":1,"name":"First","tournament":"public","gametype":44,"lang":0,"state":"open","start":4102444800,"entry_fee":500,"themes":1023,"reward1":"gold:5000","reward2":"ruby:30","reward3":"gold:1","reward4":""},
          {"id":2,"name":"Foreign","tournament":"public","gametype":44,"lang":3,"state":"wait"},
          {"id":3,"name":"Armies","tournament":"mass","gametype":45,"lang":1,"state":"open","code":"123"}]}
        """;

    void OpenYard(string more = "{}")
    {
        LogInAs(more);
        ReceiveMessage(Rope);
        OpenScene("ChampionshipScene");
        ReceiveMessage("""{"type":"qpriv_count","active_mcq":5,"active_gq":0}""");
        Wait(.2);
        TakeSentCommands();
    }

    [Theory]
    [InlineData("MIN_POINTS", """{"min_points":70000,"entry_fee":9999999}""", "{}")]
    [InlineData("WOLF_ORDER", """{"wolf_order":true}""", "{}")]
    [InlineData("DRAGON_ORDER", """{"dragon_order":true}""", """{"vip_expire":5}""")]
    [InlineData("OK", """{"dragon_order":true,"min_points":60000}""", """{"vip_expire":4102444800}""")]
    [InlineData("GOLD", """{"entry_fee":501}""", """{"gold":500}""")]
    [InlineData("OK", """{"entry_fee":500}""", """{"gold":500}""")]
    public void The_client_checks_who_can_join_a_tournament(string expected, string record, string player)
    {
        OpenYard(player);
        ConnectionManager.loginAuth = "GUID";
        Main.myData["scores"]["season_best"] = 60000;
        Assert.Equal(expected, ChampionshipScene.instance!.CheckJoinRequrements(JsonValue.Parse(record)));
    }

    [Fact]
    public void The_join_button_is_enabled_once_the_player_has_enough_gold()
    {
        OpenYard("""{"gold":0}""");
        Click("1");
        Assert.Equal("PREVIEW", ChampionshipScene.instance!.actPage);
        Assert.False(Join().Enabled);
        ReceiveMessage(MakePlayerData("""{"gold":900}""").ToString());
        Wait(.2);
        Assert.True(Join().Enabled);

        Button Join() => World.Find<Element>("OPEN/JOIN_BTN")!.Get<Button>()!;
    }

    [Fact]
    public void Codes_of_three_characters_join_mass_duels_and_others_tournaments()
    {
        OpenYard();
        Assert.Equal([1, 3], ChampionshipScene.instance!.list.Select(record => record["id"].Int));
        Click("joinCode");
        Assert.Empty(TakeSentCommands());
        foreach (var (code, command) in new[] { ("ab c", "massgame_join ABC"), ("ABCD ", "tournament_join ABCD") })
        {
            Type("InputField", code);
            Click("joinCode");
            Assert.Equal([command], TakeSentCommands());
            Wait(1.2);
        }
    }

    /// <summary>
    /// After the player has left a tournament, late messages must not make the client believe that he is still in it. That would block
    /// all other matches.
    /// </summary>
    [Fact]
    public void Late_messages_about_a_tournament_are_ignored_after_leaving_it()
    {
        OpenYard();
        ReceiveMessage(Tournament());
        Wait(.2);
        Assert.Equal("ACT", ChampionshipScene.instance!.actPage);
        Click("ACT_PAGE/LIST_HEADER/LEAVE_BTN");
        Click("OK_BTN");
        Assert.Equal(["tournament_leave 9"], TakeSentCommands());
        ReceiveMessage(Tournament());
        Wait(.2);
        Assert.False(Main.tournamentData.Exists);
        Assert.Equal("MAIN", ChampionshipScene.instance.actPage);
        ReceiveMessage("""{"type":"command","command":"tournament_leave","error":""}""");
        ReceiveMessage(Tournament());
        Wait(.2);
        Assert.True(Main.tournamentData.Exists);
    }

    [Fact]
    public void A_player_in_a_tournament_can_look_at_the_others()
    {
        OpenYard();
        ReceiveMessage(Tournament());
        Wait(.2);
        Click("MAIN");
        ReceiveMessage(Tournament(""" ,"games":[{"round":1,"points":[100,200,300],"towers":[3,2,1],"state":"CONQUEST"}]"""));
        Wait(.2);
        Assert.Equal("MAIN", ChampionshipScene.instance!.actPage);
        Click("1");
        ReceiveMessage(Tournament());
        Wait(.2);
        Assert.Equal("PREVIEW", ChampionshipScene.instance.actPage);
        ReceiveMessage(Tournament(""" ,"state":"start" """));
        Wait(.2);
        Assert.Equal("ACT", ChampionshipScene.instance.actPage);
    }

    [Fact]
    public void After_leaving_a_tournament_a_player_can_create_one_with_a_new_chat()
    {
        OpenYard();
        ReceiveMessage(Tournament());
        ReceiveMessage(Tournament().Replace("\"id\":5", "\"id\":8"));
        Wait(.2);
        var greeting = Lang.Get("champ_chat_enter").Replace("$USER", "Wilma");
        Assert.Contains(greeting, ChatLines());
        Click("ACT_PAGE/LIST_HEADER/LEAVE_BTN");
        Click("OK_BTN");
        Wait(1.2);
        Click("CREATE");
        Assert.Equal("CREATE", ChampionshipScene.instance!.actPage);
        ReceiveMessage("""{"type":"command","command":"tournament_leave","error":""}""");
        ReceiveMessage(Tournament(""" ,"tournament":"code" """));
        Wait(.2);
        Assert.DoesNotContain(greeting, ChatLines());
    }

    [Fact]
    public void Running_matches_are_listed_above_the_players_and_dont_change_their_places()
    {
        OpenYard();
        ReceiveMessage(Tournament(""" ,"games":[{"round":1,"points":[0,0,0],"state":"START"},{"round":2,"points":[100,200,300],"towers":[3,2,1],"state":"CONQUEST"}]"""));
        Wait(.2);
        Assert.Equal((1, 3), (ChampionshipScene.instance!.runningCnt, ChampionshipScene.instance.list.Count));
        ReceiveMessage(Tournament(""" ,"state":"end" """));
        Wait(.2);
        Assert.EndsWith("2.", ReadText("ACT_PAGE/LIST_HEADER/Label"));
        ReceiveMessage(Tournament(""" ,"state":"close" """));
        Wait(.2);
        Assert.False(Main.tournamentData.Exists);
    }

    [Fact]
    public void Chosen_tournament_topics_are_kept_when_new_data_arrive()
    {
        OpenYard("""{"flags64":1048576,"vip_expire":4102444800}""");
        Click("CREATE");
        Click("RULES/LONG");
        Click("BTN_CREATE");
        Click("themes");
        ChampionshipStreamerSettings.topicsSelected[0] = ChampionshipStreamerSettings.topicsSelected[9] = false;
        Click("OWN"); // selects nothing, because the player has written no guess questions
        ReceiveMessage(Rope);
        Wait(.2);
        Click("BtnCreate");
        Click("OK_BTN");
        Assert.Equal(["tournament_create Rowena’s tournament 24 4 0 false 510"], TakeSentCommands());
    }

    [Fact]
    public void Clan_shields_stand_in_the_order_of_the_players_places()
    {
        OpenYard();
        ReceiveMessage(Tournament());
        Wait(2);
        var before = Shields();
        ReceiveMessage(Tournament().Replace("\"id\":5", "\"id\":8").Replace("\"id\":7", "\"id\":5").Replace("\"id\":8", "\"id\":7"));
        Wait(2);
        Assert.Equal(2, before.Distinct().Count());
        Assert.Equal(before.Reverse(), Shields());
        Click("ACT_PAGE/LIST_HEADER/LEAVE_BTN");
        Click("OK_BTN");
        Wait(.2);
        Assert.Empty(Shields());

        string[] Shields() => [.. World.All<Node3D>().Where(node => node.Get<ClanShield>() is not null).OrderBy(node => node.Position.X).Select(node => node.Get<ClanShield>()!.id)];
    }

    [Theory]
    [InlineData(34), InlineData(45)]
    public void The_list_shows_the_remaining_time_of_the_joined_tournament_and_opens_its_page(int gameType)
    {
        OpenYard();
        ReceiveMessage(Tournament());
        ReceiveMessage($$"""{"type":"tournaments","tournaments":[{"id":9,"name":"Lances","tournament":"public","gametype":{{gameType}},"lang":1,"state":"game","next":4102444800}]}""");
        Wait(.2);
        Click("MAIN");
        Ui.Handle(new InputFrame());
        Assert.Equal(CoopUtil.GetTimeFromEpoch(4102444800), GetShown<TimeCoundown>("9/TimeCountdown").targetTime);
        Click("9");
        Assert.Equal("ACT", ChampionshipScene.instance!.actPage);
    }

    [Fact]
    public void The_tournament_list_keeps_its_scroll_position_when_matches_end()
    {
        OpenYard();
        ReceiveMessage(Crowd(running: 9));
        Wait(.2);
        var list = World.Find<VirtualList>("Scroll")!;
        Ui.Handle(new InputFrame());
        list.Position = 800;
        Ui.Handle(new InputFrame());
        var seen = Top();
        Assert.StartsWith("Player", seen);
        ReceiveMessage(Crowd(running: 6));
        Wait(2);
        Ui.Handle(new InputFrame());
        Assert.Equal(seen, Top());
        list.Position = 0;
        Ui.Handle(new InputFrame());
        ReceiveMessage(Crowd(running: 5)); // a list that isn't scrolled stays at the top when a match ends
        Wait(2);
        Ui.Handle(new InputFrame());
        Assert.Equal(0, list.Position);

        string Top() => ChampionshipScene.instance!.list[list.FirstRow]["name"].Text;
    }

    /// <summary>Over a slow connection, two messages about a tournament's match may arrive in the same frame, before the screen shows the tournament.</summary>
    [Fact]
    public void A_match_can_change_before_the_tournament_screen_has_shown_it()
    {
        OpenYard();
        Ui.Handle(new InputFrame());
        ReceiveMessage(Crowd(running: 2));
        ReceiveMessage(Crowd(running: 2).Replace("[3,3,3]", "[3,2,3]"));
        Wait(.2);
        Assert.Equal((2, "ACT"), (ChampionshipScene.instance!.runningCnt, ChampionshipScene.instance.actPage));
    }

    static string Crowd(int running)
    {
        var users = string.Join(',', Enumerable.Range(1, 48).Select(id => $$"""{"id":{{id}},"name":"Player {{id}}","points":0,"joined":true,"lang":1}"""));
        var games = string.Join(',', Enumerable.Range(1, running).Select(match => $$"""{"match":{{match}},"round":1,"points":[100,200,300],"towers":[3,3,3],"state":"CONQUEST"}"""));
        return $$"""{"type":"tournament","id":9,"name":"Lances","tournament":"public","gametype":34,"state":"game","steps":1,"rounds":3,"users":[{{users}}],"games":[{{games}}]}""";
    }

    [Theory]
    [InlineData("1", "AlertDraw_msg_join_champ")]
    [InlineData("3", "AlertDraw_msg_join_automass")]
    public void The_question_whether_to_join_closes_when_the_registration_ends(string row, string question)
    {
        OpenYard("""{"gold":900}""");
        Click(row);
        Click("JOIN_BTN");
        Assert.True(IsTextShown(question));
        ReceiveMessage(Rope);
        Wait(.2);
        Assert.True(IsShown("AlertDialog"));
        ReceiveMessage("""{"type":"tournaments","tournaments":[]}""");
        Wait(.2);
        Assert.False(IsShown("AlertDialog"));
        Assert.Equal("MAIN", ChampionshipScene.instance!.actPage);
    }

    [Theory]
    [InlineData("open", 5, "champ_leave_before")]
    [InlineData("open", 7, "champ_leave_own")]
    [InlineData("game", 7, "AlertDraw_msg_leave_champ")]
    [InlineData("end", 5, "champ_leave_after")]
    public void Leaving_a_tournament_asks_for_confirmation_first(string state, int owner, string question)
    {
        OpenYard("""{"userid":7}""");
        ReceiveMessage(Tournament($$""" ,"tournament":"code","owner":{{owner}},"state":"{{state}}" """));
        Wait(.2);
        Click("ACT_CODE_PAGE/LIST_HEADER/LEAVE_BTN");
        Assert.True(IsTextShown(question));
        ReceiveMessage(Tournament($$""" ,"tournament":"code","owner":{{owner}},"state":"{{state}}" """));
        Wait(.2);
        Assert.True(IsShown("AlertDialog"));
        ReceiveMessage(Tournament($$""" ,"tournament":"code","owner":{{owner}},"state":"start" """)); // the question may no longer be true
        Wait(.2);
        Assert.False(IsShown("AlertDialog"));
    }

    [Theory]
    [InlineData("", "champ_closed")]
    [InlineData("away", "champ_missed_round")]
    [InlineData("called_off", "champ_called_off")]
    public void A_closed_tournament_shows_the_reason(string reason, string news)
    {
        OpenYard();
        Main.clientState = "CLIENT_READY";
        ReceiveMessage(Tournament(""" ,"tournament":"code","state":"end" """));
        Wait(.2);
        Click("ACT_CODE_PAGE/LIST_HEADER/LEAVE_BTN");
        ReceiveMessage(Tournament($$""" ,"state":"close","reason":"{{reason}}" """));
        WaitUntil(() => IsTextShown(news), news);
    }

    /// <summary>
    /// A tournament closes some minutes after its last round. Until then the player can already be in a friend's room, or found a clan.
    /// </summary>
    [Theory]
    [InlineData("MarketScene", "HomeScene")]
    [InlineData("FriendlyGameCreateScene", "FriendlyGameCreateScene")]
    [InlineData("ClanV2CreateClan", "ClanV2CreateClan")]
    public void The_message_about_a_closed_tournament_interrupts_neither_a_room_nor_writing(string screen, string next)
    {
        LogInAs();
        ReceiveMessage(Tournament(""" ,"state":"end" """));
        OpenScene(screen);
        if (World.Find<TextField>("rdesc") is { } field) field.Value = "We ride at dawn.";
        ReceiveMessage(Tournament(""" ,"state":"close" """));
        AnswerMessageBox("champ_closed");
        Wait(1);
        Assert.Equal(next, Screen);
    }

    [Fact]
    public void Notices_about_new_participants_keep_their_position_in_the_chat()
    {
        const string Talk = """ ,"tournament":"code","messages":[{"msgid":4,"message":"Hello","name":"Wilma","userid":5}""";
        OpenYard();
        ReceiveMessage(Tournament(Talk + "]"));
        Wait(.2);
        var guests = Tournament(Talk + "]").Replace("\"users\":[", "\"users\":[{\"id\":8,\"name\":\"Gregor\",\"points\":0,\"joined\":true,\"lang\":1},");
        ReceiveMessage(guests);
        ReceiveMessage(guests); // in the same frame
        Wait(.2);
        ReceiveMessage(guests.Replace("\"userid\":5}]", "\"userid\":5},{\"msgid\":6,\"message\":\"Welcome\",\"name\":\"Wilma\",\"userid\":5}]"));
        Wait(.2);
        Assert.Equal(["Hello", Lang.Get("champ_chat_enter").Replace("$USER", "Gregor"), "Welcome"], ChatLines()[^3..]);
    }

    [Fact]
    public void The_chat_of_the_next_tournament_begins_without_notices_about_participants_of_the_last_one()
    {
        OpenYard();
        ReceiveMessage(Tournament(""" ,"tournament":"code","code":"AB12" """));
        Wait(.2);
        ReceiveMessage(Tournament(""" ,"tournament":"code","code":"AB12" """).Replace("\"id\":5", "\"id\":8"));
        Wait(.2);
        var notice = Lang.Get("champ_chat_enter").Replace("$USER", "Wilma");
        Assert.Single(ChatLines(), notice);
        var next = Tournament(""" ,"tournament":"code","code":"CD34" """).Replace("\"id\":9", "\"id\":10");
        ReceiveMessage(next);
        Wait(.2);
        Assert.DoesNotContain(notice, ChatLines());
        ReceiveMessage(next.Replace("\"id\":5", "\"id\":8"));
        Wait(.2);
        Assert.Single(ChatLines(), notice);
    }

    /// <summary>The chat also has other rooms and conversations, which stay open while the list of players is shown in its place.</summary>
    [Theory]
    [InlineData(ChatHub.ROOM.LOBBY)]
    [InlineData(ChatHub.ROOM.FRIEND)]
    [InlineData(0)]
    public void The_chat_button_always_opens_the_chat_of_the_tournament(int openRoom)
    {
        const string Talk = """ ,"tournament":"code","messages":[{"msgid":4,"message":"Hello","name":"Wilma","userid":5}]""";
        OpenYard();
        ReceiveMessage("""{"type":"friend_list","friends":[{"id":8,"name":"Otto","unread":false}]}""");
        ReceiveMessage(Tournament(Talk));
        Wait(.2);
        Click("CHAT_BTN");
        Click("BACK_BTN");
        if (openRoom == ChatHub.ROOM.FRIEND) ChatHub.instance!.OnFriendClick(8, 0);
        else if (openRoom != 0) ChatHub.instance!.OnRoomClick(openRoom);
        Click("LIST_BTN");
        ReceiveMessage("""{"type":"friend_list","friends":[{"id":8,"name":"Otto","unread":true}]}""");
        Wait(.2);
        TakeSentCommands();
        Click("CHAT_BTN");
        ReceiveMessage(Tournament(Talk.Replace("]", ",{\"msgid\":5,\"message\":\"Is anybody here?\",\"name\":\"Wilma\",\"userid\":5}]")));
        Wait(.5);
        Ui.Handle(new InputFrame());
        Assert.Contains("Is anybody here?", Texts);
        Type("inputBox", "I am");
        Press(Key.Enter);
        Assert.Equal("tournament_message I am", TakeSentCommands()[^1]);
        Assert.True(FriendManager.HasUnreadMsgFrom(8));
    }

    static string[] ChatLines() => [.. ChatHub.instance!.CheckRoomExsist(ChatHub.ROOM.TOURNAMENT, 0)!.messages.Select(message => message.text)];

    [Fact]
    public void A_code_entered_on_the_home_screen_joins_its_tournament()
    {
        LogInAs("""{"abtest":["onboarding1"]}""");
        TakeSentCommands();
        Type("onboarding_fox_code", "ab12");
        Press(Key.Enter);
        Assert.Equal(["tournament_join AB12"], TakeSentCommands());
        ReceiveMessage(Tournament(""" ,"code":"AB12" """));
        WaitUntil("ChampionshipScene");
    }

    /// <summary>The next round of his tournament would interrupt the match.</summary>
    [Theory]
    [InlineData("HomeScene")]
    [InlineData("StartSelectGameScene")]
    public void A_player_in_a_tournament_cant_start_another_match(string screen)
    {
        LogInAs("""{"abtest":["onboarding1"]}""");
        ReceiveMessage(Tournament(""" ,"state":"start" """));
        OpenScene(screen);
        World.Find<Element>("gameModesHelp")?.SetActive(true);
        Click("start");
        AnswerMessageBox("champ_blocker");
        Assert.DoesNotContain(TakeSentCommands(), command => command.StartsWith("startgame"));
    }
}
