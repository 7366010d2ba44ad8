namespace Vexillora.Client.Match;

/// <summary>Part of UICanvas that lets the player leave a match, or stop waiting for one.</summary>
public sealed partial class UICanvas
{
    /// <summary>Seconds for which a button is disabled after a click.</summary>
    const double LockTime = 3;

    public void OnLeaveClick()
    {
        if (!IsMassGame) ON_LEAVE_CLICK_ALERT_CALLBACK();
        else if (Mass is null or { index: <= 0 }) Ask("alert_leave_game");
        else if (Game!.solo && Mass.index == 1) OnMassCloseClick(); // he plays alone against all others, so the match would end without him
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
        else
        {
            ConnectionManager.SendVXLeaveCommand();
            ConnectionManager.ShowNetworkTresholdAlert();
        }
        DisableBriefly(leaveBtn);
        DisableBriefly(massLeaveBtn);
    }

    /// <summary>
    /// Asks the player whether to end a mass duel (a match of two large teams) for everybody. The host, and a player who is alone against all others,
    /// have no other way to leave.
    /// </summary>
    void OnMassCloseClick() => Main.AlertDraw("", Lang.Get("mass_alert_close_game"), true, true, nameof(ON_CLOSE_CLICK_ALERT_CALLBACK));

    [OnOk("ON_CLOSE_CLICK_ALERT_CALLBACK")]
    public void ON_CLOSE_CLICK_ALERT_CALLBACK() => OnCloseClick();

    /// <summary>
    /// Ends the match for everybody. Developers can do this, and in mass duels the host or a player who is alone against all others.
    /// </summary>
    public void OnCloseClick()
    {
        if (IsMassGame) ConnectionManager.SendMassGameKill();
        else ConnectionManager.SendVXCloseCommand();
        DisableBriefly(closeBtn);
        DisableBriefly(massCloseBtn);
    }

    /// <summary>Disables a button for three seconds, while the server replies.</summary>
    public static void DisableBriefly(Element button)
    {
        SetLocked(button, true);
        button.World!.Tweens.Start(button, new Sequence().Wait(LockTime).Call(() => SetLocked(button, false)));
    }

    static void SetLocked(Element button, bool locked)
    {
        button.Get<Button>()!.Enabled = !locked;
        button.Find("RIBBON_LOADING")?.SetActive(locked);
    }
}
