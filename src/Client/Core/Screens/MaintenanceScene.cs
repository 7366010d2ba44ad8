namespace Vexillora.Client.Core;

/// <summary>Screen that is shown during the server's maintenance. Its button checks whether the server is back.</summary>
public sealed class MaintenanceScene : Component
{
    public Text info = null!;
    public Button btn = null!;

    protected override void Created() => info.Value = Lang.Get("Maintenance_text");

    void OnClick()
    {
        btn.Enabled = false;
        ConnectionManager.connectionConfigJson = JsonValue.Missing;
        Main.StartClient();
        CallLater(nameof(EnableBtn), 10); // in case the restart doesn't leave this screen
    }

    public void EnableBtn() => btn.Enabled = true;
}
