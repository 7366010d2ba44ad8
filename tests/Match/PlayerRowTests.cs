/*
 * Clicks the buttons in the players' panels, sends messages in their names and checks what the
 * panels show. The panels exist only once a match is on the screen, so each test sends a first
 * message before it uses Row or Press. Opened panels, muted players and the lists of sentences and
 * emotes are kept between the steps of a test, so the order of its clicks matters.
 */
namespace Vexillora.Match.Tests;

/// <summary>Tests the players' panels at the lower edge of the match screen, and the messages that players send each other.</summary>
public class PlayerRowTests : MatchScreenTest
{
    /// <summary>
    /// Searches again on each call, and Single fails unless exactly one row has this number. The
    /// number is the seat in the server's message and not the place on the screen.
    /// </summary>
    UICanvasPlayerBoxPlayerRow Row(int seat) => UICanvas.instance!.playerbox.act!.GetAll<UICanvasPlayerBoxPlayerRow>().Single(row => row.gpId == seat);

    /// <summary>
    /// Clicks the button itself instead of a point on the screen, then waits until the panel has
    /// had time to react.
    /// </summary>
    void Press(int seat, string button)
    {
        Row(seat).Node.Need<Button>(button).Click();
        Wait(.3);
    }

    [Fact]
    public void A_players_panel_opens_and_shows_his_statistics()
    {
        ReceiveAndWait(MakeFirstMessage(31, "WAR", "SELECTION"), 1);
        Press(1, "Face");
        Press(2, "Face");
        Press(3, "Face"); // a computer player has no statistics
        Assert.Equal(["open", "open", "closed"], new[] { 1, 2, 3 }.Select(seat => Row(seat).state));
        Assert.Equal("41 000", Row(1).Node.Need<Text>("season_best").Value);
        SaveScreenshot("rows-open");
        // New points must appear in the open panel without closing it.
        ReceiveAndWait("""{"type":"game","phase":"CHANGES","p1":{"points":3800}}""", 1);
        Assert.Equal("open", Row(1).state);
        Assert.Equal("3 800", Row(1).Node.Need<Text>("Point").Value);
        Click("closePanel");
        Wait(.3);
        Assert.Equal("closed", Row(2).state);
        Press(2, "Face");
        ReceiveAndWait("""{"type":"game","phase":"MCQANSWER"}"""); // the panel would cover the question
        Assert.Equal("closed", Row(2).state);
        Assert.False(World.IsOpen("closePanel") || World.IsOpen("Statistics"));
    }

    /// <summary>
    /// In a mass duel (45) and a tournament (34) the click must have no effect, since statistics
    /// would tell who the opponent is.
    /// </summary>
    [Theory]
    [InlineData(45)]
    [InlineData(34)]
    public void The_panels_of_anonymous_players_stay_closed(int gametype)
    {
        ReceiveAndWait(MakeFirstMessage(gametype, "WAR", "SELECTION"), 1);
        Press(2, "Face");
        Assert.Equal("closed", Row(2).state);
    }

    /// <summary>
    /// The partners' shared box shows the sum of their points. In the Dark Lord's row the fields
    /// for questions are used for lord_attack and lord_occupy, and he has no button for muting
    /// emotes.
    /// </summary>
    [Fact]
    public void Partners_share_their_points_and_the_Dark_Lords_panel_shows_his_attacks()
    {
        ReceiveAndWait(MakeFirstMessage(11, "WAR", "SELECTION", ""","lord_attack":4,"lord_occupy":3"""), 1);
        Assert.Equal("6 300", World.Find<Text>("point_PLAYERS/Point")!.Value);
        Assert.Equal("1 800", World.Find<Text>("point_DARK LORD/Point")!.Value);
        Assert.Equal(("4", "3"), (Row(3).Node.Need<Text>("mcq_asked").Value, Row(3).Node.Need<Text>("mcq_good").Value));
        Assert.False(Row(3).Node.Find("MUTE_EMOTES")!.Active);
        SaveScreenshot("coop");
    }

    [Fact]
    public void Messages_appear_above_their_sender_unless_he_is_muted()
    {
        // The local player has the third seat but is shown in the first place.
        Main.myData = JsonValue.Parse("""{"userid":2003,"flags64":0}""");
        ReceiveAndWait(MakeFirstMessage(31, "WAR", "SELECTION").Replace("\"userid\":93", "\"userid\":2003"), 1);
        bool Speaks(int seat) => Row(seat).Node.Find("PredefChatBubble")!.Active;
        void Hear(int user, string message = "predef_msg_lvl9") => ReceiveAndWait($$"""{"type":"message","from":{{user}},"message":"{{message}}"}""");

        Hear(Me);
        Assert.Equal((true, false, false), (Speaks(1), Speaks(2), Speaks(3)));
        Assert.Contains(Lang.Get("predef_msg_lvl9"), Texts);
        SaveScreenshot("speech");
        Wait(3.5);
        Assert.False(Speaks(1));

        // Text that isn't one of the prepared sentences is ignored, and so is a sender who has no
        // seat in this match.
        foreach (var unheard in new[] { "Waving", "#TERID:4", "hello there" }) Hear(Me, unheard);
        Hear(777);
        Assert.Equal((false, false, false), (Speaks(1), Speaks(2), Speaks(3)));

        // Row 1 is not the local player's here, so the button mutes its player instead of opening
        // the list of sentences. The mute is stored under the seat number, and the player with id
        // 2002 must still be heard.
        Press(1, "MUTE_MESSAGES");
        Hear(Me);
        Hear(2002);
        Assert.Equal((false, true), (Speaks(1), Speaks(2)));
        Assert.Equal([1], MutedPlayers.Messages);
        Assert.True(Row(1).Node.Find("MUTE_MESSAGES/red line")!.Active);
    }

    [Fact]
    public void The_local_players_panel_opens_the_lists_of_messages_and_emotes()
    {
        // The numbers stored for the sentences decide their order: with 2, lvl9 comes first, and
        // with 0, default1 is not ahead of default2. They are stored before the match starts and
        // deleted at the end, because settings are shared with other tests.
        Storage.Settings.Set("predefplayerpref_predef_msg_lvl9", 2);
        Storage.Settings.Set("predefplayerpref_predef_msg_default1", 0);
        ReceiveAndWait(MakeFirstMessage(31, "WAR", "SELECTION"), 1);
        Press(1, "MUTE_MESSAGES");
        var sentences = UICanvas.instance!.predefinedMsgListPanel;
        Assert.Equal(17, sentences.ready_list.Count);
        Assert.Equal(["predef_msg_lvl9", "predef_msg_default2"], sentences.ready_list[..2]);
        SaveScreenshot("sentences");
        // Only one of the two lists may be open: the emotes replace the sentences, and a second
        // click closes them.
        Press(1, "MUTE_EMOTES");
        Assert.False(sentences.Node.Active);
        Assert.True(UICanvas.instance.emotesListPanel.Node.Active);
        SaveScreenshot("emotes");
        Press(1, "MUTE_EMOTES");
        Assert.False(UICanvas.instance.emotesListPanel.Node.Active);
        foreach (var key in new[] { "lvl9", "default1" }) Storage.Settings.Delete("predefplayerpref_predef_msg_" + key);
    }
}
