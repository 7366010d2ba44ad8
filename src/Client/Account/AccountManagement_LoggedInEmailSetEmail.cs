namespace Vexillora.Client.Account;

/// <summary>Page for the first step of changing the e-mail address, which requires the password.</summary>
public sealed class AccountManagement_LoggedInEmailSetEmail : AccountPage
{
    TextField emailInput = null!, passwordInput = null!;

    void OnClick()
    {
        if (AreFilled(emailInput, passwordInput)) SendRequest(() => AccountManagement_helper.ACC_ChangeRequest(emailInput.Value, passwordInput.Value));
    }
}
