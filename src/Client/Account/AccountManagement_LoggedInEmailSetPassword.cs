namespace Vexillora.Client.Account;

/// <summary>Page that changes the password.</summary>
public sealed class AccountManagement_LoggedInEmailSetPassword : AccountPage
{
    TextField oldPassword = null!, newPassword = null!, newAgain = null!;

    protected override void Created() => Node.Add<PasswordChecker>(checker => checker.target = newPassword);

    void OnClick()
    {
        if (!AreFilled(oldPassword, newPassword, newAgain)) return;
        if (newPassword.Value == newAgain.Value) SendRequest(() => AccountManagement_helper.ACC_PassChange(oldPassword.Value, newPassword.Value));
        else Main.AlertDraw("", Lang.Get("acc_passwords_mismatch"), true, false, "");
    }
}
