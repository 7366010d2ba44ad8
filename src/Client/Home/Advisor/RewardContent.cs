namespace Vexillora.Client.Home;

/// <summary>Deals a reward as cards; the button takes them.</summary>
public sealed class RewardContent : Component
{
    AllCardsLayout allCardsLayout = null!;
    Button OkButton = null!;

    protected override void Created() => TutorialV2.ShowCards(allCardsLayout, TutorialV2.rewardData["description"].Text, OkButton, Collect);

    void Collect()
    {
        OkButton.Usable = false;
        TutorialV2.SendReward();
        TutorialV2.HideCards(allCardsLayout, () => TutorialV2.Hide(false));
    }
}
