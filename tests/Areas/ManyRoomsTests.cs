/*
 * Opens a list of a thousand rooms in a GameSession, scrolls to its middle, refreshes it and
 * clicks a note. The room that opens must have the code that was written on that note.
 */
namespace Vexillora.Areas.Tests;

/// <summary>Tests the list of public rooms with a thousand rooms.</summary>
public class ManyRoomsTests
{
    [Fact]
    public void A_list_of_a_thousand_rooms_opens_the_room_that_was_clicked()
    {
        using var session = new GameSession();
        session.RunTestOrder("""{"do":"player","userid":$me,"set":{"Trials":[]}}""");
        session.RunTestOrder("""{"do":"rooms","count":1000}""");
        Main.ChangeScene("FriendlyGameMainScene");
        // The text must have four characters, as "1000" has, so a shorter number shown earlier
        // doesn't end the wait.
        session.WaitUntil(() => session.IsShown("Num") && session.GetShown<Text>("Num").Value.Length == 4, "their number");

        session.Click("publicRoomsBtn");
        session.WaitUntil(() => session.IsShown("Normal_item"), "the notes");
        Assert.InRange(session.World.All<Element>().Count(element => element.Name == "Normal_item"), 1, 100); // only visible rows are created

        var list = session.GetShown<VirtualList>("scroll");
        list.JumpTo(700);
        session.Wait(.2);
        session.Click("refreshBtn");
        session.Wait(.5);
        // The row is looked up after the refresh, because the test is about the rows which that
        // leaves on the screen.
        var row = list.RowFor(list.FirstRow + 2)!;
        var code = row.Need<Text>("Normal_item/Date").Value;
        session.Click(element => element == row, "a note in the middle");
        session.WaitUntil(() => Main.fgData.Exists, "the room");
        Assert.Equal(code, Main.fgData["code"].Text);
    }
}
