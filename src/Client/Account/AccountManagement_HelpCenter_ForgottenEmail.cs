namespace Vexillora.Client.Account;

/// <summary>Page that sends a reminder to the e-mail address of the account with a given player name.</summary>
public sealed class AccountManagement_HelpCenter_ForgottenEmail : AccountPage
{
    TextField nameInput = null!;

    void OnClick()
    {
        if (AreFilled(nameInput)) Ask(() => AccountManagement_helper.ACC_ForgottenEmail(nameInput.Value));
    }
}
