namespace Vexillora.Client.Adviser;

/// <summary>
/// Base class of pages in the advisor pop-up that consist of one or more steps; OK leads to the next one. Each step is an element of the layout, such
/// as "phase1".
/// </summary>
public abstract class StepsContent : Component
{
    /// <summary>Duration of the fade between two steps, and delay before it, in seconds.</summary>
    const float Fade = .3f, FadeDelay = .1f;

    protected Button OkButton = null!;
    AllCardsLayout? rewardCards;

    /// <summary>Number of the current step, from 1; 0 before the first one.</summary>
    public int phaseIndex;

    /// <summary>Actions that show the steps of the page, one for each step. The page closes after the last one.</summary>
    protected abstract Action[] Steps { get; }

    /// <summary>The reward that this page shows.</summary>
    protected static JsonValue Reward => TutorialV2.rewardData;

    /// <summary>
    /// Labels that tell what each group of cards is for, with the number of its cards. Empty unless several rewards are shown together.
    /// </summary>
    protected virtual IReadOnlyList<(string Word, int Cards)> CardLabels => [];

    protected override void FirstFrame() => DrawNextPhase();

    /// <summary>Shows the next step of the page.</summary>
    public void Draw() => DrawNextPhase();

    /// <summary>Shows the next step, or closes the page after the last one.</summary>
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

    /// <summary>
    /// Shows one step of the page, and changes the speaking character and his text. If "pose" or "text" is empty, that part stays unchanged.
    /// </summary>
    /// <param name="stepName">Name of the step's element in the layout, such as "phase1".</param>
    /// <param name="pose">Name of the character's image in Assets/Advisors, such as "ADVISOR_TALK".</param>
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

    /// <summary>Shows the cards of the reward as a step of the page. OK makes the cards fly away, then leads to the next step.</summary>
    /// <param name="stepName">Name of the step's element in the layout, such as "phase2".</param>
    /// <param name="pose">Name of the speaking character's image in Assets/Advisors, such as "ADVISOR_TALK".</param>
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
