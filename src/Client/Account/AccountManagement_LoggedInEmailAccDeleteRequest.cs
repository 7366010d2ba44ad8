namespace Vexillora.Client.Account;

/// <summary>Page for the first step of deleting an account, which requires the password.</summary>
public sealed class AccountManagement_LoggedInEmailAccDeleteRequest : AccountPage
{
    TextField passwordInput = null!;
    AccountDeleteAlertPrefab? alert;

    void OnClick()
    {
        if (passwordInput.Value != ConnectionManager.loginPassword) Main.AlertDraw("", Lang.Get("acc_invalid_password"), true, false, "");
        else if (AreFilled(passwordInput)) (alert ??= AccountDeleteAlertPrefab.Make()).Draw(nameof(ON_DELETE_EMAIL_ACCOUNT_REQUEST));
    }

    [OnOk("ON_DELETE_EMAIL_ACCOUNT_REQUEST")]
    void ON_DELETE_EMAIL_ACCOUNT_REQUEST() => SendRequest(() => AccountManagement_helper.ACC_DeleteRequest(passwordInput.Value));
}
