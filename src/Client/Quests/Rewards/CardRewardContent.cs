namespace Vexillora.Client.Quests;

/// <summary>Page on which a messenger hands over rewards such as the daily card. All rewards for a match are shown together.</summary>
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
