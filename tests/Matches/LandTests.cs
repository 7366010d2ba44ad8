using System.Globalization;
using Vexillora.Server.Matches;

namespace Vexillora.Matches.Tests;

/// <summary>Tests the areas of the map, and how they are distributed before the war.</summary>
public class LandTests
{
    [Fact]
    public void An_area_is_described_by_one_byte()
    {
        var board = new Board(MatchSimulator.Maps["cz"]);
        board.Build(1, 2);
        board.Build(2, 3);
        board[3].Towers = 2;
        board.SetOwner(1, 4, Rules.Taken);
        board.SetOwner(3, 5, Rules.LastTaken);
        board.SetOwner(1, 6, Rules.Taken);
        board[6].Towers = 1;
        board.Conquer(2, 7);
        Assert.Equal("0079B143C44B82", board.ToString()[..14]);
        board.TakeOver(2, 1);
        Assert.Equal("007951", board.ToString()[..6]);
        Assert.Equal(4 + 8 + 64 + 2048, Board.Bits([3, 4, 7, 12]));
    }

    [Fact]
    public void Every_map_is_connected_and_has_positions_for_castles()
    {
        foreach (var map in MatchSimulator.Maps.Values)
        {
            var reached = new List<int> { 1 };
            for (var next = 0; next < reached.Count; next++) reached.AddRange(map.Neighbours(reached[next]).Except(reached));
            Assert.Equal(map.Areas, reached.Count);
            foreach (var seats in new[] { 2, 3 }) Assert.All(map.Places.For(seats), set => Assert.True(set.Distinct().Count() == seats && set.All(area => area <= map.Areas)));
            Assert.NotEmpty(Rules.DuelPicks(map.Areas - 2));
        }
    }

    [Theory]
    // Game type (its first digit is the kind of match), map (with 15, 18 or 19 areas), and the expected number of rounds and turns before the war.
    [InlineData(32, "cz", 4, 12), InlineData(32, "es", 5, 15), InlineData(32, "hu", 6, 16)]
    [InlineData(22, "cz", 4, 12), InlineData(22, "es", 5, 15), InlineData(22, "hu", 5, 15)]
    [InlineData(12, "cz", 6, 6), InlineData(12, "es", 8, 8), InlineData(12, "hu", 8, 8)]
    [InlineData(42, "cz", 3, 13), InlineData(42, "es", 3, 16), InlineData(42, "hu", 3, 17)]
    public void All_areas_are_distributed_before_the_war(int gameType, string map, int rounds, int turns)
    {
        var simulator = new MatchSimulator();
        var guest = simulator.StartMatch(gameType, people: 1, map: map)[0];
        var (round, order) = (0, "");
        simulator.OnSent = (_, _) =>
        {
            if (guest.State == "AREAS") (round, order) = ((int)guest.Game["round"]!, guest.Game["order"]!.ToString());
        };
        simulator.RunUntil(2001, "STATECHANGE", "WAR");
        Assert.Equal((rounds, turns), (round, order.Length));
        Assert.All(Enumerable.Range(1, guest.Areas), area => Assert.True(guest.GetArea(area).Owner > 0));
    }

    [Fact]
    public void The_best_guess_chooses_first_and_the_worst_gets_nothing()
    {
        var simulator = new MatchSimulator();
        var guests = simulator.StartMatch(32, people: 3);
        simulator.RunUntil(2001, "GQANSWER");
        var byGuess = new Dictionary<int, int> { [2001] = 150, [2002] = 101, [2003] = 99 };
        foreach (var guest in guests.Reverse())
        {
            guest.SendAction("guess", byGuess[guest.Id]);
            simulator.Clock.Advance(TimeSpan.FromSeconds(1));
        }
        // 99 and 101 are equally close to the right number, but player 2003 was faster.
        simulator.RunUntil(2001, "GQEVALUATE");
        Assert.Equal([guests[2].SeatNumber, guests[1].SeatNumber, guests[2].SeatNumber], guests[0].Game["order"]!.ToString().Select(digit => digit - '0'));
        Assert.Equal((3, 17), ((int)guests[0].Me["order"]!, (int)guests[0].Me["accuracy"]!));
    }

    [Fact]
    public void A_gift_on_the_map_belongs_to_the_first_owner_of_its_area()
    {
        var simulator = new MatchSimulator();
        var guest = simulator.StartMatch(32, "EASTER", people: 1)[0];
        var gift = simulator.RunUntil(2001, "STATECHANGE", "AREAS")["mapevent"]!;
        var area = (int)gift["area"]!;
        Assert.Equal(("EASTER", 0), (gift["name"]!.ToString(), (int)gift["pnum"]!));
        Assert.Equal(0, guest.GetArea(area).Owner);
        simulator.RunUntil(2001, _ => (int)guest.Game["mapevent"]!["pnum"]! > 0);
        Assert.Equal((area, guest.GetArea(area).Owner), ((int)guest.Game["mapevent"]!["area"]!, (int)guest.Game["mapevent"]!["pnum"]!));
        var finder = guest.GetArea(area).Owner;
        simulator.RunUntil(2001, _ => (int)guest.Game["mapevent"]!["area"]! == 0);
        simulator.RunUntil(2001, "RESULTS");
        Assert.Equal(finder == 1, simulator.Results[2001].Gift);
    }

    [Theory]
    [InlineData("2026-12-25", "CHRISTMAS"), InlineData("2027-01-06", "CHRISTMAS"), InlineData("2027-01-07", "GIFT"), InlineData("2027-02-14", "VALENTINE")]
    [InlineData("2027-03-26", "EASTER"), InlineData("2027-03-29", "EASTER"), InlineData("2027-03-30", "GIFT"), InlineData("2028-04-16", "EASTER"), InlineData("2027-10-31", "HALLOWEEN")]
    public void The_gift_on_the_map_depends_on_the_date(string day, string gift) => Assert.Equal(gift, Holidays.GiftOf(DateTimeOffset.Parse(day + "T12:00Z", CultureInfo.InvariantCulture)));
}
