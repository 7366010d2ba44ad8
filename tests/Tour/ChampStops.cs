using Vexillora.Client.Champ;
using Vexillora.Client.Core;
using Vexillora.Engine;

namespace Vexillora.Tour;

/// <summary>Takes screenshots of ranklists and tournaments.</summary>
static class ChampStops
{
    public static void Ranklists(Guide guide)
    {
        guide.ChangePlayer("""{"Trials":[],"Soldier":12,"Season":{"Points":141000,"Best":150000},"Today":{"Kinds":{"short":{"Matches":7,"Stars":7,"Points":4200},"duel":{"Matches":2,"Stars":3,"Points":900}}}}""");
        guide.CollectRewards();
        Show(guide, "season", "Ranklist-season");
        foreach (var (tab, picture) in new[] { ("SHORT", "day"), ("DUEL", "stars"), ("SEASON", "again"), ("FILTER_HALL_OF_FAME", "fame"), ("FILTER_LOCAL", "local") })
        {
            guide.Click(tab);
            guide.Wait(.1);
            guide.WaitUntil("the list " + picture, () => Main.instance.IsCallPending(nameof(Main.ReEnableButtons)) == false);
            if (picture != "again") guide.TakeScreenshot("Ranklist-" + picture, 1);
        }
        guide.ChangePlayer("""{"Season":{"Points":4000}}""");
        Show(guide, "season", "Ranklist-locked");
        guide.Open("RanklistScene_league");
        guide.TakeScreenshot("Ranklist-league", 1.5);
        guide.ChangePlayer("""{"Soldier":6,"Season":{"Points":4000}}""");
        guide.Open("RanklistScene_tutorial");
        guide.TakeScreenshot("Ranklist-tutorial", 1.5);
        guide.ReceiveMessage("""{"type":"ranklist","name":"rl_tutorial","langid":1,"close":0,"ranklist":[],"desc1":"gold:2000"}""");
        guide.TakeScreenshot("Ranklist-tutorial-empty");
    }

    public static void Championships(Guide guide)
    {
        guide.ChangePlayer("""{"Trials":[],"Soldier":12,"Gold":48000,"VipUntil":0}""");
        SetClock(guide);
        guide.CollectRewards();
        Lang.langId = guide.Language;
        Open(guide);
        guide.TakeScreenshot("Championships", 1.2);
        Pick(guide, record => record["state"] == "open" && record["gametype"].Int != 45);
        guide.TakeScreenshot("Championships-open", 1);
        guide.Click("RULES_BTN");
        guide.TakeScreenshot("Championships-rules", 1);
        if (guide.IsOpen("BACKTOMAIN")) guide.Click("BACKTOMAIN");
        Pick(guide, record => record["state"] == "wait" && record["qlistid"].Int > 0);
        guide.TakeScreenshot("Championships-preview", 1);
        Pick(guide, record => record["gametype"].Int == 45);
        guide.TakeScreenshot("Championships-massduel", 1);

        guide.Click("CREATE");
        guide.Wait(.3);
        guide.Click("COOP");
        guide.TakeScreenshot("Championships-new", 1);
        guide.ChangePlayer("""{"Flags":1048704,"VipUntil":4102444800}""");
        Open(guide);
        guide.Click("CREATE");
        guide.Wait(.3);
        guide.Click("LONG");
        guide.Click("BTN_CREATE");
        guide.TakeScreenshot("Championships-streamer", 1);
        guide.Click("themes");
        guide.TakeScreenshot("Championships-topics", 1);
        guide.Click("BtnCreate");
        guide.Wait(.4);
        guide.Click("OK_BTN");
        guide.WaitUntil("the own tournament", () => Main.tournamentData.Exists);
        guide.TakeScreenshot("Championships-own", 1);
        guide.Click("CHAT_BTN");
        guide.TakeScreenshot("Championships-chat", 3);

        // the player's match is over while another one continues
        guide.ReceiveMessage(Running(2, 1));
        guide.Wait(.3);
        guide.ReceiveMessage(Running(3, 0));
        guide.TakeScreenshot("Championships-running", 1.5);
        guide.ReceiveMessage(Running(4, 0, players: 48));
        guide.TakeScreenshot("Championships-crowd", 1.5);
        guide.Open("Gallery");
        guide.TakeScreenshot("Championships-badge", 1);

        Open(guide);
        guide.RunTestOrder("""{"do":"tournament","gametype":34,"rounds":2,"script":"WAR"}""");
        guide.WaitUntil("the little one", () => Main.tournamentData["tournament"] == "public");
        guide.TakeScreenshot("Championships-gathering", 1.5);
    }

    /// <summary>
    /// Returns the server's message about a running tournament in which the player is fifth. The order of the others changes with each round. "towers"
    /// is how many towers (lives) one player has left in the first match, from 0 to 3.
    /// </summary>
    internal static string Running(int round, int towers, int players = 14)
    {
        var users = string.Join(",", Enumerable.Range(0, players).Select(place => place == 4 ? User(place, Guide.Me, "Rowena") : User(place, 200 + (place + round) % players, $"Player {(place + round) % players}")));
        return $$"""{"type":"tournament","id":7,"name":"lang:champ_name_2","tournament":"public","gametype":34,"lang":0,"state":"game","steps":2,"rounds":3,"next":{{DateTimeOffset.UtcNow.ToUnixTimeSeconds() + 200}},"min_users":12,"max_users":{{Math.Max(24, players)}},"themes":1023,"users":[{{users}}],"games":[{"match":1,"round":{{round}},"points":[1800,2400,900],"towers":[3,{{towers}},2],"state":"CONQUEST"},{"match":2,"round":1,"points":[1000,1200,1400],"towers":[3,3,3],"state":"OCCUPATION"}] }""";
    }

    static string User(int place, int id, string name) =>
        $$"""{"id":{{id}},"name":"{{name}}","points":{{Math.Max(0, 9 - place / 2)}},"score":{{Math.Max(-7, 5 - place)}},"joined":{{(place == 7 ? "false" : "true")}},"vip_expire":{{(place == 2 ? 4102444800 : 0)}},"lang":{{1 + place % 16}},"games":[3]}""";

    /// <summary>
    /// Sets the server's clock to one minute past a full half hour. The tournament schedule repeats every half hour; at this time an
    /// ordinary tournament is open, and all other kinds are announced.
    /// </summary>
    static void SetClock(Guide guide)
    {
        const int Round = 1800, IntoIt = 60, Pace = 300, Shown = 6;
        var now = DateTimeOffset.UtcNow.ToUnixTimeSeconds();
        var next = (now / Round + 1) * Round;
        guide.RunTestOrder($$"""{"do":"clock","ahead":{{next - now + IntoIt}} }""");
        guide.WaitUntil("the tournaments of that hour", () => Main.tournamentsData["tournaments"].Any(record => record["id"].Int == next / Pace + Shown));
    }

    static void Open(Guide guide)
    {
        guide.Open("ChampionshipScene");
        guide.WaitUntil("the rope", () => ChampionshipScene.instance is { list.Count: > 0 });
        guide.Wait(1);
    }

    static void Pick(Guide guide, Func<JsonValue, bool> isMatch)
    {
        var record = Main.tournamentsData["tournaments"].FirstOrDefault(isMatch);
        if (record is null)
        {
            guide.Fault("no such tournament hangs on the rope");
            return;
        }
        (ChampionshipScene.jumpToTournamentOnStart, ChampionshipScene.static_tournament_id) = (true, record["id"].Int);
        Main.BroadcastToAll("OnPrivQuestionsCountLoaded", JsonValue.Missing);
        guide.Wait(.5);
    }

    static void Show(Guide guide, string type, string picture)
    {
        (RanklistScene.type, RanklistScene.time) = (type, "");
        guide.Open("RanklistScene");
        guide.WaitUntil("season positions", () => TopListHelper.ready);
        guide.TakeScreenshot(picture, 1.5);
    }
}
