namespace Vexillora.Client.Home;

/// <summary>Why guests ("foxes") should register and become "wolves", told in five steps that end at the account screen.</summary>
public sealed class WolforderAlertContent : Component
{
    const int Last = 5;

    public int phaseIndex;

    protected override void Created() => DrawNextPhase();

    public void DrawNextPhase()
    {
        if (phaseIndex == Last)
        {
            OnCloseClick();
            return;
        }
        phaseIndex++;
        for (var phase = 1; phase <= Last; phase++) Node.Show("phase" + phase, phase == phaseIndex);
        if (phaseIndex > 1) TutorialV2.SetCharacter(phaseIndex % 2 == 0 ? "ADVISOR_TALK_2" : "ADVISOR_TALK", true);
        TutorialV2.SetMessage(Lang.Get("wolforder_alert_" + phaseIndex), true);
    }

    public void OnCloseClick()
    {
        TutorialV2.Hide(false);
        Main.ChangeScene("AccountManagement");
    }
}
