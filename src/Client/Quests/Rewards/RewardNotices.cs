namespace Vexillora.Client.Quests;

/// <summary>Chooses the screen that announces a reward.</summary>
public static class RewardNotices
{
    /// <summary>Kinds of reward that are announced in the adviser pop-up, not on a screen of their own.</summary>
    static readonly string[] silentRewards =
        ["BEFRIEND", "MESSAGE", "TUTORIAL_REWARD_TEST", "LEGENDBONUS", "CARDREWARD", "DAILYGOLD", "QUEST", "DAILYOFFER", "VIDEOAD", "LEVELUP"];

    /// <summary>Screens that a reward doesn't interrupt; it waits until they close.</summary>
    static readonly string[] undisturbedScenes =
        ["AccountManagement", Main.MatchScene, "GameScene", "SeasonOfferScene", "WaitingScene", "SelfPromoScene", "RewardSceneV2", "GameEndPromoScene", "SavePointsScene",
            "Library_new_question", "Library_question_mark_vote", "Library_mini_quiz"];

    extension(Main)
    {
        /// <summary>Opens the screen that announces the waiting reward. Returns false if no screen was opened.</summary>
        public static bool CheckReward()
        {
            var scene = World.Current.ActiveScene.Name;
            if (Main.rewardData == null || undisturbedScenes.Contains(scene) || HomeSceneV2.instance is { IsBusy: true }) return false;
            if (scene == "QuestsV2" && QuestsV2.state == "QUEST_GROUP") return false; // one notice after the other
            var kind = Main.rewardData["reward"].Text;
            if (QuestsV2Manager.questGroups.Contains(kind))
            {
                QuestsV2.state = "QUEST_GROUP";
                Main.LoadScene("QuestsV2");
                return true;
            }
            if (IsSilent(Main.rewardData)) return false;
            RewardSceneV2.landingScene = Main.SceneAfterMatch;
            Main.ChangeScene("RewardSceneV2");
            return true;
        }

        /// <summary>Whether a reward is announced in the adviser pop-up, not on a screen of its own.</summary>
        public static bool IsSilent(JsonValue reward) =>
            !QuestsV2Manager.questGroups.Contains(reward["reward"].Text) && (silentRewards.Contains(reward["reward"].Text) || reward["info"] == "tutorial");

        /// <summary>Tells the server that the player has seen a reward. A newer reward stays pending.</summary>
        public static void TakeReward(JsonValue shown)
        {
            if (!shown.Exists) return;
            ConnectionManager.SendReward(shown["id"].Int);
            ForgetReward(shown);
        }

        public static void ForgetReward(JsonValue shown)
        {
            if (Main.rewardData["id"].Int == shown["id"].Int) Main.rewardData = JsonValue.Missing;
        }
    }
}
