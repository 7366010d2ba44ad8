using Vexillora.Server.Matches;

namespace Vexillora.Matches.Tests;

public class WarTests
{
    /// <summary>
    /// Waits for the attacker's turn and attacks the first area that fulfils the condition. If it isn't a neighbouring area, uses the
    /// booster "wings", which reaches all areas.
    /// </summary>
    static int AttackFirst(MatchSimulator simulator, Guest attacker, Func<(int Owner, bool IsCastle, int Towers, int Value), bool> condition)
    {
        simulator.Stock[(attacker.Id, "wings")] = 1;
        simulator.RunUntil(attacker.Id, _ => attacker is { Phase: "SELECTION", IsMoveAwaited: true });
        var area = Enumerable.Range(1, attacker.Areas).First(area => condition(attacker.GetArea(area)));
        if (attacker.Available.Contains(area)) attacker.SendAction("select", area);
        else simulator.Host.UseBooster(attacker.Id, "wings", area);
        return area;
    }

    static void Answer(MatchSimulator simulator, Guest attacker, Guest defender, bool attackerKnows, bool defenderKnows)
    {
        simulator.RunUntil(attacker.Id, "MCQANSWER");
        attacker.MakeMove(attackerKnows);
        defender.MakeMove(defenderKnows);
        simulator.RunUntil(attacker.Id, "MCQEVALUATE");
    }

    [Theory]
    // Whether attacker and defender know the answer, the attacker's guess if both do (the defender guesses 110), the owner afterwards,
    // and the defender's bonus.
    [InlineData(true, false, 0, 1, 0)]
    [InlineData(false, true, 0, 2, 100)]
    [InlineData(false, false, 0, 2, 0)]
    [InlineData(true, true, 101, 1, 0)]
    [InlineData(true, true, 130, 2, 100)]
    public void The_player_who_knows_more_wins_an_attack(bool attackerKnows, bool defenderKnows, int guess, int owner, int held)
    {
        var simulator = new MatchSimulator();
        var (attacker, defender) = simulator.StartMatch(42, "WAR") is [var one, var other] ? (one, other) : default;
        var before = defender.Points(2);
        var area = AttackFirst(simulator, attacker, land => land is { Owner: 2, IsCastle: false });
        before = defender.Points(2);
        Answer(simulator, attacker, defender, attackerKnows, defenderKnows);
        if (attackerKnows && defenderKnows)
        {
            simulator.RunUntil(attacker.Id, "GQANSWER");
            attacker.SendAction("guess", guess);
            defender.SendAction("guess", 110);
        }
        simulator.RunUntil(attacker.Id, "CHANGES");
        Assert.Equal((owner, false, 0, owner == 1 ? Rules.Conquered : Rules.Taken), attacker.GetArea(area));
        Assert.Equal(before + held - (owner == 1 ? Rules.Taken : 0), defender.Points(2));
    }

    [Fact]
    public void A_fortress_must_be_destroyed_before_its_area_can_be_conquered()
    {
        var simulator = new MatchSimulator();
        var (attacker, defender) = simulator.StartMatch(42, "WAR/FORTRESS") is [var one, var other] ? (one, other) : default;
        var area = AttackFirst(simulator, attacker, land => land is { Owner: 2, IsCastle: false, Towers: 1 });
        Answer(simulator, attacker, defender, true, false);
        simulator.RunUntil(attacker.Id, "TOWERCHANGE");
        Assert.Equal((2, false, 0, Rules.Taken), attacker.GetArea(area));
        Answer(simulator, attacker, defender, true, false);
        simulator.RunUntil(attacker.Id, "CHANGES");
        Assert.Equal((1, false, 0, Rules.Conquered), attacker.GetArea(area));
    }

    [Fact]
    public void A_player_who_loses_his_last_tower_loses_all_areas()
    {
        var simulator = new MatchSimulator();
        var guests = simulator.StartMatch(32, "WAR/TOWERS", people: 3);
        var castle = AttackFirst(simulator, guests[0], land => land is { Owner: > 1, IsCastle: true });
        var loser = guests.First(guest => guest.SeatNumber == guests[0].GetArea(castle).Owner);
        Answer(simulator, guests[0], loser, true, false);
        simulator.RunUntil(2001, "TOWERCHANGE");
        Assert.Equal((loser.SeatNumber, true, 0, Rules.Castle), guests[0].GetArea(castle));
        var turn = 3 * ((int)guests[0].Game["round"]! - 1) + (int)guests[0].Game["turn"]!;

        simulator.RunUntil(2001, "CHANGES");
        Assert.Equal((1, false, 0, Rules.Castle), guests[0].GetArea(castle));
        Assert.DoesNotContain(Enumerable.Range(1, guests[0].Areas), area => guests[0].GetArea(area).Owner == loser.SeatNumber);
        Assert.Equal(0, guests[0].Points(loser.SeatNumber));

        simulator.RunUntil(2001, picture => picture["phase"]!.ToString() is "TURNCHANGE" or "ROUNDCHANGE");
        Assert.DoesNotContain(loser.Seat[1..], guests[0].Game["order"]!.ToString()[turn..]);

        // A defeated player can leave, and keeps his position and his result.
        loser.SendAction("leave");
        Assert.Equal((3, -1, false), (simulator.Results[loser.Id].Place, simulator.Results[loser.Id].DailyScore, simulator.Results[loser.Id].EarlyLeave));
        Assert.Equal("END", loser.State);
        Assert.Equal("WAR", guests[0].State);
        simulator.Host.Say(loser.Id, "Well played!", 0); // on his results page
        Assert.All(guests, guest => Assert.Single(simulator.SentTo(guest.Id, "message")));

        // Leaving a match that is already over for the player doesn't close his result.
        loser.SendAction("leave");
        simulator.RunUntil(2001, "RESULTS");
        guests[0].SendAction("leave");
        Assert.NotEqual(0, simulator.Host.MatchOf(2001));
        guests[0].SendAction("close");
        Assert.Equal(0, simulator.Host.MatchOf(2001));
    }

    [Theory, InlineData(true), InlineData(false)]
    public void In_a_long_match_a_correct_answer_rebuilds_a_tower(bool knows)
    {
        var simulator = new MatchSimulator();
        var builder = simulator.StartMatch(22, "WAR/TOWERS", people: 1)[0];
        var castle = AttackFirst(simulator, builder, land => land is { Owner: 1, IsCastle: true });
        simulator.RunUntil(2001, "MCQANSWER");
        Assert.False((bool)builder.Game["p2"]!["action"]!);
        builder.MakeMove(knows);
        simulator.RunUntil(2001, picture => picture["phase"]!.ToString() is "TOWERCHANGE" or "CHANGES");
        Assert.Equal((1, true, knows ? 2 : 1, Rules.Castle), builder.GetArea(castle));
    }

    [Theory]
    // In an alliance match both partners must know the answer, to conquer an area as well as to keep one.
    [InlineData(1, true, true, true), InlineData(1, true, false, false)]
    [InlineData(3, true, true, false), InlineData(3, false, true, true)]
    public void In_an_alliance_both_partners_must_know_the_answer(int attacker, bool firstKnows, bool secondKnows, bool isWon)
    {
        var simulator = new MatchSimulator();
        var guests = simulator.StartMatch(12, "WAR");
        simulator.RunUntil(2001, picture =>
        {
            foreach (var guest in guests)
                if (guest is { Phase: "SELECTION", IsMoveAwaited: true }) guest.SendAction("select", guest.Available.First(area => !guest.GetArea(area).IsCastle));
            return guests[0].Phase == "SHOWMARKER" && (int)picture["p" + attacker]!["selection"]! > 0;
        });
        var area = (int)guests[0].Game["p" + attacker]!["selection"]!;
        var owner = guests[0].GetArea(area).Owner;
        Answer(simulator, guests[0], guests[1], firstKnows, secondKnows);
        simulator.RunUntil(2001, picture => picture["phase"]!.ToString() is "CHANGES" or "TOWERCHANGE");
        Assert.Equal(isWon ? attacker : owner, guests[0].GetArea(area).Owner);
    }

    [Fact]
    public void A_tie_is_decided_by_another_guess()
    {
        var simulator = new MatchSimulator();
        var guests = simulator.StartMatch(42, "DRAW");
        simulator.RunUntil(2001, "GQANSWER", "DRAW");
        guests[0].SendAction("guess", 90);
        // "action" stays true after a guess, because clients use it to see who takes part. A second guess doesn't count.
        simulator.Host.Connect(2001);
        Assert.True(guests[0].IsMoveAwaited);
        guests[0].SendAction("guess", 100);
        guests[1].SendAction("guess", 99);
        simulator.RunUntil(2001, "RESULTS");
        Assert.Equal((2, 1), ((int)guests[0].Me["place"]!, (int)guests[1].Me["place"]!));
        Assert.Equal(guests[0].Points(1), guests[0].Points(2));
    }
}
