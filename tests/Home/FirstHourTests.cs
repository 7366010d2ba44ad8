using Vexillora.Client.Account;

namespace Vexillora.Home.Tests;

/// <summary>Plays a new player's first hour on a real server, with the buttons that he sees.</summary>
public sealed class FirstHourTests
{
    const string Address = "rowena@vexillora.example";

    [Fact]
    public void First_match_second_match_registration_and_a_ranked_one()
    {
        using var evening = new Evening();
        evening.Order("""{"do":"player","userid":$me,"set":{"Trials":["onboarding1"]}}""");
        ComeHome("onboarding_fox");
        Play(() => evening.Click("start"));
        ComeHome("onboarding_fox_2");
        Play(() => evening.Click("start"));
        ComeHome("beginner");

        evening.Click("header_account");
        AwaitPage("GUID");
        Type("emailInput", Address);
        evening.Click("okBtn");
        evening.Wait(.3);
        evening.Click("OK_BTN");
        AwaitPage("GUID_SET_EMAIL_CODE");
        Assert.True(evening.World.IsOpen("letter"));
        Type("codeInput", evening.Server.Outbox[^1].Code);
        evening.Click("okBtn");
        AwaitPage("EMAIL_SET_FIRST_PASS");
        Type("password1", "Castle4ever");
        Type("password2", "Castle4ever");
        evening.Click("okBtn");
        AwaitPage("EMAIL_SET_NAME");
        Type("nameInput", "Rowena");
        evening.Click("okBtn");
        evening.Wait(.3);
        evening.Click("OK_BTN");
        evening.Until(() => Main.myData["name"] == "Rowena" && evening.World.IsOpen("AlertDialog"), "the new name");
        evening.Wait(.3);
        evening.Click("OK_BTN");
        ComeHome("beginner");

        Play(() =>
        {
            evening.Click("play");
            evening.Wait(.4);
            evening.Click("fm_play_menu_ranked");
            evening.Until(() => evening.World.ActiveScene.Name == "StartSelectGameScene", "the gates");
            evening.Wait(1);
            if (evening.World.IsOpen("Settings_InterMatching")) evening.Click("enabled"); // the game asks once which opponents the player accepts
            evening.Wait(1);
            evening.Click("btnShort");
            evening.Until(() => evening.World.IsOpen("chooseWaitOrBots"), "the match or the wait for it");
            evening.Wait(1);
            evening.Click("Panel2");
        });
        ComeHome("default"); // quests have been announced by now

        void ComeHome(string phase)
        {
            // A reward may appear before the home screen.
            evening.Until(() => evening.World.ActiveScene.Name == "HomeScene" && !evening.World.IsOpen("SceneTransition") || Main.rewardData.Exists && evening.World.IsOpen("OkButton"), "home");
            evening.Wait(2);
            while (Main.rewardData.Exists)
            {
                evening.Until(() => evening.World.IsOpen("OkButton"), "a reward that can be taken");
                evening.Wait(1.5);
                evening.Click("OkButton");
                evening.Wait(3);
            }
            Assert.Equal(phase, HomeSceneV2.GetDrawPhase());
        }

        void Play(Action begin)
        {
            begin();
            evening.Until(() => evening.World.ActiveScene.Name == "GameEngineV2Scene" && Evening.Game is { state: not ("END" or "") }, "the match");
            evening.Play(() => Evening.Game is { state: "END", phase: "RESULTS" });
            evening.Wait(1);
            evening.Click("CloseResults");
        }

        void AwaitPage(string state)
        {
            evening.Until(() => AccountManagement.instance?.state == state, "page " + state);
            evening.Wait(.6);
        }

        void Type(string field, string text)
        {
            evening.World.All<TextField>().First(one => one.Active && one.Name == field).Value = text;
            evening.Wait(.1);
        }
    }
}
