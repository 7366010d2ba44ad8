namespace Vexillora.Client.Home;

/// <summary>The advisor hands over what no screen of its own announces.</summary>
public sealed partial class TutorialV2
{
    const string RewardTimer = "TutorialV2.Reward";

    /// <summary>Nobody is interrupted in a match, or while he types his password.</summary>
    static readonly string[] undisturbed =
        ["AccountManagement", Main.MatchScene, "PreloaderScene", "WaitingScene", "SelfPromoScene", "RewardSceneV2", "GameEndPromoScene", "SavePointsScene"];

    /// <summary>Who brings each kind of reward, and what he says.</summary>
    static readonly Dictionary<string, (string Pose, string Key)> bearers = new()
    {
        ["BEFRIEND"] = ("ADVISOR_TALK", "befriend_notification"),
        ["CARDREWARD"] = ("MESSENGER_TALK_1", "cardreward_default"),
        ["DAILYGOLD"] = ("ADVISOR_TALK", "dailygold_notice"),
        ["DAILYOFFER"] = ("MERCHANT_TALK_1", "reward_scene_purchase_title"),
        ["LEGENDBONUS"] = ("MESSENGER_TALK_1", "legend_bonus_default"),
        ["LEVELUP"] = ("ADVISOR_CLAP", "soldier_normal_upgrade"),
        ["QUEST"] = ("ADVISOR_TALK", "quest_success_reward"),
        ["VIDEOAD"] = ("MERCHANT_TALK_1", "reward_scene_videoad_title"),
    };

    /// <summary>Brings whatever else there may be: what nobody hands over would keep all later rewards waiting.</summary>
    static readonly (string Pose, string Key) messenger = ("MESSENGER_TALK_1", "messenger_get_reward");

    void ON_SCENE_LOADED() => CheckReward();
    void OnRewardData() => CheckReward();

    /// <summary>Opens the pop-up for the reward that waits, a moment after the screen has come.</summary>
    public void CheckReward()
    {
        if (Main.myData == null || undisturbed.Contains(World.ActiveScene.Name)) return;
        World.Tweens.Stop(RewardTimer);
        World.Tweens.Start(Node, new Sequence().Wait(1).Call(ShowReward)).Id(RewardTimer);
    }

    void ShowReward()
    {
        var reward = Main.rewardData;
        if (undisturbed.Contains(World.ActiveScene.Name) || !reward.Exists || !Main.IsSilent(reward)) return;
        var (pose, key) = bearers.GetValueOrDefault(reward["reward"].Text, messenger);
        Show(new TutorialV2DefaultData { id = "reward", character = pose, message = Words(reward, key) }, false);
    }

    /// <summary>What the server has written itself, or the bearer's words; a new friend is the second part of "info".</summary>
    static string Words(JsonValue reward, string key) => reward["message"].Text is { Length: > 0 } message
        ? message
        : Lang.Get(key).Replace("$username", reward["info"].Text.Split(',').ElementAtOrDefault(1) ?? "");
}
