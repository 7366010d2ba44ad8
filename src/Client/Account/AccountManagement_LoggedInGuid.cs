namespace Vexillora.Client.Account;

/// <summary>
/// Page of a guest's account ("GUID" in names). The guest can register with an e-mail address, or delete the account.
/// </summary>
public sealed class AccountManagement_LoggedInGuid : AccountPage
{
    TextField emailInput = null!;

    public override void Draw()
    {
        base.Draw();
        Node.Show("otherCastle", LoginStore.HasOther);
    }

    /// <summary>Leaves the guest's account, and logs in to another account whose login is stored on this computer.</summary>
    void GoToOtherCastle() => LoginStore.UseOtherLogin();

    /// <summary>Asks whether the guest wants to register with the e-mail address that he has typed.</summary>
    void OnClick()
    {
        if (AreFilled(emailInput)) AskPlayer(Lang.Get("acc_m_upgrade_acc_alert") + "\n" + emailInput.Value, nameof(ON_UPGRADE_GUID_ACCOUNT_YES));
    }

    /// <summary>Registers the guest with the e-mail address that he has typed.</summary>
    [OnOk("ON_UPGRADE_GUID_ACCOUNT_YES")]
    void ON_UPGRADE_GUID_ACCOUNT_YES()
    {
        if (emailInput.Value != "") SendRequest(() => AccountManagement_helper.ACC_Upgrade_GUID_Request(emailInput.Value));
    }

    /// <summary>Asks whether the guest really wants to delete his account.</summary>
    void OnDeleteGuidAccountClick() => AskPlayer(Lang.Get("acc_m_delete_acc_alert"), nameof(ON_DELETE_GUID_ACCOUNT_YES));

    /// <summary>Deletes the guest's account.</summary>
    [OnOk("ON_DELETE_GUID_ACCOUNT_YES")]
    void ON_DELETE_GUID_ACCOUNT_YES()
    {
        AccountManagement_helper.ACC_Delete_GUID();
        Main.clientStateText = Lang.Get("logout_in_progress");
        Main.LoadScene("WaitingScene");
    }
}
