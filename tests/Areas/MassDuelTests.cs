using System.Text.Json.Nodes;

namespace Vexillora.Areas.Tests;

/// <summary>Tests the two ways into a mass duel (a match between two large teams): creating one, and entering its code.</summary>
public class MassDuelTests
{
    static GameState Game => GameEngineV2Main.gameData!;

    [Fact]
    public void A_mass_duel_has_the_settings_that_its_streamer_chose()
    {
        using var session = new GameSession();
        session.RunTestOrder("""{"do":"account","userid":$me,"set":{"IsGuest":false} }""");
        session.RunTestOrder("""{"do":"player","userid":$me,"like":"streamer","set":{"Trials":[],"Name":"Rowena"} }""");
        session.WaitUntil(() => Main.streamer && TutorialV2.IsOpen, "the welcome of a registered player");
        while (TutorialV2.IsOpen)
        {
            session.Click("OkButton");
            session.Wait(1.5);
        }
        Main.ChangeScene("FriendlyGameMainScene");
        session.Click("massgameBtn");
        session.WaitUntil("MassGameCreateScene");
        session.Type("p1NameText", "Snails");
        session.Click(step => step.Argument == "P2RIGHT", "the next skin");
        session.Click("colorBtnBlue");
        session.Click("colorPaletteBlue/5");
        session.Click("mapSelectorButton");
        session.Click("mapSelectorPanel/FANTASY");
        var (colors, skin) = (GamePlayerColorsManager.instance.colorTable[5], BarrackV2_helper.GetVipSoldiersRequirements()[3].id);
        session.Click("okButton");
        session.Click("readyBtn");
        session.AnswerMessageBox("massgame_create_sure");
        session.WaitUntil(Main.MatchScene);
        session.WaitUntil(() => GameEngineV2Main.massGameData is not null, "the duel");
        Assert.Equal(("Snails", "Blue Team", skin, "FANTASY"), (Game.p1.name, Game.p2.name, Game.p2.vipskin, Game.mapid.ToUpperInvariant()));
        Assert.StartsWith($"{colors.map1Color.Red:X2}{colors.map1Color.Green:X2}{colors.map1Color.Blue:X2}", Game.p2.colors);
    }

    [Fact]
    public async Task A_player_who_had_minimised_the_game_learns_that_his_mass_duel_was_ended()
    {
        using var session = new GameSession();
        await using var creator = await TestClient.Guest(session.Server);
        session.Server.ExecuteTestOrder(new() { ["do"] = "account", ["userid"] = creator.UserId, ["set"] = new JsonObject { ["IsGuest"] = false } });
        Assert.Equal("", await creator.GetError("massgame_create", ("p1name", "Snails"), ("p2name", "Geese")));
        ConnectionManager.SendJoinCodeMassGame((await creator.ReceiveNext("mass"))["game"]!["code"]!.ToString());
        session.WaitUntil(Main.MatchScene);
        var me = GameSession.Me;
        GameClient.SetMinimised(true);
        session.Server.ExecuteTestOrder(new() { ["do"] = "disconnect", ["userid"] = me }); // the server may not have noticed it yet
        await creator.Send("action", ("action", "massgame_kill"), ("value", 0));
        Assert.Equal("", await creator.GetError("friend_list"));
        GameClient.SetMinimised(false);
        session.AnswerMessageBox("massgame_a_ended");
        session.WaitUntil("HomeScene");
    }

    [Fact]
    public void The_length_of_a_code_determines_what_it_joins()
    {
        using var session = new GameSession();
        session.RunTestOrder("""{"do":"player","userid":$me,"set":{"Trials":[]} }""");
        foreach (var (wrong, reason) in new[] { ("12X", "massgame_create_no_such_game"), ("12XY", "no_such_tournament"), ("12XYZ", "invalid_code") })
        {
            Enter(wrong);
            session.AnswerMessageBox(reason);
            session.Wait(.5); // some of these messages lead to the home screen
        }
        Enter("12"); // too short for any code
        session.Wait(1);
        Assert.Equal("FriendlyGameMainScene", session.Screen);

        Enter(session.RunTestOrder("""{"do":"match","userid":186,"gametype":45}""")["code"]!.ToString());
        session.ClickAgain(); // an impatient player
        session.WaitUntil(Main.MatchScene);
        session.Wait(3);
        Assert.Equal((Main.MatchScene, false), (session.Screen, session.IsShown("AlertDialog")));

        void Enter(string code)
        {
            if (session.Screen != "FriendlyGameMainScene") Main.ChangeScene("FriendlyGameMainScene");
            session.WaitUntil("FriendlyGameMainScene");
            session.Type("code", code);
            session.Click("codeBtn");
        }
    }
}

/// <summary>Tests the page for creating a mass duel (a match between two large teams) without a server.</summary>
public class MassDuelScreenTests : ClientTest
{
    [Fact]
    public void After_the_end_of_a_membership_the_page_shows_what_is_sent()
    {
        LogInAs($$"""{"vip_expire":{{Clock.GetUtcNow().ToUnixTimeSeconds() + 3600}}}""");
        ConnectionManager.loginAuth = "EMAIL";
        OpenScene("MassGameCreateScene");
        Type("p1NameText", "Snails");
        Click(step => step.Argument == "P1RIGHT", "the next skin");
        OpenScene("HomeScene");
        OpenScene("MassGameCreateScene");
        Assert.Equal(("Snails", "2"), Shown());

        OpenScene("HomeScene");
        ReceiveMessage(MakePlayerData("""{"vip_expire":0}""").ToString());
        OpenScene("MassGameCreateScene");
        Assert.Equal((Lang.Get("massgame_create_p1_name"), "1"), Shown());

        (string, string) Shown() => (GetShown<TextField>("p1NameText").Value, ReadText("p1SoldierIdField").Split('/')[0]);
    }
}
