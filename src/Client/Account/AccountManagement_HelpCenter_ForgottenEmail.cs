namespace Vexillora.Client.Account;

/// <summary>A reminder goes to the address that belongs to a player's name.</summary>
public sealed class AccountManagement_HelpCenter_ForgottenEmail : AccountPage
{
    TextField nameInput = null!;

    void OnClick()
    {
        if (AreFilled(nameInput)) Ask(() => AccountManagement_helper.ACC_ForgottenEmail(nameInput.Value));
    }
}
