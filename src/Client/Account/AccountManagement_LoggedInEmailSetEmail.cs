namespace Vexillora.Client.Account;

/// <summary>The account moves to another e-mail address; the password proves whose it is.</summary>
public sealed class AccountManagement_LoggedInEmailSetEmail : AccountPage
{
    TextField emailInput = null!, passwordInput = null!;

    void OnClick()
    {
        if (AreFilled(emailInput, passwordInput)) Ask(() => AccountManagement_helper.ACC_ChangeRequest(emailInput.Value, passwordInput.Value));
    }
}
