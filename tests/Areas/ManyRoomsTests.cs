namespace Vexillora.Areas.Tests;

/// <summary>Tests the list of public rooms with a thousand rooms.</summary>
public class ManyRoomsTests
{
    [Fact]
    public void A_thousand_rooms_hang_there_at_once_and_each_leads_to_the_one_whose_code_it_shows()
    {
        using var evening = new Evening();
        evening.Order("""{"do":"player","userid":$me,"set":{"Trials":[]}}""");
        evening.Order("""{"do":"rooms","count":1000}""");
        Main.ChangeScene("FriendlyGameMainScene");
        evening.Until(() => evening.Shows("Num") && evening.Shown<Text>("Num").Value.Length == 4, "their number");

        evening.Click("publicRoomsBtn");
        evening.Until(() => evening.Shows("Normal_item"), "the notes");
        Assert.InRange(evening.World.All<Element>().Count(element => element.Name == "Normal_item"), 1, 100); // only visible rows are created

        var list = evening.Shown<VirtualList>("scroll");
        list.JumpTo(700);
        evening.Wait(.2);
        evening.Click("refreshBtn");
        evening.Wait(.5);
        var row = list.RowFor(list.FirstRow + 2)!;
        var code = row.Need<Text>("Normal_item/Date").Value;
        evening.Click(element => element == row, "a note in the middle");
        evening.Until(() => Main.fgData.Exists, "the room");
        Assert.Equal(code, Main.fgData["code"].Text);
    }
}
