using System.Text.Json.Nodes;
using Vexillora.Server.Matches;

namespace Vexillora.Matches.Tests;

public class BoosterTests
{
    static readonly string[] All = ["half", "answ", "aver", "rang", "build", "wings"];

    static JsonObject Use(MatchSimulator simulator, string booster, int area = 0)
    {
        simulator.Host.UseBooster(2001, booster, area);
        return simulator.SentTo(2001, "booster").Last();
    }

    [Fact]
    public void A_match_allows_one_booster_for_questions_and_one_for_the_map()
    {
        var simulator = new MatchSimulator();
        foreach (var booster in All) simulator.Stock[(2001, booster)] = 1;
        var guests = simulator.StartMatch(42, "WAR");
        simulator.RunUntil(2001, "SELECTION");
        Assert.Equal("BUILD,WINGS", guests[0].Game["boosters"]!.ToString());
        Assert.Equal("", guests[1].Game["boosters"]!.ToString());

        var site = Enumerable.Range(1, guests[0].Areas).First(area => guests[0].GetArea(area) is { Owner: 1, IsCastle: false });
        Assert.Equal("not_available", Use(simulator, "build", area: Enumerable.Range(1, guests[0].Areas).First(area => guests[0].GetArea(area).Owner == 2))["error"]!.ToString());
        Assert.Equal("", Use(simulator, "build", site)["error"]!.ToString());
        Assert.Equal("BUILDING", guests[0].Phase);
        Assert.Equal((1, false, 1, Rules.Taken), guests[1].GetArea(site));

        // The turn continues, but a second booster for the map isn't allowed.
        simulator.RunUntil(2001, "SELECTION");
        Assert.Equal(("", "111120"), (guests[0].Game["boosters"]!.ToString(), guests[0].Me["boosters"]!.ToString()));
        Assert.Equal(0, simulator.Stock[(2001, "build")]);
        guests[0].MakeMove();

        simulator.RunUntil(2001, "MCQANSWER");
        Assert.Equal("HALF,ANSW", guests[0].Game["boosters"]!.ToString());
        var wrongs = Use(simulator, "half")["wrongs"]!.AsArray().Select(wrong => (int)wrong!).ToList();
        Assert.Equal(2, wrongs.Distinct().Count());
        Assert.DoesNotContain(guests[0].FindAnswer("right"), wrongs);
        Assert.Equal("not_available", Use(simulator, "answ")["error"]!.ToString());
        Assert.Equal(1, simulator.Stock[(2001, "answ")]);

        // After a reconnect the player gets the booster's result again, but only until the next question.
        int Helped() => simulator.SentTo(2001, "booster").Count(reply => reply["wrongs"]?.AsArray().Select(wrong => (int)wrong!).SequenceEqual(wrongs) == true);
        simulator.Host.Connect(2001);
        Assert.Equal(2, Helped());
        guests[0].MakeMove();
        simulator.Host.Connect(2001);
        Assert.Equal(2, Helped());
    }

    [Fact]
    public void The_audience_booster_is_usually_right()
    {
        var (leads, holds) = (0, 0);
        for (var seed = 0; seed < 400; seed++)
        {
            var simulator = new MatchSimulator(seed);
            var guests = simulator.StartMatch(43, "WAR/HARD", people: 1);
            simulator.RunUntil(2001, _ => guests[0] is { Phase: "SELECTION", IsMoveAwaited: true });
            guests[0].MakeMove();
            simulator.RunUntil(2001, "MCQANSWER");
            Assert.Equal("HALF:FREE,ANSW:FREE", guests[0].Game["boosters"]!.ToString());
            var shares = Use(simulator, "answ")["answers"]!.AsArray().Select(share => (int)share!).ToList();
            Assert.Equal(100, shares.Sum());
            if (shares[guests[0].FindAnswer("right") - 1] == shares.Max()) leads++;

            simulator = new MatchSimulator(seed);
            guests = simulator.StartMatch(43, "WAR/HARD", people: 1);
            simulator.RunUntil(2001, _ =>
            {
                if (guests[0].Phase != "GQANSWER") guests[0].MakeMove();
                return guests[0].Phase == "GQANSWER";
            });
            var reply = Use(simulator, "rang");
            if ((int)reply["minimum"]! <= 100 && (int)reply["maximum"]! >= 100) holds++;
        }
        Assert.InRange(leads, 260, 340);
        Assert.Equal(400, holds);
    }
}
