namespace Vexillora.Client.Account;

/// <summary>Tells guests in one window what registered players gain, and leads to the account screen. Screens place it where they need it.</summary>
public sealed class WolforderAlertWindow : Component
{
    public void OkPressed()
    {
        Main.ChangeScene("AccountManagement");
        Node.Destroy();
    }
}
