namespace Vexillora.Client.Adviser;

/// <summary>Base of pages that explain in several steps why guests should register. The last step opens the account screen.</summary>
public abstract class StoryContent : StepsContent
{
    /// <summary>Figure and text key of each step. An empty pose keeps the previous figure.</summary>
    protected abstract (string Pose, string Words)[] Story { get; }

    protected sealed override Action[] Steps =>
        [.. Story.Select((step, index) => (Action)(() => ShowStep($"phase{index + 1}", step.Pose, Lang.Get(step.Words))))];

    public override void OnCloseClick()
    {
        TutorialV2.Hide(false);
        Main.ChangeScene("AccountManagement");
    }
}

/// <summary>Explains to guests why they should register, which changes their rank from "fox" to "wolf".</summary>
[AdviserPage("wolforder_alert")]
public sealed class WolforderAlertContent : StoryContent
{
    protected override (string, string)[] Story =>
    [
        ("", "wolforder_alert_1"),
        ("ADVISOR_TALK_2", "wolforder_alert_2"),
        ("ADVISOR_TALK", "wolforder_alert_3"),
        ("ADVISOR_TALK_2", "wolforder_alert_4"),
        ("ADVISOR_TALK", "wolforder_alert_5"),
    ];
}

/// <summary>Explains to guests who have just played their first match why they should register.</summary>
[AdviserPage("wolforder_alert_onboarding")]
public sealed class WolforderAlertOnboardingContent : StoryContent
{
    protected override (string, string)[] Story =>
    [
        ("QUEEN_TALK_1", "wolforder_onboarding_alert_1"),
        ("ADVISOR_TALK", "wolforder_onboarding_alert_2"),
        ("ELF_OK", "wolforder_onboarding_alert_3"),
        ("MESSENGER_TALK_1", "wolforder_onboarding_alert_4"),
    ];
}
