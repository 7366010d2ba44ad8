namespace Vexillora.Client.Core;

/// <summary>Windows that many screens open, and the choice of the screen that announces a reward.</summary>
public sealed partial class Main
{
    /// <summary>The badge of the running tournament floats over most screens.</summary>
    public Element champTimerBadge = null!;

    // The layouts of windows for events.
    public string eventBlackFriday = nameof(EventWindowBlackFriday), eventNewYear = nameof(EventWindowNewYear), eventValentine = nameof(EventWindowValentine),
        eventDragonFoundation = nameof(EventDragonFoundation), eventEaster = nameof(EventWindowEaster), boardgameEvent = nameof(EventWindowBoardgame);

    /// <summary>Rewards that the screens show by themselves.</summary>
    static readonly string[] silentRewards =
        ["BEFRIEND", "MESSAGE", "TUTORIAL_REWARD_TEST", "LEGENDBONUS", "CARDREWARD", "DAILYGOLD", "QUEST", "DAILYOFFER", "VIDEOAD", "LEVELUP"];

    /// <summary>A reward waits while one of these is shown.</summary>
    static readonly string[] undisturbedScenes =
        ["AccountManagement", MatchScene, "GameScene", "SeasonOfferScene", "WaitingScene", "SelfPromoScene", "RewardSceneV2", "GameEndPromoScene", "SavePointsScene",
            "Library_new_question", "Library_question_mark_vote", "Library_mini_quiz"];

    /// <summary>Opens the screen that announces the reward; false when none is to be opened now.</summary>
    public static bool CheckReward()
    {
        if (rewardData == null || undisturbedScenes.Contains(World.Current.ActiveScene.Name)) return false;
        if (World.Current.ActiveScene.Name == "QuestsV2" && QuestsV2.state == "QUEST_GROUP") return false; // one notice after the other
        var kind = rewardData["reward"].Text;
        if (QuestsV2Manager.questGroups.Contains(kind))
        {
            QuestsV2.state = "QUEST_GROUP";
            LoadScene("QuestsV2");
            return true;
        }
        if (IsSilent(rewardData)) return false;
        RewardSceneV2.landingScene = LandingScene;
        ChangeScene("RewardSceneV2");
        return true;
    }

    /// <summary>No screen announces it: the advisor hands it over.</summary>
    public static bool IsSilent(JsonValue reward) =>
        !QuestsV2Manager.questGroups.Contains(reward["reward"].Text) && (silentRewards.Contains(reward["reward"].Text) || reward["info"] == "tutorial");

    /// <summary>Tells the server that the player has seen a reward. One that came later still waits.</summary>
    public static void TakeReward(JsonValue shown)
    {
        if (!shown.Exists) return;
        ConnectionManager.SendReward(shown["id"].Int);
        ForgetReward(shown);
    }

    public static void ForgetReward(JsonValue shown)
    {
        if (rewardData["id"].Int == shown["id"].Int) rewardData = JsonValue.Missing;
    }

    public static void CheckAndJumpDailySeasonOffer() => ChangeScene(myData["scores"]["daily_season_offer"].Int > 0 ? "SavePointsScene" : LandingScene);

    /// <summary>Opens a window over the present screen; it ends with that screen.</summary>
    public static void DrawEventWindow(string layout) => OpenWindow(layout);

    public static void DrawBoardgameEvent() => DrawEventWindow(instance.boardgameEvent);

    /// <summary>The invitation on show, if there is one.</summary>
    public static Node? actFriendlyGameNotification;

    /// <summary>A friend's invitation lies over the present screen for so many seconds; a new one takes its place.</summary>
    public static void FriendlyGameNotificationDraw(JsonValue message, string callbackId, double duration)
    {
        actFriendlyGameNotification?.Destroy();
        OpenWindow("FriendlyGameNotification");
        FriendlyGameNotification.instance?.SetMsg(message, callbackId, duration);
    }

    public static void DrawMassgameCreateAlertWindow() => OpenWindow("MassgameCreateAlertWindow");

    public static void DrawWolforderAlertWindow() =>
        TutorialV2.Show(new TutorialV2DefaultData { id = "wolforder_alert", message = Lang.Get("wolforder_alert_1"), character = "ADVISOR_TALK" }, false);

    public static void Settings_InterMatching_Draw() => OpenSettings("Settings_InterMatching");
    public static void Settings_Sound_Draw() => OpenSettings("Settings_Sound");

    static void OpenSettings(string layout)
    {
        actSettingsDialog?.Destroy();
        actSettingsDialog = OpenWindow(layout);
    }

    static Node? OpenWindow(string layout)
    {
        TraceLog("Vexillora.Main.OpenWindow: " + layout);
        if (GameClient.Layouts.MakeScene(layout) is [var window]) return World.Current.ActiveScene.Root.Add(window);
        Log.Warn($"There is no window \"{layout}\".");
        return null;
    }

    /// <summary>What lies under the pointer; the 3D world is only meant when there is nothing.</summary>
    public static Element? GetUIElementUnderPointer()
    {
        var ui = GameClient.Interface;
        return ui.Hit(new(ui.Pointer.X * ui.Scale, ui.Pointer.Y * ui.Scale));
    }
}
