namespace Vexillora.Client.Account;

/// <summary>Page on which the player chooses a name. He can change it later, but only once.</summary>
public sealed class AccountManagement_LoggedInEmailSetName : AccountPage
{
    TextField nameInput = null!;
    /// <summary>Panel for players who choose a name for the first time, panel for players who change their name, and close button.</summary>
    Element descFirst = null!, desc1Go = null!, closeBtn = null!;

    protected override void Created() => Node.Add<NameChecker>(checker => checker.target = nameInput);

    public override void Draw()
    {
        if (Main.myData == null) return;
        base.Draw();
        var name = Main.myData["name"].Text;
        var isFirst = name.Contains('#');
        descFirst.SetActive(isFirst);
        desc1Go.SetActive(!isFirst);
        closeBtn.SetActive(!isFirst && name != ""); // a player without a name can't leave this page
    }

    void OnClick()
    {
        if (AreFilled(nameInput)) AskPlayer(Lang.Get("acc_m_set_name_alert") + "\n" + nameInput.Value, nameof(ON_ACC_SET_NAME));
    }

    [OnOk("ON_ACC_SET_NAME")]
    void ON_ACC_SET_NAME() => SendRequest(() => AccountManagement_helper.ACC_SetName(nameInput.Value));

    void OnCloseAndLogout() => Main.ChangeScene("AccountManagement");
}
