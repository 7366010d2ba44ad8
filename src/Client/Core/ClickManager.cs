namespace Vexillora.Client.Core;

/// <summary>Actions for buttons that many screens have. In a layout, a button's "click" attribute names the method to call.</summary>
public sealed class ClickManager : Component
{
    public void HistoryBack() => Main.HistoryBack();
    /// <summary>Opens the home screen.</summary>
    public void HistoryHome() => Main.HistoryHome();
    public void ChangeScene(string sceneName) => Main.ChangeScene(sceneName);
    public void CloseConnection() => ConnectionManager.Close();
    public void SendLogout() => Main.Logout();

    /// <summary>Does nothing. For list items that can be pressed but have no action.</summary>
    public void OnScrollListClick(string id) { }
}
