namespace Vexillora.Client.Account;

/// <summary>The code from the new address completes the move; or everything stays as it was.</summary>
public sealed class AccountManagement_LoggedInEmailSetEmailCode : AccountPage
{
    TextField codeInput = null!;
    Text newEmail = null!;

    public override void Draw()
    {
        base.Draw();
        newEmail.Value = Main.myData["pending"]["email"].Text;
    }

    void OnClick(string id) => Ask(() =>
    {
        if (id == "EMAIL_CANCEL_EMAIL_CHANGE") AccountManagement_helper.ACC_ChangeCancel();
        else AccountManagement_helper.ACC_ChangeVerify(codeInput.Value);
    });
}
