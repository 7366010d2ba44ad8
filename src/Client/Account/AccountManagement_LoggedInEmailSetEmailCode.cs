namespace Vexillora.Client.Account;

/// <summary>Page that completes the change of the e-mail address with the code sent to the new address, or cancels it.</summary>
public sealed class AccountManagement_LoggedInEmailSetEmailCode : AccountPage
{
    TextField codeInput = null!;
    Text newEmail = null!;

    public override void Draw()
    {
        base.Draw();
        newEmail.Value = Main.myData["pending"]["email"].Text;
    }

    /// <summary>Cancels the change of the e-mail address if "id" is "EMAIL_CANCEL_EMAIL_CHANGE"; otherwise confirms it with the typed code.</summary>
    void OnClick(string id) => SendRequest(() =>
    {
        if (id == "EMAIL_CANCEL_EMAIL_CHANGE") AccountManagement_helper.ACC_ChangeCancel();
        else AccountManagement_helper.ACC_ChangeVerify(codeInput.Value);
    });
}
