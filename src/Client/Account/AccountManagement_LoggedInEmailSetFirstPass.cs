namespace Vexillora.Client.Account;

/// <summary>
/// Page on which a player sets the password of his new account, or a new password after he has logged in with a code from an e-mail.
/// </summary>
public sealed class AccountManagement_LoggedInEmailSetFirstPass : AccountPage
{
    TextField password1 = null!, password2 = null!;

    protected override void Created() => Node.Add<PasswordChecker>(checker => checker.target = password1);

    void OnClick()
    {
        if (password1.Value != password2.Value)
        {
            Main.AlertDraw("", Lang.Get("acc_passwords_mismatch"), true, false, "");
            return;
        }
        SendRequest(() =>
        {
            AccountManagement_helper.tempFirstPassword = password1.Value;
            AccountManagement_helper.ACC_Pass_Create(password1.Value);
        });
    }
}
