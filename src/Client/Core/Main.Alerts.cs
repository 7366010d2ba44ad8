namespace Vexillora.Client.Core;

/// <summary>The one message box, and what its OK does.</summary>
public sealed partial class Main
{
    /// <summary>
    /// Shows the message box; one that is open gives way, and its action never runs. What OK does is told by the callback id,
    /// see <see cref="AlertActions"/>.
    /// </summary>
    public static void AlertDraw(string title, string message, bool showOk, bool showNo, string callbackId)
    {
        actAlertDialog?.Destroy();
        var world = World.Current;
        // While a new screen is on its way, the message must outlive the old one.
        var home = comingScenes.Count > 0 ? world.Lasting : SeenScene;
        actAlertDialog = home.Root.Add(GameClient.Layouts.Make(nameof(AlertDialog)));
        AlertDialog.instance.SetMsg(title, message, showOk, showNo, callbackId);
        ClientLog("", message);
    }

    public static void AlertOnOk(string callbackId)
    {
        var answered = actAlertDialog;
        AlertActions.Run(callbackId);
        if (!ReferenceEquals(actAlertDialog, answered)) return; // the action has opened another one
        CloseAlert();
        if (callbackId == "") LeaveWaiting();
    }

    public static void AlertOnNo(string callbackId)
    {
        CloseAlert();
        AlertActions.Refuse(callbackId);
        if (callbackId == "") LeaveWaiting();
    }

    /// <summary>Nothing can be pressed on the waiting scene: who has read a message there must get on.</summary>
    static void LeaveWaiting()
    {
        if (!IsOnWaitingScene) return;
        if (clientState == "CLIENT_READY") ChangeScene("HomeScene");
        else TryAgain();
    }

    static void CloseAlert()
    {
        actAlertDialog?.Destroy();
        actAlertDialog = null;
    }

    /// <summary>A message box that waited for the new screen belongs to it from now on.</summary>
    static void SettleAlert()
    {
        if (comingScenes.Count == 0 && actAlertDialog is { } open && open != null && open.Scene == World.Current.Lasting)
            SeenScene.Root.Add(open);
    }

    /// <summary>A screen is about to open by itself: news that nobody has read yet go along. A question ends with its screen.</summary>
    public static void TakeAlertAlong()
    {
        if (actAlertDialog is { } open && open != null && !AlertDialog.instance.IsQuestion) World.Current.Lasting.Root.Add(open);
    }

    /// <summary>Only the message about a lost line leads back to the server: no screen that opens by itself meanwhile may end it.</summary>
    static void TakeBreakAlong()
    {
        if (actAlertDialog is { } open && open != null && AlertDialog.instance.callbackId is "CONN_ON_CLOSED" or "VISIT_LOST") World.Current.Lasting.Root.Add(open);
    }

    /// <summary>A profile hides the screens under it, and nothing can be asked on those.</summary>
    static Scene SeenScene => World.Current.Scenes.FirstOrDefault(scene => scene.Shown) ?? World.Current.ActiveScene;
}
