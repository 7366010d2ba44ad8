namespace Vexillora.Areas.Tests.Social;

/// <summary>Tests profiles. The menu for another player depends on his relation to the player, and gold is only spent after a confirmation.</summary>
public sealed class ProfileTests : ClientTest
{
    void Look(string profile, string me = "{}", string friends = """{"type":"friend_list"}""", string opened = "")
    {
        LogInAs(me);
        ReceiveMessage(friends);
        (ProfileV2_external.externalUserId, ProfileV2_external.externalUserType) = (8, opened);
        Main.ChangeScene("ProfileV2_external");
        Wait(.5);
        TakeSentCommands();
        ReceiveMessage($$"""{"type":"profiles","profiles":[{"userid":8,"name":"Otto","soldier":5,{{profile}}"sex":1}]}""");
        Wait(.2);
    }

    string Menu => string.Join(' ', World.Find("PAGE/menu")!.Children.Where(entry => entry.ActiveSelf).Select(entry => entry.Name).Order());

    [Theory]
    [InlineData("", "{}", "", "ADD_FOE ADD_FRIEND REPORT")]
    [InlineData("\"friend_invite_disabled\":true,", "{}", "", "ADD_FOE REPORT")]
    [InlineData("", "{}", "\"friends\":[{\"id\":8}]", "DELETE_FRIEND REPORT")]
    [InlineData("", "{}", "\"foes\":[{\"id\":8}]", "REMOVE_FOE REPORT")]
    [InlineData("", "{}", "\"invites\":[{\"id\":8,\"code\":\"5\"}]", "ACCEPT_FRIEND REFUSE_FRIEND REPORT")]
    [InlineData("\"clanid\":5,\"clanrank\":0,", """{"clanid":5,"clanrank":1}""", "", "ADD_FOE ADD_FRIEND DEGRADE REPORT")]
    [InlineData("\"clanid\":5,\"clanrank\":1,", """{"clanid":5,"clanrank":2}""", "", "ADD_FOE ADD_FRIEND REPORT")]
    [InlineData("\"clanid\":5,\"clanrank\":1,", """{"clanid":5,"clanrank":3}""", "", "ADD_FOE ADD_FRIEND DEGRADE PROMOTE REPORT")]
    [InlineData("\"clanid\":5,\"clanrank\":1,", """{"clanid":5,"clanrank":1}""", "", "ADD_FOE ADD_FRIEND REPORT")]
    [InlineData("\"clanid\":0,", """{"clanid":5,"clanrank":1}""", "", "ADD_FOE ADD_FRIEND CLAN_INVITE_SEND REPORT")]
    [InlineData("\"clanid\":0,\"claninvite\":5,", """{"clanid":5,"clanrank":1}""", "", "ADD_FOE ADD_FRIEND CLAN_INVITE_REVOKE REPORT")]
    [InlineData("\"clanid\":0,\"clanrequest\":5,", """{"clanid":5,"clanrank":1}""", "", "ADD_FOE ADD_FRIEND CLAN_REQUEST_ACCEPT CLAN_REQUEST_REJECT REPORT")]
    [InlineData("\"clanid\":0,", "{}", "", "ADD_FOE ADD_FRIEND REPORT")]
    public void The_menu_of_a_profile_depends_on_the_relation_to_the_player(string profile, string me, string friends, string menu)
    {
        Look(profile, me, $$"""{"type":"friend_list"{{(friends == "" ? "" : ",")}}{{friends}}}""");
        Assert.Equal(menu, Menu);
    }

    [Fact]
    public void The_menu_follows_an_accepted_friendship_and_ignores_other_players_data()
    {
        Look("", friends: """{"type":"friend_list","invites":[{"id":8,"code":"5"}]}""");
        Click("ACCEPT_FRIEND");
        Assert.Equal(["friend_accept 5"], TakeSentCommands());
        ReceiveMessage("""{"type":"friend_list","friends":[{"id":8}]}""");
        Wait(.1);
        Assert.Equal("DELETE_FRIEND REPORT", Menu);
        ReceiveMessage("""{"type":"profiles","profiles":[{"userid":9,"name":"Somebody else"}]}""");
        Wait(.1);
        Assert.Equal("Otto", ReadText("nameText"));
    }

    [Fact]
    public void A_friend_request_can_be_withdrawn()
    {
        Look("", friends: """{"type":"friend_list","pending":[{"id":8,"name":"Otto","code":"5"}]}""");
        Assert.True(IsTextShown("friend_request_revoke"));
        Click("DELETE_FRIEND");
        Assert.Equal(["friend_reject 5"], TakeSentCommands());
    }

    [Theory]
    [InlineData("", "ADD_FRIEND", "friend_invite 8")]
    [InlineData("\"clanid\":5,\"clanrank\":0,", "DEGRADE", "clan_kick 8")]
    public void A_message_box_over_a_profile_can_be_answered(string profile, string entry, string sent)
    {
        OpenScene("CommunityScene");
        Look(profile, """{"clanid":5,"clanrank":1}""");
        Click(entry);
        Click("OK_BTN");
        Assert.Equal([sent], TakeSentCommands());
    }

    [Fact]
    public void Handing_over_the_leadership_always_asks_for_confirmation()
    {
        Look("\"clanid\":5,\"clanrank\":0,", """{"clanid":5,"clanrank":3}""");
        Click("PROMOTE");
        ReceiveMessage("""{"type":"command","command":"clan_promote","error":""}""");
        Wait(.1);
        Click("PROMOTE"); // the profile below was requested before this click
        ReceiveMessage("""{"type":"profiles","profiles":[{"userid":8,"name":"Otto","soldier":5,"clanid":5,"clanrank":1,"sex":1}]}""");
        Wait(.1);
        TakeSentCommands();
        Click("PROMOTE");
        Assert.True(IsTextShown("clan_promote_general_alert"));
        Assert.Empty(TakeSentCommands());
    }

    [Fact]
    public void Clicking_Demote_twice_lowers_the_rank_once()
    {
        Look("\"clanid\":5,\"clanrank\":1,", """{"clanid":5,"clanrank":3}""");
        var demote = World.Find("PAGE/menu/DEGRADE")!.Get<Button>()!;
        Click("DEGRADE");
        ReceiveMessage("""{"type":"friend_list"}""");
        Wait(.1);
        Assert.False(demote.Enabled);
        Assert.Equal(["clan_demote 8"], TakeSentCommands());
        ReceiveMessage("""{"type":"command","command":"clan_demote","error":""}""");
        ReceiveMessage("""{"type":"profiles","profiles":[{"userid":8,"name":"Otto","soldier":5,"clanid":5,"clanrank":0,"sex":1}]}""");
        Wait(.1);
        Assert.True(demote.Enabled);
        Assert.True(IsTextShown("clan_kick"));
    }

    [Fact]
    public void A_report_needs_a_reason()
    {
        Look("");
        Click("REPORT");
        Click("ReportOk");
        Assert.Empty(TakeSentCommands());
        Click("toggle2");
        Click("ReportOk");
        Assert.Equal(["report_user 8 false true false false "], TakeSentCommands());
        Assert.False(IsShown("ReportOk"));
    }

    void Open(int page, string me = "{}")
    {
        ConnectionManager.loginAuth = "EMAIL";
        LogInAs(me);
        ProfileV2_my.startPage = page;
        OpenScene("ProfileV2_my");
        TakeSentCommands();
    }

    [Theory]
    [InlineData(1, "Ritter"), InlineData(2, "Ritterin")]
    public void The_title_of_the_level_depends_on_the_players_sex(int sex, string rank)
    {
        Open(0, $$"""{"langid":{{Array.IndexOf(Lang.langIds, "de")}},"soldier":10,"sex":{{sex}}}""");
        Assert.Equal(rank, ReadText("levelTexts/Text"));
    }

    [Fact]
    public void The_confirmed_topic_is_excluded_even_if_new_data_arrive_meanwhile()
    {
        Open(3);
        Click("STAT4");
        Click("EXCLUSION_TIME/2");
        ReceiveMessage(MakePlayerData().ToString());
        Wait(.3);
        Log.Tracing = true; // TakeSentCommands reads the detailed log, which the client turns off when it receives a player's data
        Click("OK_BTN");
        Assert.Equal(["exchange theme_exclusion 4 7"], TakeSentCommands());
    }

    [Theory]
    [InlineData("""{"exclusion_expire":4102444800,"excluded_theme":2}""", "STAT5", "exchange theme_exclusion 5 1")]
    [InlineData("""{"vip_expire":4102444800}""", "STAT5", "exchange theme_exclusion 5 0")]
    [InlineData("""{"vip_expire":4102444800,"excluded_theme":5}""", "STAT5", "exchange theme_exclusion 0 0")]
    public void Players_who_have_paid_can_change_the_excluded_topic_without_a_question(string me, string topic, string sent)
    {
        Open(3, me);
        Click(topic);
        Assert.Equal([sent], TakeSentCommands());
    }

    [Theory]
    [InlineData(99_999, "AlertDraw_msg_NOT_ENOUGH_GOLD_FOR_EXCHANGE", "")]
    [InlineData(100_000, "profile_scene_my_player_vip_5", "exchange vip 1")]
    public void The_Dragon_Order_can_be_joined_for_gold(int gold, string question, string sent)
    {
        Open(1, $$"""{"gold":{{gold}}}""");
        Click("joinBtn");
        Click("vipOptions/5");
        AnswerMessageBox(question);
        Assert.Equal(sent, string.Join(' ', TakeSentCommands()));
    }

    [Theory]
    [InlineData(0, 2)]
    [InlineData(4102444800, 3)]
    public void Players_outside_the_Dragon_Order_see_fewer_past_matches(long vip, int rows)
    {
        Open(4, $$"""{"vip_expire":{{vip}}}""");
        const string game = """{"mapid":"HU","gametype":31,"p1":{"name":"Rowena"},"p2":{"name":"Otto"},"p3":{}}""";
        ReceiveMessage($$"""{"type":"mygames","games":[{{game}},{{game}},{{game}}]}""");
        Wait(.2);
        Assert.Equal(rows, GetShown<VirtualList>("gameLog").Count);
    }

    [Fact]
    public void A_guests_profile_leads_to_the_registration()
    {
        ConnectionManager.loginAuth = "GUID";
        LogInAs();
        ProfileV2_my.startPage = 0;
        OpenScene("ProfileV2_my");
        Click("TOPICS");
        WaitUntil("AccountManagement");
        ProfileV2_my.startPage = 1; // the page about the Dragon Order (paying players), which guests can't open
        Main.ChangeScene("ProfileV2_my");
        Wait(2);
        Assert.Equal("AccountManagement", Screen);
        Main.HistoryBack();
        Wait(2);
        Assert.Equal("ProfileV2_my", Screen); // "back" shows the profile, and doesn't lead to the registration again
    }
}
