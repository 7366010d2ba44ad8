namespace Vexillora.Client.Core;

/// <summary>What the buttons of many screens do; the layout names the method, and the scene as its argument.</summary>
public sealed class ClickManager : Component
{
    public void HistoryBack() => Main.HistoryBack();
    public void HistoryHome() => Main.HistoryHome();
    public void ChangeScene(string sceneName) => Main.ChangeScene(sceneName);
    public void CloseConnection() => ConnectionManager.Close();
    public void SendLogout() => Main.Logout();
    public void OnScrollListClick(string id) { }
}
