namespace Vexillora.Areas.Tests;

/// <summary>Tests what players do in clans, with the real client and server.</summary>
public class ClanEndToEndTests
{
    /// <summary>Starts the game for a player of level 12 who has no rewards to collect.</summary>
    static GameSession StartAsKnight()
    {
        var session = new GameSession();
        session.RunTestOrder($$$"""{"do":"player","userid":$me,"set":{"Name":"Rowena","Trials":[],"Soldier":12,"Season":{"Best":88000},"Rewards":[],"Quests":{"HasFinishedSeries":true},"QuestsDone":[{{{string.Join(',', Enumerable.Range(1, 500))}}}]}}""");
        session.Wait(1);
        return session;
    }

    [Fact]
    public void A_new_clan_needs_a_free_name_and_accepts_join_requests()
    {
        using var session = StartAsKnight();
        session.RunTestOrder("""{"do":"clan","clan":1,"set":{"Name":"Night Herons"}}""");
        ConnectionManager.loginAuth = "EMAIL"; // guests would get to the account page
        session.Click("fm_clan");
        session.WaitUntil("ClanV2MyClan_ListOfClans");
        session.Click("MY_CLAN_CREATE");
        session.WaitUntil("ClanV2CreateClan");
        session.Type("rnameInput", "Night Herons");
        Go("rnameBtnOk", "rshieldBtnOk");
        session.Type("rdesc", "We play at night.");
        Go("rdescBtnOk", "CLAN_CREATE_BTN");
        session.AnswerMessageBox("name_already_exists_alert");

        // The other entries were kept.
        session.Wait(3);
        session.Click(mark => mark.Argument == "NAME", "the first step");
        session.Type("rnameInput", "Grey Herons");
        Go("rnameBtnOk", "rshieldBtnOk", "rdescBtnOk", "CLAN_CREATE_BTN");
        session.WaitUntil("ClanV2MyClan_InfoPage");
        session.WaitUntil(() => ClanV2Helper.myClanData["intro"] == "We play at night.", "the new clan");

        session.RunTestOrder("""{"do":"company"}""");
        session.WaitUntil(() => ClanV2Helper.myClanData["requests"].Count == 1, "somebody who asks");
        session.Click("CLAN_RESULT");
        session.WaitUntil("ClanV2MyClan_ResultPage");
        session.Click("FILTER_JOIN");
        var applicant = ClanV2Helper.myClanData["requests"][0].Int;
        session.Click(row => row.Style == "roll.asking", "the request");
        session.Click("CLAN_REQUEST_ACCEPT");
        session.WaitUntil("ClanV2MyClan_InfoPage");
        session.WaitUntil(() => ClanV2Helper.myClanData["members"].Any(member => member["userid"].Int == applicant), "the new member");

        void Go(params string[] buttons)
        {
            foreach (var button in buttons)
            {
                session.Wait(.2);
                session.Click(button);
            }
        }
    }

    /// <summary>
    /// Creates another player with a test client, who leads a new clan with this name. "more" is JSON that is added to the test order "clan", such as
    /// <c>,"set":{"JoinMode":0}</c>.
    /// </summary>
    static async Task<(TestClient Leader, int Clan)> MakeLeader(GameSession session, string clan, string more = "")
    {
        var leader = await TestClient.Guest(session.Server);
        session.RunTestOrder($$"""{"do":"player","userid":{{leader.UserId}},"set":{"Name":"{{clan.Split(' ')[0]}}","Soldier":12,"Trials":[],"Rewards":[]} }""");
        return (leader, (int)session.RunTestOrder($$"""{"do":"clan","userid":{{leader.UserId}},"name":"{{clan}}"{{more}} }""")["clan"]!);
    }

    [Fact]
    public async Task An_invited_player_joins_the_clan_is_promoted_demoted_and_removed()
    {
        using var session = StartAsKnight();
        ConnectionManager.loginAuth = "EMAIL";
        var (leader, _) = await MakeLeader(session, "Night Herons", ""","set":{"JoinMode":0}""");
        await using var online = leader;
        await Invite();
        session.Click("INVITE_REJECT");
        session.AnswerMessageBox("clan_invite_reject_alert");
        session.WaitUntil("ClanV2MyClan_ListOfClans");
        session.Click("backBtn");
        session.WaitUntil("HomeScene");
        await Invite();
        session.Click("CLAN_JOIN");
        session.AnswerMessageBox("clan_invite_accept_alert");
        session.WaitUntil("ClanV2MyClan_InfoPage");
        Assert.Equal("Night Herons", ClanV2Helper.myClanData["name"].Text);

        Assert.Equal("", await leader.GetError("clan_promote", ("userid", GameSession.Me)));
        Assert.Equal("", await leader.GetError("clan_promote", ("userid", GameSession.Me)));
        session.WaitUntil(() => session.IsShown("SettingsBtn"), "the leaders' chest");
        Assert.Equal("", await leader.GetError("clan_demote", ("userid", GameSession.Me)));
        Assert.Equal("", await leader.GetError("clan_demote", ("userid", GameSession.Me)));
        session.WaitUntil(() => !session.IsShown("SettingsBtn"), "the end of his rank");
        Assert.Equal("", await leader.GetError("clan_kick", ("userid", GameSession.Me)));
        session.WaitUntil("ClanV2MyClan_ListOfClans");
        Assert.False(ClanV2Helper.myClanData.Exists);

        async Task Invite()
        {
            Assert.Equal("", await leader.GetError("clan_invite_send", ("userid", GameSession.Me)));
            session.WaitUntil(() => Main.myData["claninvite"].Int > 0, "the invitation");
            session.Click("fm_clan");
            session.WaitUntil("ClanV2ExternalClanPage");
            session.WaitUntil(() => session.IsTextShown("clan_invite_accept"), "the open letter");
        }
    }

    [Fact]
    public async Task Players_can_be_invited_to_the_clan_from_the_chat_of_a_match()
    {
        using var session = StartAsKnight();
        session.RunTestOrder("""{"do":"clan","userid":$me,"name":"Grey Herons"}""");
        await using var stranger = await TestClient.Guest(session.Server);
        session.RunTestOrder($$"""{"do":"player","userid":{{stranger.UserId}},"set":{"Name":"Bertrand"} }""");
        var code = session.RunTestOrder("""{"do":"match","userid":186,"gametype":45}""")["code"]!.ToString();
        ConnectionManager.SendJoinCodeMassGame(code);
        session.WaitUntil(() => session.IsShown("team1"), "the teams");
        var before = GameEngineV2Main.gameData!.p1.users;
        ProfileV2_external.Open(stranger.UserId);
        session.Click("CLAN_INVITE_SEND");
        session.WaitUntil(() => session.IsShown("CLAN_INVITE_REVOKE"), "the invitation");
        Assert.Equal("", await stranger.GetError("massgame_join", ("code", code)));
        await stranger.Send("action", ("action", "massgame_join"), ("value", 1));
        session.WaitUntil(() => GameEngineV2Main.gameData!.p1.users > before, "his team");
        session.Click("backBtn");
        session.Wait(1);
        Assert.Equal(Main.MatchScene, session.Screen);
        Assert.Equal(GameEngineV2Main.gameData!.p1.users.ToString(), session.GetShown<Text>("team1/Users").Value);
    }

    [Fact]
    public async Task A_member_who_has_just_left_cant_be_promoted_or_demoted()
    {
        using var session = StartAsKnight();
        var clan = (int)session.RunTestOrder("""{"do":"clan","userid":$me,"name":"Grey Herons"}""")["clan"]!;
        await using var member = await TestClient.Guest(session.Server);
        session.RunTestOrder($$"""{"do":"player","userid":{{member.UserId}},"set":{"Name":"Bertrand"} }""");
        session.WaitUntil(() => ClanV2Helper.myClanData.Exists, "the own clan");
        Main.ChangeScene("ClanV2MyClan_ResultPage");
        session.WaitUntil("ClanV2MyClan_ResultPage");
        foreach (var (rank, button, question) in ((int, string, string)[])[(0, "PROMOTE", ""), (2, "PROMOTE", "clan_promote_general_alert"), (1, "DEGRADE", ""), (0, "DEGRADE", "clan_kick_alert")])
        {
            session.RunTestOrder($$"""{"do":"clan","clan":{{clan}},"userid":{{member.UserId}},"rank":{{rank}} }""");
            session.WaitUntil(() => session.Texts.Contains("Bertrand"), "his line on the roll");
            ProfileV2_external.Open(member.UserId);
            session.WaitUntil(() => session.IsShown(button), "what a leader can do");
            Assert.Equal("", await member.GetError("clan_leave"));
            session.Click(button);
            if (question != "") session.AnswerMessageBox(question);
            session.WaitUntil(() => session.IsTextShown("clan_invalid_userid_alert"), "what has happened");
            session.AnswerMessageBox("clan_invalid_userid_alert");
            session.WaitUntil(() => !session.IsShown("PROMOTE") && !session.IsShown("DEGRADE"), "his profile as it is now");
            session.Click("backBtn");
            session.WaitUntil("ClanV2MyClan_ResultPage");
            session.Wait(.2);
            Assert.DoesNotContain("Bertrand", session.Texts);
        }
    }

    [Fact]
    public async Task Who_looks_at_a_clan_learns_that_its_rules_have_changed_or_that_it_has_ended()
    {
        using var session = StartAsKnight();
        ConnectionManager.loginAuth = "EMAIL";
        var (leader, clan) = await MakeLeader(session, "Night Herons", ""","set":{"JoinMode":1,"JoinLevel":1}""");
        await using var online = leader;
        ClanV2Helper.externalClanId = clan;
        Main.ChangeScene("ClanV2ExternalClanPage");
        session.WaitUntil(() => session.IsShown("CLAN_JOIN"), "the gate");
        session.Click("CLAN_JOIN");
        session.AnswerMessageBox("clan_request_alert");
        session.WaitUntil(() => session.IsTextShown("registration_revoke_from_clan"), "the request");

        // The leader opens the clan to everybody, which deletes the request.
        Assert.Equal("", await leader.GetError("clan_modify", ("intro", ""), ("join_mode", 2), ("join_level", 1), ("shield", 0)));
        session.WaitUntil(() => OtherClanPage.Clan["join_mode"].Int == 2, "the open gate");

        Assert.Equal("", await leader.GetError("clan_modify", ("intro", ""), ("join_mode", 0), ("join_level", 0), ("shield", 0)));
        session.Click("CLAN_JOIN");
        session.AnswerMessageBox("clan_join_alert");
        session.AnswerMessageBox("missing_invite_alert", "NO_BTN");
        session.WaitUntil(() => !session.GetShown<Button>("CLAN_JOIN").Enabled, "the closed gate");

        Assert.Equal("", await leader.GetError("clan_modify", ("intro", ""), ("join_mode", 2), ("join_level", 1), ("shield", 0)));
        Main.ChangeScene("ClanV2ExternalClanResultPage");
        session.WaitUntil(() => session.IsShown("CLAN_JOIN") && session.GetShown<Button>("CLAN_JOIN").Enabled, "the open gate");
        Assert.Equal("", await leader.GetError("clan_destroy", ("clanid", clan)));
        session.Click("CLAN_JOIN");
        session.AnswerMessageBox("clan_join_alert");
        session.AnswerMessageBox("unknown_clanid_alert");
        session.WaitUntil("HomeScene"); // not the clan's other page, from which he came
    }

    [Fact]
    public async Task An_officer_learns_that_another_one_has_already_answered_a_request()
    {
        using var session = StartAsKnight();
        var (leader, clan) = await MakeLeader(session, "Night Herons", ""","set":{"JoinMode":1,"JoinLevel":1}""");
        await using var online = leader;
        session.RunTestOrder($$"""{"do":"clan","clan":{{clan}},"userid":$me,"rank":1}""");
        await using var applicant = await TestClient.Guest(session.Server);
        session.RunTestOrder($$"""{"do":"player","userid":{{applicant.UserId}},"set":{"Name":"Bertrand"} }""");
        foreach (var (answer, next) in ((string, string)[])[("clan_request_reject", "CLAN_INVITE_SEND"), ("clan_request_accept", "DEGRADE")])
        {
            Assert.Equal("", await applicant.GetError("clan_request_send", ("clanid", clan)));
            ProfileV2_external.Open(applicant.UserId, "request");
            session.WaitUntil(() => session.IsShown("CLAN_REQUEST_ACCEPT"), "the request");
            Assert.Equal("", await leader.GetError(answer, ("userid", applicant.UserId)));
            session.Click("CLAN_REQUEST_ACCEPT");
            session.AnswerMessageBox("clan_no_such_user_or_req_alert");
            session.WaitUntil(() => session.IsShown(next) && !session.IsShown("CLAN_REQUEST_ACCEPT"), "what he can do now");
            session.Click("backBtn");
            session.Wait(1);
        }
    }

    /// <summary>
    /// The first offer to merge two clans is declined, the second is withdrawn, and the third is accepted. Then the player accepts an
    /// offer from a third clan.
    /// </summary>
    [Fact]
    public async Task Clans_can_be_merged_by_their_leaders()
    {
        using var session = StartAsKnight();
        ConnectionManager.loginAuth = "EMAIL";
        session.RunTestOrder("""{"do":"clan","userid":$me,"name":"Grey Herons"}""");
        var (other, asked) = await MakeLeader(session, "Night Herons");
        await using var online = other;
        session.WaitUntil(() => ClanV2Helper.myClanData.Exists, "the own clan");
        ClanV2Helper.externalClanId = asked;
        Main.ChangeScene("ClanV2ExternalClanResultPage");
        Offer();
        Assert.Equal("", await other.GetError("clan_merge_reject", ("clanid", Main.myData["clanid"].Int)));
        Offer();
        session.Click("CLAN_JOIN");
        session.AnswerMessageBox("clan_merge_alert_revoke");
        session.WaitUntil(() => ClanV2Helper.myClanData["merge_send"].Int == 0, "no offer");
        Offer();
        Assert.Equal("", await other.GetError("clan_merge_accept", ("clanid", Main.myData["clanid"].Int)));
        session.WaitUntil("ClanV2MyClan_InfoPage");
        Assert.Equal(2, ClanV2Helper.myClanData["members"].Count);
        Assert.Equal((3, 2), (ClanV2Helper.GetMyClanMemberRank(GameSession.Me), ClanV2Helper.GetMyClanMemberRank(other.UserId)));

        var (third, _) = await MakeLeader(session, "Red Kites");
        await using var alsoOnline = third;
        Assert.Equal("", await third.GetError("clan_merge_request", ("clanid", Main.myData["clanid"].Int)));
        session.WaitUntil(() => session.IsShown("offerNotif"), "the mark on the leaders' chest");
        session.Click("SettingsBtn");
        session.Click("Recv_AlertBtn");
        Agree("clan_merge_receive_message", "clan_merge_accept_msg");
        session.WaitUntil(() => ClanV2Helper.myClanData["name"] == "Red Kites" && ClanV2Helper.myClanData["members"].Count == 3, "the new clan");
        session.WaitUntil("HomeScene");
        Assert.Equal(2, Main.myData["clanrank"].Int);

        void Offer()
        {
            session.WaitUntil(() => session.IsTextShown("clan_merge_button"), "the gate");
            session.Click("CLAN_JOIN");
            Agree("clan_merge_initiate_message", "clan_merge_request_alert", "clan_merge_request_success_alert");
            session.WaitUntil(() => ClanV2Helper.myClanData["merge_send"].Int == asked && session.IsTextShown("clan_merge_button_revoke"), "the offer");
        }

        void Agree(params string[] questions)
        {
            foreach (var question in questions)
            {
                session.WaitUntil(() => session.IsTextShown(question), question);
                session.Click("OkButton");
            }
        }
    }

    [Fact]
    public void A_booster_bought_from_the_clan_is_free_in_the_next_match()
    {
        using var session = StartAsKnight();
        session.RunTestOrder("""{"do":"clan","userid":$me,"name":"Grey Herons","set":{"Treasury":50000}}""");
        session.WaitUntil(() => ClanV2Helper.myClanData.Exists, "the own clan");
        Main.ChangeScene("ClanV2Inventory");
        session.WaitUntil("ClanV2Inventory");
        session.Wait(1);
        session.Click(button => button.Name == "OK_BTN" && button.Parent!.Need<Icon>("Picture").IconName == "fh_half", "the card that halves");
        session.AnswerMessageBox("clan_exchange_a_m");
        session.WaitUntil(() => Main.myData["boosters"]["fh_half"].Long > 0 && ClanV2Helper.myClanData["treasury"].Int == 30_000, "the purchase");

        var cards = Main.myData["boosters"]["half"].Int;
        session.RunTestOrder("""{"do":"match","userid":$me,"gametype":41}""");
        session.WaitUntil(() => GameEngineV2Main.gameData is not null, "the match");
        session.Play(() => GameSession.Game.phase == "MCQANSWER" && GameEngineV2Main.myPlayer!.action);
        session.Click("halfBooster");
        session.WaitUntil(() => !session.IsShown("halfBooster"), "its effect");
        Assert.Equal(cards, Main.myData["boosters"]["half"].Int);
    }

    [Fact]
    public void A_join_request_is_accepted_and_the_clan_is_shown_after_a_reconnect()
    {
        using var session = StartAsKnight();
        var clan = Enumerable.Range(1, 102).First(id => Load(id) is var one && one["langid"] == Main.myData["langid"] && one["join_mode"].Int == 1);
        Main.ChangeScene("ClanV2ExternalClanPage");
        session.WaitUntil("ClanV2ExternalClanPage");
        session.Wait(1);
        session.Click("CLAN_JOIN");
        session.AnswerMessageBox("clan_request_alert");
        session.WaitUntil(() => Main.myData["clanrequest"].Int == clan, "the request");
        session.LoseConnection();
        session.RunTestOrder("""{"do":"company"}""");
        session.WaitUntil(() => Main.myData["clanid"].Int == clan, "the yes");
        session.WaitUntil(() => session.Screen is "ClanV2MyClan_InfoPage" or "HomeScene", "a place to be");
        Main.ChangeScene("ClanV2Inventory");
        session.WaitUntil("ClanV2Inventory");
        session.WaitUntil(() => ClanV2Helper.myClanData["id"].Int == clan, "the clan's record");

        JsonValue Load(int id)
        {
            ClanV2Helper.externalClanId = id;
            ClanV2Helper.LoadClanData(id, false);
            session.WaitUntil(() => OtherClanPage.Clan.Exists, "a clan");
            return OtherClanPage.Clan;
        }
    }
}
