namespace Vexillora.Client.Core;

/// <summary>
/// The application: one object that outlasts all screens. It starts the client, starts it again after a break, and has the
/// whole state. Its other files hold the queue, the screens, the message box and the routing of messages.
/// </summary>
public sealed partial class Main : Component
{
    public SceneTransition sceneTransition = null!;

    protected override void Created()
    {
        if (instance is { Gone: false })
        {
            Node.Destroy();
            return;
        }
        instance = this;
        TraceLog("Vexillora.Main.Awake");
        ConnectionManager.HideNetworkTresholdAlert();
    }

    protected override void FirstFrame()
    {
        TraceLog("Vexillora.Main.Start");
        Lang.langId = Lang.langIds[Lang.GetSystemLanguageIndex()];
        Lang.Import();
        sceneTransition.HideAtOnce();
        World.SceneLoaded += OnSceneLoaded;
        if (Storage.Settings.Number("map_skin") > 1) Storage.Settings.Set("map_skin", 1);
        World.Tweens.Start(Node, new Sequence().Wait(1).Call(StartClient));
    }

    protected override void Frame() => WorkThroughTasks();

    /// <summary>Starts the client, or starts it again from the beginning; a configuration that is there is kept.</summary>
    public static void StartClient()
    {
        TraceLog("Vexillora.Main.StartClient");
        SetClientState("WAITING_FOR_WAITING_SCREEN");
        LoadScene("WaitingScene");
        ResetAll();
        SetClientState("DOWNLOAD_CONFIG");
        ConnectionManager.LoadLoginData();
        if (ConnectionManager.connectionConfigJson == null)
        {
            // The number makes the address new each time, so that no cache answers with an old file.
            configUri = $"{GameClient.Options.ConfigAddress}?{Random.Shared.Next(10000, 1000000)}";
            ConnectionManager.GetUrl(configUri, OnUrlData);
        }
        else AddTask("CONFIG_JSON_ONLOADED");
    }

    /// <summary>Forgets the player and all that the server has told, before another start.</summary>
    public static void ResetAll()
    {
        DropTasks();
        gameData = NoGame();
        myData = infoData = fgData = chatData = chatMsgData = friendMsgData = archiveMsgData = rewardData = seasonCloseData = seasonOpenData =
            boosterData = messageData = rateData = ranklistData = clanlistData = friendlistData = tournamentsData = tournamentData = JsonValue.Missing;
    }

    /// <summary>The remote configuration has arrived.</summary>
    public static void OnUrlData(string text)
    {
        var config = ConnectionManager.connectionConfigJson = JsonValue.Parse(text);
        ConnectionManager.server_address = config["server_address"].Text;
        ConnectionManager.server_port = config["server_port"].Int;
        ConnectionManager.network_latency_threshold = config["network_latency_threshold"].Float;
        ConnectionManager.connActionTreshold = config["connActionTreshold"].Int;
        if (config["maintenance"].Bool) ChangeScene("MaintenanceScene");
        else AddTask("CONFIG_JSON_ONLOADED");
    }

    public static void StartCommunication()
    {
        SetClientState("START_COMMUNICATION");
        ConnectionManager.StartUp();
    }

    public void Reconnect()
    {
        ConnectionManager.StartUp();
        gameData = NoGame();
        gameReconnected = true;
    }

    public static void Logout()
    {
        clientStateText = Lang.Get("logout_in_progress");
        LoadScene("WaitingScene");
        ResetAll();
        ConnectionManager.DeleteLoginData();
        Storage.Settings.Delete("langId");
        ConnectionManager.Close();
    }

    public static void TraceLog(string text) => Log.Trace(text);

    static void ClientLog(string scene, string alert) { }

    void WorkThroughTasks() { }

    /// <summary>The lock of the buttons ends by itself when no answer comes.</summary>
    public void ReEnableButtons() => CoopUtil.ReEnableButtons();
}
