namespace Vexillora.Areas.Tests;

/// <summary>Tests the list of public rooms with a thousand rooms.</summary>
public class ManyRoomsTests
{
    [Fact]
    public void A_list_of_a_thousand_rooms_opens_the_room_that_was_clicked()
    {
        using var session = new GameSession();
        session.Order("""{"do":"player","userid":$me,"set":{"Trials":[]}}""");
        session.Order("""{"do":"rooms","count":1000}""");
        Main.ChangeScene("FriendlyGameMainScene");
        session.Until(() => session.Shows("Num") && session.Shown<Text>("Num").Value.Length == 4, "their number");

        session.Click("publicRoomsBtn");
        session.Until(() => session.Shows("Normal_item"), "the notes");
        Assert.InRange(session.World.All<Element>().Count(element => element.Name == "Normal_item"), 1, 100); // only visible rows are created

        var list = session.Shown<VirtualList>("scroll");
        list.JumpTo(700);
        session.Wait(.2);
        session.Click("refreshBtn");
        session.Wait(.5);
        var row = list.RowFor(list.FirstRow + 2)!;
        var code = row.Need<Text>("Normal_item/Date").Value;
        session.Click(element => element == row, "a note in the middle");
        session.Until(() => Main.fgData.Exists, "the room");
        Assert.Equal(code, Main.fgData["code"].Text);
    }
}
