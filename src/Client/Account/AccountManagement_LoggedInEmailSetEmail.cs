namespace Vexillora.Client.Account;

/// <summary>Page that changes the e-mail address of an account, which requires the password.</summary>
public sealed class AccountManagement_LoggedInEmailSetEmail : AccountPage
{
    TextField emailInput = null!, passwordInput = null!;

    void OnClick()
    {
        if (AreFilled(emailInput, passwordInput)) SendRequest(() => AccountManagement_helper.ACC_ChangeRequest(emailInput.Value, passwordInput.Value));
    }
}
