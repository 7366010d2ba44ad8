using Vexillora.Client.Clans;

namespace Vexillora.Areas.Tests;

/// <summary>Tests what players do in clans, with the real client and server.</summary>
public class ClanEveningTests
{
    /// <summary>Starts the game for a player of level 12 who has no rewards to collect.</summary>
    static Evening Knight()
    {
        var evening = new Evening();
        evening.Order($$$"""{"do":"player","userid":$me,"set":{"Name":"Rowena","Trials":[],"Soldier":12,"Season":{"Best":88000},"Rewards":[],"Quests":{"HasFinishedSeries":true},"QuestsDone":[{{{string.Join(',', Enumerable.Range(1, 500))}}}]}}""");
        evening.Wait(1);
        return evening;
    }

    [Fact]
    public void A_clan_is_founded_under_a_free_name_and_takes_in_who_asks()
    {
        using var evening = Knight();
        evening.Order("""{"do":"clan","clan":1,"set":{"Name":"Night Herons"}}""");
        ConnectionManager.loginAuth = "EMAIL"; // guests would get to the account page
        evening.Click("fm_clan");
        evening.Until("ClanV2MyClan_ListOfClans");
        evening.Click("MY_CLAN_CREATE");
        evening.Until("ClanV2CreateClan");
        evening.Type("rnameInput", "Night Herons");
        Go("rnameBtnOk", "rshieldBtnOk");
        evening.Type("rdesc", "We play at night.");
        Go("rdescBtnOk", "CLAN_CREATE_BTN");
        evening.Answer("name_already_exists_alert");

        // The other entries were kept.
        evening.Wait(3);
        evening.Click(mark => mark.Argument == "NAME", "the first step");
        evening.Type("rnameInput", "Grey Herons");
        Go("rnameBtnOk", "rshieldBtnOk", "rdescBtnOk", "CLAN_CREATE_BTN");
        evening.Until("ClanV2MyClan_InfoPage");
        evening.Until(() => ClanV2Helper.myClanData["intro"] == "We play at night.", "the new clan");

        evening.Order("""{"do":"company"}""");
        evening.Until(() => ClanV2Helper.myClanData["requests"].Count == 1, "somebody who asks");
        evening.Click("CLAN_RESULT");
        evening.Until("ClanV2MyClan_ResultPage");
        evening.Click("FILTER_JOIN");
        var applicant = ClanV2Helper.myClanData["requests"][0].Int;
        evening.Click(row => row.Style == "roll.asking", "the request");
        evening.Click("CLAN_REQUEST_ACCEPT");
        evening.Until("ClanV2MyClan_InfoPage");
        evening.Until(() => ClanV2Helper.myClanData["members"].Any(member => member["userid"].Int == applicant), "the new member");

        void Go(params string[] buttons)
        {
            foreach (var button in buttons)
            {
                evening.Wait(.2);
                evening.Click(button);
            }
        }
    }

    /// <summary>Creates another player with a test client, who leads a new clan with this name.</summary>
    static async Task<(Peer Leader, int Clan)> Leader(Evening evening, string clan, string more = "")
    {
        var leader = await Peer.Guest(evening.Server);
        evening.Order($$"""{"do":"player","userid":{{leader.UserId}},"set":{"Name":"{{clan.Split(' ')[0]}}","Soldier":12,"Trials":[],"Rewards":[]} }""");
        return (leader, (int)evening.Order($$"""{"do":"clan","userid":{{leader.UserId}},"name":"{{clan}}"{{more}} }""")["clan"]!);
    }

    [Fact]
    public async Task Who_is_invited_comes_in_rises_and_is_led_out_again()
    {
        using var evening = Knight();
        ConnectionManager.loginAuth = "EMAIL";
        var (leader, _) = await Leader(evening, "Night Herons", ""","set":{"JoinMode":0}""");
        await using var online = leader;
        Assert.Equal("", await leader.Try("clan_invite_send", ("userid", Evening.Me)));
        evening.Until(() => Main.myData["claninvite"].Int > 0, "the invitation");
        evening.Click("fm_clan");
        evening.Until("ClanV2ExternalClanPage");
        evening.Until(() => evening.Reads("clan_invite_accept"), "the open letter");
        evening.Click("CLAN_JOIN");
        evening.Answer("clan_invite_accept_alert");
        evening.Until("ClanV2MyClan_InfoPage");
        Assert.Equal("Night Herons", ClanV2Helper.myClanData["name"].Text);

        Assert.Equal("", await leader.Try("clan_promote", ("userid", Evening.Me)));
        Assert.Equal("", await leader.Try("clan_promote", ("userid", Evening.Me)));
        evening.Until(() => evening.Shows("SettingsBtn"), "the leaders' chest");
        Assert.Equal("", await leader.Try("clan_demote", ("userid", Evening.Me)));
        Assert.Equal("", await leader.Try("clan_demote", ("userid", Evening.Me)));
        evening.Until(() => !evening.Shows("SettingsBtn"), "the end of his rank");
        Assert.Equal("", await leader.Try("clan_kick", ("userid", Evening.Me)));
        evening.Until("ClanV2MyClan_ListOfClans");
        Assert.False(ClanV2Helper.myClanData.Exists);
    }

    [Fact]
    public async Task Who_has_left_meanwhile_can_neither_rise_nor_fall_and_is_off_the_roll()
    {
        using var evening = Knight();
        var clan = (int)evening.Order("""{"do":"clan","userid":$me,"name":"Grey Herons"}""")["clan"]!;
        await using var member = await Peer.Guest(evening.Server);
        evening.Order($$"""{"do":"player","userid":{{member.UserId}},"set":{"Name":"Bertrand"} }""");
        evening.Until(() => ClanV2Helper.myClanData.Exists, "the own clan");
        Main.ChangeScene("ClanV2MyClan_ResultPage");
        evening.Until("ClanV2MyClan_ResultPage");
        foreach (var (rank, button, question) in ((int, string, string)[])[(0, "PROMOTE", ""), (2, "PROMOTE", "clan_promote_general_alert"), (1, "DEGRADE", ""), (0, "DEGRADE", "clan_kick_alert")])
        {
            evening.Order($$"""{"do":"clan","clan":{{clan}},"userid":{{member.UserId}},"rank":{{rank}} }""");
            evening.Until(() => evening.Texts.Contains("Bertrand"), "his line on the roll");
            ProfileV2_external.Open(member.UserId);
            evening.Until(() => evening.Shows(button), "what a leader can do");
            Assert.Equal("", await member.Try("clan_leave"));
            evening.Click(button);
            if (question != "") evening.Answer(question);
            evening.Until(() => evening.Reads("clan_invalid_userid_alert"), "what has happened");
            evening.Answer("clan_invalid_userid_alert");
            evening.Until(() => !evening.Shows("PROMOTE") && !evening.Shows("DEGRADE"), "his profile as it is now");
            evening.Click("backBtn");
            evening.Until("ClanV2MyClan_ResultPage");
            evening.Wait(.2);
            Assert.DoesNotContain("Bertrand", evening.Texts);
        }
    }

    /// <summary>
    /// The first offer to merge two clans is declined, the second is withdrawn, and the third is accepted. Then the player accepts an
    /// offer from a third clan.
    /// </summary>
    [Fact]
    public async Task Leaders_join_forces()
    {
        using var evening = Knight();
        ConnectionManager.loginAuth = "EMAIL";
        evening.Order("""{"do":"clan","userid":$me,"name":"Grey Herons"}""");
        var (other, asked) = await Leader(evening, "Night Herons");
        await using var online = other;
        evening.Until(() => ClanV2Helper.myClanData.Exists, "the own clan");
        ClanV2Helper.externalClanId = asked;
        Main.ChangeScene("ClanV2ExternalClanResultPage");
        Offer();
        Assert.Equal("", await other.Try("clan_merge_reject", ("clanid", Main.myData["clanid"].Int)));
        Offer();
        evening.Click("CLAN_JOIN");
        evening.Answer("clan_merge_alert_revoke");
        evening.Until(() => ClanV2Helper.myClanData["merge_send"].Int == 0, "no offer");
        Offer();
        Assert.Equal("", await other.Try("clan_merge_accept", ("clanid", Main.myData["clanid"].Int)));
        evening.Until("ClanV2MyClan_InfoPage");
        Assert.Equal(2, ClanV2Helper.myClanData["members"].Count);
        Assert.Equal((3, 2), (ClanV2Helper.GetMyClanMemberRank(Evening.Me), ClanV2Helper.GetMyClanMemberRank(other.UserId)));

        var (third, _) = await Leader(evening, "Red Kites");
        await using var alsoOnline = third;
        Assert.Equal("", await third.Try("clan_merge_request", ("clanid", Main.myData["clanid"].Int)));
        evening.Until(() => evening.Shows("offerNotif"), "the mark on the leaders' chest");
        evening.Click("SettingsBtn");
        evening.Click("Recv_AlertBtn");
        Agree("clan_merge_receive_message", "clan_merge_accept_msg");
        evening.Until(() => ClanV2Helper.myClanData["name"] == "Red Kites" && ClanV2Helper.myClanData["members"].Count == 3, "the new clan");
        evening.Until("HomeScene");
        Assert.Equal(2, Main.myData["clanrank"].Int);

        void Offer()
        {
            evening.Until(() => evening.Reads("clan_merge_button"), "the gate");
            evening.Click("CLAN_JOIN");
            Agree("clan_merge_initiate_message", "clan_merge_request_alert", "clan_merge_request_success_alert");
            evening.Until(() => ClanV2Helper.myClanData["merge_send"].Int == asked && evening.Reads("clan_merge_button_revoke"), "the offer");
        }

        void Agree(params string[] questions)
        {
            foreach (var question in questions)
            {
                evening.Until(() => evening.Reads(question), question);
                evening.Click("OkButton");
            }
        }
    }

    [Fact]
    public void A_card_from_the_clans_store_is_free_in_the_next_match()
    {
        using var evening = Knight();
        evening.Order("""{"do":"clan","userid":$me,"name":"Grey Herons","set":{"Treasury":50000}}""");
        evening.Until(() => ClanV2Helper.myClanData.Exists, "the own clan");
        Main.ChangeScene("ClanV2Inventory");
        evening.Until("ClanV2Inventory");
        evening.Wait(1);
        evening.Click(button => button.Name == "OK_BTN" && button.Parent!.Need<Icon>("Picture").IconName == "fh_half", "the card that halves");
        evening.Answer("clan_exchange_a_m");
        evening.Until(() => Main.myData["boosters"]["fh_half"].Long > 0 && ClanV2Helper.myClanData["treasury"].Int == 30_000, "the purchase");

        var cards = Main.myData["boosters"]["half"].Int;
        evening.Order("""{"do":"match","userid":$me,"gametype":41}""");
        evening.Until(() => GameEngineV2Main.gameData is not null, "the match");
        evening.Play(() => Evening.Game.phase == "MCQANSWER" && GameEngineV2Main.myPlayer!.action);
        evening.Click("halfBooster");
        evening.Until(() => !evening.Shows("halfBooster"), "its effect");
        Assert.Equal(cards, Main.myData["boosters"]["half"].Int);
    }

    [Fact]
    public void Who_asks_at_a_gate_is_let_in_and_finds_the_clan_again_after_a_lost_line()
    {
        using var evening = Knight();
        var clan = Enumerable.Range(1, 102).First(id => Load(id) is var one && one["langid"] == Main.myData["langid"] && one["join_mode"].Int == 1);
        Main.ChangeScene("ClanV2ExternalClanPage");
        evening.Until("ClanV2ExternalClanPage");
        evening.Wait(1);
        evening.Click("CLAN_JOIN");
        evening.Answer("clan_request_alert");
        evening.Until(() => Main.myData["clanrequest"].Int == clan, "the request");
        evening.LoseConnection();
        evening.Order("""{"do":"company"}""");
        evening.Until(() => Main.myData["clanid"].Int == clan, "the yes");
        evening.Until(() => evening.Screen is "ClanV2MyClan_InfoPage" or "HomeScene", "a place to be");
        Main.ChangeScene("ClanV2Inventory");
        evening.Until("ClanV2Inventory");
        evening.Until(() => ClanV2Helper.myClanData["id"].Int == clan, "the clan's record");

        JsonValue Load(int id)
        {
            ClanV2Helper.externalClanId = id;
            ClanV2Helper.LoadClanData(id, false);
            evening.Until(() => OtherClanPage.Clan.Exists, "a clan");
            return OtherClanPage.Clan;
        }
    }
}
