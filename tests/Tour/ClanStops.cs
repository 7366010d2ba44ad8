using Vexillora.Client.Clans;
using Vexillora.Client.Core;
using Vexillora.Client.Net;

namespace Vexillora.Tour;

/// <summary>Takes screenshots of all clan screens.</summary>
static class ClanStops
{
    /// <summary>Data of a player without rewards to collect, so that no window about quests or promotions covers the clan screens.</summary>
    static readonly string Knight = $$"""
        {"Soldier":12,"Trials":[],"Season":{"Points":61000,"Best":88000},"Rewards":[],"Quests":{"HasFinishedSeries":true},"QuestsDone":[{{string.Join(',', Enumerable.Range(1, 500))}}]}
        """;

    static bool Is(Guide guide, string scene) => guide.Game.World.ActiveScene.Name == scene;

    static void Open(Guide guide, string scene, Func<bool> isThere)
    {
        if (!guide.Open(scene)) return;
        guide.WaitUntil(scene + "'s data", isThere);
        guide.Wait(1);
    }

    /// <summary>Takes screenshots of the clan lists as a player without a clan sees them.</summary>
    public static void ClanLists(Guide guide)
    {
        guide.ChangePlayer(Knight);
        Open(guide, "ClanV2MyClan_ListOfClans", () => Main.ranklistData.Exists);
        guide.TakeScreenshot("Clans-list", 1);
        guide.Click("RanklistGlobal");
        guide.TakeScreenshot("Clans-list-world", 1);
        guide.Click("AlltimeBtn");
        guide.TakeScreenshot("Clans-list-alltime", 1);
        Open(guide, "ClanV2ClanSearch", () => Main.clanlistData.Exists);
        guide.TakeScreenshot("Clans-search", 1);
        guide.Click("FILTER_CONFIRM");
        guide.TakeScreenshot("Clans-search-request", 1);
    }

    /// <summary>Takes screenshots of three clans' public pages: one that is open to everybody, one that accepts requests, and one that invites its members.</summary>
    public static void ClanGates(Guide guide)
    {
        guide.ChangePlayer(Knight);
        ConnectionManager.SendClanSearch("№", 0, 99, 99);
        guide.WaitUntil("all clans", () => Main.clanlistData.Exists);
        foreach (var clan in Main.clanlistData["clanlist"].Where(clan => clan["langid"] == Main.myData["langid"]).DistinctBy(clan => clan["join_mode"].Int))
        {
            ClanV2Helper.externalClanId = clan["id"].Int;
            Open(guide, "ClanV2ExternalClanPage", () => OtherClanPage.Clan.Exists);
            guide.TakeScreenshot($"Clans-gate-{clan["join_mode"].Int}", 1);
        }
        Open(guide, "ClanV2ExternalClanResultPage", () => OtherClanPage.Clan.Exists);
        guide.TakeScreenshot("Clans-gate-results", 1);
    }

    public static void ClanFounding(Guide guide)
    {
        guide.ChangePlayer(Knight);
        ClanV2ClanCreate.command = "clan_create";
        if (!guide.Open("ClanV2CreateClan")) return;
        guide.Wait(1);
        guide.Type("rnameInput", "Night Herons");
        guide.TakeScreenshot("Clans-found-name", 1);
        guide.Click("rnameBtnOk");
        guide.Click("COLOR2");
        guide.TakeScreenshot("Clans-found-shield", 1);
        guide.Click("RightBtn");
        guide.TakeScreenshot("Clans-found-shield-locked", 1);
        guide.Click("LeftBtn");
        guide.Click("rshieldBtnOk");
        guide.Type("rdesc", "We play in the evenings, and we never give up a castle.");
        guide.TakeScreenshot("Clans-found-motto", 1);
        guide.Click("rdescBtnOk");
        guide.TakeScreenshot("Clans-found-door", 1);
        guide.Click("CLAN_CREATE_BTN");
        guide.WaitUntil("the new clan", () => Is(guide, "ClanV2MyClan_InfoPage"));
        guide.TakeScreenshot("Clans-founded", 1.5);
        guide.Click(button => button.Argument == "LEAVE_CLAN", "the way out");
        guide.TakeScreenshot("Clans-leave-last", 1);
    }

    /// <summary>Takes screenshots of everything that the leader of a clan can open.</summary>
    public static void ClanOwn(Guide guide)
    {
        guide.ChangePlayer(Knight);
        guide.RunTestOrder("""{"do":"clan","name":"Night Herons","members":23,"requests":2,"invites":1,"offer":4,"set":{"Intro":"We play in the evenings, and we never give up a castle.","Shield":203030070100,"Gold":431200,"GoldBefore":612000,"GoldBest":831000,"GoldTotal":12400000,"Treasury":391000,"PointsBest":2100000}}""");
        Open(guide, "ClanV2MyClan_InfoPage", () => ClanV2Helper.myClanData.Exists);
        guide.TakeScreenshot("Clan-hall", 1.5);
        guide.RunTestOrder("""{"do":"clan","members":24}""");
        guide.WaitUntil("the newcomer", () => guide.IsOpen("newcomer"));
        guide.TakeScreenshot("Clan-hall-newcomer", 1);
        guide.Click("BACK_BTN");
        guide.TakeScreenshot("Clan-hall-rooms", 1);
        guide.Click("SettingsBtn");
        guide.TakeScreenshot("Clan-chest", 1);
        guide.Click("lid");
        guide.TakeScreenshot("Clan-chest-bottom", 1);
        Open(guide, "ClanV2MyClan_ResultPage", () => ClanV2Helper.myClanData.Exists);
        guide.TakeScreenshot("Clan-roll", 1);
        guide.Click("FILTER_JOIN");
        guide.TakeScreenshot("Clan-roll-asking", 1.5);
        Open(guide, "ClanV2Inventory", () => ClanV2Helper.myClanData.Exists);
        guide.TakeScreenshot("Clan-store", 1);
        guide.Click("OK_BTN");
        guide.TakeScreenshot("Clan-store-question", 1);
        guide.Click("NO_BTN");
        ConnectionManager.SendClanExchange("half");
        guide.WaitUntil("the purchase", () => ClanV2Helper.myClanData["fh_half"].Long > 0);
        guide.TakeScreenshot("Clan-store-bought", 1);
        Open(guide, "ClanV2MyClan_MemberRecommenderPage", () => true);
        guide.TakeScreenshot("Clan-lookout", 1);
        guide.Click("Toggle2");
        guide.TakeScreenshot("Clan-lookout-people", 1.5);
        Open(guide, "ClanV2MyClan_ListOfClans", () => Main.ranklistData.Exists);
        guide.Click("RanklistGlobal");
        guide.TakeScreenshot("Clans-list-own", 1);
        Open(guide, "ClanV2ClanSearch", () => Main.clanlistData.Exists);
        guide.TakeScreenshot("Clans-search-partner", 1);
    }

    /// <summary>Takes a screenshot of the notice that the player was removed from his clan.</summary>
    public static void ClanLeft(Guide guide)
    {
        guide.ChangePlayer(Knight);
        guide.RunTestOrder("""{"do":"clan","clan":3,"rank":0}""");
        Open(guide, "ClanV2MyClan_InfoPage", () => ClanV2Helper.myClanData.Exists);
        var leader = ClanV2Helper.myClanData["members"].First(member => member["rank"].Int == 3)["userid"].Int;
        guide.Game.Server!.ExecuteTestOrder(new() { ["do"] = "resident", ["userid"] = leader, ["command"] = "clan_kick", ["ask"] = new System.Text.Json.Nodes.JsonObject { ["userid"] = Guide.Me } });
        guide.WaitUntil("the news", () => guide.IsOpen("TutorialV2") || guide.IsOpen("AdvisorPopup"));
        guide.TakeScreenshot("Clan-left", 2);
    }
}
