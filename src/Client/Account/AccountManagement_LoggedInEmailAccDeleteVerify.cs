namespace Vexillora.Client.Account;

/// <summary>The code from the e-mail ends the account; until then the player can think better of it.</summary>
public sealed class AccountManagement_LoggedInEmailAccDeleteVerify : AccountPage
{
    TextField codeInput = null!;
    AccountDeleteAlertPrefab? alert;

    void OnClick()
    {
        if (AreFilled(codeInput)) (alert ??= AccountDeleteAlertPrefab.Make()).Draw(nameof(ON_DELETE_EMAIL_ACCOUNT_VERIFY));
    }

    [OnOk("ON_DELETE_EMAIL_ACCOUNT_VERIFY")]
    void ON_DELETE_EMAIL_ACCOUNT_VERIFY() => Ask(() => AccountManagement_helper.ACC_DeleteVerify(codeInput.Value));
    void OnCancelDelete() => Ask(AccountManagement_helper.ACC_DeleteCancel);
}
