namespace Vexillora.Client.Quests;

/// <summary>The card of the day, and whatever else a messenger brings: after a match all that was earned in it, on one table.</summary>
[AdviserPage("cardreward")]
public sealed class CardRewardContent : TakenCardsContent
{
    protected override IReadOnlyList<(string, int)> Reasons => Earnings.Words(Reward);

    protected override void FirstFrame()
    {
        Node.Show("letter", Reasons.Count == 0);
        if (Reasons.Count > 0) TutorialV2.SetMessage(Lang.Get("messenger_get_reward"), false);
        base.FirstFrame();
    }

    public override void OnCloseClick()
    {
        Earnings.TellYard(Reward);
        base.OnCloseClick();
    }
}
