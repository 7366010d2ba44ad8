namespace Vexillora.Client.Adviser;

/// <summary>
/// Base of adviser pages with several steps; OK leads to the next one. Each step shows one child element of the layout's template
/// "story", named "phase1", "phase2" and so on.
/// </summary>
public abstract class StepsContent : Component
{
    const float Fade = .3f, FadeDelay = .1f;

    protected Button OkButton = null!;
    AllCardsLayout? rewardCards;

    /// <summary>Number of the current step; 0 before the first one.</summary>
    public int phaseIndex;

    /// <summary>One action for each step, which shows it. The page closes after the last one.</summary>
    protected abstract Action[] Steps { get; }

    /// <summary>The reward that this page hands over.</summary>
    protected static JsonValue Reward => TutorialV2.rewardData;

    /// <summary>Labels for the cards if the reward has several reasons, see <see cref="AllCardsLayout.Labels"/>.</summary>
    protected virtual IReadOnlyList<(string Word, int Cards)> CardLabels => [];

    protected override void FirstFrame() => DrawNextPhase();

    public void Draw() => DrawNextPhase();

    public void DrawNextPhase()
    {
        if (phaseIndex == Steps.Length)
        {
            OnCloseClick();
            return;
        }
        if (phaseIndex > 0) GameClient.Interface.IgnoreInputBriefly(); // a double click must not skip a step
        Steps[phaseIndex++]();
    }

    /// <summary>Shows one illustration of the page. Without a pose or text, the previous ones stay.</summary>
    protected Element ShowStep(string stepName, string pose = "", string text = "")
    {
        if (pose != "") TutorialV2.SetCharacter(pose, true);
        if (text != "") TutorialV2.SetMessage(text, true);
        var shown = Node.Need<Element>(stepName);
        foreach (var other in shown.Parent!.Children) other.SetActive(other == shown);
        UniversalFader.FadeIn(shown, Fade, FadeDelay);
        OkButton.OnClick(DrawNextPhase);
        return shown;
    }

    /// <summary>Shows the cards of the reward. OK makes them fly away, and then leads to the next step.</summary>
    protected void ShowRewardCards(string stepName, string pose, string text)
    {
        rewardCards = ShowStep(stepName, pose, text).GetAll<AllCardsLayout>().First();
        rewardCards.Labels = CardLabels;
        TutorialV2.ShowCards(rewardCards, Reward["description"].Text, OkButton, RemoveCardsAndDrawNextPhase);
    }

    public void RemoveCardsAndDrawNextPhase()
    {
        OkButton.OnClick(() => { });
        TutorialV2.HideCards(rewardCards!, DrawNextPhase);
    }

    public virtual void OnCloseClick()
    {
        TutorialV2.SendReward();
        TutorialV2.Hide(false);
    }
}
