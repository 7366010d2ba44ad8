namespace Vexillora.Match.Tests;

public class ChoiceQuestionTests : Questions
{
    const string Asked = """
        "question":{"question":"Which besieged city was relieved in 1683 when the winged cavalry charged down the hill at the last moment?","a1":"Constantinople","a2":"Vienna","a3":"Buda","a4":"Belgrade","good":0,"theme":1,"flags":0,"p1ans":0,"p2ans":0,"p3ans":0}
        """;
    const string Confirmed = """{"type":"info","info":"action","action":"answer","userid":2001,"value":2,"good":4,"seconds":3}""";

    /// <summary>Asks a question with four answers, for the player's attack on the second player's castle.</summary>
    void Ask(string more = "", int gametype = 31)
    {
        Tell(Game(gametype, "WAR", "SELECTION"), 1);
        Tell("""{"type":"game","phase":"SHOWMARKER","p1":{"selection":15}}""", .1);
        Say("""{"type":"game","phase":"MCQANSWER","duration":10000,"boosters":"HALF,ANSW:FREE",""" + Asked + more + "}");
        Wait(1 / 30.0);
        Sent();
        Heard();
    }

    string Look(int answer) => Find($"A{answer}/button").Style;

    [Theory]
    [InlineData(null), InlineData(Key.Digit2), InlineData(Key.B)]
    public void An_answer_is_shown_at_once_and_sent_once(Key? key)
    {
        Ask();
        for (var twice = 0; twice < 2; twice++)
            if (key is { } known) Press(known); else Click("A2/button");
        Press(Key.Digit3);
        Assert.Equal(["answer 2 false"], Sent());
        Assert.Equal("answer.pressed", Look(2));
        Wait(1 / 30.0);
        Assert.True(IsSeen("mcqWindow/timerFader"));
        Assert.False(IsSeen("halfBooster"));

        Tell(Confirmed);
        Assert.Equal("answer.own", Look(2));
    }

    [Fact]
    public void Other_messages_dont_change_the_question()
    {
        Ask();
        Wait(2);
        Clock.Advance(TimeSpan.FromSeconds(2)); // the client stood still, but the question's time went on
        Press(Key.B);
        Tell("""{"type":"game","p3":{"points":900}}""");
        Assert.Equal("answer.pressed", Look(2));
        Assert.InRange(World.Find<Bar>("mcqWindow/Line")!.Value, .5f, .6f);
        Assert.DoesNotContain(Heard(), sound => sound.StartsWith("question_appears"));
    }

    [Fact]
    public void Partners_see_the_correct_answer_as_soon_as_they_have_answered()
    {
        Ask(gametype: 11);
        Press(Key.A);
        Tell(Confirmed.Replace("2001", "2002"));
        Assert.Equal(("answer.pressed", "answer"), (Look(1), Look(4)));
        Tell(Confirmed);
        Assert.Equal("answer.good", Look(4));
    }

    [Fact]
    public void The_result_shows_who_gave_which_answer()
    {
        Ask();
        Tell("""{"type":"game","phase":"MCQEVALUATE","duration":4000,"question":{"good":4,"p1ans":2,"p2ans":4,"p3ans":2},"p1":{"action":false}}""");
        string Bars(int answer) => string.Join(" ", Find($"A{answer}").GetAll<Element>().Where(bar => bar.Name == "Bar").Select(bar => bar.Tint));
        string red = GameEngineV2Main.redUI.ToString(), green = GameEngineV2Main.greenUI.ToString(), blue = GameEngineV2Main.blueUI.ToString();
        Assert.Equal(("", $"{red} {blue}", "", green), (Bars(1), Bars(2), Bars(3), Bars(4)));
        Assert.Equal("answer.good", Look(4));
        Heard();
        Wait(3.6);
        Assert.DoesNotContain("timer_beep_short", Heard());
        Press(Key.C);
        Assert.Empty(Sent());

        // The attack continues with another question. Nothing of the first one is shown any more.
        Say("""{"type":"game","phase":"MCQANSWER","p1":{"action":true},""" + Asked + "}");
        Wait(1 / 30.0);
        Assert.Equal("answer", Look(4));
        Press(Key.C);
        Assert.Equal(["answer 3 false"], Sent());
    }

    [Theory]
    [InlineData(10_000, "short 6, short 7, short 8, long 9")]
    [InlineData(2_500, "short 0.5, long 1.5")]
    [InlineData(500, "")]
    public void The_last_seconds_of_a_question_beep(int duration, string beeps)
    {
        Ask($",\"duration\":{duration}");
        var heard = new List<string>();
        for (var frame = 1; frame <= 330; frame++)
        {
            Wait(1 / 30.0);
            heard.AddRange(Heard().Where(sound => sound.StartsWith("timer_beep_")).Select(sound => FormattableString.Invariant($"{sound[11..]} {Math.Round(frame / 30.0, 1)}")));
        }
        Assert.Equal(beeps, string.Join(", ", heard));
    }

    [Fact]
    public void One_booster_can_be_used_for_each_question()
    {
        Ask();
        Wait(.6);
        Click("halfBooster");
        ClickAgain();
        Assert.Equal(["half 0"], Sent());
        Assert.Equal((false, false), (IsSeen("halfBooster"), IsSeen("answBooster")));
        Assert.Single(Heard(), "booster_half");

        // A refused booster can be used again.
        Tell("""{"type":"booster","booster":"half","error":"not_available"}""", 1);
        Assert.Equal((true, true), (IsSeen("halfBooster"), IsSeen("answBooster")));
        Click("halfBooster");
        Assert.Equal(["half 0"], Sent());
        Heard();

        Tell("""{"type":"booster","booster":"half","wrongs":[1,4],"error":""}""", 1);
        Assert.Equal((false, true, true, false), (IsSeen("A1/button"), IsSeen("A2/button"), IsSeen("A3/button"), IsSeen("A4/button")));
        Assert.DoesNotContain("booster_half", Heard());
        Press(Key.A);
        Assert.Empty(Sent());

        Tell("""{"type":"booster","booster":"answ","answers":[10,58]}""", 1);
        Assert.Equal(("58%", .58f, false), (Read("A2/poll"), World.Find<Bar>("A2/Line")!.Value, IsSeen("A3/poll")));

        // With the result, removed answers are shown again, even if the booster's animation is still running.
        Press(Key.B);
        Tell("""{"type":"game","phase":"MCQEVALUATE","question":{"good":2,"p1ans":2,"p2ans":4,"p3ans":0}}""", 1);
        Assert.True(IsSeen("A1/button") && IsSeen("A4/button"));
    }

    [Fact]
    public void A_boosters_effect_is_ignored_after_the_player_has_answered()
    {
        Ask();
        Wait(.6);
        Click("halfBooster");
        Press(Key.A);
        Tell("""{"type":"booster","booster":"half","wrongs":[1,4],"error":""}""", 1);
        Assert.True(IsSeen("A1/button") && IsSeen("A4/button"));
        Wait(7);
        Ask();
        Wait(8.5);
        Click("halfBooster"); // boosters can't be used in the last moments
        Assert.Empty(Sent());
    }

    [Fact]
    public void Answers_removed_by_a_booster_are_removed_again_after_a_reconnect()
    {
        Ask();
        foreach (var left in (int[])[8000, 6000])
        {
            Tell($$"""{"type":"game","phase":"MCQANSWER","duration":{{left}}}""");
            Assert.True(IsSeen("A1/button"));
            Tell("""{"type":"booster","booster":"half","wrongs":[1,4],"error":""}""", 1);
            Assert.Equal((false, true), (IsSeen("A1/button"), IsSeen("A2/button")));
        }
    }

    [Fact]
    public void Spectators_can_rate_the_question_once()
    {
        Ask(""","p1":{"action":false,"selection":0},"p2":{"selection":1,"action":true},"p3":{"action":true}""");
        Wait(.1);
        Press(Key.A);
        Assert.Empty(Sent());
        Assert.Equal((false, false, true), (IsSeen("mcqWindow/timer"), IsSeen("halfBooster"), IsSeen("mcqWindow/questionRateButton")));
        var buttons = Find("mcqWindow/questionRateButton").GetAll<Button>().ToArray();
        foreach (var button in buttons)
        {
            button.Click();
            Wait(.1);
        }
        Assert.Equal(["qrate 1 1"], Sent());
        Assert.Equal([true, false, false], buttons.Select(button => button.Node.Find("pipe")!.Active));
        Click("mcqWindow/questionMarkingButton");
        ClickAgain();
        Assert.Equal(["qmark wrong 1"], Sent());
    }

    [Fact]
    public void The_hosts_screen_shows_how_each_team_has_answered()
    {
        Say("""{"type":"mass","index":0,"host":true,"game":{"gametype":45,"state":"WAR","phase":"MCQREAD","duration":9000,"p1":{"name":"Reds","users":8,"top1good":"Anna"},"p2":{"name":"Blues","users":0},""" + Asked + "}}");
        Wait(1);
        Assert.Equal((true, false), (IsSeen("A4/button"), IsSeen("mcqWindow/hostTopAnswers")));
        Tell("""{"type":"mass","game":{"phase":"MCQREADY","distribution":"1,2,3,2,0,0,0,0"}}""");
        Assert.Equal(["12%", "25%", "38%", "25%"], Enumerable.Range(1, 4).Select(answer => Read($"A{answer}/distribution/P1/Text")));
        Assert.Equal("0%", Read("A3/distribution/P2/Text"));
        Assert.Equal((true, "Anna", false), (IsSeen("mcqWindow/hostTopAnswers/p1/top1"), Read("hostTopAnswers/p1/top1/Name"), IsSeen("hostTopAnswers/p1/top2")));
        Photo("mcq-mass");
    }
}
