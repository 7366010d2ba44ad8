namespace Vexillora.Match.Tests;

public class RoundMarkerTests : QuestionTest
{
    /// <summary>Describes the strip that shows a match's stages and turns, such as "BASES AREAS2 r g b (3r g b* WAR END".</summary>
    /// <returns>
    /// Names of all stages. The current stage has the number of its round, such as "AREAS2", and is followed by its turns. Each turn is the first
    /// letter of its player's colour ("d" for black), or "-" if the player isn't known yet. "(3" stands before the three turns of the current round,
    /// and "*" after the current turn.
    /// </returns>
    string DescribeStrip()
    {
        var marker = World.Find<UICanvasRoundMarkerBase>(UICanvas.instance!.roundMarker!.Name)!;
        var group = marker.Rail.Elements.Last(group => group.ActiveSelf && group.Children.Count > 0);
        return string.Join(" ", group.Elements.Select(Letters).Where(letters => letters != ""));

        string Letters(Element item)
        {
            if (item.Find("label") is Text round) return item.Name + round.Value;
            if (item.Find<Element>("Bg") is not { } chip) return "";
            var length = item.Find("ROUND") is not Element frame ? 0 : frame.Height.Units == 30 ? frame.Width.Units / 26 : frame.Height.Units / 24;
            string[] colors = ["", $"{GameEngineV2Main.redUI}", $"{GameEngineV2Main.greenUI}", $"{GameEngineV2Main.blueUI}", $"{GameEngineV2Main.blackUI}"];
            return (length > 0 ? $"({length}" : "") + "-rgbd"[Array.IndexOf(colors, chip.Tint)] + (item.Find("TURN") is null ? "" : "*");
        }
    }

    static string Areas(int count, int free = 0) => string.Concat(Enumerable.Repeat("00", free).Concat(Enumerable.Repeat("43", count - free)));

    [Theory]
    // Game type (the first digit is the kind of match), stage, round, turn, seat of the player in each turn, number of areas, how many are free, and
    // the strip as DescribeStrip returns it.
    [InlineData(31, "AREAS", 2, 3, "123123123123", 15, 0, "BASES AREAS2 r g b (3r g b* r g b r g b WAR END")]
    [InlineData(31, "AREAS", 1, 1, "1203", 14, 0, "BASES AREAS1 (3r* g - b - - - - - - - WAR END")]
    [InlineData(31, "WAR", 2, 0, "123231", 15, 0, "BASES AREAS WAR2 r g b (3g b r END")]
    [InlineData(31, "WAR", 2, 4, "123231", 15, 0, "BASES AREAS WAR2 r g b (3g b r END")]
    [InlineData(41, "AREAS", 1, 4, "1212121", 19, 0, "BASES AREAS1 (7r b r b* r b r - - - - - - - - - - WAR END")]
    [InlineData(41, "AREAS", 3, 1, "", 15, 0, "BASES AREAS3 - - - - - - - - - - (3-* - - WAR END")]
    [InlineData(41, "AREAS", 1, 1, "12", 16, 0, "BASES AREAS1 r b - - - - - - - - - - - - WAR END")]
    [InlineData(41, "WAR", 3, 2, "1212121212", 15, 0, "BASES AREAS WAR3 r b r b (2r b* r b r b END")]
    [InlineData(11, "AREAS", 3, 1, "1212", 15, 0, "BASES AREAS3 b g b* g WAR END")]
    [InlineData(11, "WAR", 1, 3, "123123", 15, 0, "BASES AREAS WAR1 (3b g d* b g d END")]
    [InlineData(21, "BASES", 1, 1, "312", 15, 0, "BASES1 b r g AREAS REST WAR END")]
    [InlineData(21, "REST", 4, 0, "123", 15, 6, "BASES AREAS REST4 r g b - - - - - WAR END")]
    public void The_strip_shows_the_turns_of_every_kind_of_match(int kind, string state, int round, int turn, string order, int areas, int free, string strip)
    {
        ReceiveAndWait(MakeFirstMessage(kind, state, "SELECTION"));
        ReceiveAndWait($$"""{"type":"game","round":{{round}},"turn":{{turn}},"order":"{{order}}","areas":"{{Areas(areas, free)}}"}""");
        Assert.Equal(strip, DescribeStrip());
        Ui.Resize(1024, 768); // in this window the strip is at the top
        Wait(.1);
        Assert.Equal(strip, DescribeStrip());
    }

    [Fact]
    public void The_strip_shows_each_players_colour_when_his_castle_appears()
    {
        const string Castles = "C3F94343C3C34379838343434383B9";
        ReceiveAndWait(MakeFirstMessage(31, "BASES", "STATECHANGE").Replace(Castles, Areas(15, 15)), 1);
        var seen = new List<string> { DescribeStrip() };
        ReceiveMessage($$"""{"type":"game","phase":"CHANGES","duration":5000,"areas":"{{Castles}}"}""");
        for (var frame = 0; frame < 140; frame++)
        {
            Wait(1 / 30.0);
            if (DescribeStrip() != seen[^1]) seen.Add(DescribeStrip());
        }
        Assert.Equal(["- - -", "r - -", "r g -", "r g b"], seen.Select(strip => strip[7..12]));
    }

    [Fact]
    public void The_strip_is_hidden_during_questions_and_animates_a_change_of_stage()
    {
        Ui.Resize(1024, 768);
        ReceiveAndWait(MakeFirstMessage(31, "AREAS", "SELECTION"), 1);
        var marker = UICanvas.instance!.roundMarker!;
        ReceiveAndWait("""{"type":"game","phase":"GQANSWER"}""");
        Assert.False(marker.Active);
        ReceiveAndWait("""{"type":"game","state":"WAR","phase":"STATECHANGE"}""", .2);
        Element First(string group) => marker.Need<Element>(group).Elements.First();
        Assert.True(First("areasGo").ShiftY < 0 && First("warGo").ShiftY > -50);
        Wait(1.5);
        Assert.Equal((-50, 0), (First("areasGo").ShiftY, First("warGo").ShiftY));
        ReceiveAndWait("""{"type":"game","phase":"SELECTION"}""");
        Assert.Equal((false, 0), (First("areasGo").Active, First("warGo").ShiftY));
        SaveScreenshot("strip", 1024, 768);
        ReceiveAndWait("""{"type":"game","state":"DRAW","phase":"STATECHANGE"}""", .2);
        Assert.False(marker.Need<Element>("Rail").Active); // a tie-break has no list of turns
    }
}
