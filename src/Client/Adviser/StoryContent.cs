namespace Vexillora.Client.Adviser;

/// <summary>Base class of pages in the advisor pop-up that explain to guests why they should register. The last step opens the account screen.</summary>
public abstract class StoryContent : StepsContent
{
    /// <summary>
    /// For each step, the character with his pose, such as "ADVISOR_TALK", and the key of his text. An empty pose keeps the previous character.
    /// </summary>
    protected abstract (string Pose, string Words)[] Story { get; }

    protected sealed override Action[] Steps =>
        [.. Story.Select((step, index) => (Action)(() => ShowStep($"phase{index + 1}", step.Pose, Lang.Get(step.Words))))];

    public override void OnCloseClick()
    {
        TutorialV2.Hide(false);
        Main.ChangeScene("AccountManagement");
    }
}

/// <summary>Page of the advisor pop-up that explains to guests why they should register. The game calls registered players the Wolf Order.</summary>
[AdvisorPage("wolforder_alert")]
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

/// <summary>Unused page of the advisor pop-up that explains to guests why they should register.</summary>
[AdvisorPage("wolforder_alert_onboarding")]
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
