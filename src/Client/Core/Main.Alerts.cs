namespace Vexillora.Client.Core;

/// <summary>Part of Main that shows the message box and runs the action of its buttons.</summary>
public sealed partial class Main
{
    /// <summary>Message boxes to show later, because another one asked the player to decide something, or a match began.</summary>
    [ResetOn(ResetEvent.Login)] static Queue<Action> waitingAlerts = new();

    /// <summary>
    /// Whether an open message box asks the player to decide something, so that no other message may replace it. False until the client has started,
    /// so that connection errors appear at once.
    /// </summary>
    static bool IsQuestionOpen => clientState == "CLIENT_READY" && actAlertDialog is { Active: true } && AlertDialog.instance.IsQuestion;

    /// <summary>
    /// Whether an unexpected message may appear now: no other message is open or waiting, and the player isn't on the match screen.
    /// </summary>
    public static bool CanShowNotice => CanShowAlert && waitingAlerts.Count == 0;

    static bool CanShowAlert => actAlertDialog == null && NextScene != MatchScene;

    /// <summary>
    /// Shows a message box, and closes the previous one. If the previous one asks a question, the new one appears after the player's answer.
    /// </summary>
    /// <param name="callbackId">Id of the actions that the OK and Cancel buttons run (see <see cref="AlertActions"/>); empty for none.</param>
    public static void AlertDraw(string title, string message, bool showOk, bool showNo, string callbackId)
    {
        if (IsQuestionOpen)
        {
            waitingAlerts.Enqueue(() => AlertDraw(title, message, showOk, showNo, callbackId));
            return;
        }
        CloseAlert();
        var world = World.Current;
        // While another screen is loading, the box must survive the end of the current one.
        var home = loadingScenes.Count > 0 ? world.PersistentScene : VisibleScene;
        actAlertDialog = home.Root.Add(GameClient.Layouts.Make(nameof(AlertDialog)));
        AlertDialog.instance.SetMsg(title, message, showOk, showNo, callbackId);
        ClientLog("", message);
    }

    static void ShowWaitingAlert()
    {
        if (CanShowAlert && waitingAlerts.TryDequeue(out var showAlert)) showAlert();
    }

    public static void AlertOnOk(string callbackId) => CloseAlertAndRun(callbackId, AlertActions.RunOk);
    public static void AlertOnNo(string callbackId) => CloseAlertAndRun(callbackId, AlertActions.RunCancel);

    /// <summary>Closes the message box, and then runs the button's action, which may open another box.</summary>
    static void CloseAlertAndRun(string callbackId, Action<string> action)
    {
        CloseAlert();
        action(callbackId);
        if (callbackId == "") LeaveWaitingScene();
    }

    /// <summary>Closes the message box with one of these callback ids. Returns false if none is open.</summary>
    public static bool WithdrawAlert(params string[] callbackIds)
    {
        if (actAlertDialog == null || !callbackIds.Contains(AlertDialog.instance.callbackId)) return false;
        CloseAlert();
        return true;
    }

    /// <summary>Leaves the waiting screen, which has no buttons, after the player has closed a message there.</summary>
    [OnOk(WaitingScene.TimeoutCallbackId)]
    static void LeaveWaitingScene()
    {
        if (!IsOnWaitingScene) return;
        if (clientState == "CLIENT_READY") ChangeScene("HomeScene");
        else RetryConnection();
    }

    [ResetOn(ResetEvent.Login)]
    static void CloseAlert()
    {
        actAlertDialog?.Destroy();
        actAlertDialog = null;
    }

    /// <summary>Moves a message box that stayed open during a change of screens into the new screen.</summary>
    static void MoveAlertToNewScene()
    {
        if (loadingScenes.Count > 0 || actAlertDialog is not { } open || open == null) return; // a destroyed box is equal to null
        if (open.Scene == World.Current.PersistentScene) VisibleScene.Root.Add(open);
    }

    /// <summary>
    /// Keeps an open message box while the screen changes, unless it asks the player to decide something. If a match begins, the box closes, and
    /// appears again after the match if its message still matters then.
    /// </summary>
    static void KeepAlertDuringSceneChange(string scene)
    {
        if (actAlertDialog is not { Active: true } open || IsQuestionOpen) return;
        if (scene != MatchScene)
        {
            World.Current.PersistentScene.Root.Add(open);
            return;
        }
        var box = AlertDialog.instance;
        var title = box.titleField.Value;
        var message = box.msgField.Value;
        var appearsAgain = box.IsNews && NextScene is not ("WaitingScene" or MatchScene);
        if (appearsAgain) waitingAlerts.Enqueue(() => AlertDraw(title, message, true, false, ""));
        CloseAlert();
    }

    /// <summary>The scene that the player sees: usually the active one, but a screen such as a profile can cover that.</summary>
    static Scene VisibleScene => World.Current.Scenes.FirstOrDefault(scene => scene.IsShown) ?? World.Current.ActiveScene;
}
