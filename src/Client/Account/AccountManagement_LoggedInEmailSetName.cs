namespace Vexillora.Client.Account;

/// <summary>The player chooses a name: first in place of the guest's number, and once more later.</summary>
public sealed class AccountManagement_LoggedInEmailSetName : AccountPage
{
    TextField nameInput = null!;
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
        closeBtn.SetActive(!isFirst && name != ""); // without a name there is no way around this page
    }

    void OnClick()
    {
        if (AreFilled(nameInput)) AskPlayer(Lang.Get("acc_m_set_name_alert") + "\n" + nameInput.Value, nameof(ON_ACC_SET_NAME));
    }

    [OnOk("ON_ACC_SET_NAME")]
    void ON_ACC_SET_NAME() => Ask(() => AccountManagement_helper.ACC_SetName(nameInput.Value));

    void OnCloseAndLogout() => Main.ChangeScene("AccountManagement");
}
