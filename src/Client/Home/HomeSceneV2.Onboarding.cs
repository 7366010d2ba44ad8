using System.Globalization;

namespace Vexillora.Client.Home;

/// <summary>
/// Part of the home screen: its simpler version for new players. Instead of the footer, it has a button for the first match, a field for a friend's
/// code, and messages that invite the player to register.
/// </summary>
public sealed partial class HomeSceneV2
{
    /// <summary>Number of messages that give the player a reason to register.</summary>
    const int ReasonCount = 3;

    /// <summary>Seconds for which each message that invites the player to register is visible.</summary>
    const double ReasonSeconds = 5;

    /// <summary>Text keys of the messages that invite the player to register. Registered players belong to the "Wolf Order".</summary>
    static readonly string[] reasonsToRegister = ["wolforder_onboarding_alert_1", "wolforder_onboarding_alert_4", "wolforder_onboarding_alert_3"];

    /// <summary>Fields for a friend's code, before and after the player's first match.</summary>
    TextField onboarding_fox_code = null!, onboarding_fox_2_code = null!;

    /// <summary>Number of the visible message that invites the player to register, from 1 to 3. It is chosen at random.</summary>
    int randomObf2;

    /// <summary>Draws the home screen of a guest ("fox") who hasn't played a match yet.</summary>
    void DrawOnboardingFox() => DrawOnboardingTexts("onboarding_fox");

    /// <summary>Draws the home screen of a guest ("fox") after his first match. Changing messages invite him to register.</summary>
    void DrawOnboardingFox2()
    {
        const string phase = "onboarding_fox_2";
        DrawOnboardingTexts(phase);
        Node.SetText(phase + "_ranklist_text", Lang.Get("Home_scene_ranklist_btn"));
        Node.SetText(phase + "_community_text", Lang.Get("Home_scene_community_btn"));
        DrawRanklistPosition(Node.Need<Element>(phase + "_menu/Ranklist"), isShown: true);
        for (var k = 1; k <= ReasonCount; k++) ReasonElement(k).SetText("Text", Lang.Get(reasonsToRegister[k - 1]));
        // Start the timer only once, although the screen is drawn many times.
        if (IsCallPending(nameof(DrawOnboardingFox2_rotation))) return;
        DrawOnboardingFox2_rotation();
        CallEvery(nameof(DrawOnboardingFox2_rotation), ReasonSeconds, ReasonSeconds);
    }

    void DrawOnboardingTexts(string phase)
    {
        Node.SetText(phase + "_startgame_text", Lang.Get("onboarding_fox_startgame"));
        Node.SetText(phase + "_friendlygame_text", Lang.Get("Home_scene_play_btn_friendly"));
        Node.Need<TextField>(phase + "_code").Placeholder.Value = Lang.Get("acc_m_code");
    }

    /// <summary>Returns the element for one of the messages that invite the player to register. "number" is 1 to 3.</summary>
    Element ReasonElement(int number) => Node.Need<Element>("onboarding_fox_2_wolforder_" + number.ToString(CultureInfo.InvariantCulture));

    /// <summary>Shows another of the messages that invite the player to register, chosen at random.</summary>
    void DrawOnboardingFox2_rotation()
    {
        var next = randomObf2;
        while (next == randomObf2) next = Random.Shared.Next(1, ReasonCount + 1);
        randomObf2 = next;
        for (var k = 1; k <= ReasonCount; k++) ReasonElement(k).SetActive(k == next);
    }

    /// <summary>Stops the timer that shows another message every few seconds to invite the player to register.</summary>
    void StopReasonRotation() => CancelCall(nameof(DrawOnboardingFox2_rotation));

    /// <summary>Shows the player's soldier level and its title on the simpler home screen that beginners see.</summary>
    void DrawBeginner()
    {
        var soldier = Main.myData["soldier"].Int;
        Node.Need<ShieldLvL>("beginner_level").DrawLvL(soldier);
        Node.SetText("beginner_title", Lang.Get("season_lvl_title_" + Math.Clamp(soldier, 0, 25)));
    }

    /// <summary>Starts a match for new players, with explanations.</summary>
    void StartOnboardingGame()
    {
        if (OwnTournament.CheckBlocksMatches()) return;
        ConnectionManager.SendStartGame(Main.GAMETYPES.ONBOARDING, "", 1, 0, "");
        Main.LoadScene("WaitingScene");
    }

    /// <summary>
    /// Joins a friend's room, a tournament or a mass duel (two large teams) with the typed code. If the code is too short, moves the keyboard focus
    /// to the text field.
    /// </summary>
    void OnFriendlyCodeClick(TextField field)
    {
        const int shortest = 3;
        if (field.Value.Length < shortest) field.Focus();
        else PublicRooms.EnterCode(field.Value);
    }

    void OnFriendlyCodeButton(string field) => OnFriendlyCodeClick(Node.Need<TextField>(field));

    /// <summary>
    /// Opens the account screen after a click on a message that invites the player to register. "number" is the message's number, which is only
    /// written to the log.
    /// </summary>
    void OnWolforderOnboardingFoxAlertClick(int number)
    {
        Main.TraceLog($"OnWolforderOnboardingFoxAlertClick: {number}");
        Main.ChangeScene("AccountManagement");
    }
}
