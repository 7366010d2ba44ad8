namespace Vexillora.Client.Account;

/// <summary>Page on which a guest completes the registration with the code sent by e-mail.</summary>
public sealed class AccountManagement_LoggedInGuidSetEmailCode : AccountPage
{
    TextField emailInput = null!, codeInput = null!;

    static string PendingEmail => Main.myData["pending"]["email"].Text;

    public override void Draw()
    {
        if (Main.myData == null) return;
        base.Draw();
        emailInput.Placeholder.Value = PendingEmail;
        emailInput.Enabled = false;
    }

    void OnClick()
    {
        if (AreFilled(codeInput)) SendRequest(() => AccountManagement_helper.ACC_Upgrade_GUID_Verify(codeInput.Value));
    }

    void ResendCode() => AskPlayer(Lang.Get("acc_m_resend_code_alert"), nameof(ON_RESEND_CODE));
    [OnOk("ON_RESEND_CODE")]
    void ON_RESEND_CODE() => SendRequest(() => AccountManagement_helper.ACC_Upgrade_GUID_Request(PendingEmail));

    /// <summary>Asks whether the guest really wants to delete his account.</summary>
    void OnDeleteGuidAccountClick() => AskPlayer(Lang.Get("acc_m_delete_acc_alert"), nameof(ON_DELETE_GUID_ACCOUNT_YES));

    /// <summary>Deletes the guest's account. The page stays open until the server has confirmed it.</summary>
    [OnOk("ON_DELETE_GUID_ACCOUNT_YES")]
    void ON_DELETE_GUID_ACCOUNT_YES() => SendRequest(AccountManagement_helper.ACC_Delete_GUID);
}
