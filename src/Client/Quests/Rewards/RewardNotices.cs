namespace Vexillora.Client.Quests;

/// <summary>Extends <see cref="Main"/> with methods that announce rewards and confirm them to the server.</summary>
public static class RewardNotices
{
    /// <summary>Kinds of reward that the advisor pop-up announces. All others open a screen.</summary>
    static readonly string[] popUpRewards =
        ["BEFRIEND", "MESSAGE", "TUTORIAL_REWARD_TEST", "LEGENDBONUS", "CARDREWARD", "DAILYGOLD", "QUEST", "DAILYOFFER", "VIDEOAD", "LEVELUP"];

    /// <summary>Names of screens on which no reward is announced. Rewards wait until the player leaves these screens.</summary>
    static readonly string[] uninterruptedScenes =
        ["AccountManagement", Main.MatchScene, "GameScene", "SeasonOfferScene", "WaitingScene", "SelfPromoScene", "RewardSceneV2", "GameEndPromoScene", "SavePointsScene",
            "Library_new_question", "Library_question_mark_vote", "Library_mini_quiz"];

    /// <summary>Id of the timer that checks whether a player who was typing can see his reward now.</summary>
    const string TypingTimer = "RewardNotices.Typing";

    extension(Main)
    {
        /// <summary>Opens the screen for the reward that is waiting, if there is one. Returns whether a screen was opened.</summary>
        public static bool CheckReward()
        {
            if (Main.rewardData == null || HomeSceneV2.instance is { IsBusy: true }) return false;
            string[] scenes = [World.Current.ActiveScene.Name, Main.NextScene]; // a screen that is loading counts, too
            if (scenes.Any(uninterruptedScenes.Contains)) return false;
            if (scenes.Contains("QuestsV2") && QuestsV2.state == "QUEST_GROUP") return false; // one notice after the other
            if (GameClient.Interface.Focused is TextField { Value: not "" })
            {
                // Leaving the screen would delete what the player is typing.
                World.Current.Tweens.Stop(TypingTimer);
                World.Current.Tweens.Start(Main.instance.Node, new Sequence().Wait(1).Call(() => Main.CheckReward())).Id(TypingTimer);
                return false;
            }
            var kind = Main.rewardData["reward"].Text;
            if (QuestsV2Manager.questGroups.Contains(kind))
            {
                QuestsV2.state = "QUEST_GROUP";
                Main.LoadScene("QuestsV2");
                return true;
            }
            if (IsSilent(Main.rewardData)) return false;
            RewardSceneV2.landingScene = "HomeScene";
            Main.ChangeScene("RewardSceneV2");
            return true;
        }

        /// <summary>
        /// Whether a reward is announced in the advisor pop-up (a character tells about it), so that the reward screen doesn't open.
        /// </summary>
        public static bool IsSilent(JsonValue reward) =>
            !QuestsV2Manager.questGroups.Contains(reward["reward"].Text) && (popUpRewards.Contains(reward["reward"].Text) || reward["info"] == "tutorial");

        /// <summary>
        /// Confirms to the server that the player has seen a reward. If a newer reward has arrived meanwhile, it is still announced.
        /// </summary>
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
