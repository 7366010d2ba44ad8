namespace Vexillora.Client.Account;

/// <summary>Start page for players who aren't logged in. They can play as a new guest, log in, or get help.</summary>
public sealed class AccountManagement_LoggedOut : AccountPage
{
    const double LockSeconds = 3;

    TextField emailInput = null!, passwordInput = null!;
    /// <summary>Buttons for logging in, and for playing as a new guest with a male or female soldier.</summary>
    Button loginBtn = null!, guidBtn1 = null!, guidBtn2 = null!;
    Element helpCenterBg = null!;
    /// <summary>Flag of the selected language.</summary>
    Flags loginFlag = null!;

    /// <summary>Whether the player is new, so that his first match includes a tutorial. True if no login is stored on this computer.</summary>
    bool needTutorial;

    protected override void Created()
    {
        needTutorial = Storage.Settings.Text(LoginStore.SettingName("loginAuth")) == "";
        emailInput.Value = Storage.Settings.Text(LoginStore.SettingName("loginEmail")); // remembered from a stored login that can't be used now
        if (needTutorial && !Storage.Settings.Has("langChosen"))
            TutorialV2.Show(new TutorialV2DefaultData { id = "logout_lang_select", message = Lang.Get("acc_m_language_question"), character = "ADVISOR_TALK" }, false);
    }

    public override void Draw()
    {
        base.Draw();
        loginFlag.DrawWithFlash(Lang.langId);
        Node.Show("emailLink", AccountManagement_helper.isLoginCodeExpected && EmailsAddress != "");
    }

    void LangSelectContentClosed()
    {
        Main.TraceLog("AccountManagement_LoggedOut.LangSelectContentClosed");
        Storage.Settings.Set("langChosen", 1); // so that the question isn't asked again
        Draw();
    }

    /// <summary>Highlights the help button after the server has refused a login.</summary>
    void LOGIN_FAILED() => AccountManagement.Flash(helpCenterBg);

    /// <summary>Logs in with the e-mail address and the password (or login code) that the player has typed.</summary>
    void LoginWithExcistingAccount()
    {
        if (!AreFilled(emailInput, passwordInput)) return;
        var email = emailInput.Value;
        var password = passwordInput.Value;
        if (!AccountManagement_helper.TryLogInByCode(email, password)) AccountManagement_helper.ACC_SendExcitingEmailLogin(email, password);
        loginBtn.Enabled = false;
        CallLater(nameof(UnlockLogin), LockSeconds);
    }

    void UnlockLogin() => loginBtn.Enabled = true;

    /// <summary>Creates a guest account with a male (1) or female (2) soldier.</summary>
    void CreateNewGuid(int sex)
    {
        AccountManagement_helper.Acc_SendNewGUID(sex, needTutorial ? 1 : 2);
        Main.LoadScene("WaitingScene");
        guidBtn1.Enabled = guidBtn2.Enabled = false;
        CallLater(nameof(UnlockGuests), LockSeconds);
    }

    void UnlockGuests() => guidBtn1.Enabled = guidBtn2.Enabled = true;
}
