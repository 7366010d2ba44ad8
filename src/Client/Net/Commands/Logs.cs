namespace Vexillora.Client.Net;

/// <summary>Log entry about a video advertisement: step, such as its start ("msg"), details ("info") and Unix time ("epoch").</summary>
public class LogData() : Record("adtrack") { public string msg = "", info = ""; public long epoch; }
public class AdLogData() : Record("interstitial") { public string provider = ""; }

/// <summary>Log entry on how far a match had come when it was interrupted.</summary>
public class PauseLogData() : Record("pauselog")
{
    /// <summary>Ids of the connection and of the match.</summary>
    public int connid, gameid;

    /// <summary>Stage of the match, such as "WAR" (attacks).</summary>
    public string state = "";
    public int round, turn;
    /// <summary>Step of the turn, such as "SELECTION" (an area is chosen).</summary>
    public string phase = "";
    /// <summary>Whether the game runs in an Android emulator.</summary>
    public bool emulator;
    /// <summary>Notes on the interruption, such as "OnPaused" if the window was minimised.</summary>
    public string info = "";
}

public class ClientLogData() : Record("clientlog") { public string deviceid = "", client_scene = "", client_alert = ""; }

/// <summary>Part of ConnectionManager that sends log entries, which the server doesn't answer.</summary>
public partial class ConnectionManager
{
    /// <summary>Logs a step ("msg") of a video advertisement, such as its start, if the configuration allows it. "info" contains details.</summary>
    public static void SendAdTrack(string msg, string info)
    {
        if (connectionConfigJson["adtracking"].Bool)
            ConnV2.Send(new LogData { msg = msg, info = info, epoch = GameClient.Options.Clock.GetUtcNow().ToUnixTimeSeconds() });
    }

    /// <summary>
    /// Reports that a provider such as "Google" has shown a full-screen advertisement, or that it couldn't load one ("Google-failed").
    /// </summary>
    public static void SendAdLog(string provider) => ConnV2.Send(new AdLogData { provider = provider });

    /// <summary>Stores the progress of the running match in the settings, for <see cref="SendPauseLog"/>. Unused.</summary>
    public static void SavePauseLogPlayerPrefs(int gameid, string state, int round, int turn, string phase, string info)
    {
        var settings = Storage.Settings;
        settings.Set("pauselog_gameid", gameid);
        settings.Set("pauselog_state", state);
        settings.Set("pauselog_round", round);
        settings.Set("pauselog_turn", turn);
        settings.Set("pauselog_phase", phase);
        settings.Set("pauselog_info", info);
        settings.Flush();
    }

    /// <summary>
    /// Sends the server a log entry about an interrupted match, which <see cref="SavePauseLogPlayerPrefs"/> has stored in the settings.
    /// </summary>
    public static void SendPauseLog()
    {
        Log.Trace("SendPauseLog");
        var settings = Storage.Settings;
        ConnV2.Send(new PauseLogData
        {
            connid = settings.Number("pauselog_connid"), gameid = settings.Number("pauselog_gameid"), state = settings.Text("pauselog_state"),
            round = settings.Number("pauselog_round"), turn = settings.Number("pauselog_turn"), phase = settings.Text("pauselog_phase"),
            emulator = Main.IsRunningBlueStacks(), info = settings.Text("pauselog_info"),
        });
    }

    /// <summary>Deletes the data about an interrupted match from the settings, after <see cref="SendPauseLog"/> has sent them.</summary>
    public static void DeletePauseLogPlayerPrefs()
    {
        Log.Trace("DeletePauseLogPlayerPrefs");
        foreach (var key in new[] { "connid", "gameid", "state", "round", "turn", "phase", "info" }) Storage.Settings.Delete("pauselog_" + key);
    }
}
