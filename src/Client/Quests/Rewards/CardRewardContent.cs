namespace Vexillora.Client.Quests;

/// <summary>Hands over the daily card and other rewards from the messenger. After a match, all its rewards are shown together.</summary>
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
