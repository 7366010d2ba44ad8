namespace Vexillora.Client.Core;

/// <summary>Button actions that many screens share. In a layout, a button's "click" names the method, and its argument the screen to open.</summary>
public sealed class ClickManager : Component
{
    public void HistoryBack() => Main.HistoryBack();
    public void HistoryHome() => Main.HistoryHome();
    public void ChangeScene(string sceneName) => Main.ChangeScene(sceneName);
    public void CloseConnection() => ConnectionManager.Close();
    public void SendLogout() => Main.Logout();
    public void OnScrollListClick(string id) { }
}
