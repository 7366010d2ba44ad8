namespace Vexillora.Client.Quests;

/// <summary>Page of the advisor pop-up with the cards of one or more rewards, such as the daily reward card or the rewards for a match.</summary>
[AdvisorPage("cardreward")]
public sealed class CardRewardContent : RewardCardsContent
{
    protected override IReadOnlyList<(string, int)> CardLabels => CombinedReward.CardLabels(Reward);

    protected override void FirstFrame()
    {
        Node.Show("letter", CardLabels.Count == 0);
        if (CardLabels.Count > 0) TutorialV2.SetMessage(Lang.Get("messenger_get_reward"), false);
        base.FirstFrame();
    }

    public override void OnCloseClick()
    {
        CombinedReward.BroadcastCompletedQuests(Reward);
        base.OnCloseClick();
    }
}
