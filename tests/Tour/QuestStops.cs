using Vexillora.Client.Core;
using Vexillora.Client.Quests;
using Vexillora.Engine;

namespace Vexillora.Tour;

/// <summary>Quests, rewards and the tracks of the season.</summary>
static class QuestStops
{
    const string Steps = """[{"id":21,"name":"havefriends1","target":1,"value":1,"state":2,"reward":"gold:2000"},{"id":22,"name":"sendmessage","target":1,"state":1,"reward":"gold:1000"},{"id":23,"name":"play10","target":10,"value":6,"state":1,"reward":"half:1"},{"id":24,"name":"get7stars","target":7,"value":5,"state":1,"reward":"save1:1"},{"id":25,"name":"logindays5","target":5,"value":4,"state":1,"reward":"gold:3000"},{"id":26,"name":"questionboost","target":5,"value":2,"state":1,"reward":"answ:2"},{"id":17,"name":"wolforder","target":1,"state":1,"reward":"gold:5000"}]""";

    const string League = """[{"id":41,"name":"sapphire","target":69000,"value":69000,"state":2,"reward":"sapphire:5"},{"id":42,"name":"ruby","target":87000,"value":72000,"state":1,"reward":"ruby:5"},{"id":43,"name":"master","target":108000,"value":72000,"state":1,"reward":"save2:1"},{"id":44,"name":"legend1","target":132000,"value":72000,"state":1,"reward":"gold:20000"}]""";

    const string Series = """[{"id":112,"name":"cons10days","target":10,"value":4,"state":1,"reward":"gold:3000"},{"id":121,"name":"rewardedvideo10k","target":10,"value":10,"state":2,"reward":"gold:1000"},{"id":133,"name":"tourtop3","target":1,"state":1,"reward":"sapphire:5"},{"id":141,"name":"clangold9k","target":9000,"value":3400,"state":1,"reward":"gold:1000"},{"id":152,"name":"dailytop500","target":500,"state":1,"reward":"emerald:2"},{"id":163,"name":"collect500stars","target":500,"value":241,"state":1,"reward":"gold:15000"}]""";

    public static void QuestSheet(Guide guide)
    {
        guide.ComeHome();
        Tell(guide, 60000, Series);
        guide.Show("QuestSheet");
        foreach (var (tier, points, quests) in new[] { ("bronze", 1999, Steps), ("silver", 15000, Steps), ("league", 72000, League), ("resting", 60000, Series), ("legend", 158500, Series) })
        {
            Tell(guide, points, quests);
            var panel = QuestsV2Manager.CreateQuestV2Progress(guide.Game.World.ActiveScene.Root);
            guide.Photograph("SeasonPanel-" + tier, 4);
            panel.Destroy();
        }
    }

    /// <summary>What the server would say of such a player, without all that he would have earned on his way.</summary>
    static void Tell(Guide guide, int points, params string[] quests)
    {
        var me = JsonValue.Parse(Main.myData.ToString());
        (me["scores"]["season_points"], me["scores"]["season_best"], me["soldier"]) = (points, points, Math.Min(14, CoopUtil.GetSeasonLevel(points)));
        guide.Say(me.ToString());
        guide.Say($$"""{"type":"quests","items":[{{string.Join(',', quests.Select(group => group[1..^1]))}}]}""");
    }
}
