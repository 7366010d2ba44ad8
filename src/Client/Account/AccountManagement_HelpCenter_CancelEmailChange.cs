namespace Vexillora.Client.Account;

/// <summary>Page that undoes a change of the e-mail address, with a code that was sent to the old address.</summary>
public sealed class AccountManagement_HelpCenter_CancelEmailChange : AccountPage
{
    TextField emailInput = null!, code = null!;

    void OnClick()
    {
        if (AreFilled(emailInput, code)) SendRequest(() => AccountManagement_helper.ACC_ChangeRevoke(code.Value, emailInput.Value));
    }
}
