namespace Vexillora.Client.Account;

/// <summary>The code that the old address got takes a change of address back.</summary>
public sealed class AccountManagement_HelpCenter_CancelEmailChange : AccountPage
{
    TextField emailInput = null!, code = null!;

    void OnClick()
    {
        if (AreFilled(emailInput, code)) Ask(() => AccountManagement_helper.ACC_ChangeRevoke(code.Value, emailInput.Value));
    }
}
