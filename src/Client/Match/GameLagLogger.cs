namespace Vexillora.Client.Match;

/// <summary>
/// Logs when the events of a match arrive and how late they are, but only for players whom the server has selected. The log is stored in the
/// settings, and sent when the player is back on the home screen.
/// </summary>
[PersistentComponent]
public sealed class GameLagLogger : Component
{
    const string StoreKey = "GameLagLog";

    public static GameLagLogger? instance;

    public bool logenabled;

    /// <summary>The event that was logged last, such as a player's move. The next event is expected when the duration of this one is over.</summary>
    public LocalstorageLagLogItemData? lastGameStateData;

    static TimeProvider Clock => GameClient.Options.Clock;
    readonly long started = Clock.GetTimestamp();

    protected override void Created()
    {
        instance = this;
        CheckLogEnabled();
    }

    /// <summary>Updates <see cref="logenabled"/>: whether the server has selected this player for the log.</summary>
    public void CheckLogEnabled()
    {
        if (Main.myData.Exists) logenabled = Main.HasFlag(Main.MyDataFlags64.UF_GAMELAGLOG_ENABLED);
    }

    public void OnGameStateChangedBroadcast() => Add(new());
    public void OnMassGameStateChangedBroadcast() => Add(new());
    /// <summary>Logs the server's reply after the player has used a booster card.</summary>
    public void DrawBoosterDataChange() => Add(new() { type = GameEngineV2Main.boosterData!.type, booster = GameEngineV2Main.boosterData.booster });

    public void OnInfoChangedBroadcast()
    {
        if (GameEngineV2Main.infoData is { } info && IsMine(info.userid)) Add(new() { type = info.type, info = info.info, action = info.action });
    }

    /// <summary>Logs a message from the local player to the others in the match, such as an emote.</summary>
    public void DrawMessageDataChange()
    {
        if (GameEngineV2Main.messageData is { } message && IsMine(message.from)) Add(new() { type = message.type, message = message.message });
    }

    public static void UserActionSelectArea(int area) => UserAction("select", area);
    public static void UserActionMcqAnswer(int answer) => UserAction("answer", answer);
    public static void UserActionGqAnswer(int guess) => UserAction("guess", guess);

    /// <summary>
    /// Logs that the player has used a booster card. "id" is "UserActionBooster" followed by the booster's name, such as "UserActionBoosterHalf";
    /// "value" is always 0.
    /// </summary>
    public static void UserActionBooster(string id, int value) =>
        instance?.Add(new() { booster = id.Replace("UserActionBooster", "").ToLowerInvariant(), value = value });

    static void UserAction(string action, int value) => instance?.Add(new() { sender = "client", type = "action", action = action, value = value });
    static bool IsMine(int userid) => GameEngineV2Main.myPlayer is { } me && me.userid == userid;

    void Add(LocalstorageLagLogItemData item)
    {
        CheckLogEnabled();
        if (!logenabled || GameEngineV2Main.gameData is not { gamerule: not "duel_massgame" } game) return;
        item.state = game.state;
        item.phase = game.phase;
        item.round = game.round;
        item.turn = game.turn;
        item.duration = game.duration / 1000;
        item.arrived = (float)Clock.GetElapsedTime(started).TotalSeconds;
        if (lastGameStateData is { } before) item.lag = item.arrived - (before.arrived + before.duration);
        lastGameStateData = item;

        var log = LoadLog() ?? new LocalstorageLagLogData { gid = game.gameid };
        log.list.Add(item);
        Storage.Settings.Set(StoreKey, JsonRecord.Write(log).ToString());
        Storage.Settings.Flush();
    }

    static LocalstorageLagLogData? LoadLog() =>
        JsonValue.TryParse(Storage.Settings.Text(StoreKey), out var json) ? JsonRecord.Read<LocalstorageLagLogData>(json) : null;

    public void ON_SCENE_LOADED(Scene scene)
    {
        CheckLogEnabled();
        if (!logenabled || scene.Name != "HomeScene") return;
        if (LoadLog() is not { } log)
        {
            Main.TraceLog("Vexillora.GameLagLogger: there is no log to send");
            return;
        }
        var text = JsonRecord.Write(log);
        Main.TraceLog("Vexillora.GameLagLogger: " + text.ToString(indented: true));
        if (!ConnV2.SendCompressedJson(text.ToString())) return; // the log stays stored and is sent next time
        Storage.Settings.Delete(StoreKey);
        Storage.Settings.Flush();
    }
}

/// <summary>An event of a match, such as a player's move, in the log that shows how late the server's messages arrive.</summary>
public sealed class LocalstorageLagLogItemData
{
    public string state = "", phase = "";
    public int round, turn;

    /// <summary>Duration of the phase (step of a turn) that begins with this event, in seconds.</summary>
    public float duration;
    /// <summary>Time of the event, in seconds since the start of the client.</summary>
    public float arrived;
    /// <summary>
    /// Seconds by which the event arrived late; negative if it was early. It was expected when the previous event's <see cref="duration"/> was over.
    /// </summary>
    public float lag;

    /// <summary>
    /// Sender of the event ("backend" for the server, "client" for this player), and data that are copied from the event's message.
    /// </summary>
    public string sender = "backend", type = "", info = "", action = "", booster = "", message = "";
    /// <summary>User id (unused), and the player's move: the number of an answer or area, or his guess.</summary>
    public int from, value;
}

/// <summary>Log of one match with the delays of the server's messages. It is stored until it has been sent to the server.</summary>
public sealed class LocalstorageLagLogData
{
    public string type = "gamelaglog";
    /// <summary>Id of the match.</summary>
    public long gid;
    public List<LocalstorageLagLogItemData> list = [];
}
