using Vexillora.Client.Clans;

namespace Vexillora.Areas.Tests;

/// <summary>Clans as they are lived through, at the real server.</summary>
public class ClanEveningTests
{
    /// <summary>A player in the league, with no reward on his way.</summary>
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
        ConnectionManager.loginAuth = "EMAIL"; // home leads guests to their account
        evening.Click("fm_clan");
        evening.Until("ClanV2MyClan_ListOfClans");
        evening.Click("MY_CLAN_CREATE");
        evening.Until("ClanV2CreateClan");
        evening.Type("rnameInput", "Night Herons");
        Go("rnameBtnOk", "rshieldBtnOk");
        evening.Type("rdesc", "We play at night.");
        Go("rdescBtnOk", "CLAN_CREATE_BTN");
        evening.Answer("name_already_exists_alert");

        // Only the name has to be changed.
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
            evening.Until(() => ClanGatePage.Clan.Exists, "a clan");
            return ClanGatePage.Clan;
        }
    }
}
