namespace Vexillora.Client.Tests.Map;

/// <summary>Tests the commands that clicks on the map send.</summary>
public sealed class TapTests : MatchMap
{
    [Fact]
    public void Only_one_area_can_be_chosen_in_a_turn()
    {
        Begin();
        Next(""" "phase":"SELECTION","available":72 """); // areas 4 and 7
        Sent();
        Tap(6);
        Assert.Empty(Sent());
        Tap(7);
        Assert.Equal(["""{"type":"action","action":"select","value":7}"""], Sent());
        Tap(7);
        Tap(4);
        Assert.Empty(Sent());
        Next(""" "available":8 """);
        UICanvas.ShowPredefOrEmotePanels("EmotePanel");
        Tap(4);
        Assert.Empty(Sent());
        UICanvas.HidePredefAndEmotePanels();
        Tap(4);
        Assert.Single(Sent());
    }

    [Theory]
    [InlineData("WINGS:FREE", 6, "wings"), InlineData("WINGS", 1, ""), InlineData("WINGS", 9, ""), InlineData("BUILD", 1, "build"), InlineData("BUILD", 6, ""), InlineData("", 6, "")]
    public void A_click_on_an_area_uses_the_suitable_booster(string boosters, int area, string sent)
    {
        Begin();
        Next($$""" "phase":"SELECTION","available":256,"boosters":"{{boosters}}" """, 3); // area 9 can be chosen without a booster
        Sent();
        Tap(area);
        var message = Sent().SingleOrDefault() ?? "";
        Assert.Equal(area == 9 ? """{"type":"action","action":"select","value":9}""" : sent == "" ? "" : $$"""{"type":"booster","booster":"{{sent}}","value":{{area}}}""", message);
    }

    [Fact]
    public void A_player_can_suggest_areas_to_his_partner()
    {
        Begin(gametype: 12);
        Next(""" "phase":"SELECTION","available":4,"p1":{"action":false},"p2":{"action":true} """);
        Sent();
        Tap(3);
        Tap(3);
        Tap(1); // the partners' own land
        Assert.Equal(["""{"type":"message","value":0,"message":"#TERID:3"}"""], Sent());
        Wait(5);
        Tap(3);
        Assert.Single(Sent());
        Next(""" "p2":{"action":false},"p3":{"action":true} """, 5);
        Tap(3); // the turn of the dark lord, the computer player whom the partners fight; he gets no hints
        Assert.Empty(Sent());

        var before = Colour(7);
        Tell("""{"type":"message","from":2002,"message":"#TERID:7"}""", .2);
        Assert.NotEqual(before, Colour(7));
        Tell("""{"type":"message","from":2002,"message":"#TERID:7 or 1=1"}""", .5);
        Assert.Equal(before, Colour(7));
    }
}
