using Vexillora.Server.Matches;

namespace Vexillora.Matches.Tests;

public class WholeMatches
{
    [Theory]
    [InlineData(31), InlineData(21), InlineData(11), InlineData(41), InlineData(99), InlineData(34)]
    public void PeopleWhoNeverMoveReachTheEnd(int gameType)
    {
        var house = new House();
        house.Host.Open(new MatchPlan(gameType) { People = [2001] });
        var end = house.RunUntil(2001, "RESULTS");
        Assert.Empty(house.Faults);
        Assert.Equal("END", end["state"]!.ToString());
    }
}
