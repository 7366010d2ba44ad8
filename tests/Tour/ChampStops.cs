using Vexillora.Client.Champ;
using Vexillora.Client.Core;

namespace Vexillora.Tour;

/// <summary>Ranklists and championships.</summary>
static class ChampStops
{
    public static void Ranklists(Guide guide)
    {
        guide.Become("""{"Trials":[],"Soldier":12,"Season":{"Points":141000,"Best":150000},"Today":{"Kinds":{"short":{"Matches":7,"Stars":7,"Points":4200},"duel":{"Matches":2,"Stars":3,"Points":900}}}}""");
        guide.TakeRewards();
        Show(guide, "season", "Ranklist-season");
        foreach (var (tab, picture) in new[] { ("SHORT", "day"), ("DUEL", "stars"), ("SEASON", "again"), ("FILTER_HALL_OF_FAME", "fame"), ("FILTER_LOCAL", "local") })
        {
            guide.Click(tab);
            guide.Wait(.1);
            guide.Until("the list " + picture, () => Main.instance.IsCallPending(nameof(Main.ReEnableButtons)) == false);
            if (picture != "again") guide.Photograph("Ranklist-" + picture, 1);
        }
        guide.Become("""{"Season":{"Points":4000}}""");
        Show(guide, "season", "Ranklist-locked");
        guide.Open("RanklistScene_league");
        guide.Photograph("Ranklist-league", 1.5);
        guide.Become("""{"Soldier":6,"Season":{"Points":4000}}""");
        guide.Open("RanklistScene_tutorial");
        guide.Photograph("Ranklist-tutorial", 1.5);
        guide.Say("""{"type":"ranklist","name":"rl_tutorial","langid":1,"close":0,"ranklist":[],"desc1":"gold:2000"}""");
        guide.Photograph("Ranklist-tutorial-empty");
    }

    static void Show(Guide guide, string type, string picture)
    {
        (RanklistScene.type, RanklistScene.time) = (type, "");
        guide.Open("RanklistScene");
        guide.Until("season positions", () => TopListHelper.ready);
        guide.Photograph(picture, 1.5);
    }
}
