namespace Vexillora.Client.Adviser;

/// <summary>
/// Page of the adviser pop-up that explains a new player's first match. It shows an illustration for each step, and a button that continues
/// early.
/// </summary>
[AdviserPage("ingame")]
public sealed class InGameContent : Component
{
    /// <summary>Number of seconds before the end of a step during which the timer flashes.</summary>
    const float FlashSeconds = 3;

    Element Illustration = null!, EndAnim = null!;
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

    void OnStepClick() => ConnectionManager.SendInGameTutorialStepData();

    void ShowEnd()
    {
        EndAnim.SetActive(true);
        EndAnim.FadeTo(.25f, .3).Loop(-1, swinging: true);
    }
}
