using Vexillora.Client.Map;

namespace Vexillora.Client.Tests.Map;

/// <summary>Tests the players' soldiers at the lower edge of the match screen.</summary>
public sealed class PlayerSoldierTests : MapTest
{
    static SoldierPlace Seat(int number) => Area3D.instance!.playerboxSoldiers!.Need<SoldierPlace>($"p{number}");

    [Fact]
    public void The_winner_keeps_his_confetti_when_the_results_arrive_again()
    {
        StartMatch("END", "RESULTS");
        Assert.Equal([1], Celebrating());
        UpdateMatch(""" "phase":"RESULTS" """);
        Assert.Equal([1], Celebrating());
        UpdateMatch(""" "phase":"RESULTS","p1":{"place":2},"p2":{"place":1} """); // a player who is out early sees the places of that moment
        Assert.Equal([2], Celebrating());

        static IEnumerable<int> Celebrating() => new[] { 1, 2, 3 }.Where(seat => Seat(seat).Soldier.Node.Find("confettiFallingFX") is { ActiveSelf: true });
    }

    [Fact]
    public void After_a_lost_connection_the_soldiers_whose_castles_have_appeared_are_in_view()
    {
        StartMatch("START", "INIT", gametype: 21, areaStates: "000000000000000000000000000000");
        Assert.All([1, 2, 3], seat => Assert.True(Seat(seat).Y < 0));
        Main.reconnectToGame = true;
        UpdateMatch($$""" "state":"BASES","phase":"CHANGES","areas":"{{AreaStates[..10]}}00000000000000000000" """, 1.2); // the castles of the first two players
        Assert.Equal([true, true, false], new[] { 1, 2, 3 }.Select(seat => Seat(seat).Y > 0));
        UpdateMatch($$""" "phase":"CHANGES","areas":"{{AreaStates}}" """, 1);
        Assert.All([1, 2, 3], seat => Assert.True(Seat(seat).Y > 0));
    }
}
