/*
 * Sends JSON directly to GameEngineV2Main, without a match screen, and checks the GameState that
 * it builds. The first message creates the state and later ones are merged into the same object,
 * so a test can keep its reference and go on calling Parse without using the result. StartMatch
 * supplies a first message with the local player in a chosen seat. State, teams and local player
 * are static and shared by all tests, which is why the constructor clears them.
 */
using SkiaSharp;

namespace Vexillora.Match.Tests;

/// <summary>Tests how the client puts the state of a match together from the server's messages.</summary>
public class ParserTests : ClientTest
{
    /// <summary>
    /// The client finds the local player by comparing this id with the userid of each seat. The ids
    /// 71 to 73 in StartMatch stand for the others, so they must differ from it.
    /// </summary>
    const int Me = 2001;

    /// <summary>
    /// xUnit creates a new instance for every test and every row, so this runs before each of them.
    /// A state left by another test would make the next first message a mere update of an old
    /// match.
    /// </summary>
    public ParserTests()
    {
        Main.myData = JsonValue.Parse($$"""{"userid":{{Me}},"name":"Anna","flags64":0}""");
        (GameEngineV2Main.gameData, GameEngineV2Main.massGameData, GameEngineV2Main.myPlayer) = (null, null, null);
        // The window size is reset as well, because the layout test changes it.
        GameEngineV2Main.mapDesingIndex = 0;
        Ui.Resize(1280, 720);
    }

    /// <summary>
    /// Calls the handler itself, so messages need no "type" here. The result is the static state,
    /// which is the same object after each update of a match.
    /// </summary>
    static GameState Parse(string message)
    {
        GameEngineV2Main.OnGameStateChanged(JsonValue.Parse(message));
        return GameEngineV2Main.gameData!;
    }

    /// <summary>Sends the first message of a match in which the local player has this seat. The JSON in "more" is added to it.</summary>
    static GameState StartMatch(int gametype, int seat, string more = "") => Parse(
        $$"""{"type":"game","gametype":{{gametype}}{{more}},"p1":{"userid":{{(seat == 1 ? Me : 71)}},"name":"Tom"},"p2":{"userid":{{(seat == 2 ? Me : 72)}},"name":"Kim"},"p3":{"userid":{{(seat == 3 ? Me : 73)}},"name":"Lou"} }""");

    /// <summary>
    /// The local player trades places with the first one and the rest stay where they are: from
    /// seat 3 the order is 321, not 312. The colours don't depend on the seat, only on the kind of
    /// match. Duels have two seats, although StartMatch always sends p3.
    /// </summary>
    [Theory]
    [InlineData(31, 1, "short", "123", "red green blue")]
    [InlineData(31, 2, "short", "213", "red green blue")]
    [InlineData(31, 3, "short", "321", "red green blue")]
    [InlineData(22, 3, "long", "321", "red green blue")]
    [InlineData(12, 2, "coop", "213", "blue green black")]
    [InlineData(41, 1, "duel", "12", "red blue")]
    [InlineData(46, 2, "duel", "21", "red blue")]
    public void The_local_player_is_shown_in_the_first_place(int gametype, int seat, string rule, string places, string colors)
    {
        var game = StartMatch(gametype, seat);
        Assert.Equal(rule, game.gamerule);
        Assert.Equal(places, string.Concat(game.Seats.Select(player => player.pid)));
        Assert.Equal(colors, string.Join(' ', game.Seats.Select(player => player.color)));
        Assert.Equal(Me, GameEngineV2Main.myPlayer!.userid);
        // The two lookups count differently: the local player is always number 1 for
        // GetPlayerFromPid, while GetPlayerFromOwner expects the seat from the server's message.
        Assert.Same(GameEngineV2Main.myPlayer, GameEngineV2Main.GetPlayerFromPid(1));
        Assert.Same(GameEngineV2Main.myPlayer, GameEngineV2Main.GetPlayerFromOwner(seat));
    }

    [Theory]
    [InlineData(11, false, false, false, true)]
    [InlineData(12, true, false, false, false)]
    [InlineData(33, false, true, false, false)]
    [InlineData(46, false, false, true, false)]
    [InlineData(99, false, false, false, false)]
    public void The_game_type_determines_the_kind_of_match(int gametype, bool friendly, bool practice, bool tournament, bool standard)
    {
        // The addition starts with a comma because StartMatch inserts it right after the game
        // type. The space at its end keeps the last quote apart from those that close the raw
        // string.
        var game = StartMatch(gametype, 1, ""","gamerule":"short" """);
        Assert.Equal((friendly, practice, tournament, standard),
            (GameEngineV2Main.is_friendlygame, GameEngineV2Main.is_practice, GameEngineV2Main.is_tournament, GameEngineV2Main.is_standardgame));
        // Type 99 is unknown and belongs to no kind, so the rule has to come from the message. For
        // known types the test above gets it without any "gamerule".
        if (gametype == 99) Assert.Equal("short", game.gamerule);
    }

    [Fact]
    public void A_message_changes_only_what_it_says()
    {
        var game = StartMatch(31, 1, ""","state":"WAR","phase":"SELECTION","areas":"79B1","duration":10000,"question":{"theme":4}""");
        // Keeps the players from before the update, to prove that they are changed in place and
        // not replaced.
        var (first, second) = (game.p1, game.p2);
        Parse("""{"phase":"SHOWMARKER","duration":1200,"attacker":{"userid":5},"defender":3,"p1":{"points":1200}}""");
        Assert.Same(game, GameEngineV2Main.gameData);
        Assert.Same(first, game.p1);
        Assert.Equal(("WAR", "SHOWMARKER", 1200f, "79B1", 4), (game.state, game.phase, game.duration, game.areas, game.question.theme));
        Assert.Equal((Me, "Tom", 1200), (game.p1.userid, game.p1.name, game.p1.points));
        Assert.Equal("Kim", second.name);
        // Attacker and defender are never read from the message, where they even have the wrong
        // form here. They follow from a player's selection and the owner of that area, and nobody
        // has selected anything yet.
        Assert.Null(game.attacker);
        Assert.Null(game.defender);
    }

    [Fact]
    public void Selecting_an_area_attacks_its_owner()
    {
        // Two characters describe an area: area 1 is "43" and belongs to p1, area 2 is "83" and
        // belongs to p2. Selecting 2 therefore makes p2 the defender.
        var game = StartMatch(31, 1, ""","state":"WAR","phase":"SELECTION","areas":"43838380" """);
        Parse("""{"phase":"SHOWMARKER","p1":{"selection":2}}""");
        Assert.Equal((game.p1, game.p2), (game.attacker, game.defender));
        Parse("""{"phase":"MCQANSWER","p1":{"action":true},"p2":{"action":true}}""");
        Assert.Equal(2, game.actionPlayersNum);
        Assert.Equal([game.p1, game.p2], GameEngineV2Main.actActionPlayers);
        // Area 2 now belongs to the attacker, but p2 must remain the defender until the selection
        // is reset. If the defender were determined again from the new areas, p1 would be
        // defending against himself.
        Parse("""{"phase":"CHANGES","areas":"43428380","p1":{"action":false},"p2":{"action":false}}""");
        Assert.True(game.p2.defender);
        Parse("""{"phase":"TURNCHANGE","p1":{"selection":0}}""");
        Assert.Equal((false, false), (game.p1.attacker, game.p2.defender));
        Assert.Equal(game.p1, game.attacker); // the last attack is still known
        Parse("""{"phase":"MCQANSWER","p1":{"selection":1}}""");
        Assert.Equal(1, game.actionPlayersNum); // a player who repairs his own castle answers alone

        // Another player attacks an area that has changed hands while the client was disconnected.
        Parse("""{"phase":"MCQANSWER","areas":"43438380","p1":{"selection":0},"p3":{"selection":3}}""");
        Assert.Equal((game.p3, game.p2), (game.attacker, game.defender));
        // The selection is still 3, but area 3 has changed from "83" to "43". In this phase the
        // defender has to be determined again, and is now p1.
        Parse("""{"phase":"MCQANSWER","areas":"43C34380","p3":{"selection":3}}""");
        Assert.Equal((game.p3, game.p1, 2), (game.attacker, game.defender, game.actionPlayersNum));
    }

    /// <summary>
    /// In DRAW only those who share the lead answer: 10, 10, 7 gives 2 players, three times 10
    /// gives 3, and 10, 8, 7 gives 0 because nobody is level with the leader. A general question is
    /// for everyone, so 3 players or 2 in a duel.
    /// </summary>
    [Theory]
    [InlineData(31, "AREAS", "GQANSWER", 10, 8, 7, 3)]
    [InlineData(31, "WAR", "MCQEVALUATE", 10, 8, 7, 2)]
    [InlineData(31, "WAR", "SELECTION", 10, 8, 7, 0)]
    [InlineData(31, "DRAW", "GQANSWER", 10, 10, 7, 2)]
    [InlineData(21, "DRAW", "GQANSWER", 10, 10, 10, 3)]
    [InlineData(21, "DRAW", "GQANSWER", 10, 8, 7, 0)]
    [InlineData(41, "AREAS", "GQANSWER", 10, 8, 0, 2)]
    [InlineData(11, "WAR", "MCQANSWER", 10, 8, 7, 0)]
    public void The_number_of_players_who_answer_depends_on_the_phase(int gametype, string state, string phase, int one, int two, int three, int number)
    {
        StartMatch(gametype, 1);
        var game = Parse($$"""{"state":"{{state}}","phase":"{{phase}}","p1":{"points":{{one}}},"p2":{"points":{{two}}},"p3":{"points":{{three}}} }""");
        Assert.Equal(number, game.actionPlayersNum);
    }

    [Fact]
    public void Computer_players_have_names_and_opponents_in_tournaments_are_anonymous()
    {
        Parse("""{"gametype":34,"p1":{"userid":2001,"name":"Anna"},"p2":{"userid":92,"name":"","vipskin":"ELFI0000"},"p3":{"userid":2003,"name":"Tom"}}""");
        // This message brings no names, and the replaced ones must survive it. Tom is a person,
        // but in a tournament he too is shown under a computer player's name; only RealName
        // reveals him.
        var game = Parse("""{"phase":"SELECTION"}""");
        Assert.Equal(("Anna", Lang.Get("bot_player_2_name"), Lang.Get("bot_player_3_name")), (game.p1.name, game.p2.name, game.p3!.name));
        Assert.Equal((Lang.Get("botname_ELFI0000"), "Tom"), (game.p2.RealName, game.p3.RealName));
        Assert.Equal(Lang.Get("bot_clanname_elfi"), game.p2.clanname);

        // Without this the next message would be merged into the tournament. In an ordinary match
        // a computer player without a skin has the same name in both properties.
        GameEngineV2Main.gameData = null;
        game = Parse("""{"gametype":31,"p2":{"userid":92,"name":""}}""");
        Assert.Equal((Lang.Get("bot_player_2_name"), Lang.Get("bot_player_2_name")), (game.p2.name, game.p2.RealName));
    }

    [Fact]
    public void In_a_mass_duel_the_seats_represent_the_teams()
    {
        void Mass(string message) => GameEngineV2Main.OnMassGameStateChanged(JsonValue.Parse(message));

        // With index 0 the player belongs to no team, so there is no local player. The second and
        // third colour of p2 become blue and blueUI; the last two hex digits are the opacity.
        Mass("""{"type":"mass","index":0,"game":{"gametype":45,"state":"START","phase":"INIT","p1":{"name":"Reds"},"p2":{"name":"Blues","colors":"11223344,556677FF,8899AAFF"}}}""");
        var game = GameEngineV2Main.gameData!;
        Assert.Same(game, GameEngineV2Main.massGameData!.game);
        Assert.Null(GameEngineV2Main.myPlayer);
        Assert.Equal(new SKColor(0x55, 0x66, 0x77), GameEngineV2Main.blue);
        Assert.Equal(new SKColor(0x88, 0x99, 0xAA), GameEngineV2Main.blueUI);

        // The player joins team 2, whose seat takes his id. This message contains no "game", and
        // the state must be kept.
        Mass("""{"index":2,"joined":1}""");
        Assert.Equal((1, Me, 2), (game.p1.userid, game.p2.userid, game.p2.pid));
        Assert.Same(game.p2, GameEngineV2Main.myPlayer);
        Mass("""{"game":{"state":"WAR","phase":"MCQEVALUATE","p1":{"answer":3},"p2":{"answer":4}}}""");
        Assert.Equal((3, 4), (game.question.p1ans, game.question.p2ans));
        Assert.Equal(("WAR", "MCQEVALUATE", 2), (GameEngineV2Main.lastGameStateData!.state, GameEngineV2Main.lastGameStateData.phase, GameEngineV2Main.lastGameStateData.index));
    }

    /// <summary>
    /// Exactly three colours are needed, and the second is the one for the land. Opacity comes last
    /// in the message but first in SKColor, so 00FF0080 becomes 8000FF00. Too few, unreadable or
    /// missing colours leave the default, for which 0 stands here.
    /// </summary>
    [Theory]
    [InlineData("F00,0F0,00F", 0xFF00FF00)]
    [InlineData("FF000080,00FF0080,0000FF80", 0x8000FF00)]
    [InlineData("FF0000,00FF00", 0)]
    [InlineData("red,green,blue", 0)]
    [InlineData("", 0)]
    public void Teams_can_have_their_own_colours(string colors, uint land)
    {
        StartMatch(31, 1);
        Parse($$"""{"p1":{"colors":"{{colors}}"} }""");
        Assert.Equal(land == 0 ? GamePlayerColorsManager.instance.colorTable[1].map2Color : new SKColor(land), GameEngineV2Main.red);
    }

    /// <summary>
    /// 2532 / 1170 is about 2.16 and counts as 18:9, 2400 / 1000 is 2.4 and counts as 21:9. The
    /// simpler name is 16:9 for both.
    /// </summary>
    [Theory]
    [InlineData(2048, 1536, "4:3", "4:3", "horizontal")]
    [InlineData(1920, 1080, "16:9", "16:9", "vertical")]
    [InlineData(2532, 1170, "16:9", "18:9", "vertical")]
    [InlineData(2400, 1000, "16:9", "21:9", "vertical")]
    public void The_layout_depends_on_the_windows_aspect_ratio(int width, int height, string shape, string exactly, string strip)
    {
        Ui.Resize(width, height);
        Assert.Equal((shape, exactly, strip), (GameEngineV2Main.GetAspectName(), GameEngineV2Main.GetWholeAspectName(), StartMatch(31, 1).roundMarkerOrientation));
    }
}
