namespace Vexillora.Client.Account;

/// <summary>Page for the last step of deleting an account, which requires a code sent by e-mail. The player can still cancel here.</summary>
public sealed class AccountManagement_LoggedInEmailAccDeleteVerify : AccountPage
{
    TextField codeInput = null!;
    AccountDeleteAlertPrefab? alert;

    void OnClick()
    {
        if (AreFilled(codeInput)) (alert ??= AccountDeleteAlertPrefab.Make()).Draw(nameof(ON_DELETE_EMAIL_ACCOUNT_VERIFY));
    }

    [OnOk("ON_DELETE_EMAIL_ACCOUNT_VERIFY")]
    void ON_DELETE_EMAIL_ACCOUNT_VERIFY() => SendRequest(() => AccountManagement_helper.ACC_DeleteVerify(codeInput.Value));
    void OnCancelDelete() => SendRequest(AccountManagement_helper.ACC_DeleteCancel);
}
