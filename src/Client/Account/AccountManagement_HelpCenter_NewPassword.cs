namespace Vexillora.Client.Account;

/// <summary>Page for players who have forgotten their password: it sends a code by e-mail, with which they can log in.</summary>
public sealed class AccountManagement_HelpCenter_NewPassword : AccountPage
{
    /// <summary>Fields for the address to which a code is sent, and for the address and the code with which the player logs in.</summary>
    TextField emailInput = null!, emailLoginInput = null!, passwordLoginInput = null!;

    void OnClick()
    {
        if (AreFilled(emailInput)) SendRequest(() => AccountManagement_helper.ACC_LoginRequest(emailInput.Value));
    }

    void OnLoginWithCodeClick()
    {
        if (AreFilled(emailLoginInput, passwordLoginInput)) SendRequest(() => AccountManagement_helper.ACC_LoginVerify(emailLoginInput.Value, passwordLoginInput.Value));
    }
}
