namespace Vexillora.Client.Account;

/// <summary>
/// Page for players who have forgotten which e-mail address they use. The player enters his name, and a reminder is sent to the account's
/// address.
/// </summary>
public sealed class AccountManagement_HelpCenter_ForgottenEmail : AccountPage
{
    TextField nameInput = null!;

    void OnClick()
    {
        if (AreFilled(nameInput)) SendRequest(() => AccountManagement_helper.ACC_ForgottenEmail(nameInput.Value));
    }
}
