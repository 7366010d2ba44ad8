namespace Vexillora.Client.Adviser;

/// <summary>
/// Page of the advisor pop-up that explains a rule to a new player during his first matches, with an illustration, the remaining time, and a button
/// to continue earlier.
/// </summary>
[AdvisorPage("ingame")]
public sealed class InGameContent : Component
{
    /// <summary>Number of seconds for which the timer flashes before the explanation closes automatically.</summary>
    const float FlashSeconds = 3;

    Element Illustration = null!, EndAnim = null!;
    /// <summary>Ring that shows the remaining time.</summary>
    Gauge Image = null!;

    protected override void FirstFrame()
    {
        if (TutorialV2.GetIllustrationReference(TutorialV2.actData.picId) is { } picture) Illustration.Add(picture);
        var seconds = TutorialV2.actData.duration / 1000;
        Image.Value = 1;
        Image.FillTo(0, seconds).With(Ease.Linear);
        if (seconds - FlashSeconds < FlashSeconds) return;
        EndAnim.SetActive(false);
        CallLater(nameof(ShowEnd), seconds - FlashSeconds);
    }

    /// <summary>Ends the explanation early. The match, which has paused for it, then continues.</summary>
    void OnStepClick() => ConnectionManager.SendInGameTutorialStepData();

    void ShowEnd()
    {
        EndAnim.SetActive(true);
        EndAnim.FadeTo(.25f, .3).Loop(-1, swinging: true);
    }
}
