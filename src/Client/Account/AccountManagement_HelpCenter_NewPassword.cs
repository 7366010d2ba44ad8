namespace Vexillora.Client.Account;

/// <summary>A code by e-mail stands in for the forgotten password.</summary>
public sealed class AccountManagement_HelpCenter_NewPassword : AccountPage
{
    TextField emailInput = null!, emailLoginInput = null!, passwordLoginInput = null!;

    void OnClick()
    {
        if (AreFilled(emailInput)) Ask(() => AccountManagement_helper.ACC_LoginRequest(emailInput.Value));
    }

    void OnLoginWithCodeClick()
    {
        if (AreFilled(emailLoginInput, passwordLoginInput)) Ask(() => AccountManagement_helper.ACC_LoginVerify(emailLoginInput.Value, passwordLoginInput.Value));
    }
}
