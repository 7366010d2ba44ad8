namespace Vexillora.Client.Account;

/// <summary>
/// Window that tells guests what they gain by registering, which makes them members of the Wolf Order. OK opens the account screen.
/// </summary>
public sealed class WolforderAlertWindow : Component
{
    public void OkPressed()
    {
        Main.ChangeScene("AccountManagement");
        Node.Destroy();
    }
}
