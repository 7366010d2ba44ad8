namespace Vexillora.Client.Adviser;

/// <summary>
/// A page that goes on with each OK. A step has a figure, words, and a picture or the cards of the reward; the pictures stand
/// in the layout's template "story" as "phase1", "phase2" and so on, the cards as its template "cards".
/// </summary>
public abstract class StepsContent : Component
{
    const float Fade = .3f, FadeDelay = .1f;

    protected Button OkButton = null!;
    AllCardsLayout? dealt;

    /// <summary>The step that is told now; 0 before the first.</summary>
    public int phaseIndex;

    /// <summary>What each step does, in their order; the page closes after the last one.</summary>
    protected abstract Action[] Steps { get; }

    /// <summary>The reward that this page hands over.</summary>
    protected static JsonValue Reward => TutorialV2.rewardData;

    /// <summary>What the cards are for, when there is more than one thing; see <see cref="AllCardsLayout.Words"/>.</summary>
    protected virtual IReadOnlyList<(string Word, int Cards)> Reasons => [];

    protected override void FirstFrame() => DrawNextPhase();

    public void Draw() => DrawNextPhase();

    public void DrawNextPhase()
    {
        if (phaseIndex == Steps.Length)
        {
            OnCloseClick();
            return;
        }
        if (phaseIndex > 0) GameClient.Interface.LetRead(); // OK lies where it was: a double click turns one page
        Steps[phaseIndex++]();
    }

    /// <summary>Shows one picture of the page. Without a pose or words, those from before stay.</summary>
    protected Element Tell(string picture, string pose = "", string words = "")
    {
        if (pose != "") TutorialV2.SetCharacter(pose, true);
        if (words != "") TutorialV2.SetMessage(words, true);
        var shown = Node.Need<Element>(picture);
        foreach (var other in shown.Parent!.Children) other.SetActive(other == shown);
        UniversalFader.FadeIn(shown, Fade, FadeDelay);
        OkButton.OnClick(DrawNextPhase);
        return shown;
    }

    /// <summary>Deals the cards of the reward; OK takes them away and goes on when they are gone.</summary>
    protected void Deal(string picture, string pose, string words)
    {
        dealt = Tell(picture, pose, words).GetAll<AllCardsLayout>().First();
        dealt.Words = Reasons;
        TutorialV2.ShowCards(dealt, Reward["description"].Text, OkButton, RemoveCardsAndDrawNextPhase);
    }

    public void RemoveCardsAndDrawNextPhase()
    {
        OkButton.OnClick(() => { });
        TutorialV2.HideCards(dealt!, DrawNextPhase);
    }

    public virtual void OnCloseClick()
    {
        TutorialV2.SendReward();
        TutorialV2.Hide(false);
    }
}
