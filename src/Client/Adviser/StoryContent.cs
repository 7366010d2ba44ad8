namespace Vexillora.Client.Adviser;

/// <summary>A story about registering that the advisor tells in steps, each with a picture of its own; it ends at the account screen.</summary>
public abstract class StoryContent : StepsContent
{
    /// <summary>Who speaks, and the key of his words. Without a pose, whoever spoke before goes on.</summary>
    protected abstract (string Pose, string Words)[] Story { get; }

    protected sealed override Action[] Steps =>
        [.. Story.Select((step, index) => (Action)(() => Tell($"phase{index + 1}", step.Pose, Lang.Get(step.Words))))];

    public override void OnCloseClick()
    {
        TutorialV2.Hide(false);
        Main.ChangeScene("AccountManagement");
    }
}

/// <summary>Why guests ("foxes") should register and become "wolves".</summary>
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

/// <summary>The same for somebody who has just played his first match.</summary>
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
