namespace Vexillora.Areas.Tests;

/// <summary>Tests the two ways into a mass duel (a match between two large teams): creating one, and entering its code.</summary>
public class MassDuelTests
{
    static GameState Game => GameEngineV2Main.gameData!;

    [Fact]
    public void What_a_streamer_has_chosen_is_what_everybody_gets()
    {
        using var evening = new Evening();
        evening.Order("""{"do":"account","userid":$me,"set":{"IsGuest":false} }""");
        evening.Order("""{"do":"player","userid":$me,"like":"streamer","set":{"Trials":[],"Name":"Rowena"} }""");
        evening.Until(() => Main.streamer && TutorialV2.IsOpen, "the welcome of a registered player");
        while (TutorialV2.IsOpen)
        {
            evening.Click("OkButton");
            evening.Wait(1.5);
        }
        Main.ChangeScene("FriendlyGameMainScene");
        evening.Click("massgameBtn");
        evening.Until("MassGameCreateScene");
        evening.Type("p1NameText", "Snails");
        evening.Click(step => step.Argument == "P2RIGHT", "the next skin");
        evening.Click("colorBtnBlue");
        evening.Click("colorPaletteBlue/5");
        evening.Click("mapSelectorButton");
        evening.Click("mapSelectorPanel/FANTASY");
        var (colors, skin) = (GamePlayerColorsManager.instance.colorTable[5], BarrackV2_helper.GetVipSoldiersRequirements()[3].id);
        evening.Click("okButton");
        evening.Click("readyBtn");
        evening.Answer("massgame_create_sure");
        evening.Until(Main.MatchScene);
        evening.Until(() => GameEngineV2Main.massGameData is not null, "the duel");
        Assert.Equal(("Snails", "Blue Army", skin, "FANTASY"), (Game.p1.name, Game.p2.name, Game.p2.vipskin, Game.mapid.ToUpperInvariant()));
        Assert.StartsWith($"{colors.map1Color.Red:X2}{colors.map1Color.Green:X2}{colors.map1Color.Blue:X2}", Game.p2.colors);
    }

    [Fact]
    public void A_code_tells_by_its_length_where_it_leads()
    {
        using var evening = new Evening();
        evening.Order("""{"do":"player","userid":$me,"set":{"Trials":[]} }""");
        foreach (var (wrong, reason) in new[] { ("12X", "massgame_create_no_such_game"), ("12XY", "no_such_tournament"), ("12XYZ", "invalid_code") })
        {
            Enter(wrong);
            evening.Answer(reason);
            evening.Wait(.5); // some of these messages lead to the home screen
        }
        Enter("12"); // too short for any code
        evening.Wait(1);
        Assert.Equal("FriendlyGameMainScene", evening.Screen);

        Enter(evening.Order("""{"do":"match","userid":186,"gametype":45}""")["code"]!.ToString());
        evening.Until(Main.MatchScene);
        evening.Wait(3);
        Assert.Equal(Main.MatchScene, evening.Screen);

        void Enter(string code)
        {
            if (evening.Screen != "FriendlyGameMainScene") Main.ChangeScene("FriendlyGameMainScene");
            evening.Until("FriendlyGameMainScene");
            evening.Type("code", code);
            evening.Click("codeBtn");
        }
    }
}
