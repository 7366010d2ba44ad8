namespace Vexillora.Client.Core;

/// <summary>The one message box, and what its OK does.</summary>
public sealed partial class Main
{
    /// <summary>What came while he was asked something. Each is told in its turn.</summary>
    [Belongs(Of.Login)] static Queue<Action> waitingAlerts = new();

    /// <summary>He has a question before him. Once the line is gone nobody would hear his answer, and the way back to the game comes first.</summary>
    static bool IsAsked => clientState == "CLIENT_READY" && actAlertDialog is { Active: true } && AlertDialog.instance.IsQuestion;

    /// <summary>No message is open or waits, and he isn't in a match: he may be told what he doesn't expect.</summary>
    public static bool HasTime => CanRead && waitingAlerts.Count == 0;

    static bool CanRead => actAlertDialog == null && NextScene != MatchScene;

    /// <summary>
    /// Shows the message box. An open message gives way, and its action never runs; an open question is answered first.
    /// What OK does is told by the callback id, see <see cref="AlertActions"/>.
    /// </summary>
    public static void AlertDraw(string title, string message, bool showOk, bool showNo, string callbackId)
    {
        if (IsAsked)
        {
            waitingAlerts.Enqueue(() => AlertDraw(title, message, showOk, showNo, callbackId));
            return;
        }
        CloseAlert();
        var world = World.Current;
        // While a new screen is on its way, the message must outlive the old one.
        var home = comingScenes.Count > 0 ? world.Lasting : SeenScene;
        actAlertDialog = home.Root.Add(GameClient.Layouts.Make(nameof(AlertDialog)));
        AlertDialog.instance.SetMsg(title, message, showOk, showNo, callbackId);
        ClientLog("", message);
    }

    static void TellWhatWaits()
    {
        if (CanRead && waitingAlerts.TryDequeue(out var tell)) tell();
    }

    public static void AlertOnOk(string callbackId) => Answer(callbackId, AlertActions.Run);
    public static void AlertOnNo(string callbackId) => Answer(callbackId, AlertActions.Refuse);

    /// <summary>The box is gone before the answer is heard, which may open another one.</summary>
    static void Answer(string callbackId, Action<string> hear)
    {
        CloseAlert();
        hear(callbackId);
        if (callbackId == "") LeaveWaiting();
    }

    /// <summary>What he was asked is over. False when it isn't before him.</summary>
    public static bool WithdrawAlert(string callbackId)
    {
        if (actAlertDialog == null || AlertDialog.instance.callbackId != callbackId) return false;
        CloseAlert();
        return true;
    }

    /// <summary>Nothing can be pressed on the waiting scene: who has read a message there must get on.</summary>
    [OnOk(WaitingScene.Silence)]
    static void LeaveWaiting()
    {
        if (!IsOnWaitingScene) return;
        if (clientState == "CLIENT_READY") ChangeScene("HomeScene");
        else TryAgain();
    }

    [Belongs(Of.Login)]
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

    /// <summary>
    /// While a message is open, screens open only by themselves: what he hasn't read yet goes along. A question ends with its
    /// screen. Nothing stands before a match that begins: news wait with the others, and their OK leads nowhere then.
    /// </summary>
    static void TakeAlertAlong(string scene)
    {
        if (actAlertDialog is not { Active: true } open || IsAsked) return;
        if (scene != MatchScene)
        {
            World.Current.Lasting.Root.Add(open);
            return;
        }
        var (title, message) = (AlertDialog.instance.titleField.Value, AlertDialog.instance.msgField.Value);
        if (AlertDialog.instance.IsNews && NextScene is not ("WaitingScene" or MatchScene)) waitingAlerts.Enqueue(() => AlertDraw(title, message, true, false, ""));
        CloseAlert();
    }

    /// <summary>A profile hides the screens under it, and nothing can be asked on those.</summary>
    static Scene SeenScene => World.Current.Scenes.FirstOrDefault(scene => scene.Shown) ?? World.Current.ActiveScene;
}
