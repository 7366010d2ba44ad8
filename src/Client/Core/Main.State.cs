namespace Vexillora.Client.Core;

/// <summary>
/// Part of Main that holds the client's state, mainly the server's latest message of each type. The method that handles a type of message sets its
/// field; other code at most clears or corrects it.
/// </summary>
public sealed partial class Main
{
    public static Main instance = null!;

    /// <summary>App store that the build was made for: "GOOGLE", "APPLE" or empty.</summary>
    public static string store = "GOOGLE";

    /// <summary>Address of the web page where players find a newer version, by platform. By default, the server's page with news.</summary>
    public static string marketurl_android = "#SERVER/pages/#LANG/news", marketurl_ios = marketurl_android;

    /// <summary>Whether the player is a developer or tester.</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static bool developerMode;
    /// <summary>Whether the player is a streamer, who can change all settings of mass duels (two large teams).</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static bool streamer;

    // A message that the server has not sent yet is Missing. All values in it read as empty.

    /// <summary>The player's own data, such as name, gold and scores.</summary>
    [ResetOn(ResetEvent.Login)] public static JsonValue myData = JsonValue.Missing;
    /// <summary>Unused: its "type" is always null. The state of the current match is in <see cref="GameEngineV2Main.gameData"/>.</summary>
    public static JsonValue gameData = NoGame();
    /// <summary>Unused and always empty. The latest event in a match is in <see cref="GameEngineV2Main.infoData"/>.</summary>
    [ResetOn(ResetEvent.Login)] public static JsonValue infoData = JsonValue.Missing;
    /// <summary>The server's latest reply to a booster card that the player has used in a match.</summary>
    [ResetOn(ResetEvent.Login)] public static JsonValue boosterData = JsonValue.Missing;
    /// <summary>Latest emote or text that a player has sent during a match.</summary>
    [ResetOn(ResetEvent.Login)] public static JsonValue messageData = JsonValue.Missing;
    /// <summary>
    /// The server's latest message about the player's room, where friends meet for a match. It is kept when he returns to a match, because the server
    /// sends the next one after it.
    /// </summary>
    [ResetOn(ResetEvent.PlayerChange)] public static JsonValue fgData = JsonValue.Missing;
    /// <summary>The chat messages that the player had missed when he last opened a chat room, as the server has sent them.</summary>
    [ResetOn(ResetEvent.Login)] public static JsonValue chatData = JsonValue.Missing;
    /// <summary>Latest message in the chat room that the player has open.</summary>
    [ResetOn(ResetEvent.Login)] public static JsonValue chatMsgData = JsonValue.Missing;
    /// <summary>Conversation of the player with one friend, as most recently received from the server.</summary>
    [ResetOn(ResetEvent.Login)] public static JsonValue friendMsgData = JsonValue.Missing;
    /// <summary>Chat messages that the player has saved, as most recently received from the server.</summary>
    [ResetOn(ResetEvent.Login)] public static JsonValue archiveMsgData = JsonValue.Missing;
    /// <summary>The player's friends, foes (blocked players) and friend invitations, as most recently received from the server.</summary>
    [ResetOn(ResetEvent.Login)] public static JsonValue friendlistData = JsonValue.Missing;
    /// <summary>Latest reward that the server has sent for the player.</summary>
    [ResetOn(ResetEvent.Login)] public static JsonValue rewardData = JsonValue.Missing;

    /// <summary>The player's data at the time when he last collected a reward.</summary>
    [ResetOn(ResetEvent.Login)] public static JsonValue dataBeforeReward = JsonValue.Missing;

    /// <summary>Whether the player has collected a reward that <see cref="myData"/> doesn't contain yet, because the server hasn't sent newer data.</summary>
    public static bool IsRewardMissingInData => ReferenceEquals(dataBeforeReward, myData);

    [ResetOn(ResetEvent.Login)] public static JsonValue seasonCloseData = JsonValue.Missing;
    [ResetOn(ResetEvent.Login)] public static JsonValue seasonOpenData = JsonValue.Missing;
    /// <summary>The server's latest message that asks the player to rate the game.</summary>
    [ResetOn(ResetEvent.Login)] public static JsonValue rateData = JsonValue.Missing;
    [ResetOn(ResetEvent.Login)] public static JsonValue ranklistData = JsonValue.Missing;
    [ResetOn(ResetEvent.Login)] public static JsonValue clanlistData = JsonValue.Missing;
    /// <summary>All tournaments, as most recently received from the server.</summary>
    [ResetOn(ResetEvent.Login)] public static JsonValue tournamentsData = JsonValue.Missing;
    /// <summary>The server's latest message about the tournament that the player has joined.</summary>
    [ResetOn(ResetEvent.Login)] public static JsonValue tournamentData = JsonValue.Missing;

    // These two are kept when the client restarts.

    /// <summary>The server's latest message that recommends a clan to the player.</summary>
    public static JsonValue clanRecommendData = JsonValue.Missing;
    /// <summary>The server's latest list of "legend bonuses", rewards that players from level 14 on earn with season points.</summary>
    public static JsonValue legendBonusList = JsonValue.Missing;

    /// <summary>Changes one value in the player's data, only in memory and until the server sends the data again.</summary>
    public static void ChangeMyData(string member, JsonValue value)
    {
        if (myData.Kind == JsonKind.Object) myData[member] = value;
    }

    /// <summary>Current step of the client's start, such as "LOGIN_READY".</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static string clientState = "";
    /// <summary>Text that the waiting screen shows for the current step of the client's start.</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static string clientStateText = "";

    /// <summary>Whether the client is returning to a running match after a login. The map then appears without animations.</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static bool reconnectToGame;

    /// <summary>Whether the client has reconnected since it was started.</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static bool gameReconnected;

    /// <summary>Whether the web page in the configuration's "message_url" has been opened since the program started.</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static bool seenInitMessage;

    /// <summary>Mode chosen in the play menu: "practice", "ranked" or "friendly".</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static string startGameType = "";

    /// <summary>Whether a friend has sent a message since the friend list was loaded.</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static bool messagesChanged;

    /// <summary>Names of the visited screens, oldest first, for the back button. Some screens are left out, such as a match.</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static List<string> history = [];

    /// <summary>Invitation link that the player has opened, until it is handled.</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static string deeplinkURL = "";
    /// <summary>Address from which the configuration was last downloaded.</summary>
    public static string configUri = "";

    /// <summary>The open message box; null if there is none.</summary>
    public static Node? actAlertDialog;
    /// <summary>The open settings window; null if there is none.</summary>
    public static Node? actSettingsDialog;

    [ResetOn(ResetEvent.ClientEnd)] static void DropDialogs() => actAlertDialog = actSettingsDialog = null;

    /// <summary>Types of ranked matches.</summary>
    public static readonly GAMETYPES[] normal_types = [GAMETYPES.COOP_NORMAL, GAMETYPES.COMP_LONG_NORMAL, GAMETYPES.COMP_SHORT_NORMAL, GAMETYPES.DUEL_NORMAL];
    /// <summary>Types of friendly matches, which friends play in a room.</summary>
    public static readonly GAMETYPES[] real_friendly_types =
        [GAMETYPES.COOP_FRIENDLY, GAMETYPES.COMP_LONG_FRIENDLY, GAMETYPES.COMP_SHORT_FRIENDLY, GAMETYPES.DUEL_FRIENDLY];
    public static readonly GAMETYPES[] practice_types =
        [GAMETYPES.COOP_PRACTICE, GAMETYPES.COMP_LONG_PRACTICE, GAMETYPES.COMP_SHORT_PRACTICE, GAMETYPES.DUEL_PRACTICE];
    public static readonly GAMETYPES[] tournament_types =
    [
        GAMETYPES.COOP_TOURNAMENT, GAMETYPES.COMP_SHORT_TOURNAMENT, GAMETYPES.COMP_LONG_TOURNAMENT, GAMETYPES.DUEL_TOURNAMENT,
        GAMETYPES.DUEL_MASSGAME_TORURNAMENT,
    ];

    /// <summary>Folders that exist only in an Android emulator.</summary>
    public static readonly string[] s_BlueStacksDirSigs = ["/sdcard/windows/BstSharedFolder", "/mnt/windows/BstSharedFolder"];

    static JsonValue NoGame() => JsonValue.Parse("""{"type":null}""");

    /// <summary>
    /// Types of matches. The first digit stands for the kind (1 cooperative, 2 long, 3 short, 4 duel), the second for the mode, such as 1 for ranked,
    /// 2 for friendly and 3 for practice.
    /// </summary>
    public enum GAMETYPES
    {
        COOP_NORMAL = 11, COOP_FRIENDLY = 12, COOP_PRACTICE = 13, COOP_TOURNAMENT = 14, COOP_MASSGAME_TORURNAMENT = 16,
        COMP_LONG_NORMAL = 21, COMP_LONG_FRIENDLY = 22, COMP_LONG_PRACTICE = 23, COMP_LONG_TOURNAMENT = 24, COMP_LONG_MASSGAME_TORURNAMENT = 26,
        COMP_SHORT_NORMAL = 31, COMP_SHORT_FRIENDLY = 32, COMP_SHORT_PRACTICE = 33, COMP_SHORT_TOURNAMENT = 34, COMP_SHORT_MASSGAME_TORURNAMENT = 36,
        DUEL_NORMAL = 41, DUEL_FRIENDLY = 42, DUEL_PRACTICE = 43, DUEL_TOURNAMENT = 44, DUEL_MASSGAME = 45, DUEL_MASSGAME_TORURNAMENT = 46,
        /// <summary>First match of a new player, with explanations.</summary>
        ONBOARDING = 99,
    }

    /// <summary>Flags of a player's account, sent as bits in "flags64". <see cref="PlayerFlags"/> explains them.</summary>
    [Flags]
    public enum MyDataFlags64 : long
    {
        DAILY_FREE_VIP_SAVE_USED = (long)PlayerFlags.FreeVipSaveUsed,
        DAILY_FREE_CLAN_SAVE_USED = (long)PlayerFlags.FreeClanSaveUsed,
        OPTIONAL_QUESTS_AVAILABLE = (long)PlayerFlags.OptionalQuestsAvailable,
        DEVELOPER_OR_TESTER = (long)PlayerFlags.Developer,
        UF_CHAT_BANNED = (long)PlayerFlags.ChatBanned,
        UF_INTERMATCHING_SELECTED = (long)PlayerFlags.MatchingChosen,
        UF_INTERMATCHING_DISABLED = (long)PlayerFlags.OwnLanguageOnly,
        UF_GAMELAGLOG_ENABLED = (long)PlayerFlags.LagLog,
        NAME_CHANGED = (long)PlayerFlags.NameChanged,
        CLAN_INVITE_DISABLED = (long)PlayerFlags.NoClanInvitations,
        FRIEND_INVITE_DISABLED = (long)PlayerFlags.NoFriendInvitations,
        UF_TOURNAMENT_VIP_USED = (long)PlayerFlags.OwnTournamentUsed,
        UF_QTEST_DISABLED = (long)PlayerFlags.NoMiniQuiz,
        UF_QTRAN_ENABLED = (long)PlayerFlags.Translator,
        UF_STREAMER = (long)PlayerFlags.Streamer,
        CLAN_RECOMMEND = (long)PlayerFlags.ClanRecommended,
        UF_CHANGE_PASSWORD = (long)PlayerFlags.NeedsPassword,
        UF_SEX_CHANGED = (long)PlayerFlags.SexChanged,
        UF_GIFTCODE = (long)PlayerFlags.BoardGame,
        UF_MAPSTYLE_SELECTED = (long)PlayerFlags.MapStyleChosen,
        UF_MAPSTYLE_PARCHMENT = (long)PlayerFlags.ParchmentMap,
        UF_WEEKLY_LEVELUP = 1L << 4, UF_ONE_TIME_RATING_POPUP = 1L << 5, UF_EARLY_ACCESS = 1L << 28, UF_RL_TUTORIAL = 1L << 29, // unused
    }

    public static bool HasFlag(MyDataFlags64 flag) => (myData["flags64"].Long & (long)flag) != 0;
}
