namespace Vexillora.Client.Match;

/// <summary>The ways out of a match, and out of the wait for one.</summary>
public sealed partial class UICanvas
{
    const double LockTime = 3;

    public void OnLeaveClick()
    {
        if (!IsMassGame) ON_LEAVE_CLICK_ALERT_CALLBACK();
        else if (Mass is null or { index: <= 0 }) Ask("alert_leave_game");
        else if (Game!.solo && Mass.index == 1) OnMassCloseClick(); // without him there is no game
        else Ask("mass_alert_leave_team");

        static void Ask(string key) => Main.AlertDraw("", Lang.Get(key), true, true, nameof(ON_LEAVE_CLICK_ALERT_CALLBACK));
    }

    [OnOk("ON_LEAVE_CLICK_ALERT_CALLBACK")]
    public void ON_LEAVE_CLICK_ALERT_CALLBACK()
    {
        if (IsMassGame && Mass is { index: > 0 })
        {
            ConnectionManager.SendJoinValueMassGame(0);
            return;
        }
        if (Game is null) ConnectionManager.SendVXCloseWaitCommand();
        else ConnectionManager.SendVXLeaveCommand();
        Lock(leaveBtn);
        Lock(massLeaveBtn);
    }

    /// <summary>The host can't leave, and neither can who plays against all others: they only end the match for everybody.</summary>
    void OnMassCloseClick() => Main.AlertDraw("", Lang.Get("mass_alert_close_game"), true, true, nameof(ON_CLOSE_CLICK_ALERT_CALLBACK));

    [OnOk("ON_CLOSE_CLICK_ALERT_CALLBACK")]
    public void ON_CLOSE_CLICK_ALERT_CALLBACK() => OnCloseClick();

    /// <summary>Ends the match for everybody: for developers, and for who leads a mass game.</summary>
    public void OnCloseClick()
    {
        if (IsMassGame) ConnectionManager.SendMassGameKill();
        else ConnectionManager.SendVXCloseCommand();
        Lock(closeBtn);
        Lock(massCloseBtn);
    }

    /// <summary>A button rests while the server thinks, but never for ever.</summary>
    public static void Lock(Element button)
    {
        SetLocked(button, true);
        button.World!.Tweens.Start(button, new Sequence().Wait(LockTime).Call(() => SetLocked(button, false)));
    }

    static void SetLocked(Element button, bool locked)
    {
        button.Get<Button>()!.Usable = !locked;
        button.Find("RIBBON_LOADING")?.SetActive(locked);
    }
}
