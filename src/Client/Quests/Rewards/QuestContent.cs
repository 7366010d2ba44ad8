namespace Vexillora.Client.Quests;

/// <summary>Page of the advisor pop-up that announces a completed quest: first what the player has done, then his reward.</summary>
[AdvisorPage("quest")]
public class QuestContent : StepsContent
{
    protected override Action[] Steps => [DrawPhase1, DrawPhase2];

    /// <summary>Shows the first step of the page: the completed quest, with its icon, title and description.</summary>
    protected virtual void DrawPhase1()
    {
        var phase = ShowStep("phase1", "ADVISOR_TALK");
        var (title, info, icon) = QuestRewardTexts.Of(Reward);
        phase.SetText("title", title);
        phase.SetText("info", info);
        phase.Need<AllQuestV2Icons>("AllQuestV2Icons").Draw(icon, false);
    }

    /// <summary>Shows the second step of the page: the cards that the player gets as a reward.</summary>
    void DrawPhase2() => ShowRewardCards("phase2", "MESSENGER_TALK_1", Lang.Get("messenger_get_reward"));

    public override void OnCloseClick()
    {
        if (Reward.Exists) Main.BroadcastToAll("OnQuestRewardReceived", CombinedReward.IconOf(Reward));
        base.OnCloseClick();
    }
}

/// <summary>Page of the advisor pop-up with the reward for registering, which raises a guest from the rank "fox" to "wolf" or higher.</summary>
[AdvisorPage("quest_wolforder")]
public sealed class QuestWolforderContent : StepsContent
{
    protected override Action[] Steps =>
    [
        () => ShowStep("phase1").SetText("info", Lang.Get("reward_scene_q_wolf_msg")),
        () => ShowRewardCards("phase2", "MESSENGER_TALK_1", Lang.Get("messenger_get_reward")),
    ];
}
