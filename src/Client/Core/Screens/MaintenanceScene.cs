namespace Vexillora.Client.Core;

/// <summary>The server is being repaired; the player can look again whenever he likes.</summary>
public sealed class MaintenanceScene : Component
{
    public Text info = null!;
    public Button btn = null!;

    protected override void Created() => info.Value = Lang.Get("Maintenance_text");

    void OnClick()
    {
        btn.Usable = false;
        ConnectionManager.connectionConfigJson = JsonValue.Missing;
        Main.StartClient();
        CallLater(nameof(EnableBtn), 10); // should the restart not lead away from here
    }

    public void EnableBtn() => btn.Usable = true;
}
