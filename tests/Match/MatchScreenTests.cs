/*
 * Feeds the match screen with server messages as JSON and then reads the scene back: which named
 * windows are open, which texts are visible, which commands went out and which screen is shown. A
 * test usually sends a detailed first message, from MakeFirstMessage or written out for a mass
 * duel, and then short ones that change a few fields, so each step builds on the state left by the
 * steps before it. The number given to ReceiveAndWait and Wait lets time pass, which the tests of
 * delays and countdowns rely on.
 */
namespace Vexillora.Match.Tests;

/// <summary>Tests which windows the match screen shows in each phase.</summary>
public class MatchScreenTests : MatchScreenTest
{
    /// <summary>
    /// The order of these names matters: Open keeps it, so an expected string has to list its
    /// windows in the same order, as in "mainWaitingWindow leaveBtn".
    /// </summary>
    static readonly string[] windows =
        ["stateChangesWindow", "mainWaitingWindow", "resultsWindow", "OpenMarks", "leaveBtn", "closeBtn", "massGameSpec", "joinWindow", "joinedWindow", "hostWindow", "massHostStartWindow"];

    /// <summary>
    /// Gives "" when none of the listed windows is open. Comparing the whole string also proves
    /// that the other listed windows are closed. A window outside the list, such as
    /// chooseWaitOrBots, needs an assertion of its own.
    /// </summary>
    string Open => string.Join(' ', windows.Where(World.IsOpen));

    [Fact]
    public void Each_phase_shows_its_windows()
    {
        ReceiveAndWait("""{"type":"info","info":"gamewait","gametype":31,"seconds":20}""", 1);
        Assert.Equal("mainWaitingWindow leaveBtn", Open);
        SaveScreenshot("wait");
        ReceiveAndWait("""{"type":"info","info":"gamewait","gametype":12,"robot":true,"seconds":15}""", 1);
        Assert.True(World.IsOpen("chooseWaitOrBots"));
        SaveScreenshot("wait-robots");

        ReceiveAndWait(MakeFirstMessage(31, "AREAS", "STATECHANGE"), 1);
        Assert.Equal("stateChangesWindow OpenMarks", Open);
        SaveScreenshot("banner");
        // The short messages here name only a phase, so the state AREAS from the first message
        // still holds. The banner has to go while OpenMarks stays.
        ReceiveAndWait("""{"type":"game","phase":"SELECTION"}""");
        Assert.Equal("OpenMarks", Open);
        SaveScreenshot("selection");
        ReceiveAndWait("""{"type":"game","phase":"GQANSWER"}""");
        Assert.Equal("", Open);
        ReceiveAndWait("""{"type":"game","state":"WAR","phase":"TURNCHANGE","p1":{"points":0}}""");
        Assert.Equal("leaveBtn", Open); // a player who has lost everything can leave
        ReceiveAndWait("""{"type":"game","state":"END","phase":"RESULTS"}""");
        Assert.Equal("resultsWindow", Open);
    }

    [Fact]
    public void Enter_closes_the_results_only_after_a_short_delay()
    {
        ReceiveAndWait(MakeFirstMessage(31, "WAR", "GQANSWER"), 1);
        // Empties the list of sent commands, so that the counts below concern only the Enter key.
        TakeSentCommands();
        ReceiveAndWait("""{"type":"game","state":"END","phase":"RESULTS"}""", .1);
        // This first Enter comes .1 after the results and must do nothing. The second must send
        // exactly one command: Assert.Single would also fail if the early key had been stored and
        // led to a second one.
        Ui.Handle(new InputFrame { Keys = [new(Key.Enter)] });
        Assert.Equal(("resultsWindow", 0), (Open, TakeSentCommands().Length));
        Press(Key.Enter);
        Assert.Contains("close", Assert.Single(TakeSentCommands()).Split(' '));
    }

    /// <summary>
    /// The message is drawn before the match, must be hidden during it in all four rows, and may
    /// return only afterwards. It returns just in the first row, a plain message on HomeScene. The
    /// others differ from that row by their callback, by asking something or by their screen, and
    /// are dropped.
    /// </summary>
    [Theory]
    [InlineData("HomeScene", "", false, true)]
    [InlineData("HomeScene", "CONN_ON_CLOSED", false, false)] // a message about a lost connection, outdated when a match begins
    [InlineData("HomeScene", "ROOM_INVITED", true, false)]
    [InlineData("WaitingScene", "", false, false)] // a message about why the player has to wait, outdated when a match begins
    public void Only_ordinary_messages_wait_for_the_end_of_a_match(string screen, string callback, bool asks, bool waits)
    {
        Main.clientState = "CLIENT_READY";
        Main.LoadScene(screen);
        Wait(1);
        Main.AlertDraw("", "Hear, hear!", true, asks, callback);
        ReceiveAndWait(MakeFirstMessage(31, "WAR", "SELECTION"), 2);
        Assert.Equal((Main.MatchScene, false), (Screen, Texts.Contains("Hear, hear!")));
        // Changing to another screen ends the stay in the match, and a message that has waited
        // must appear now.
        Main.ChangeScene("MarketScene");
        Wait(2);
        Assert.Equal(("MarketScene", waits), (Screen, Texts.Contains("Hear, hear!")));
    }

    [Theory]
    [InlineData("""{"type":"game","question":{"flags":1}}""")]
    [InlineData("""{"type":"game","question":{"theme":21}}""")]
    [InlineData("""{"type":"game","question":{"theme":0}}""")]
    public void Some_questions_cant_be_reported(string message)
    {
        ReceiveAndWait(MakeFirstMessage(31, "WAR", "SELECTION"), 1);
        // Without this check the test could pass although the window had never opened. The next
        // message contains nothing but a question, so the phase stays SELECTION and the question
        // alone has to close OpenMarks.
        Assert.True(World.IsOpen("OpenMarks"));
        ReceiveAndWait(message);
        Assert.False(World.IsOpen("OpenMarks"));
    }

    [Fact]
    public void The_leave_button_is_locked_only_for_a_moment()
    {
        ReceiveAndWait("""{"type":"info","info":"gamewait","gametype":31,"seconds":20}""", 1);
        var leave = UICanvas.instance!.leaveBtn;
        Click("leaveBtn");
        Assert.False(leave.Get<Button>()!.Enabled);
        Assert.True(World.IsOpen("RIBBON_LOADING"));
        // No server message arrives in between, so the lock has to end through time alone.
        Wait(3.1);
        Assert.True(leave.Get<Button>()!.Enabled);
    }

    [Theory]
    [InlineData("WAR", "SELECTION"), InlineData("END", "RESULTS")]
    public void A_notice_is_shown_while_the_server_is_slow_to_close_a_match(string state, string phase)
    {
        ReceiveAndWait(MakeFirstMessage(31, state, phase), 1);
        // A match can be left by closing its results or while it is still running. For the second
        // way the callback is called directly, without a click on the leave button first.
        if (state == "END") Click("CloseResults");
        else UICanvas.instance!.ON_LEAVE_CLICK_ALERT_CALLBACK();
        Wait(1.1);
        Assert.True(IsShown("SlowNetwork"));
        ReceiveAndWait("""{"type":"info","info":"gameclosed"}""");
        Assert.False(IsShown("SlowNetwork"));
    }

    /// <summary>
    /// Halves are rounded to the even neighbour: 1 of 8 is 12.5 and gives 12, while 3 of 8 is 37.5
    /// and gives 38. A maximum of zero gives 0% instead of a division by zero, and 3 of 2, which
    /// would be 150, is capped at 100.
    /// </summary>
    [Theory]
    [InlineData(1, 8, 12), InlineData(3, 8, 38), InlineData(1, 3, 33), InlineData(5, 0, 0), InlineData(0, 0, 0), InlineData(3, 2, 100)]
    public void Fractions_are_shown_as_percentages(float act, float max, int percent) => Assert.Equal(percent + "%", UICanvas.GetPercentString(act, max));

    /// <summary>
    /// As with the windows, the expected strings have to follow this order.
    /// </summary>
    static readonly string[] sections = ["friendInviteGo", "starsGo", "shieldsGo", "pointDetailsGo", "tournamentCupsGo", "earlyLeaveGo", "chat"];

    /// <summary>
    /// Practice (33) and the unknown type 99 open none of the sections. An early leave replaces the
    /// usual ones: type 31 shows four in the first row, but only earlyLeaveGo in the last. Type and
    /// points also form the screenshot's name, so each pair should occur only once.
    /// </summary>
    [Theory]
    [InlineData(31, 740, false, "friendInviteGo starsGo shieldsGo pointDetailsGo")]
    [InlineData(42, 370, false, "friendInviteGo starsGo shieldsGo pointDetailsGo chat")]
    [InlineData(12, 0, false, "friendInviteGo starsGo pointDetailsGo chat")]
    [InlineData(34, 3, false, "friendInviteGo starsGo pointDetailsGo tournamentCupsGo")]
    [InlineData(33, 0, false, "")]
    [InlineData(99, 0, false, "")]
    [InlineData(31, 0, true, "earlyLeaveGo")]
    public void Each_kind_of_match_has_its_own_results(int gametype, int points, bool early, string expected)
    {
        // The added JSON starts with a comma because it continues the first message. The flag is
        // spelled out by hand since C# would write a bool as "True", which isn't valid JSON.
        ReceiveAndWait(MakeFirstMessage(gametype, "END", "RESULTS", $$""","result":{"season_points":{{points}},"daily_score":2,"early_leave":{{(early ? "true" : "false")}},"points1":100,"points2":36,"points3":62.5,"points4":45.6,"points5":88}"""), 3);
        Assert.Equal(expected, string.Join(' ', sections.Where(World.IsOpen)));
        Assert.True(World.IsOpen("CloseResults"));
        // Comparing with the condition checks both directions: the practice text must appear for
        // 33 and must be missing for every other type.
        Assert.Equal(gametype == 33, Texts.Any(text => text.Contains(Lang.Get("game_end_practice"))));
        SaveScreenshot($"results-{gametype}-{points}");
    }

    /// <summary>
    /// The verdict is computed from the points: 3400 - 2900 gives 500, and equal points give the
    /// text about the last question. Without any points the castle has fallen, and the leader's
    /// total is named instead of a difference. Second place is a "Defeat" in the duel 41, but not
    /// in 21. In 11 the partners' points are added, 2900 + 1100 = 4 000.
    /// </summary>
    [Theory]
    [InlineData(31, 1, 3400, 2900, "Victory!", "You won, 500 points ahead of Baldwin the Bold.")]
    [InlineData(31, 1, 2900, 2900, "Victory!", "You and Baldwin the Bold were tied. The last question was yours!")]
    [InlineData(21, 2, 2900, 4400, "Second place", "Baldwin the Bold won, 1 500 points ahead of you.")]
    [InlineData(31, 3, 0, 4400, "Third place", "Your castle has fallen. Baldwin the Bold leads with 4 400 points.")]
    [InlineData(41, 2, 2900, 4400, "Defeat", "Baldwin the Bold won, 1 500 points ahead of you.")]
    [InlineData(11, 1, 2900, 1100, "Victory!", "You two: 4 000 points. The Dark Lord: 1 800.")]
    public void The_results_say_who_has_won_and_by_how_many_points(int gametype, int place, int mine, int others, string headline, string verdict)
    {
        ReceiveAndWait(MakeFirstMessage(gametype, "END", "RESULTS"));
        // This message leaves p3 out, so the Dark Lord's 1 800 points come from the first message.
        // The spaces between closing braces are needed: in a string with $$, two in a row would be
        // taken for the end of an interpolation.
        ReceiveAndWait($$"""{"type":"game","p1":{"place":{{place}},"points":{{mine}} },"p2":{"place":{{(place == 1 ? 2 : 1)}},"points":{{others}} } }""");
        Assert.Equal((headline, verdict), (World.Find<Text>("Headline/Title")!.Value, World.Find<Text>("verdict")!.Value));
    }

    /// <summary>
    /// p2 and p3 both have 1800 points, but the server gives p3 the second place. The verdict has
    /// to follow the place and not the order of the seats, so it names "Second", with 2900 - 1800 =
    /// 1 100 points.
    /// </summary>
    [Fact]
    public void With_equal_points_the_results_name_the_same_second_as_the_podium()
    {
        ReceiveAndWait(MakeFirstMessage(31, "END", "RESULTS"));
        ReceiveAndWait("""{"type":"game","p1":{"place":1,"points":2900},"p2":{"place":3,"points":1800,"name":"Third"},"p3":{"place":2,"points":1800,"name":"Second"}}""");
        Assert.Equal("You won, 1 100 points ahead of Second.", World.Find<Text>("verdict")!.Value);
    }

    /// <summary>
    /// The empty third seat has 0 points, just like the Blues. The verdict must still name the
    /// Blues, who have place 2, and the lead is the full 5200 - 0.
    /// </summary>
    [Fact]
    public void The_winners_of_a_mass_duel_read_which_team_they_have_beaten()
    {
        ReceiveAndWait("""
            {"type":"mass","index":1,"joined":1,"game":{"type":"game","gametype":45,"gameid":777,"mapid":"CZ","state":"END","phase":"RESULTS",
            "p1":{"userid":1,"name":"Reds","points":5200,"place":1},"p2":{"userid":2,"name":"Blues","points":0,"place":2},"p3":{"userid":0,"name":"","points":0} } }
            """);
        Assert.Equal("You won, 5 200 points ahead of Blues.", World.Find<Text>("verdict")!.Value);
    }

    [Fact]
    public void One_line_says_whose_turn_it_is_and_what_has_happened()
    {
        // A closed callout counts as "", so text that may still be in the hidden element isn't
        // mistaken for a message.
        string Line() => World.IsOpen("callout") ? World.Find<Text>("callout/Words")!.Value : "";
        ReceiveAndWait(MakeFirstMessage(31, "WAR", "SELECTION"), .5);
        Assert.Equal("Attack!", Line());
        Wait(1);
        // Half a second after the pointer has moved, the line must be gone.
        Ui.Handle(new InputFrame { Pointer = new(600, 300) });
        Wait(.5);
        Assert.Equal("", Line());

        // The player's time runs out. Then he conquers the second player's castle.
        ReceiveAndWait("""{"type":"game","phase":"TURNCHANGE","turn":2,"p1":{"action":false}}""", .5);
        Assert.Equal("Time’s up! Your turn is over.", Line());
        var areas = GameEngineV2Main.gameData!.areas;
        // The areas string holds two characters per area, and areas are numbered from 1. Area n
        // therefore starts at index 2n - 2: area 3 has the characters 4 and 5. The castle is
        // looked up because its number depends on the map in the first message.
        var castle = Enumerable.Range(1, areas.Length / 2).First(area => Vexillora.Client.Map.MapAreaData.Of(areas, area) is { is_base: true, owner: 2 });
        ReceiveAndWait($$"""{"type":"game","phase":"CHANGES","areas":"{{areas.Remove(2 * castle - 2, 2).Insert(2 * castle - 2, "41")}}"}""", 3);
        Assert.Equal("You have conquered Baldwin the Bold’s castle!", Line());

        // A choice in time needs no message.
        ReceiveAndWait("""{"type":"game","phase":"SELECTION","turn":3,"p1":{"action":true}}""", .5);
        // This tells the client that the player has made his selection. When his action then ends,
        // no line may appear, unlike above, where it ended without a selection and the line said
        // that time was up.
        ReceiveAndWait("""{"type":"info","info":"action","action":"select","userid":2001,"value":3}""");
        ReceiveAndWait("""{"type":"game","phase":"SHOWMARKER","p1":{"action":false}}""", 3);
        Assert.Equal("", Line());

        // A message disappears after a while, so that it doesn't cover the map.
        ReceiveAndWait("""{"type":"game","phase":"SELECTION","turn":5,"p1":{"action":true}}""", 1);
        Assert.Equal("Attack!", Line());
        Wait(2);
        Assert.Equal("", Line());

        // No message covers the results.
        ReceiveAndWait("""{"type":"game","phase":"SELECTION","turn":4,"p1":{"action":true}}""", .5);
        // The results come while "Attack!" is still shown. One second has passed at the assertion,
        // and the block above shows that the line would still be there by then, so it is the
        // results that must remove it.
        ReceiveAndWait("""{"type":"game","state":"END","phase":"RESULTS","p1":{"action":false}}""", .5);
        Assert.Equal("", Line());
    }

    [Fact]
    public void A_new_match_replaces_the_results_of_the_last_one()
    {
        ReceiveAndWait(MakeFirstMessage(31, "END", "RESULTS"), 1);
        // Replacing 501 gives the second match an id of its own, which the assertion on gameid
        // uses to prove that the old state is gone. The first match is never closed by the server.
        ReceiveAndWait(MakeFirstMessage(41, "WAR", "SELECTION").Replace("501", "502"), 1);
        Assert.Equal((502, "Rowena Ashdown", Main.MatchScene), (GameEngineV2Main.gameData!.gameid, GameEngineV2Main.myPlayer!.name, Screen));
        Assert.False(World.IsOpen("resultsWindow"));
        Assert.Contains("Baldwin the Bold", Texts);
    }

    [Fact]
    public void A_player_against_all_is_asked_before_he_ends_a_mass_duel_for_everybody()
    {
        // With "solo" and index 1 the local player is alone against all, and leaving ends the
        // match. That is why another question is expected here than the alert_leave_game that a
        // spectator with index 0 gets.
        ReceiveAndWait("""{"type":"mass","index":1,"joined":1,"game":{"gametype":45,"state":"WAR","phase":"SELECTION","duration":9000,"solo":true,"p1":{"name":"One","users":1,"points":1000},"p2":{"name":"All","users":7}}}""", 1);
        Click("massLeaveBtn");
        Wait(.5);
        Assert.Contains(Lang.Get("mass_alert_close_game"), Texts);
    }

    [Fact]
    public void A_question_about_leaving_a_mass_duel_closes_with_the_match()
    {
        const string Before = """{"type":"mass","index":0,"game":{"gametype":45,"gameid":7,"state":"WAR","phase":"SELECTION","duration":9000,"p1":{"name":"One","users":1},"p2":{"name":"All","users":7}}}""";
        ReceiveAndWait(Before, 1);
        Click("massLeaveBtn");
        // The same message with another state and phase keeps gameid 7, so it continues the match
        // instead of starting one. The dialog opened by the click must not stay above the results.
        ReceiveAndWait(Before.Replace("WAR", "END").Replace("SELECTION", "RESULTS"), 1);
        Assert.Equal(("resultsWindow massGameSpec", false), (Open, IsShown("AlertDialog")));
    }

    [Fact]
    public void A_match_that_is_closed_while_its_screen_loads_is_left()
    {
        Storage.Settings.Set("tos", "ok");
        Main.myData = MakePlayerData("""{"userid":2001}""");
        // ReceiveMessage is used without waiting, so that gameclosed arrives before the screen has
        // had time to load. The player must then end up in HomeScene and still read why.
        ReceiveMessage("""{"type":"mass","index":0,"game":{"gametype":45,"gameid":7,"state":"START","phase":"INIT","duration":90000,"p1":{"name":"One"},"p2":{"name":"All"}}}""");
        ReceiveAndWait("""{"type":"info","info":"gameclosed","gameid":7,"error":"match_ended"}""", 2);
        Assert.Equal(("HomeScene", true), (Screen, IsTextShown("massgame_a_ended")));
    }

    [Fact]
    public void Developers_can_leave_a_mass_duel_like_everybody_else()
    {
        Main.developerMode = true;
        ReceiveAndWait("""{"type":"mass","index":0,"game":{"gametype":45,"state":"WAR","phase":"SELECTION","duration":9000,"p1":{"name":"One","users":1},"p2":{"name":"All","users":7}}}""", 1);
        ReceiveAndWait("""{"type":"mass","game":{"phase":"SHOWMARKER"}}""");
        Click("massLeaveBtn");
        Wait(.5);
        Assert.Contains(Lang.Get("alert_leave_game"), Texts);
    }

    /// <summary>
    /// The promotion goes before the offer: 3 leads to SavePointsScene without ads, but to
    /// GameEndPromoScene with them. A waiting reward suppresses the promotion, and with no offer
    /// left the player goes to HomeScene.
    /// </summary>
    [Theory]
    [InlineData(3, false, "", "SavePointsScene")]
    [InlineData(0, false, "", "HomeScene")]
    [InlineData(3, true, "", "GameEndPromoScene")]
    [InlineData(0, true, "LEVELUP", "HomeScene")]
    public void The_screen_after_the_results_depends_on_offers_and_rewards(int offer, bool ads, string reward, string scene)
    {
        Storage.Settings.Set("tos", "ok");
        Main.myData = JsonValue.Parse($$"""{"userid":2001,"name":"Rowena","sex":2,"scores":{"daily_season_offer":{{offer}}},"market":{"interstitial_enabled":{{(ads ? "true" : "false")}}} }""");
        if (reward != "") Main.rewardData = JsonValue.Parse($$"""{"type":"reward","reward":"{{reward}}","value":"{{reward}}"}""");
        ReceiveAndWait(MakeFirstMessage(31, "END", "RESULTS"), 1);
        // Nothing is clicked here; the server's gameclosed alone makes the client leave the
        // results.
        ReceiveAndWait("""{"type":"info","info":"gameclosed"}""", 1);
        Assert.Equal(scene, Screen);
    }

    [Fact]
    public void Players_can_join_and_leave_the_teams_of_a_mass_duel()
    {
        // "next" is in milliseconds: 90000 are 90 seconds, and after one second 89 are left, which
        // is the 1'29" checked below. The next message has no "next", so the countdown must go on
        // from the old value and not restart.
        ReceiveAndWait("""{"type":"mass","index":0,"game":{"gametype":45,"state":"START","phase":"INIT","next":90000,"code":1234,"hosted":true,"solo":true,"p1":{"name":"Reds","users":12},"p2":{"name":"Blue Army","users":7}}}""", 1);
        Assert.Equal("massGameSpec joinWindow", Open);
        Assert.False(World.Find<Button>("joinValue1Btn")!.Enabled); // this team belongs to the player who plays against all others
        Assert.Contains("1'29\"", Texts);
        SaveScreenshot("mass-join");
        ReceiveAndWait("""{"type":"mass","index":2,"joined":1,"game":{"phase":"INIT","p2":{"users":8}}}""", 1);
        Assert.Equal("massGameSpec joinedWindow", Open);
        Assert.Contains(Texts, text => text is "1'28\"" or "1'27\""); // the countdown continues after a message
        SaveScreenshot("mass-joined");
        ReceiveAndWait("""{"type":"mass","index":0,"host":true,"action":true,"game":{"phase":"INIT"}}""", 1);
        Assert.Equal("massGameSpec hostWindow massHostStartWindow", Open);
        SaveScreenshot("mass-host");
        // The host can read the right answer, 1683, as soon as the question is ready. Label and
        // number have to be in the same text.
        ReceiveAndWait("""{"type":"mass","game":{"state":"WAR","phase":"GQREADY","question":{"good":1683}}}""");
        Assert.Contains(Texts, text => text.StartsWith(Lang.Get("mass_host_w_ready"), StringComparison.Ordinal) && text.Contains("1683"));
    }
}
