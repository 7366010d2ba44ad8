namespace Vexillora.Client.Net;

/// <summary>Requests a match against strangers or bots.</summary>
public class GameData() : CommandRecord("startgame")
{
    /// <summary>Kind of match, as a number from <see cref="Main.GAMETYPES"/>.</summary>
    public int gametype;
    /// <summary>
    /// Instructions for a developer's test, such as "WAR/RUIN" (starts with the war, on a map with ruins). Always empty for players.
    /// </summary>
    public string state = "";
    /// <summary>1 for a practice match, 0 for a ranked one.</summary>
    public int practice;
    /// <summary>Number of the player's seat, from 1; 0 for a random one.</summary>
    public int index;
    /// <summary>Id of the map, such as "HU"; empty to let the server choose.</summary>
    public string mapid = "";
    /// <summary>Whether it is a practice match.</summary>
    public bool tutorial;
}

/// <summary>Older form of <see cref="GameData"/>. Unused.</summary>
public class GameData2() : CommandRecord("startgame")
{
    /// <summary>Kind of match, as a number from <see cref="Main.GAMETYPES"/>.</summary>
    public int gametype;
    /// <summary>
    /// Instructions for a developer's test, such as "WAR/RUIN" (starts with the war, on a map with ruins). Always empty for players.
    /// </summary>
    public string state = "";
    /// <summary>1 for a practice match, 0 for a ranked one.</summary>
    public int practice;
    /// <summary>Number of the player's seat, from 1; 0 for a random one.</summary>
    public int index;
    /// <summary>Id of the map, such as "HU"; empty to let the server choose.</summary>
    public string mapid = "";
}

public class StartIslandsData() : CommandRecord("islands_start");

public class CreateMassGameData() : CommandRecord("massgame_create")
{
    public string
        p1name = "", p2name = "", // names of the two teams
        p1skin = "", p2skin = "", // ids of the teams' outfits, such as "DUNG0100"; soldiers.json explains them
        p1cols = "", p2cols = "", // the teams' colours for parchment maps, other maps and the interface: "RRGGBBAA,RRGGBBAA,RRGGBBAA"
        state = ""; // "START", except in developers' tests
    /// <summary>Whether the player leads the match as its host, instead of playing in a team.</summary>
    public bool host;

    /// <summary>User id of the player who fights alone against all others; 0 for none.</summary>
    public int soloid;

    public string mapid = "";
    /// <summary>Number of computer players.</summary>
    public int robots;
    public bool private_questions;

    /// <summary>Id of the public question list from which questions are asked; 0 for none.</summary>
    public int public_questions;
    /// <summary>Percentage of the questions that come from the list "public_questions". The others are the game's usual questions.</summary>
    public int listweight;
    /// <summary>Topics of the questions as a bit mask, from bit 0 for topic 1 (history) to bit 9 for topic 10 (everyday life).</summary>
    public int themes;
    /// <summary>Unused.</summary>
    public int difficulty;
}

public class JoinCodeMassGameData() : CommandRecord("massgame_join") { public string code = ""; }

public class SendCreateRoomData() : CommandRecord("room_create")
{
    /// <summary>Kind of match, as a number from <see cref="Main.GAMETYPES"/>.</summary>
    public int gametype;
    public string mapid = "";
    /// <summary>Topics of the questions as a bit mask, from bit 0 for topic 1 (history) to bit 9 for topic 10 (everyday life).</summary>
    public int themes;
    /// <summary>
    /// Whether to ask questions that the player has written himself, and whether he plays the dark lord, the others' common opponent in a coop match.
    /// </summary>
    public bool private_questions, lord;

    /// <summary>Unused.</summary>
    public string edu_questions = "";

    /// <summary>Whether to ask questions from the public question list that is featured this season.</summary>
    public bool season_qlist;
}

public class SendRoomEnterData() : CommandRecord("room_enter") { public string code = ""; }
public class SendRoomInviteData(string command) : CommandRecord(command) { public int userid; }
public class SendRoomInfoData() : CommandRecord("room_info") { public int code; }
public class SendRoomPublicToggleData() : CommandRecord("room_public_toggle");
public class SendRoomCommandData(string command) : CommandRecord(command);
/// <summary>Requests the list of public rooms if it has changed. "generation" is the version of the list that the client has, or 0.</summary>
public class PublicRoomData() : CommandRecord("room_public_send") { public int generation; }
public class SendFriendGameInviteData() : CommandRecord("friend_game_invite") { public int friendid; public string gametype = ""; }
public class SendFriendGameAcceptData(string command) : CommandRecord(command) { public int friendid; }
public class MiniTourJoinData() : CommandRecord("tournament_join") { public int tourid; }
public class MiniTourJoinCodeData() : CommandRecord("tournament_join") { public string code = ""; }
/// <summary>Leaves a tournament. With the command "tournament_start", it starts the tournament instead.</summary>
public class MiniTourLeaveData(string command = "tournament_leave") : CommandRecord(command) { public int tourid; }
public class CreateTournamentData() : CommandRecord("tournament_create")
{
    /// <summary>Name of the tournament. The default ("test" in Hungarian) is for tests by developers.</summary>
    public string name = "teszt";
    /// <summary>
    /// Kind of match (a value of <see cref="Main.GAMETYPES"/>), number of rounds, and difficulty of the questions: 0 for mixed, or 1 (easiest) to 4
    /// (hardest).
    /// </summary>
    public int gametype = 44, rounds = 4, difficulty;
    public bool private_questions;
    /// <summary>Topics of the questions as a bit mask, from bit 0 for topic 1 (history) to bit 9 for topic 10 (everyday life).</summary>
    public int themes;
}
public class RanklistData() : CommandRecord("ranklist") { public string ranklist = ""; public int langid; }
public class TopListData() : CommandRecord("season_positions");

/// <summary>Part of ConnectionManager that starts matches, manages rooms and tournaments, and requests ranking lists.</summary>
public partial class ConnectionManager
{
    /// <summary>Requests a match against strangers or bots.</summary>
    /// <param name="state">
    /// Instructions for a developer's test, such as "WAR/RUIN" (starts with the war, on a map with ruins); otherwise empty.
    /// </param>
    /// <param name="practice">1 for a practice match, 0 for a ranked one.</param>
    /// <param name="index">Number of the player's seat, from 1; 0 for a random one.</param>
    /// <param name="mapid">Id of the map, such as "HU"; empty to let the server choose.</param>
    public static void SendStartGame(Main.GAMETYPES gametype, string state, int practice, int index, string mapid) => ConnV2.Send(new GameData
    {
        gametype = (int)gametype, state = state, practice = practice, index = index, mapid = mapid,
        tutorial = Main.practice_types.Contains(gametype),
    });

    /// <summary>Older form of <see cref="SendStartGame"/>. Unused.</summary>
    public static void SendStartGame2(Main.GAMETYPES gametype, string state, int practice, int index, string mapid) =>
        ConnV2.Send(new GameData2 { gametype = (int)gametype, state = state, practice = practice, index = index, mapid = mapid });

    public static void SendStartIslands() => ConnV2.Send(new StartIslandsData());

    public static void SendCreateMassGame(
        string p1name, string p2name, string p1skin, string p2skin, string state, bool host, string mapid, bool private_questions,
        int public_questions, int listweight, int themes, string p1cols, string p2cols, int soloid) => ConnV2.Send(new CreateMassGameData
        {
            p1name = p1name, p2name = p2name, p1skin = p1skin, p2skin = p2skin, p1cols = p1cols, p2cols = p2cols, state = state, host = host,
            soloid = soloid, mapid = mapid, robots = 30, private_questions = private_questions, public_questions = public_questions,
            listweight = listweight, themes = themes,
        });

    public static void SendJoinCodeMassGame(string code) => ConnV2.Send(new JoinCodeMassGameData { code = code });

    /// <summary>Creates a room, where friends meet for a match.</summary>
    /// <param name="gametype">Kind of match: 12 for an alliance (two players against the dark lord), 22 long war, 32 short war, 42 duel.</param>
    /// <param name="mapid">Id of the map, such as "HU"; empty for a random one.</param>
    /// <param name="themes">Topics of the questions as a bit mask, from bit 0 for topic 1 (history) to bit 9 for topic 10 (everyday life).</param>
    /// <param name="private_questions">Whether to ask questions that the player has written himself.</param>
    /// <param name="lord">Whether the player plays the dark lord, the others' common opponent in a coop match.</param>
    /// <param name="season_qlist">Whether to ask questions from the public question list that is featured this season.</param>
    /// <param name="edu_questions">Unused.</param>
    public static void SendCreateRoom(int gametype, string mapid, int themes, bool private_questions, bool lord, bool season_qlist, string edu_questions) =>
        ConnV2.Send(new SendCreateRoomData
        {
            gametype = gametype, mapid = mapid, themes = themes, private_questions = private_questions, lord = lord,
            edu_questions = edu_questions, season_qlist = season_qlist,
        });

    /// <summary>Enters a room, where friends meet for a match.</summary>
    public static void SendRoomEnter(string code) => ConnV2.Send(new SendRoomEnterData { code = code });
    public static void SendRoomInvite(int userid) => ConnV2.Send(new SendRoomInviteData("room_invite") { userid = userid });
    public static void SendRoomKick(int userid) => ConnV2.Send(new SendRoomInviteData("room_kick") { userid = userid });
    /// <summary>Unused. Servers answer that this command isn't available.</summary>
    public static void SendRoomInfo(int code) => ConnV2.Send(new SendRoomInfoData { code = code });
    /// <summary>Makes the player's room public, so that strangers can enter, or private again.</summary>
    public static void SendRoomPublicToggle() => ConnV2.Send(new SendRoomPublicToggleData());
    public static void SendStartRoomGame() => ConnV2.Send(new SendRoomCommandData("room_start"));
    public static void SendExitRoom() => ConnV2.Send(new SendRoomCommandData("room_exit"));

    /// <summary>Requests the list of public rooms if it has changed. "generation" is the version of the list that the client has, or 0.</summary>
    public static void SendGetPublicRooms(int generation) => ConnV2.Send(new PublicRoomData { generation = generation });

    /// <summary>Unused. Servers answer that this command isn't available.</summary>
    public static void SendFriendGameInvite(int friendid, string gametype) =>
        ConnV2.Send(new SendFriendGameInviteData { friendid = friendid, gametype = gametype });
    public static void SendFriendGameAccept(int friendid) => ConnV2.Send(new SendFriendGameAcceptData("friend_game_accept") { friendid = friendid });
    public static void SendFriendGameReject(int friendid) => ConnV2.Send(new SendFriendGameAcceptData("friend_game_reject") { friendid = friendid });

    public static void SendTournamentJoin(int id) => ConnV2.Send(new MiniTourJoinData { tourid = id });
    public static void SendTournamentJoinCode(string code) => ConnV2.Send(new MiniTourJoinCodeData { code = code });
    public static void SendTournamentLeave(int id) => ConnV2.Send(new MiniTourLeaveData { tourid = id });
    /// <summary>Starts a tournament that the player has created.</summary>
    public static void SendTournamentStart(int id) => ConnV2.Send(new MiniTourLeaveData("tournament_start") { tourid = id });

    /// <summary>Requests a ranking list.</summary>
    /// <param name="id">
    /// Name of the list, such as "rl_season" (points of this season), "rl_duel_prev" (yesterday's duels) or "rl_clan_act_week" (clans this week).
    /// </param>
    /// <param name="langid">Number of the language whose players are ranked; 99 for all languages.</param>
    public static void SendRanklist(string id, int langid) => ConnV2.Send(new RanklistData { ranklist = id, langid = langid });

    /// <summary>Requests how many points a player needs for the places in ranking lists that bring gems, worldwide and in his language.</summary>
    public static void SendLoadToplist() => ConnV2.Send(new TopListData());
}
