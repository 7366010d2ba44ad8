namespace Vexillora.Areas.Tests.Social;

/// <summary>Tests the chat: no message may get lost or appear in the wrong room, and messages of blocked players (foes) are hidden.</summary>
public sealed class ChatHubTests : ClientTest
{
    const string Speaker = """{"clanid":5,"archive_limit":50,"scores":{"season_best":54000}}""";

    static ChatHub Hub => ChatHub.instance!;

    void Visit(string me = Speaker, string account = "EMAIL")
    {
        ConnectionManager.loginAuth = account;
        LogInAs(me);
        OpenScene("CommunityScene");
        TakeSentCommands();
    }

    void ReceiveChatMessage(int id, string text, int from = 8, int room = ChatHub.ROOM.LOBBY)
    {
        ReceiveMessage($$"""{"type":"chatmessage","roomtype":{{room}},"message":{"msgid":{{id}},"message":"{{text}}","username":"Otto","userid":{{from}},"msgtime":1} }""");
        Wait(.1);
    }

    [Fact]
    public void A_chat_room_keeps_its_last_messages_and_hides_those_of_blocked_players()
    {
        Visit();
        ReceiveMessage("""{"type":"friend_list","foes":[{"id":9}]}""");
        for (var id = 1; id <= 103; id++) ReceiveChatMessage(id, $"line {id}");
        ReceiveChatMessage(104, "from a foe", from: 9);
        Assert.Equal((101, "line 3", 103), (Hub.actRoom!.messages.Count, Hub.actRoom.messages[0].text, Hub.actRoom.lastSeen));
        Wait(.5);
        Ui.Handle(new InputFrame());
        Assert.Contains("line 103", Texts);
        Assert.DoesNotContain("line 1", Texts);

        Hub.OnRoomClick(ChatHub.ROOM.CLAN);
        Hub.OnRoomClick(ChatHub.ROOM.ARCHIVES);
        Hub.OnRoomClick(ChatHub.ROOM.LOBBY);
        Assert.Equal(["chat_enter 2 0", "chat_exit 2", "friend_get_archives 1000 0", "chat_enter 1 103"], TakeSentCommands());
        Assert.Equal(101, Hub.actRoom.messages.Count);
    }

    [Fact]
    public void Messages_of_a_player_are_hidden_while_he_is_blocked()
    {
        Visit();
        ReceiveChatMessage(1, "a friendly\\n\\n\\nword"); // line breaks are removed, so that one message can't fill the chat
        ReceiveChatMessage(2, "a rude word", from: 9);
        foreach (var (foes, sees) in new[] { ("""{"id":9}""", false), ("", true) })
        {
            ReceiveMessage($$"""{"type":"friend_list","foes":[{{foes}}]}""");
            Wait(.1);
            Ui.Handle(new InputFrame());
            Assert.Contains("a friendly word", Texts);
            Assert.Equal(sees, Texts.Contains("a rude word"));
        }
    }

    [Fact]
    public void The_clan_chat_closes_when_the_player_has_left_the_clan()
    {
        Visit();
        Hub.OnRoomClick(ChatHub.ROOM.CLAN);
        ReceiveChatMessage(1, "among ourselves", room: ChatHub.ROOM.CLAN);
        ReceiveMessage(MakePlayerData("""{"clanid":0}""").ToString());
        Wait(.2);
        Assert.Equal((ChatHub.ROOM.LOBBY, null), (Hub.actRoomId, Hub.CheckRoomExsist(ChatHub.ROOM.CLAN, 0)));
    }

    [Theory]
    [InlineData("EMAIL", Speaker, true, "")]
    [InlineData("GUID", Speaker, false, "warning_message_league_chat_sp")]
    [InlineData("EMAIL", """{"clanid":5,"scores":{"season_best":53999}}""", false, "warning_message_league_chat_sp")]
    [InlineData("EMAIL", """{"clanid":5,"flags64":64,"scores":{"season_best":54000}}""", false, "warning_message_league_chat_ban")]
    public void A_player_who_cant_write_in_the_public_chat_reads_why(string account, string me, bool mayWrite, string warning)
    {
        Visit(me, account);
        Assert.Equal((mayWrite, warning != ""), (IsShown("inputBox"), IsShown("warning")));
        if (warning != "") Assert.True(IsTextShown(warning));
        Hub.OnRoomClick(ChatHub.ROOM.CLAN);
        Wait(.1);
        Assert.Equal((true, false), (IsShown("inputBox"), IsShown("warning")));
    }

    [Fact]
    public void Enter_sends_only_the_current_text_and_a_refused_message_returns_to_the_field()
    {
        Visit();
        Type("inputBox", "  Hello <b>all</b>! ");
        Press(Key.Enter);
        Assert.Equal(["chat_message 1 Hello <b>all</b>!"], TakeSentCommands());
        Assert.DoesNotContain("Hello <b>all</b>!", Texts); // shown only when the server returns it

        ReceiveMessage("""{"type":"command","command":"chat_message","error":"invalid_message"}""");
        Wait(.5);
        Click("OK_BTN");
        Assert.Equal("Hello <b>all</b>!", GetShown<TextField>("inputBox").Value);

        Click("FRIENDS");
        Click("searchInput");
        Press(Key.Enter);
        Hub.OnRoomClick(ChatHub.ROOM.PREDEF);
        Wait(.1);
        Press(Key.Enter);
        Assert.DoesNotContain(TakeSentCommands(), sent => sent.StartsWith("chat_message"));
    }

    [Fact]
    public void Each_chat_room_keeps_its_unsent_text()
    {
        Visit();
        Type("inputBox", "Dear league");
        Hub.OnRoomClick(ChatHub.ROOM.CLAN);
        Assert.Equal("", GetShown<TextField>("inputBox").Value);
        OpenScene("HomeScene"); // as after a lost connection
        OpenScene("CommunityScene");
        Assert.Equal("Dear league", GetShown<TextField>("inputBox").Value);
    }

    /// <summary>Otherwise other people might read what was meant for the players of the last match or for the last clan.</summary>
    [Theory]
    [InlineData(ChatHub.ROOM.FRIENDLY_GAME)]
    [InlineData(ChatHub.ROOM.TOURNAMENT)]
    [InlineData(ChatHub.ROOM.CLAN)]
    public void An_unsent_text_doesnt_appear_in_the_chat_of_another_group(int room)
    {
        foreach (var (group, text) in new[] { (5, ""), (6, ""), (5, "Dear friends") })
        {
            Main.fgData = Main.tournamentData = new JsonValue { ["code"] = $"AB1{group}" };
            Visit($$"""{"clanid":{{group}} }""");
            Hub.OnRoomClick(room);
            Assert.Equal(text, GetShown<TextField>("inputBox").Value);
            if (group == 5) Type("inputBox", "Dear friends");
        }
    }

    [Fact]
    public void The_open_room_is_entered_again_after_a_reconnect()
    {
        Visit();
        ReceiveChatMessage(7, "Who goes there?");
        Type("inputBox", "A friend");
        Press(Key.Enter);
        TakeSentCommands();
        Main.BroadcastToAll("OnPlayerReady");
        Assert.Contains("chat_enter 1 7", TakeSentCommands());
        Assert.Equal("A friend", GetShown<TextField>("inputBox").Value);

        Hub.OnFriendClick(8, 0);
        Type("inputBox", "Dear Otto");
        Press(Key.Enter);
        Main.BroadcastToAll("OnPlayerReady");
        Assert.Equal("Dear Otto", GetShown<TextField>("inputBox").Value);
    }

    [Fact]
    public void The_chat_receives_messages_only_from_the_open_room()
    {
        Visit();
        Hub.HubClose();
        Hub.SwitchView("messages"); // this view is still selected after the chat in a room for friendly matches
        TakeSentCommands();
        Hub.HubOpen(ChatHub.ROOM.CLAN, "");
        Assert.Equal(("messages", ChatHub.ROOM.CLAN), (Hub.view, Hub.actRoomId));
        Assert.Equal(["chat_enter 2 0"], TakeSentCommands());
        Hub.Hide();
        Hub.HubOpen(ChatHub.ROOM.LOBBY, "");
        Assert.Equal(ChatHub.ROOM.CLAN, Hub.actRoomId);
        Assert.Empty(TakeSentCommands());

        // Changing rooms through the list also leaves the old room. Otherwise its messages would still be sent.
        Hub.SwitchView("rooms");
        Hub.OnRoomClick(ChatHub.ROOM.PREDEF);
        Assert.Equal(["chat_exit 2"], TakeSentCommands());
    }

    [Fact]
    public void Friends_with_unread_messages_are_listed_first()
    {
        Visit();
        ReceiveMessage("""
            {"type":"friend_list","friends":[{"id":11,"name":"Anna","last_message_time":50},{"id":12,"name":"Bence","last_message_time":9,"unread":true},{"id":13,"name":"Carl","online":true}],
             "invites":[{"id":14,"name":"Dora","code":"77"},{"id":13,"name":"Carl","code":"88"}],"pending":[{"id":15,"name":"Emil","code":"99"}]}
            """);
        Wait(.1);
        Assert.Equal(["friend_accept 88"], TakeSentCommands()); // Carl is a friend already, so his invitation is accepted automatically
        ReceiveMessage("""
            {"type":"friend_list","friends":[{"id":11,"name":"Anna","last_message_time":50},{"id":12,"name":"Bence","last_message_time":9,"unread":true},{"id":13,"name":"Carl","online":true}],
             "invites":[{"id":14,"name":"Dora","code":"77"}],"pending":[{"id":15,"name":"Emil","code":"99"}]}
            """);
        Wait(.1);
        Assert.Equal(["Bence", "Anna"], Hub.friendLines.Where(line => line["id"].Int > 0).Select(line => line["name"].Text));
        Click("FRIENDS");
        Type("searchInput", "AN");
        Wait(.1);
        Assert.Equal(["Anna"], Hub.friendLines.Select(line => line["name"].Text));

        Hub.OnFriendClick(12, 0);
        Assert.Equal(["chat_exit 1", "friend_get_messages 12 0 0", "friend_set_messages 12"], TakeSentCommands());
        Hub.OnFriendClick(12, 0);
        Assert.Empty(TakeSentCommands());
        Hub.OnFriendInvitedClick(0, "44");
        Wait(.1);
        Assert.False(IsShown("userBtn")); // nobody has used this invitation code yet, so there is no player to show
        Hub.OnFriendInvitedClick(15, "99");
        Wait(.1);
        Assert.True(IsShown("userBtn"));
        Assert.False(IsShown("inputBox")); // there is no friend yet to write to
        ReceiveMessage("""{"type":"friend_list","friends":[{"id":15,"name":"Emil"}]}""");
        Wait(.1);
        Assert.True(IsShown("inputBox"));
    }

    [Fact]
    public void A_friend_code_opens_the_chat_with_the_new_friend()
    {
        Visit();
        const string leftover = """{"id":11,"name":"Anna","code":"77"}""";
        ReceiveMessage($$"""{"type":"friend_list","friends":[{"id":11,"name":"Anna"}],"invites":[{{leftover}}]}""");
        Wait(.1);
        ReceiveMessage("""{"type":"command","command":"friend_accept","error":"friend_limit_reached"}""");
        AnswerMessageBox("friend_limit_reached");
        Click("INVITES");
        Type("InputField", "12345678");
        Press(Key.Enter);
        Assert.Equal(["friend_accept 77", "friend_accept 12345678"], TakeSentCommands());
        ReceiveMessage("""{"type":"command","command":"friend_accept","error":""}""");
        ReceiveMessage($$"""{"type":"friend_list","friends":[{"id":11,"name":"Anna"},{"id":12,"name":"Bence"}],"invites":[{{leftover}}]}""");
        Wait(.2);
        Assert.Equal(("FRIENDS", 12), (Hub.filterView, Hub.friendId));
        Assert.Equal("Bence", ReadText("roomTitle"));
    }

    [Fact]
    public void The_menu_of_a_chat_message_closes_after_a_click_elsewhere()
    {
        Visit();
        ReceiveChatMessage(40, string.Join(' ', Enumerable.Repeat("Who is Otto?", 6)));
        Wait(.5);
        foreach (var close in (Action[])[Open, () => Click("inputBox"), () => Press(Key.Escape)])
        {
            Open();
            Assert.Equal(["PROFILE_BTN", "REMOVE_BTN", "REPORT_BTN"], Offers);
            Wait(.1);
            close();
            Assert.Empty(Offers);
        }
        Open();
        Click("REPORT_BTN");
        AnswerMessageBox("chat_report_alert");
        Assert.Equal(["chat_report 40"], TakeSentCommands());
        Open();
        Assert.Equal(["PROFILE_BTN", "REMOVE_BTN"], Offers);

        void Open() => Click("Slip");
    }

    static IEnumerable<string> Offers => Hub.menu_bg.Elements.Where(button => button.Active).Select(button => button.Name);

    [Fact]
    public void Messages_that_were_missed_while_a_profile_was_open_are_loaded()
    {
        Visit();
        ReceiveChatMessage(40, "Who is Otto?");
        ProfileV2_external.externalUserId = 8;
        Main.ChangeScene("ProfileV2_external");
        Main.ChangeScene("ProfileV2_external"); // a second click must not open a second profile
        Wait(.5);
        Assert.Single(World.Scenes, scene => scene.Name == "ProfileV2_external");
        Assert.False(IsShown("blocks"));
        Click("backBtn");
        Wait(.2);
        Assert.True(IsShown("blocks"));
        Assert.Contains("chat_enter 1 40", TakeSentCommands());
    }

    [Fact]
    public void The_answer_to_a_message_isnt_missed_while_a_profile_is_open()
    {
        Visit();
        ReceiveMessage("""{"type":"friend_list","friends":[{"id":12,"name":"Bence"}]}""");
        Wait(.1);
        Hub.OnFriendClick(12, 0);
        Type("inputBox", "Who is Otto?");
        Press(Key.Enter);
        Click("userBtn");
        Wait(.5);
        ReceiveMessage("""{"type":"command","command":"friend_message","error":"invalid_message"}""");
        Wait(.1);
        Click("OK_BTN");
        TakeSentCommands();
        Click("backBtn");
        Wait(.2);
        Assert.Equal("Who is Otto?", GetShown<TextField>("inputBox").Value);
        Assert.Contains("friend_get_messages 12 0 0", TakeSentCommands()); // loads the message if the server has accepted it
    }

    /// <summary>The server sends a line both as new and as missed if it is written just when the player returns to the chat.</summary>
    [Fact]
    public void A_line_that_arrives_twice_is_shown_once_in_its_place()
    {
        Visit();
        ReceiveChatMessage(40, "first");
        ReceiveChatMessage(42, "third");
        ReceiveMessage("""{"type":"chatroom","roomtype":1,"messages":[{"msgid":41,"message":"second","userid":8},{"msgid":42,"message":"third","userid":8}]}""");
        Wait(.1);
        Assert.Equal(["first", "second", "third"], Hub.actRoom!.messages.Select(message => message.text));
    }

    [Fact]
    public void A_full_chat_room_isnt_redrawn_without_new_messages()
    {
        Visit();
        ReceiveMessage($$"""{"type":"friend_list","friends":[{{string.Join(',', Enumerable.Range(100, 200).Select(id => $$"""{"id":{{id}},"name":"Friend {{id}}","online":{{(id % 2 == 0 ? "true" : "false")}},"last_message_time":{{id}} }"""))}}]}""");
        for (var id = 1; id <= 100; id++) ReceiveChatMessage(id, string.Join(' ', Enumerable.Repeat("a long line", 40)));
        Wait(2);
        using var surface = SkiaSharp.SKSurface.Create(new SkiaSharp.SKImageInfo(1280, 720));
        Ui.Draw(surface.Canvas);
        Wait(1);
        Ui.Draw(surface.Canvas);
        var drawings = 0;
        for (var second = 0; second < 20; second++)
        {
            Wait(1);
            if (Ui.Draw(surface.Canvas)) drawings++;
        }
        Assert.Equal(0, drawings);
    }

    [Fact]
    public void A_favourite_phrase_loses_its_star_when_it_is_hidden()
    {
        Visit();
        Hub.OnRoomClick(ChatHub.ROOM.PREDEF);
        Wait(.1);
        Click("NOSTAR");
        Assert.Equal(2, Storage.Settings.Number("predefplayerpref_predef_msg_default1"));
        Click("HIDE");
        Assert.Equal(0, Storage.Settings.Number("predefplayerpref_predef_msg_default1"));
        Click("UNHIDE");
        Assert.Equal(1, Storage.Settings.Number("predefplayerpref_predef_msg_default1"));
    }
}
