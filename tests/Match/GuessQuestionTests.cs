/*
 * Tests how the match screen handles questions answered with a number: entering a guess, the two
 * boosters that help with it, and the panels that rank the guesses afterwards. AskQuestion brings
 * the screen to the GQANSWER phase through the messages a server would send and empties the lists
 * of commands and sounds. A test then types or clicks, feeds in further messages, and compares the
 * commands sent or the texts shown. Later messages may name just the changed values; the state
 * built by earlier ones stays in force.
 */
namespace Vexillora.Match.Tests;

public class GuessQuestionTests : QuestionTest
{
    /// <summary>
    /// Holds one property without the closing brace of its message, so whoever appends it must add
    /// the "}". An answer of -1 means that the player has no guess.
    /// </summary>
    const string Asked = """
        "question":{"question":"In which year did the first powered aeroplane fly?","good":0,"theme":4,"flags":0,"p1ans":-1,"p2ans":-1,"p3ans":-1}
        """;

    /// <summary>Asks a question whose answer is a number: for an attack on the area "target", or for free land if it is 0.</summary>
    void AskQuestion(int target = 0)
    {
        ReceiveAndWait(MakeFirstMessage(31, target > 0 ? "WAR" : "AREAS", "SELECTION"), 1);
        // The marker makes p1, the test's own player, the attacker of the area.
        if (target > 0) ReceiveAndWait($$$"""{"type":"game","phase":"SHOWMARKER","p1":{"selection":{{{target}}}}}""", .1);
        ReceiveAndWait("""{"type":"game","phase":"GQANSWER","duration":18000,"boosters":"AVER,RANG","p1":{"action":true},"p2":{"action":true},"p3":{"action":true},""" + Asked + "}", 2.5);
        // Drops what the setup caused, so that a test finds nothing but the results of its own
        // input.
        TakeSentCommands();
        TakeSounds();
    }

    /// <summary>
    /// Types digits, with "&lt;" for Backspace. The key is found by its distance from Digit0, so
    /// other characters would press a wrong key.
    /// </summary>
    void PressKeys(string keys)
    {
        foreach (var key in keys)
            if (key == '<') Press(Key.Backspace); else Press(Key.Digit0 + (key - '0'));
    }

    /// <summary>
    /// DEL on an empty number does nothing, and the second DEL takes back the 8, which leaves
    /// "007". The text keeps its leading zeros while the command carries the number 7. The flag at
    /// the end is false here and true where Enter confirms the guess.
    /// </summary>
    [Fact]
    public void A_number_can_be_entered_with_the_pointer()
    {
        AskQuestion();
        foreach (var key in (string[])["DEL", "0", "0", "8", "DEL", "7"]) Click("numberPanel/" + key);
        Assert.Equal("007", ReadText("numText"));
        Click("numberPanel/OK");
        Assert.Equal(["guess 7 false"], TakeSentCommands());
        Assert.Equal((false, true), (IsVisible("numberPanel"), IsVisible("numText")));
    }

    /// <summary>
    /// The number must fit an int: in 2147483648 the last digit would exceed 2147483647, so it is
    /// ignored and 214748364 remains.
    /// </summary>
    [Theory]
    [InlineData("1903", "1903")]
    [InlineData("2147483648", "214748364")]
    [InlineData("2147483647", "2147483647")]
    [InlineData("12<<34", "34")]
    public void A_number_can_be_entered_with_the_keyboard(string typed, string guess)
    {
        AskQuestion();
        Press(Key.Enter); // nothing is typed yet
        PressKeys(typed);
        Press(Key.Enter);
        Press(Key.Enter);
        // The guess is final after the first Enter: neither the second Enter nor another digit may
        // send a command or change the text.
        PressKeys("5");
        Assert.Equal([$"guess {guess} true"], TakeSentCommands());
        Assert.Equal(guess, ReadText("numText"));
    }

    /// <summary>
    /// A typed guess is moved to the nearest limit, so 2000 becomes 1900. With nothing typed, Enter
    /// sends a number from the range, at least the minimum and below the maximum unless both are
    /// equal. Limits of -40 and -20 are displayed as they are, but the guess is 0 because it can't
    /// be negative.
    /// </summary>
    [Theory]
    [InlineData("5", "1800", "1900", 1800, 1800)]
    [InlineData("2000", "1800", "1900", 1900, 1900)]
    [InlineData("1850", "1800", "1900", 1850, 1850)]
    [InlineData("", "1800", "1900", 1800, 1899)]
    [InlineData("", "7", "7", 7, 7)]
    [InlineData("", "-40", "-20", 0, 0)]
    public void The_telescope_booster_limits_the_guess_to_a_range(string typed, string minimum, string maximum, int from, int to)
    {
        AskQuestion(15);
        Click("rangBooster");
        Assert.Equal(["rang 0"], TakeSentCommands());
        ReceiveAndWait($$"""{"type":"booster","booster":"rang","minimum":{{minimum}},"maximum":{{maximum}},"error":""}""");
        Assert.Equal((minimum, maximum), (ReadText("Minimum/Text"), ReadText("Maximum/Text")));
        PressKeys(typed);
        Press(Key.Enter);
        // The command reads "guess", number, flag; the number is the second word.
        Assert.InRange(int.Parse(TakeSentCommands()[0].Split(' ')[1]), from, to);
    }

    [Fact]
    public void The_parrot_booster_enters_the_average_guess_and_a_lost_reply_unlocks_the_input()
    {
        AskQuestion(15);
        PressKeys("12");
        Click("averBooster");
        TakeSentCommands();
        // The input is locked until the booster's reply arrives, so Enter sends nothing.
        Press(Key.Enter);
        Assert.Empty(TakeSentCommands());
        ReceiveAndWait("""{"type":"booster","booster":"aver","average":1911,"error":""}""");
        Assert.Equal("1911", ReadText("numText"));
        // The average replaced the typed 12 but can be edited: two digits go, 05 comes, and 1911
        // becomes 1905. The repeated reply must not overwrite that.
        PressKeys("<<05");
        ReceiveAndWait("""{"type":"booster","booster":"aver","average":1911,"error":""}"""); // repeated after a reconnect
        Assert.Equal("1905", ReadText("numText"));
        // With the number deleted, Enter falls back to the average.
        PressKeys("<<<<");
        Press(Key.Enter);
        Assert.Equal(["guess 1911 true"], TakeSentCommands());

        AskQuestion(15);
        PressKeys("12");
        Click("rangBooster");
        TakeSentCommands();
        // No reply comes this time. The lock still holds after 2.8 seconds and has ended .4
        // seconds later, with the typed 12 kept.
        Wait(2.8);
        Press(Key.Enter);
        Assert.Empty(TakeSentCommands());
        Wait(.4);
        Press(Key.Enter);
        Assert.Equal(["guess 12 true"], TakeSentCommands());
    }

    [Fact]
    public void A_refused_telescope_booster_sets_no_limits()
    {
        AskQuestion(15);
        Click("rangBooster");
        ReceiveAndWait("""{"type":"booster","booster":"rang","minimum":1800,"maximum":1900,"error":""}""");
        Press(Key.Enter);
        // Nothing was typed, so the guess comes from 1800 to 1899. The booster's own command is
        // still in the list, hence the last entry is read.
        Assert.StartsWith("guess 18", TakeSentCommands()[^1]);

        // The range of the first question doesn't apply to the next two. "" means that the server doesn't reply to the booster.
        foreach (var refusal in (string[])["", """{"type":"booster","booster":"rang","error":"no_booster"}"""])
        {
            AskQuestion(15);
            Click("rangBooster");
            // Without a reply, the wait outlasts the lock of about three seconds; otherwise Enter
            // would be ignored.
            if (refusal != "") ReceiveAndWait(refusal); else Wait(3.1);
            PressKeys("12");
            Press(Key.Enter);
            // Under the old range, 12 would have been raised to 1800.
            Assert.Equal("guess 12 true", TakeSentCommands()[^1]);
        }
    }

    /// <summary>
    /// A GQANSWER message without a question continues the current one, so the typed 18 survives. A
    /// different question text clears both number and range: leftovers would turn the 8 into 188 or
    /// raise it to 1800.
    /// </summary>
    [Fact]
    public void Only_the_same_question_keeps_number_and_range_after_a_reconnect()
    {
        AskQuestion(15);
        Click("rangBooster");
        ReceiveAndWait("""{"type":"booster","booster":"rang","minimum":1800,"maximum":1900,"error":""}""");
        PressKeys("18");
        ReceiveAndWait("""{"type":"game","phase":"GQANSWER","duration":9500}"""); // the same question after a reconnect
        Assert.Equal("18", ReadText("numText"));
        ReceiveAndWait("""{"type":"game","phase":"GQANSWER","duration":9000,"question":{"question":"How many legs has a spider?"}}""");
        PressKeys("8");
        Press(Key.Enter);
        Assert.Equal("guess 8 true", TakeSentCommands()[^1]);
    }

    /// <summary>
    /// Gives name, guess, difference if shown, and rank if highlighted, as in "Rowena Ashdown 3 +2
    /// first".
    /// </summary>
    static string Describe(GuessPanel panel) => $"{panel.Name.Value} {panel.Guess.Value}{(panel.Diff.Active ? " " + panel.Diff.Need<Text>("Text").Value : "")}{(panel.Highlite.Active ? " first" : panel.Highlite2.Active ? " second" : "")}";

    /// <summary>Returns the texts of the players' panels below the question, from left to right.</summary>
    string DescribePanels()
    {
        // An empty input frame arranges the elements, so that the positions used for sorting are
        // current.
        Ui.Handle(new InputFrame());
        return string.Join(", ", Find("infoAction").GetAll<GuessPanel>().Where(panel => panel.Node.Active).OrderBy(panel => ((Element)panel.Node).MiddleInPixels.X).Select(Describe));
    }

    [Fact]
    public void The_closest_guess_wins_or_the_fastest_of_equal_ones()
    {
        AskQuestion();
        // The value -1 tells that Baldwin has guessed without revealing the number; his panel
        // changes from "..." to "+".
        ReceiveAndWait("""{"type":"info","info":"action","action":"guess","userid":2002,"value":-1,"seconds":6}""");
        Assert.Equal("Rowena Ashdown ..., Baldwin the Bold +, Iron Abbess ...", DescribePanels());
        // Baldwin's -1 is as far from 1 as Rowena's 3, and he was faster, so he would win if -1
        // counted as a guess. As a player without one he comes behind her, yet before the slower
        // Iron Abbess.
        const string Result = """{"type":"game","phase":"GQEVALUATE","duration":4500,"question":{"good":1,"p1ans":3,"p2ans":-1,"p3ans":-1},"p1":{"anstime":5200},"p2":{"anstime":4100},"p3":{"anstime":20000}}""";
        ReceiveAndWait(Result, 2);
        Assert.Equal("Rowena Ashdown 3 +2 first, Baldwin the Bold --- second, Iron Abbess ---", DescribePanels());
        // Both guesses are off by 10. The times of the previous message still apply, so Baldwin
        // wins with 4100 against 5200, and the panels change places.
        ReceiveAndWait("""{"type":"game","question":{"good":1000,"p1ans":990,"p2ans":1010}}""", 2);
        Assert.Equal("Baldwin the Bold 1010 +10 first, Rowena Ashdown 990 -10 second, Iron Abbess ---", DescribePanels());
        Assert.EndsWith("1000", ReadText("goodAnswerText"));
    }

    /// <summary>
    /// Times arrive in milliseconds and are shown in seconds with a decimal comma and at least one
    /// decimal: 4170 gives "4,17", 20000 gives "20,0". The texts are sorted as strings, which puts
    /// "20,0" first.
    /// </summary>
    [Fact]
    public void The_answer_times_have_the_languages_number_format()
    {
        Lang.langId = "de";
        AskQuestion();
        ReceiveAndWait("""{"type":"game","phase":"GQEVALUATE","duration":4500,"question":{"good":1,"p1ans":3,"p2ans":2,"p3ans":-1},"p1":{"anstime":5200},"p2":{"anstime":4170},"p3":{"anstime":20000}}""", 2);
        string[] times = [.. Find("infoAction").GetAll<GuessPanel>().Where(panel => panel.Node.Active).Select(panel => panel.Time.Need<Text>("Text").Value).Order()];
        Assert.Equal(["20,0 Sek.", "4,17 Sek.", "5,2 Sek."], times);
    }

    /// <summary>
    /// Here p2 selects the area, so the test's own player defends; AskQuestion can't be used
    /// because it makes p1 the attacker. The third player has no panel, and the strip's p3 slot
    /// shows the attacker.
    /// </summary>
    [Fact]
    public void On_the_defenders_screen_he_is_on_the_left()
    {
        ReceiveAndWait(MakeFirstMessage(31, "WAR", "SELECTION"), 1);
        ReceiveAndWait("""{"type":"game","phase":"SHOWMARKER","p2":{"selection":3}}""", .1);
        ReceiveAndWait("""{"type":"game","phase":"GQANSWER","duration":18000,"p2":{"action":true},""" + Asked + "}");
        Assert.Equal("Rowena Ashdown ..., Baldwin the Bold ...", DescribePanels());
        var strip = World.Find<UICanvasAttackerDefenderArea>("gqWindow/attackerDefenderArea")!;
        Assert.Equal((true, false), (strip.p1.Find("Defender")!.Active, strip.p1.Find("Attacker")!.Active));
        Assert.Equal("Baldwin the Bold", strip.p3.Need<Text>("Text").Value);
    }

    /// <summary>
    /// The distribution counts the good answers per team: 6 of the 8 Reds make 75%. An empty
    /// distribution in the next message must hide the display.
    /// </summary>
    [Fact]
    public void The_host_reads_the_next_question_out_without_the_percentages_of_the_last_one()
    {
        ReceiveMessage("""
            {"type":"mass","index":0,"host":true,"game":{"gametype":45,"gameid":7,"mapid":"CZ","state":"AREAS","phase":"GQREADY","duration":9000,"distribution":"6,9","question":{"question":"When?","good":1903},
            "p1":{"name":"Reds","users":8,"top1good":"Anna","top2good":"Boris","top3good":"Celia"},"p2":{"name":"Blues","users":10,"top1good":"Dora","top2good":"Emil","top3good":"Frida"} } }
            """);
        Wait(1);
        SaveScreenshot("gq-mass");
        Assert.Equal((true, "75%"), (IsVisible("gqWindow/distribution"), ReadText("gqWindow/distribution/P1/Text")));
        ReceiveAndWait("""{"type":"mass","game":{"phase":"GQREAD","distribution":"","question":{"question":"How many?","good":0} } }""");
        Assert.Equal((true, false), (IsVisible("gqWindow/questionText"), IsVisible("gqWindow/distribution")));
    }
}
