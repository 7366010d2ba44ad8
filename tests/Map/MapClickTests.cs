/*
 * Checks which commands reach the server when the player clicks on areas, and which clicks must
 * send none. Each test sets the state with UpdateMatch, empties the list of sent messages with
 * TakeSentCommands so that only later ones count, then clicks and compares. In "available", bit n
 * - 1 stands for area n.
 */
namespace Vexillora.Client.Tests.Map;

/// <summary>Tests the commands that clicks on the map send.</summary>
public sealed class MapClickTests : MapTest
{
    [Fact]
    public void Only_one_area_can_be_chosen_in_a_turn()
    {
        StartMatch();
        UpdateMatch(""" "phase":"SELECTION","available":72 """); // areas 4 and 7
        TakeSentCommands();
        ClickMap(6);
        Assert.Empty(TakeSentCommands());
        ClickMap(7);
        Assert.Equal(["""{"type":"action","action":"select","value":7}"""], TakeSentCommands());
        ClickMap(7);
        ClickMap(4);
        // The choice of area 7 has used up the turn, so area 4 sends nothing although its bit is
        // still set.
        Assert.Empty(TakeSentCommands());
        UpdateMatch(""" "available":8 """);
        // An open panel holds back a click even on an available area.
        UICanvas.ShowPredefOrEmotePanels("EmotePanel");
        ClickMap(4);
        Assert.Empty(TakeSentCommands());
        UICanvas.HidePredefAndEmotePanels();
        ClickMap(4);
        Assert.Single(TakeSentCommands());
    }

    [Theory]
    [InlineData("WINGS:FREE", 6, "wings"), InlineData("WINGS", 1, ""), InlineData("WINGS", 9, ""), InlineData("BUILD", 1, "build"), InlineData("BUILD", 6, ""), InlineData("", 6, "")]
    public void A_click_on_an_area_uses_the_suitable_booster(string boosters, int area, string sent)
    {
        StartMatch();
        UpdateMatch($$""" "phase":"SELECTION","available":256,"boosters":"{{boosters}}" """, 3); // area 9 can be chosen without a booster
        TakeSentCommands();
        ClickMap(area);
        // SingleOrDefault throws on a second message, so a click may send one at most.
        var message = TakeSentCommands().SingleOrDefault() ?? "";
        Assert.Equal(area == 9 ? """{"type":"action","action":"select","value":9}""" : sent == "" ? "" : $$"""{"type":"booster","booster":"{{sent}}","value":{{area}}}""", message);
    }

    [Fact]
    public void A_player_can_suggest_areas_to_his_partner()
    {
        StartMatch(gametype: 12);
        UpdateMatch(""" "phase":"SELECTION","available":4,"p1":{"action":false},"p2":{"action":true} """);
        TakeSentCommands();
        // The second click comes too soon and is dropped; after five seconds the same suggestion
        // goes out again.
        ClickMap(3);
        ClickMap(3);
        ClickMap(1); // the partners' own land
        Assert.Equal(["""{"type":"message","value":0,"message":"#TERID:3"}"""], TakeSentCommands());
        Wait(5);
        ClickMap(3);
        Assert.Single(TakeSentCommands());
        UpdateMatch(""" "p2":{"action":false},"p3":{"action":true} """, 5);
        ClickMap(3); // no suggestions in the turn of the dark lord, the computer player whom the partners fight
        Assert.Empty(TakeSentCommands());

        var before = Colour(7);
        ReceiveAndWait("""{"type":"message","from":2002,"message":"#TERID:7"}""", .2);
        Assert.NotEqual(before, Colour(7));
        // The text after the number makes this message invalid, so it must not tint area 7; the
        // first tint has ended by the time of the check.
        ReceiveAndWait("""{"type":"message","from":2002,"message":"#TERID:7 or 1=1"}""", .5);
        Assert.Equal(before, Colour(7));
    }
}
