using Vexillora.Client.Core;
using Vexillora.Client.Net;
using Vexillora.Client.Quests;
using Vexillora.Engine;

namespace Vexillora.Tour;

/// <summary>Takes screenshots of quests, rewards and the season's reward tracks.</summary>
static class QuestStops
{
    const string Steps = """[{"id":21,"name":"havefriends1","target":1,"value":1,"state":2,"reward":"gold:2000"},{"id":22,"name":"sendmessage","target":1,"state":1,"reward":"gold:1000"},{"id":23,"name":"play10","target":10,"value":6,"state":1,"reward":"half:1"},{"id":24,"name":"get7stars","target":7,"value":5,"state":1,"reward":"save1:1"},{"id":25,"name":"logindays5","target":5,"value":4,"state":1,"reward":"gold:3000"},{"id":26,"name":"questionboost","target":5,"value":2,"state":1,"reward":"answ:2"},{"id":17,"name":"wolforder","target":1,"state":1,"reward":"gold:5000"}]""";

    const string League = """[{"id":41,"name":"sapphire","target":69000,"value":69000,"state":2,"reward":"sapphire:5"},{"id":42,"name":"ruby","target":87000,"value":72000,"state":1,"reward":"ruby:5"},{"id":43,"name":"master","target":108000,"value":72000,"state":1,"reward":"save2:1"},{"id":44,"name":"legend1","target":132000,"value":72000,"state":1,"reward":"gold:20000"}]""";

    const string Series = """[{"id":112,"name":"cons10days","target":10,"value":4,"state":1,"reward":"gold:3000"},{"id":121,"name":"rewardedvideo10k","target":10,"value":10,"state":2,"reward":"gold:1000"},{"id":133,"name":"tourtop3","target":1,"state":1,"reward":"sapphire:5"},{"id":141,"name":"clangold9k","target":9000,"value":3400,"state":1,"reward":"gold:1000"},{"id":152,"name":"dailytop500","target":500,"state":1,"reward":"emerald:2"},{"id":163,"name":"collect500stars","target":500,"value":241,"state":1,"reward":"gold:15000"}]""";

    public static void QuestSheet(Guide guide)
    {
        guide.OpenHome();
        SetQuests(guide, 60000, Series);
        guide.Show("QuestSheet");
        foreach (var (tier, points, quests) in new[] { ("bronze", 1999, Steps), ("silver", 15000, Steps), ("league", 72000, League), ("resting", 60000, Series), ("legend", 158500, Series) })
        {
            SetQuests(guide, points, quests);
            var panel = QuestsV2Manager.CreateQuestV2Progress(guide.Game.World.ActiveScene.Root);
            guide.TakeScreenshot("SeasonPanel-" + tier, 4);
            panel.Destroy();
        }
    }

    public static void Quests(Guide guide)
    {
        guide.OpenHome();
        SetQuests(guide, 15000, Steps);
        Turn(guide, "OpenQuestHub", "Quests-steps");
        guide.Click(e => e.Name == "slot4", "slot4");
        guide.TakeScreenshot("Quests-description", 3);
        guide.Click(e => e.Name == "closeBtn" && e.FindAbove<QuestV2DescWindow>() is not null, "closeBtn");
        guide.Wait(1);
        SetQuests(guide, 72000, League, Series);
        Turn(guide, "OpenQuestHub", "Quests-packages");
        guide.Click("leaguePanel");
        guide.TakeScreenshot("Quests-league", 3);
        QuestsV2.questHubSelected = "general";
        Turn(guide, "QuestHub", "Quests-series");
        SetQuests(guide, 60000, League.Replace("\"state\":1", "\"state\":3"), Series);
        Turn(guide, "questPackageSelector", "Quests-halted");
        QuestsV2.Close();
        guide.Wait(.5);
        QuestV2DescWindow.actItem = QuestsV2Manager.GetQuestFromId(163);
        Turn(guide, "QuestDescWindowOnly", "Quests-yard");
        QuestsV2.Close();
        guide.Wait(.5);
    }

    static void Turn(Guide guide, string page, string picture)
    {
        QuestsV2Manager.LoadAndDraw(SceneMode.OnTop, page);
        guide.Wait(.2);
        guide.TakeScreenshot(picture, 3.5);
    }

    public static void QuestNotices(Guide guide)
    {
        guide.OpenHome();
        SetQuests(guide, 72000, Series);
        foreach (var word in guide.IsShort ? ["QUEST-GROUP-START-4"] : QuestsV2Manager.questGroups)
        {
            var data = Main.myData["x"].Exists ? "" : $$"""{"type":"quests","items":{{(word.EndsWith('5') ? Own : word.EndsWith('4') ? League : Steps)}}}""";
            Main.rewardData = JsonValue.Parse($$"""{"type":"reward","id":990,"reward":"{{word}}","info":"{{(word.EndsWith('5') ? "201" : "41")}}","data":{{(JsonValue)data}}}""");
            QuestsV2.state = "QUEST_GROUP";
            guide.Open("QuestsV2");
            guide.TakeScreenshot("Notice-" + word, 3.5);
            if (word.Contains("CLOSE"))
            {
                guide.Click("OkButton");
                guide.TakeScreenshot("Notice-" + word + "-board", 5);
            }
            Main.rewardData = JsonValue.Missing;
        }
    }

    /// <summary>Takes screenshots of every kind of reward, with all its pages.</summary>
    public static void Rewards(Guide guide)
    {
        guide.OpenHome();
        SetQuests(guide, 72000, Series);
        var quest = """{"target":7}""";
        (string Kind, string Info, string More)[] kinds =
        [
            ("SEASONCHANGE", "72000,12", ""), ("EARLYLEAVE", "", ""), ("LEVELUP", "54000,0", ""), ("WEEKCHANGE", "70000,208", ""), ("DAILYRANKLIST", "7,5480,64", ""),
            ("DAILYGOLD", "5", ""), ("QUEST", "get7stars", $$""","data":{{(JsonValue)quest}}"""), ("QUEST", "wolforder", ""), ("GENERAL_QUESTS_DONE", "", ""),
            ("CUSTOM", "", ""","message":"lang:reward_scene_default_title","icon":"event_easter_reward_icon" """), ("LIBRARY", "120", ""), ("CLANSTARS", "4", ""), ("TOURNAMENT", "2", ""),
            ("VIDEOAD", "", ""), ("LEGENDBONUS_MISSED", "", ""), ("RATING", "", ""),
        ];
        foreach (var (kind, info, more) in guide.IsShort ? kinds[..3] : kinds)
        {
            Main.rewardData = JsonValue.Parse($$"""{"type":"reward","id":991,"reward":"{{kind}}","info":"{{info}}","description":"gold:5000,emerald:5,save1:1"{{more}}}""");
            guide.Open("RewardSceneV2");
            var name = "Reward-" + kind + (info == "wolforder" ? "-wolf" : "");
            guide.TakeScreenshot(name, 2);
            foreach (var page in (string[])["cards", "post"])
            {
                if (Stage(guide) != "pre" && page == "cards" || Stage(guide) == "" || kind is "EARLYLEAVE" or "RATING") continue;
                guide.Click("okBtn");
                guide.Wait(1.7);
                if (Stage(guide) == page) guide.TakeScreenshot(name + "-" + page, 3);
            }
            Main.rewardData = JsonValue.Missing;
        }
        guide.Open("HomeScene");
    }

    public static void Tracks(Guide guide)
    {
        guide.OpenHome();
        SetQuests(guide, 152000, Series, Own);
        var me = JsonValue.Parse(Main.myData.ToString());
        (me["scores"]["legend_bonus_rewarded"], me["scores"]["legend_bonus_vip_rewarded"], me["vip_expire"]) = (140000, 135000, 4102444800);
        guide.ReceiveMessage(me.ToString());
        Main.DrawEventWindow("LegendBonusWindow");
        guide.TakeScreenshot("Track-legends", 2.5);
        guide.Click("closeBtn");
        Main.DrawEventWindow("OptionalQuestWindow");
        guide.TakeScreenshot("Track-own-quest", 2.5);
        guide.Click("infoBtn");
        guide.TakeScreenshot("Track-own-quest-info");
        guide.Click("infoCloseBtn");
        guide.Click("closeBtn");
    }

    /// <summary>Takes screenshots of the quest screens that only developers open.</summary>
    public static void QuestLists(Guide guide)
    {
        guide.OpenHome();
        Main.ChangeMyData("quests", JsonValue.Parse("""{"items":[{"name":"play10","counter":4,"target":10},{"name":"get14stars","counter":15,"target":14},{"name":"questionboost","bits":true,"counter":13,"target":5},{"name":"comeback","target":1},{"name":"joinclan30","counter":-1,"target":1}]}"""));
        guide.Show("MissionListScene");
        guide.Open("QuestView");
        guide.TakeScreenshot("QuestView", 2.5);
        Main.rewardData = JsonValue.Parse("""{"id":0,"gold":2000,"boosters":{"half":1,"answ":2,"wings":1}}""");
        guide.Show("QuestRewardScene");
        Main.rewardData = JsonValue.Missing;
        guide.Open("HomeScene");
    }

    static string Stage(Guide guide) => guide.Game.World.All<RewardSceneV2>().FirstOrDefault()?.state ?? "";

    const string Own = """[{"id":201,"group":5,"name":"comp_defender_1","target":40,"value":28,"state":1,"level":2,"levels":[{"level":1,"target":20,"reward":"gold:2000"},{"level":2,"target":40,"reward":"gold:4000"},{"level":3,"target":60,"reward":"gold:6000"}]}]""";

    /// <summary>Takes screenshots of how an experienced player chooses his optional quest.</summary>
    public static void OwnQuest(Guide guide)
    {
        guide.ChangePlayer($$$"""{"Soldier":13,"Trials":[],"Rewards":[],"Season":{"Points":72000,"Best":72000},"Quests":{"Row":4,"Marks":[41],"HasFinishedSeries":true},"QuestsDone":[{{{string.Join(',', Enumerable.Range(1, 500))}}}]}""");
        guide.WaitUntil("the letters", () => Main.HasFlag(Main.MyDataFlags64.OPTIONAL_QUESTS_AVAILABLE));
        ConnectionManager.SendLoadOptionalQuests();
        guide.WaitUntil("the captain's table", () => guide.Game.World.ActiveScene.Name == "QuestsV2");
        guide.TakeScreenshot("OwnQuest-letters", 2);
        guide.Click(e => e.FindAbove<QuestV2HubSlotForOptionalSelector>()?.Quest?.group == 3, "letter 3");
        guide.TakeScreenshot("OwnQuest-level", 2);
        guide.Click("upLvlBtn");
        guide.Click("upTypeBtn");
        guide.Click("upTypeBtn");
        guide.TakeScreenshot("OwnQuest-chosen", 2);
        guide.Click("selectBtn");
        guide.TakeScreenshot("OwnQuest-ringed", 1);
        guide.Click("activateBtn");
        guide.TakeScreenshot("OwnQuest-check", 1);
        guide.Open("HomeScene");
    }

    /// <summary>
    /// Makes the client believe that the player has these season points and quests (JSON arrays, as in the server's messages). The server isn't
    /// involved, because it would add rewards.
    /// </summary>
    static void SetQuests(Guide guide, int points, params string[] quests)
    {
        var me = JsonValue.Parse(Main.myData.ToString());
        (me["scores"]["season_points"], me["scores"]["season_best"], me["soldier"]) = (points, points, Math.Min(14, CoopUtil.GetSeasonLevel(points)));
        guide.ReceiveMessage(me.ToString());
        guide.ReceiveMessage($$"""{"type":"quests","items":[{{string.Join(',', quests.Select(group => group[1..^1]))}}]}""");
    }
}
