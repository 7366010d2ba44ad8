namespace Vexillora.Client.Adviser;

/// <summary>Part of the advisor pop-up that shows waiting rewards.</summary>
public sealed partial class TutorialV2
{
    const string RewardTimer = "TutorialV2.Reward";

    /// <summary>Screens on which no rewards are shown, because the player shouldn't be interrupted.</summary>
    static readonly string[] scenesWithoutRewards =
        ["AccountManagement", Main.MatchScene, "PreloaderScene", "WaitingScene", "SelfPromoScene", "RewardSceneV2", "GameEndPromoScene", "SavePointsScene", "SeasonOfferScene",
            "Library_new_question", "Library_question_mark_vote", "Library_mini_quiz"];

    /// <summary>
    /// Windows in which the player collects rewards. While one of them is open, the next reward appears at once instead of after a second.
    /// </summary>
    static readonly string[] rewardWindows = ["LegendBonusWindow", "DailyCardRewardsWindow"];

    void ON_SCENE_LOADED() => CheckReward();
    void OnRewardData() => CheckReward();

    /// <summary>Shows a reward after a short delay, if the server has sent one.</summary>
    public void CheckReward()
    {
        if (Main.myData == null || scenesWithoutRewards.Contains(World.ActiveScene.Name)) return;
        World.Tweens.Stop(RewardTimer);
        var atOnce = rewardWindows.Any(World.IsOpen) || Main.rewardData["reward"] == "LEVELUP"; // the window for a new level has its own delay
        World.Tweens.Start(Node, new Sequence().Wait(atOnce ? 0 : 1).Call(ShowReward)).Id(RewardTimer);
    }

    internal static void ShowReward()
    {
        var reward = Main.rewardData;
        if (scenesWithoutRewards.Contains(World.Current.ActiveScene.Name) || HomeSceneV2.instance is { IsBusy: true }) return;
        if (!reward.Exists || !Main.IsSilent(reward)) return;
        var isNewLevel = reward["reward"] == "LEVELUP";
        var isHomeCovered = World.Current.Scenes.Count > 1; // such as by the list of quests
        if (IsOpen || Main.actAlertDialog != null || isNewLevel && isHomeCovered)
        {
            instance?.CallLater(nameof(CheckReward), .5); // waits until the player has closed what is open now
            return;
        }
        if (isNewLevel)
        {
            // A new soldier level is announced on the home screen only. When the player closes the announcement, the reward's cards appear.
            if (HomeSceneV2.instance is not null && !World.Current.IsOpen(nameof(SoldierUpgrade))) MyProgressWindow.Open().UpgradeNormalSoldier();
            return;
        }
        var (page, pose, words) = ChoosePage(reward);
        Show(new TutorialV2DefaultData { id = page, character = pose, message = words }, false);
    }

    /// <summary>
    /// Returns what the advisor pop-up shows for a reward: id of the page (see <see cref="AdvisorPageAttribute"/>), name of the character's image in
    /// Assets/Advisors, and text.
    /// </summary>
    static (string Page, string Pose, string Words) ChoosePage(JsonValue reward)
    {
        var kind = reward["reward"].Text;
        var info = reward["info"].Text;
        var message = reward["message"].Text;
        var details = info.Split(',');
        return kind switch
        {
            "BEFRIEND" when details.Length > 1 => ("befriend", "ADVISOR_TALK", Lang.Get("befriend_notification").With("$username", details[1])),
            "MESSAGE" => ("system_message", "ADVISOR_TALK", message),
            "LEGENDBONUS" when details.Length > 2 && details[2] == "1" => ("legendbonus", "DRAGONMASTER_TALK_1", Lang.Get("legend_bonus_vip")),
            "LEGENDBONUS" => ("legendbonus", "MESSENGER_TALK_1", Lang.Get("legend_bonus_default")),
            "TUTORIAL_REWARD_TEST" => ("tutorial_reward_test", "ADVISOR_CLAP", message),
            "CARDREWARD" when info == "" => ("cardreward", "MESSENGER_TALK_1", Lang.Get("cardreward_default").With("$streak", "")),
            "CARDREWARD" => ("cardreward", "DRAGONMASTER_TALK_1",
                Lang.Get(AccountManagement_helper.GetMyAccountRank() == "dragon" ? "cardreward_streak_vip" : "cardreward_streak").With("$streak", info)),
            "DAILYGOLD" => ("dailygold", "ADVISOR_TALK", ""),
            "QUEST" when info == "wolforder" => ("quest_wolforder", "ADVISOR_TALK", Lang.Get("reward_scene_q_wolf_title")),
            "QUEST" => ("quest", "ADVISOR_TALK", Lang.Get("quest_success_reward")),
            "DAILYOFFER" => ("daily_offer", "MERCHANT_TALK_1", Lang.Get("reward_scene_purchase_title")),
            "VIDEOAD" => ("video_ad", "MERCHANT_TALK_1", Lang.Get("reward_scene_videoad_title")),
            "LEVELUP" => ("soldier_normal_upgrade", "ADVISOR_TALK", Lang.Get("soldier_normal_upgrade")),
            "DAILY_SEVEN_STARS" => ("daily_seven_stars", "ADVISOR_CLAP", Lang.Get("DAILY_SEVEN_STARS_1") + " " + Lang.Get("DAILY_SEVEN_STARS_2")),
            "DAILY_SEVEN_GAMES" => ("daily_seven_games", "ADVISOR_TALK", Lang.Get("daily_seven_games")),
            "DAILY_SEVEN_COMPLETE" => ("daily_seven_complete", "ADVISOR_TALK", ""),
            "FIRST_TIME_RANKLIST" => ("first_time_ranklist", "ADVISOR_CLAP", Lang.Get("first_time_ranklist")),
            // Unknown rewards are handed over too, or they would block all later ones.
            _ => ("cardreward", "MESSENGER_TALK_1", message != "" ? message : Lang.Get("messenger_get_reward")),
        };
    }

    /// <summary>Shows the clan that the server recommends to the player.</summary>
    void OnClanRecommend()
    {
        if (Main.clanRecommendData.Exists) Show(new TutorialV2DefaultData { id = "join_clan", character = "ADVISOR_TALK", message = Lang.Get("clan_recommend") }, false);
    }
}
