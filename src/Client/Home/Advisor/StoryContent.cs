namespace Vexillora.Client.Home;

/// <summary>A story that the advisor tells in steps, each with a picture of its own; it ends at the account screen.</summary>
public abstract class StoryContent : Component
{
    Button OkButton = null!;

    /// <summary>The step that is told now; 0 before the first.</summary>
    public int phaseIndex;

    /// <summary>Who speaks, and the key of his words. Without a pose, whoever spoke before goes on.</summary>
    protected abstract (string Pose, string Words)[] Steps { get; }

    protected override void FirstFrame() => DrawNextPhase();

    public void Draw() => DrawNextPhase();

    public void DrawNextPhase()
    {
        if (phaseIndex == Steps.Length) return;
        var (pose, words) = Steps[phaseIndex++];
        for (var phase = 1; phase <= Steps.Length; phase++) Node.Show("phase" + phase, phase == phaseIndex);
        if (pose != "") TutorialV2.SetCharacter(pose, true);
        TutorialV2.SetMessage(Lang.Get(words), true);
        OkButton.OnClick(phaseIndex == Steps.Length ? OnCloseClick : DrawNextPhase);
    }

    public void OnCloseClick()
    {
        TutorialV2.Hide(false);
        Main.ChangeScene("AccountManagement");
    }
}

/// <summary>Why guests ("foxes") should register and become "wolves".</summary>
public sealed class WolforderAlertContent : StoryContent
{
    protected override (string, string)[] Steps =>
    [
        ("", "wolforder_alert_1"),
        ("ADVISOR_TALK_2", "wolforder_alert_2"),
        ("ADVISOR_TALK", "wolforder_alert_3"),
        ("ADVISOR_TALK_2", "wolforder_alert_4"),
        ("ADVISOR_TALK", "wolforder_alert_5"),
    ];
}

/// <summary>The same for somebody who has just played his first match.</summary>
public sealed class WolforderAlertOnboardingContent : StoryContent
{
    protected override (string, string)[] Steps =>
    [
        ("QUEEN_TALK_1", "wolforder_onboarding_alert_1"),
        ("ADVISOR_TALK", "wolforder_onboarding_alert_2"),
        ("ELF_OK", "wolforder_onboarding_alert_3"),
        ("MESSENGER_TALK_1", "wolforder_onboarding_alert_4"),
    ];
}
