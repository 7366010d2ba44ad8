using System.Text;

namespace Vexillora.Client.Core;

/// <summary>
/// Part of Main that queues messages from the server and connection events until the next frame. Other results of background threads
/// go through <see cref="World.RunOnMainThread"/>.
/// </summary>
public sealed partial class Main
{
    /// <summary>A message from the server or a connection event that waits in the queue. "name" tells its kind, such as "CONN_ON_DATA".</summary>
    public readonly record struct Task(string name, byte[] data);

    static readonly Lock queueLock = new();
    public static Queue<Task> taskList = new();

    /// <summary>Whether the remaining messages in the queue wait until the next frame.</summary>
    static bool isRestDeferred;

    /// <summary>Postpones the remaining messages in the queue to the next frame. Called by message handlers that change the screen.</summary>
    public static void DeferRemainingTasks() => isRestDeferred = true;

    /// <summary>
    /// Adds a connection event, such as "CONN_ON_CONNECTED", to the queue; can be called from any thread. Only "CONN_ON_DATA" needs "text": the
    /// message from the server.
    /// </summary>
    public static void AddTask(string name, string text = "") => AddTask(name, Encoding.UTF8.GetBytes(text));

    /// <summary>Adds a message or event to the queue; can be called from any thread. "data" is the content of the message, as UTF-8 text.</summary>
    public static void AddTask(string name, byte[] data)
    {
        lock (queueLock) taskList.Enqueue(new Task(name, data));
    }

    /// <summary>Converts the data of a message from the server to text. "name" isn't used.</summary>
    public static string GetTaskString(string name, byte[] data) => Encoding.UTF8.GetString(data);

    static bool TryDequeueTask(out Task task)
    {
        lock (queueLock) return taskList.TryDequeue(out task);
    }

    /// <summary>Removes all messages and events from the queue.</summary>
    static void ClearTasks()
    {
        lock (queueLock) taskList = new();
    }

    /// <summary>Calls the method of this name on all active components that have one.</summary>
    public static void BroadcastToAll(string name, object? argument = null) => World.Current.Broadcast(name, argument);

    /// <summary>Sets the client's state, such as "START_COMMUNICATION", and the text that the waiting screen shows for it.</summary>
    /// <param name="textKey">Key of the text. By default, this is the state itself.</param>
    public static void SetClientState(string state, string? textKey = null)
    {
        clientState = state;
        clientStateText = Lang.Get(textKey ?? state);
    }

    /// <summary>
    /// Handles the queued messages and events in order, until one of them postpones the rest. If one fails, the error is logged and the next one
    /// follows.
    /// </summary>
    static void RunTasks()
    {
        isRestDeferred = false;
        while (!isRestDeferred && TryDequeueTask(out var task))
        {
            try
            {
                LogTask(task);
                if (task.name == "CONN_ON_DATA") HandleMessage(task.data);
                else if (tasks.TryGetValue(task.name, out var act)) act();
            }
            catch (Exception e)
            {
                Log.Error($"The task {task.name} failed: {GetTaskString(task.name, task.data)}", e);
            }
        }
    }

    /// <summary>Writes the name and data of a queued message or event to the log and, for developers, to the chat.</summary>
    static void LogTask(Task task)
    {
        if (!Log.Tracing && !developerMode) return; // avoids a needless conversion to text
        var line = task.name + "/" + GetTaskString(task.name, task.data);
        TraceLog(line);
        if (developerMode) BroadcastToAll("OnTask", LogRedaction.Redact(line));
    }

    /// <summary>
    /// Tells the player why the connection has failed, with the text of "key". If he was visiting a friend's server, asks instead whether to
    /// reconnect (OK) or to return to his usual server (Cancel).
    /// </summary>
    static void ShowConnectionError(string key, string title = "AlertDraw_title_CONN_ON_CLOSED")
    {
        ConnectionManager.HideNetworkTresholdAlert();
        if (ServerVisit.IsActive) AlertDraw(Lang.Get(title), Lang.Get("visit_lost").With("#address", ServerVisit.HostName), true, true, "VISIT_LOST");
        else AlertDraw(Lang.Get(title), Lang.Get(key), true, false, "CONN_ON_CLOSED");
    }

    /// <summary>Methods that handle connection events in the queue, by the event's name.</summary>
    static readonly Dictionary<string, Action> tasks = new()
    {
        ["CONN_ON_CONNECTED"] = () =>
        {
            ConnectionManager.HideNetworkTresholdAlert();
            SetClientState("CONN_ON_CONNECTED");
        },
        ["CONN_ON_CLOSED_RECONNECT"] = () =>
        {
            if (readingLogin is { IsCompleted: false }) return; // the start is still reading the stored login, and connects afterwards
            SetClientState("CONN_ON_CLOSED_RECONNECT", "CONN_ON_CLOSED");
            instance.CallLater(nameof(Reconnect), 1);
        },
        ["CONN_ON_CLOSED"] = () =>
        {
            ConnectionManager.reconnectCounter = 0;
            SetClientState("CONN_ON_CLOSED");
            ShowConnectionError(ConnectionManager.failedDuringHandshake ? "server_key_strange" : "AlertDraw_msg_CONN_ON_CLOSED");
        },
        ["SERVER_SILENT"] = () =>
        {
            SetClientState("CONN_ON_CLOSED");
            ShowConnectionError("server_silent");
        },
        ["GET_URL_FAILED"] = () =>
        {
            SetClientState("GET_URL_FAILED");
            ShowConnectionError("AlertDraw_msg_GET_URL_FAILED", title: "AlertDraw_title_GET_URL_FAILED");
        },
        ["CONFIG_JSON_ONLOADED"] = UseConfiguration,
        ["NO_SAVED_USER_DATA"] = () =>
        {
            SetClientState("NO_SAVED_USER_DATA");
            if (ServerVisit.IsActive)
            {
                ServerVisit.CreateGuestAccount();
                return;
            }
            if (LoginStore.OfferOtherLogin()) return;
            // If the account screen is open already, the player may be typing there.
            if (NextScene != "AccountManagement") ChangeScene("AccountManagement");
            if (ConnectionManager.lockedLogin is { Length: > 0 } kind) AlertDraw("", Lang.Get("login_locked_" + kind), true, kind == "GUID", "LOGIN_LOCKED_" + kind);
        },
        ["SAVE_LOGIN_DATA"] = ConnectionManager.SaveLoginData,
    };
}
