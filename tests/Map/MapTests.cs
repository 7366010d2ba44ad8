/*
 * Plays match messages to the client and checks what the map then shows or plays: owners and
 * towns, castles, camera, touch zones, sounds and markers. A test opens a match with StartMatch,
 * changes single members with UpdateMatch, which also runs the game for a while so that animations
 * can proceed, and then reads the scene. Members that a message leaves out keep their values, so
 * each step builds on the one before. Area n has its two digits at index 2 * (n - 1) of "areas",
 * and tests swap a pair there to change one area.
 */
using System.Numerics;
using Vexillora.Client.Map;

namespace Vexillora.Client.Tests.Map;

/// <summary>Tests what the map shows after messages about a match.</summary>
public sealed class MapTests : MapTest
{
    /// <summary>
    /// The byte holds two bits for the owner, one for a castle, two for the towers and three for a
    /// code of the value. 79 is 01 1 11 001: owner 1, castle, three towers, and code 1 for 1000. 4B
    /// is 01 0 01 011: a tower without a castle makes a fortress. C1 is worth 1000 but has neither
    /// castle nor towers, so it is a ruin.
    /// </summary>
    [Theory]
    [InlineData("61", 1, 1000, 0, "castle"), InlineData("79", 1, 1000, 3, "castle"), InlineData("03", 0, 200, 0, ""), InlineData("84", 2, 300, 0, "")]
    [InlineData("c1", 3, 1000, 0, "ruin"), InlineData("4B", 1, 200, 1, "fortress"), InlineData("82", 2, 400, 0, ""), InlineData("07", 0, 0, 0, "")]
    public void Two_hexadecimal_digits_describe_an_area(string digits, int owner, int value, int towers, string kind)
    {
        var land = new MapAreaData { id = 2 };
        Assert.True(land.Read("00" + digits));
        Assert.Equal((owner, value, towers, kind), (land.owner, land.value, land.towers, land.is_base ? "castle" : land.is_ruin ? "ruin" : land.fortress ? "fortress" : ""));
        // Text that is too short or has a character other than a hexadecimal digit is refused,
        // even the space and the sign that number parsers often accept. The failed calls must
        // leave the earlier value in place.
        foreach (var damaged in (string[])["", "0", "00", "007", "00g7", "00 7", "00+7"]) Assert.False(land.Read(damaged));
        Assert.Equal(value, land.value);
    }

    [Fact]
    public void One_changed_byte_changes_the_colour_of_one_area()
    {
        StartMatch();
        Assert.Equal(15, Areas.Count());
        var before = Areas.Select(area => Colour(area.data.id)).ToList();
        Assert.Equal([before[0], before[5], before[8]], new[] { GameEngineV2Main.red, GameEngineV2Main.green, GameEngineV2Main.blue }.Select(c => new Vector3(c.Red, c.Green, c.Blue) / 255));
        // 43 gives area 6 to the first player and lowers its value from 400 to 200. The surplus FF
        // must be ignored.
        UpdateMatch($$""" "areas":"{{AreaStates[..10]}}43{{AreaStates[12..]}}FF" """); // one area more than the map has
        Assert.Equal([6], Areas.Where((area, i) => Colour(area.data.id) != before[i]).Select(area => area.data.id));
        Assert.Equal(before[0], Colour(6));
        Assert.Equal("Town200", Area(6).actTown.Name);
    }

    /// <summary>Castles can be built in any area, so all of them must be in view, above the players' panels at the lower edge.</summary>
    [Fact]
    public void All_castles_of_every_map_are_in_view()
    {
        foreach (var id in (string[])["hu", "pl", "ru", "wd"])
        {
            StartMatch(more: $$""","mapid":"{{id}}","p1":{"action":true}""");
            UpdateMatch(""" "phase":"SELECTION" """, 1.5);
            var camera = Area3D.instance!.mapAreaCamera;
            foreach (var area in Areas)
            {
                var foot = area.actTown.WorldPosition;
                // Projected Y runs from 0 at the top to 1 at the bottom. A castle's top is taken
                // as 2.1 piece sizes above its foot, and the foot must stay out of the lowest 16
                // percent, about 115 of 720 pixels, where the panels are.
                Assert.InRange(camera.Project(foot + new Vector3(0, 2.1f * Map.actMap!.File.PieceSize, 0), 1280 / 720f).Y, 0, 1);
                Assert.InRange(camera.Project(foot, 1280 / 720f).Y, 0, .84f);
            }
        }
    }

    /// <summary>After a hitch, the client reads several messages in one frame.</summary>
    [Fact]
    public void The_map_zooms_out_when_the_players_turn_ends_in_the_frame_in_which_it_began()
    {
        const string mine = """ "p1":{"action":true},"p2":{"action":false} """, others = """ "p1":{"action":false},"p2":{"action":true} """;
        StartMatch();
        var camera = Area3D.instance!.mapAreaCamera;
        var near = camera.HalfHeight;
        UpdateMatch(others, 1.5);
        var far = camera.HalfHeight;
        Assert.True(near < far);
        // There is no wait between the two messages, so both fall into the same frame. A zoom
        // begun for the first must not win over the second.
        ReceiveMessage($$"""{"type":"game",{{mine}}}""");
        UpdateMatch(others, 1.5);
        Assert.Equal(far, camera.HalfHeight);
    }

    [Fact]
    public void The_map_stays_near_and_bright_while_the_players_own_choice_is_marked()
    {
        StartMatch();
        var area = Area3D.instance!;
        var near = area.mapAreaCamera.HalfHeight;
        UpdateMatch(""" "phase":"SHOWMARKER","p1":{"action":false,"selection":6} """, 1.5);
        Assert.Equal((near, 0), (area.mapAreaCamera.HalfHeight, area.postProcessVolumeWeight));
        // The first player's selection has to be reset to 0 here, since omitted members are kept.
        // Only then is the marked choice someone else's, and the view zooms out and darkens.
        UpdateMatch(""" "phase":"SHOWMARKER","p1":{"selection":0},"p2":{"selection":6} """, 1.5);
        Assert.True(near < area.mapAreaCamera.HalfHeight);
        Assert.Equal(1, area.postProcessVolumeWeight);
    }

    [Fact]
    public void The_camera_depends_on_the_windows_aspect_ratio()
    {
        StartMatch();
        Assert.Equal("mapAreaCamera_16x9", Seen());
        Ui.Resize(1024, 768);
        Wait(.1);
        Assert.Equal("mapAreaCamera_4x3", Seen());
        Ui.Resize(1280, 720);
        Wait(.1);
        Assert.Equal("mapAreaCamera_16x9", Seen());

        string Seen() => Assert.Single(World.All<Vexillora.Engine.Camera3D>(), camera => camera.Active && camera.Name.StartsWith("mapArea")).Name;
    }

    /// <summary>A click close to a border must select the area on the same side of it, as drawn in the map's file.</summary>
    [Fact]
    public void Clicks_beside_a_border_select_the_right_area()
    {
        StartMatch();
        var camera = Area3D.instance!.mapAreaCamera;
        // The match's own map could catch the clicks meant for the models below, so it goes first.
        Map.actMap!.Destroy();
        foreach (var id in (string[])["hu", "fr", "ru", "wd"])
        {
            var model = World.PersistentScene.Root.Add(new MapModel(id, true));
            AwaitModel(model);
            foreach (var zone in model.GetAll<TouchZone>()) zone.Node.SetActive(true);
            foreach (var border in model.File.Borders.Where(b => b is { Left: > 0 and < 100, Right: > 0 and < 100 }))
            {
                // The middle segment of the border is used. The vector (a.Y - b.Y, b.X - a.X) is
                // at right angles to it, so with a = (0, 0) and b = (1, 0) the two probes lie at
                // (0.5, 0.03) and (0.5, -0.03).
                Vector2 a = border.Points[border.Points.Length / 2 - 1], b = border.Points[border.Points.Length / 2], across = Vector2.Normalize(new(a.Y - b.Y, b.X - a.X)) * .03f;
                int[] found = [Find((a + b) / 2 + across), Find((a + b) / 2 - across)];
                Assert.Equal([Math.Min(border.Left, border.Right), Math.Max(border.Left, border.Right)], found.Order());
            }
            model.Destroy();
        }

        int Find(Vector2 p)
        {
            var at = camera.Project(new(p.X, .24f, p.Y), 16 / 9f);
            return new TouchDispatcher(World).Find(camera, new(at.X, at.Y), 16 / 9f)!.Node.Parent!.Get<MapAreaElement>()!.data.id;
        }
    }

    [Fact]
    public void The_server_is_told_once_that_a_map_is_ready()
    {
        StartMatch(more: ""","mapid":"HU" """);
        var map = Map.actMap!;
        // TakeSentCommands also empties the list, so the later checks count only new messages. The
        // id is matched regardless of case.
        Assert.Equal(("hu", 19, 1), (map.File.Id, Areas.Count(), TakeSentCommands().Count(message => message.Contains("ready"))));
        UpdateMatch(""" "phase":"CHANGES" """);
        Assert.Same(map, Map.actMap);
        Assert.DoesNotContain(TakeSentCommands(), message => message.Contains("ready"));
        // An unknown id falls back to "wd". This replaces the map object, so the server has to be
        // told again.
        UpdateMatch(""" "mapid":"atlantis" """);
        AwaitModel(Map.actMap!);
        Assert.Equal(("wd", true, 1), (Map.actMap!.File.Id, map.IsDestroyed, TakeSentCommands().Count(message => message.Contains("ready"))));
    }

    [Fact]
    public void The_server_is_told_again_that_the_map_is_ready_if_the_connection_was_lost_meanwhile()
    {
        StartMatch("START", "INIT");
        TakeSentCommands();
        // The phase stays the same below, so it is this flag that causes the second report. The
        // client must clear it itself.
        Main.reconnectToGame = true;
        UpdateMatch(""" "phase":"INIT" """, 1.2);
        Assert.Single(TakeSentCommands(), message => message.Contains("ready"));
        Assert.False(Main.reconnectToGame);
    }

    [Fact]
    public void A_gift_disappears_even_if_the_player_misses_who_takes_it()
    {
        StartMatch("AREAS", more: ""","mapevent":{"name":"EASTER","area":3,"pnum":0}""");
        Assert.True(IsGiftShown());
        UpdateMatch(""" "mapevent":{"area":0,"pnum":2} """); // the connection was lost when the message with the finder was sent
        Assert.False(IsGiftShown());

        static bool IsGiftShown() => Area(3).Node.Descendants().Any(node => node.Name == "events/easter");
    }

    [Fact]
    public void A_fallen_castle_of_the_dark_lord_is_marked_as_conquered()
    {
        StartMatch(gametype: 11);
        UpdateMatch(""" "phase":"SHOWMARKER","p1":{"selection":8} """);
        // E1 leaves area 8 its castle but no towers; 41 then gives it to the first player without
        // the castle.
        UpdateMatch($$""" "phase":"TOWERCHANGE","areas":"{{AreaStates[..14]}}E1{{AreaStates[16..]}}" """);
        UpdateMatch($$""" "phase":"CHANGES","areas":"{{AreaStates[..14]}}41{{AreaStates[16..]}}" """);
        Assert.Equal("ChangesMyColorChanged", Shown(8, "ChangesMyColorChanged", "ChangesMyColorNOTChanged"));
    }

    /// <summary>The scenery of a question takes a while to build, so this must begin before the question opens.</summary>
    [Theory]
    [InlineData(31, "BASES", "AREAS", "GQ"), InlineData(31, "WAR", "WAR", "MCQ"), InlineData(21, "BASES", "AREAS", "MCQ"), InlineData(21, "REST", "REST", "GQ"), InlineData(21, "WAR", "WAR", "GQ"), InlineData(41, "AREAS", "AREAS", "GQ")]
    public void The_battleground_of_the_next_question_is_prepared(int gametype, string before, string state, string question)
    {
        StartMatch(before, "CHANGES", gametype);
        // This is read before the question arrives, so finding the same object afterwards proves
        // that it was built early. If nothing was prepared, reading Active on null throws, so two
        // nulls do not pass.
        var prepared = Battleground();
        UpdateMatch($$""" "state":"{{state}}","phase":"{{question}}ANSWER" """, .1);
        Assert.Same(prepared, Battleground());
        Assert.True(prepared!.Active);

        Node3D? Battleground() => question == "GQ" ? Area3D.instance!.gqArea : Area3D.instance!.mcqArea;
    }

    [Theory]
    [InlineData(31, "0 1.5 3"), InlineData(21, "0 0 0")]
    public void The_castles_appear_one_after_the_other(int gametype, string times)
    {
        StartMatch("START", "INIT", gametype, areaStates: "000000000000000000000000000000");
        Sounds.Started.Clear();
        UpdateMatch($$""" "state":"BASES","phase":"CHANGES","areas":"{{AreaStates}}" """, .02);
        // A castle counts as soon as its scale is above 0. With game type 31 they follow at steps
        // of 1.5 seconds, with 21 they come at once, yet three sounds start in both cases.
        Assert.Equal(times, FindIncreases(4, () => ((int[])[4, 5, 8]).Count(id => Area(id).Node.Need<Node3D>("Town/Castle").Scale.X > 0)));
        Assert.Equal(3, Sounds.Started.Count(run => run.Clip.Name.Contains("castle_appears")));
        Assert.All((int[])[4, 5, 8], id => Assert.True(Vector3.Distance(Area(id).Node.Need<Node3D>("Town/Castle").Position, default) < .01f));
    }

    [Fact]
    public void A_tower_can_collapse_and_be_rebuilt()
    {
        StartMatch();
        Sounds.Started.Clear();
        var castle = Area(5).Node.Need<Client.Miniatures.Buildings.Castle>("castle 12");
        Assert.Equal(3, castle.Towers);
        // A9 leaves one tower of three, and the same Castle object must change instead of being
        // replaced. B1 then means two towers, and 41 an area of the first player with neither
        // castle nor towers, a ruin.
        UpdateMatch($$""" "areas":"{{AreaStates[..8]}}A9{{AreaStates[10..]}}" """);
        Assert.Equal((1, false), (castle.Towers, castle.IsDestroyed));
        Assert.Contains(Sounds.Started, run => run.Clip.Name.Contains("castle_collapses"));
        UpdateMatch($$""" "areas":"{{AreaStates[..8]}}B1{{AreaStates[10..]}}" """);
        Assert.Contains(Sounds.Started, run => run.Clip.Name.Contains("tower_built"));
        UpdateMatch($$""" "areas":"{{AreaStates[..8]}}41{{AreaStates[10..]}}" """);
        Assert.Equal("Ruin", Area(5).actTown.Name);
    }

    /// <summary>
    /// Beeps come when 4, 3, 2 and 1 whole seconds remain. Of 3500 ms, 3 seconds remain after 0.5,
    /// so the beeps are at 0.5, 1.5 and 2.5; with 900 ms there is none.
    /// </summary>
    [Theory]
    [InlineData(3500, "0.5 1.5 2.5"), InlineData(10000, "6 7 8 9"), InlineData(900, "")]
    public void The_last_seconds_of_the_players_choice_beep(int duration, string times)
    {
        StartMatch();
        UpdateMatch($$""" "phase":"SELECTION","duration":{{duration}},"available":64 """, .02);
        Sounds.Started.Clear();
        Assert.Equal(times, FindIncreases(11, () => Sounds.Started.Count(run => run.Clip.Name.Contains("beep"))));
        if (times != "") Assert.Contains("long", Sounds.Started.Last(run => run.Clip.Name.Contains("beep")).Clip.Name);
    }

    [Fact]
    public void Areas_show_whether_they_are_available_selected_or_conquered()
    {
        // StartMatch has already written "available":0 into the same message, so the test relies
        // on the later value winning.
        StartMatch("REST", "SELECTION", more: ""","available":5 """); // bits 0 and 2 of 5 stand for areas 1 and 3
        Assert.Equal([1, 3], Areas.Where(area => area.clickable).Select(area => area.data.id));
        Assert.Equal("AvailableBorder MapElementClickArea Progress", Shown(3, "AvailableBorder", "MapElementClickArea", "Progress", "Selected"));
        Assert.Equal("300", Shown(3, "200", "300", "400")); // area 3 has no owner, so it shows the town that would be built there
        UpdateMatch(""" "phase":"SHOWMARKER","available":0,"p1":{"selection":3} """);
        Assert.Equal("Selected", Shown(3, "AvailableBorder", "Progress", "Selected"));
        Assert.True(Area(3).Node.Parent!.Active && ((Node3D)Area(3).Node).Position.Y > ((Node3D)Area(1).Node).Position.Y);
        // 44 makes area 3 the first player's, with value 300. The mark of the conquest goes with
        // the next phase, while the town stays.
        UpdateMatch($$""" "phase":"CHANGES","areas":"{{AreaStates[..4]}}44{{AreaStates[6..]}}" """);
        Assert.Equal("ChangesMyColorChanged Town300", Shown(3, "ChangesMyColorChanged", "ChangesMyColorNOTChanged", "Selected", "Town300"));
        UpdateMatch(""" "phase":"ROUNDCHANGE","p1":{"selection":0} """);
        Assert.Equal("Town300", Shown(3, "ChangesMyColorChanged", "ChangesMyColorNOTChanged", "Selected", "Town300"));
    }

    /// <summary>Returns those of the names whose objects are shown on the area.</summary>
    static string Shown(int area, params string[] names) => string.Join(' ', names.Where(name => Area(area).Node.Need<Node>(name).Active));
}
