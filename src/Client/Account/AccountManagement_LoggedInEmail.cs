namespace Vexillora.Client.Account;

/// <summary>Page of a registered player's account, with buttons to change name, e-mail address, password and sex.</summary>
public sealed class AccountManagement_LoggedInEmail : AccountPage
{
    Text title = null!, nameValue = null!, emailValue = null!, passwordValue = null!, sexValue = null!;
    Button setNameBtn = null!, setSexBtn = null!;
    Element revokeBox = null!, tos = null!;
    TextField revokeCode = null!;
    Icon rank = null!;

    public override void Draw()
    {
        var data = Main.myData;
        if (data == null) return;
        base.Draw();
        rank.IconName = "ranks/" + AccountManagement_helper.GetMyAccountRank();
        title.Value = nameValue.Value = data["name"].Text;
        emailValue.Value = ConnectionManager.loginEmail;
        passwordValue.Value = "******";
        if (data["sex"].Int is var sex and not 0) sexValue.Value = Lang.Get(sex == 1 ? "acc_m_logged_male" : "acc_m_logged_female");
        setNameBtn.Enabled = !Main.HasFlag(Main.MyDataFlags64.NAME_CHANGED);
        setSexBtn.Enabled = !Main.HasFlag(Main.MyDataFlags64.UF_SEX_CHANGED);

        // After a change of his e-mail address, the player has a week to undo it: he logs in with a code that was sent to the old address. If he
        // types the code into "revokeBox" instead, the change becomes final.
        var revocable = data["pending"]["reason"] == "REVOKE";
        revokeBox.SetActive(revocable);
        tos.SetActive(!revocable);
        Node.Show("emailLink", revocable && EmailsAddress != "");
    }

    /// <summary>Handles the buttons "LOGOUT", "SETSEX" and "EMAIL_REVOKE_EMAIL_CHANGE".</summary>
    void OnClick(string id)
    {
        switch (id)
        {
            case "LOGOUT":
                ConnectionManager.conn_reason = "LOGOUT";
                Main.Logout();
                break;
            // In spite of its name, this button keeps the new address: the change can then no longer be undone.
            case "EMAIL_REVOKE_EMAIL_CHANGE": SendRequest(() => AccountManagement_helper.ACC_RevokeCancel(revokeCode.Value)); break;
            case "SETSEX": AskPlayer(Lang.Get("acc_m_setsex_change"), nameof(ON_ACC_SETSEX_CHANGE)); break;
        }
    }

    /// <summary>Changes the character's sex from male (1) to female (2), or back.</summary>
    [OnOk("ON_ACC_SETSEX_CHANGE")]
    void ON_ACC_SETSEX_CHANGE() => SendRequest(() => AccountManagement_helper.ACCSendSex(Main.myData["sex"] == 1 ? 2 : 1));
}
