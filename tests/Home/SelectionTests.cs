namespace Vexillora.Home.Tests;

/// <summary>Tests the screen on which the player chooses the kind of match.</summary>
public class SelectionTests : HomeScreenTest
{
    void Choose(string mode, string player = "{}")
    {
        LogInAs(player);
        Main.startGameType = mode;
        OpenScene("StartSelectGameScene");
        TakeSentCommands();
    }

    [Theory]
    [InlineData("ranked", "btnShort", "startgame 31 0 0")]
    [InlineData("ranked", "btnLong", "startgame 21 0 0")]
    [InlineData("ranked", "btnCoop", "startgame 11 0 0")]
    [InlineData("ranked", "btnDuel", "startgame 41 0 0")]
    [InlineData("practice", "btnShort", "startgame 33 1 0")]
    [InlineData("practice", "btnLong", "startgame 23 1 0")]
    [InlineData("practice", "btnCoop", "startgame 13 1 1 FANTASY")]
    [InlineData("practice", "btnDuel", "startgame 43 1 0")]
    public void Each_button_starts_its_kind_of_match(string mode, string gate, string command)
    {
        Choose(mode);
        Click(gate);
        Wait(.1);
        Assert.Equal([command], TakeSentCommands());
        Assert.Equal("WaitingScene", Screen);
        Assert.Equal(Lang.Get("WAIT_FOR_GAME_START"), Main.clientStateText);
    }

    [Theory]
    [InlineData("ranked", """{"scores":{"daily_short_games":"12","daily_duel_games":"18"} }""", false, "max_daily_game_reached")]
    [InlineData("practice", """{"scores":{"daily_short_games":"12","daily_duel_games":"18"} }""", false, "")]
    [InlineData("ranked", "{}", true, "champ_blocker")]
    [InlineData("practice", "{}", true, "champ_blocker")]
    public void A_match_that_cant_be_started_shows_the_reason(string mode, string player, bool isInTournament, string refusal)
    {
        Choose(mode, player);
        if (isInTournament) Main.tournamentData = JsonValue.Parse("""{"id":3}""");
        Click("btnDuel");
        Wait(.1);
        Assert.Equal(refusal == "", TakeSentCommands().Length == 1);
        if (refusal != "") Assert.Contains(Lang.Get(refusal), Texts);
        Main.tournamentData = JsonValue.Missing;
    }

    [Fact]
    public void Starting_a_match_leaves_a_finished_tournament()
    {
        Choose("ranked");
        Main.tournamentData = JsonValue.Parse("""{"id":3,"state":"end"}""");
        Click("btnDuel");
        Wait(.1);
        Assert.Equal(["tournament_leave", "startgame 41 0 0"], TakeSentCommands());
    }

    [Fact]
    public void Only_ranked_matches_show_the_results_of_the_day()
    {
        const string player = """{"scores":{"daily_long_points":740,"daily_long_score":2,"daily_coop_points":0,"daily_coop_score":-1} }""";
        Choose("ranked", player);
        Assert.True(IsShown("myProgress") && IsShown("longStars") && IsShown("portal_1_points") && !IsShown("portal_2_points") && !IsShown("ribbon"));
        Assert.Equal(["star", "star"], World.Find("longStars")!.GetAll<Icon>().Select(star => star.IconName));
        Assert.Equal(["skull"], World.Find("coopStars")!.GetAll<Icon>().Select(star => star.IconName));
        Choose("practice", player);
        Assert.True(IsShown("ribbon"));
        Assert.DoesNotContain((string[])["myProgress", "longStars", "coopStars", "portal_1_points"], IsShown);
    }

    [Fact]
    public void A_dragon_flies_past_for_members_of_the_Dragon_Order()
    {
        Choose("practice");
        Assert.Null(World.Find("dragon"));
        Choose("practice", """{"vip_expire":4102444800}""");
        var dragon = World.Find<Node3D>("dragon")!;
        Wait(15);
        var beyond = dragon.Position.X;
        Wait(6);
        Assert.True(dragon.Position.X < beyond); // it flies by again
    }

    [Theory]
    [InlineData("ranked", 0, true)]
    [InlineData("ranked", 128, false)]
    [InlineData("practice", 0, false)]
    public void The_choice_of_opponents_is_asked_until_the_player_has_answered(string mode, long flags, bool isAsked)
    {
        Choose(mode, $$"""{"flags64":{{flags}}}""");
        Assert.Equal(isAsked, IsShown("Settings_InterMatching"));
        if (!isAsked) return;
        Click("disabled");
        TakeSentCommands();
        Wait(.2);
        ClickAgain(); // a double click begins no match behind the window
        Assert.Empty(TakeSentCommands());
    }

    [Fact]
    public void Help_explains_the_kinds_of_matches_and_boosters()
    {
        List<string> opened = [];
        WebAddress.Browser = uri => opened.Add(uri.PathAndQuery + uri.Fragment);
        Choose("ranked");
        Click("GM_HELP");
        Assert.True(IsShown("contShort"));
        Click("gameModesHelp/btnCoop");
        Assert.True(IsShown("contCoop") && !IsShown("contShort"));
        Click("gameModesHelp/info");
        Click("gameModesHelp/close");
        Assert.False(IsShown("gameModesHelp"));

        Click("BOOSTERS_HELP");
        Wait(.4); // until the window has opened
        Click("parrotBtn");
        Click("boostersHelp/info");
        Assert.Contains(Lang.Get("GM_help_booster_question_footer"), Texts);
        Click("fortressBtn");
        Assert.Contains(Lang.Get("GM_help_booster_tactical_footer"), Texts);
        Click("boostersHelp/closeBtn");
        Assert.Equal(["/pages/xe/rules#alliance", "/pages/xe/rules#boosters"], opened);

        Click("GM_HELP"); // the help opens again with the tab that was visible before
        Assert.True(IsShown("contCoop"));
        Click("gameModesHelp/start");
        Wait(.1);
        Assert.Equal(["startgame 13 1 1 FANTASY"], TakeSentCommands());
    }
}
