using Vexillora.Client.Map;

namespace Vexillora.Client.Match;

/// <summary>
/// Part of GameEngineV2Main that reads the server's messages about a match, and adds what they don't contain, such as colours and names.
/// </summary>
public sealed partial class GameEngineV2Main
{
    /// <summary>User id of the dark lord, the opponent in coop matches, when the computer plays him.</summary>
    const int DarkLord = 99;
    /// <summary>Level of the dark lord, the opponent in coop matches. Players only reach level 25.</summary>
    const int DarkLordLevel = 100;

    /// <summary>Text keys for the names of bots, by seat.</summary>
    static readonly string[] robotNames = ["bot_player_1_name", "bot_player_2_name", "bot_player_3_name"];

    public static void OnGameStateChanged(JsonValue message) => ParseGameData(message);
    public static void OnMassGameStateChanged(JsonValue message) => ParseMassGameData(message);
    public static void OnInfoChanged(JsonValue message) => ParseInfoData(message);

    /// <summary>Whether a message belongs to a different match than the current one.</summary>
    public static bool IsOtherMatch(JsonValue game)
    {
        if (gameData is not { gameid: not 0 } current) return false;
        var id = game["gameid"].Long;
        return id != 0 && id != current.gameid;
    }

    /// <summary>
    /// Whether a message contains the whole state of a match, which the server sends when the player joins or reconnects. Other messages contain only
    /// what has changed.
    /// </summary>
    public static bool IsWholeState(JsonValue game) => game["mapurl"].Exists;

    /// <summary>Deletes all data of the previous match.</summary>
    [ResetOn(ResetEvent.ClientEnd)]
    static void ClearMatch()
    {
        gameData = null;
        lastGameStateData = null;
        infoData = null;
        earlyMoves.Clear();
        boosterData = null;
        messageData = null;
        massGameData = null;
        myPlayer = null;
        actActionPlayer = null;
        actActionPlayers = [];
    }

    /// <summary>Stores an "info" message: a player waits for opponents, has made a move or has left, or the match is closed.</summary>
    public static void ParseInfoData(JsonValue message)
    {
        infoData = JsonRecord.Read<Info>(message);
        if (sceneStartLoading && infoData.info == "action") earlyMoves.Add(infoData);
        Trace("ParseInfoData", infoData);
    }

    public static void ParseMassGameData(JsonValue message)
    {
        if (IsOtherMatch(message["game"])) ClearMatch();
        massGameData ??= new();
        JsonRecord.Fill(massGameData, message);
        if (message["game"].Exists) ParseGameData(message["game"]);
        massGameData.game = gameData;
        if (gameData is { gamerule: "duel_massgame" } game)
        {
            // The match may have arrived in an earlier message, before the player's team was known.
            SetTeamIds(game, massGameData);
            game.question.p1ans = game.p1.answer;
            game.question.p2ans = game.p2.answer;
            game.question.p3ans = game.p3?.answer ?? 0;
        }
        lastGameStateData = new()
        {
            state = gameData?.state ?? "",
            phase = gameData?.phase ?? "",
            round = gameData?.round ?? 0,
            turn = gameData?.turn ?? 0,
            index = massGameData.index,
        };
        Trace("ParseMassGameData", massGameData);
    }

    public static void ParseGameData(JsonValue message)
    {
        if (IsOtherMatch(message)) ClearMatch();
        var landBefore = gameData?.areas ?? "";
        var game = gameData ??= new();
        if (IsWholeState(message) || message["phase"].Exists && message["phase"] != game.phase) earlyMoves.Clear();
        JsonRecord.Fill(game, message);
        // Only in the phase "CHANGES", an area can already belong to the player who has conquered it. The defender is the owner before that.
        if (landBefore == "" || game.phase != "CHANGES") landBefore = game.areas;
        if (message["next"].Exists) massGameStart = GameClient.Options.Clock.GetUtcNow().UtcDateTime.AddMilliseconds(game.next);

        SetKind(game);
        SetSeats(game);
        GamePlayerColorsManager.SetDefaultColors();
        GamePlayerColorsManager.SetGameEngineV2CustomColorsFromGameData();
        if (Main.myData.Exists) myPlayer = game.Seats.LastOrDefault(IsMine) ?? myPlayer;
        SetNames(game);
        SetActing(game);
        SetAttack(game, landBefore);
        game.actionPlayersNum = game.Seats.Any(player => player.attacker && player.defender) ? 1 : PlayersInQuestion(game);
        SetOrientation(game);
        if (game.gamerule != "duel_massgame") Trace("ParseGameData", game);
    }

    static void Trace(string method, object record)
    {
        if (Log.Tracing) Main.TraceLog($"Vexillora.GameEngineV2Main.{method}: {JsonRecord.Write(record).ToString(indented: true)}");
    }

    static bool IsMine(GamePlayer player) => Main.myData.Exists && player.userid == Main.myData["userid"].Int;

    /// <summary>
    /// Returns the name of the rules for a value of <see cref="Main.GAMETYPES"/>: "short", "long", "coop", "duel" or "duel_massgame". Null if the
    /// value is unknown.
    /// </summary>
    public static string? RuleOf(int gametype)
    {
        if (gametype == (int)Main.GAMETYPES.DUEL_MASSGAME) return "duel_massgame";
        return gametype.ToString()[0] switch
        {
            '1' => "coop",
            '2' => "long",
            '3' => "short",
            '4' => "duel",
            _ => null,
        };
    }

    /// <summary>Sets the rules of the match, and whether it is a friendly, practice, tournament or ranked match.</summary>
    static void SetKind(GameState game)
    {
        var type = (Main.GAMETYPES)game.gametype;
        game.gamerule = RuleOf(game.gametype) ?? game.gamerule;
        is_friendlygame = Main.real_friendly_types.Contains(type);
        is_practice = Main.practice_types.Contains(type);
        is_tournament = Main.tournament_types.Contains(type);
        is_standardgame = Main.normal_types.Contains(type);
    }

    /// <summary>Sets each player's colour, and his position on the screen from left to right. The local player is usually on the left.</summary>
    static void SetSeats(GameState game)
    {
        if (game.gamerule == "duel") game.p3 = null;
        string[] colors = game.gamerule switch
        {
            "coop" => ["blue", "green", "black"],
            "duel" or "duel_massgame" => ["red", "blue", "blue"],
            _ => ["red", "green", "blue"],
        };
        var number = 0;
        foreach (var player in game.Seats)
        {
            player.color = colors[number];
            player.pid = player.gpId = ++number;
            if (player.userid == DarkLord) player.soldier = DarkLordLevel;
        }
        if (game is { gamerule: "coop", p3: { } lord })
        {
            lord.vipskin = "DARK0000";
            lord.soldier = DarkLordLevel;
            lord.vip_expire = 2706739261;
        }

        if (game.gamerule == "duel_massgame")
        {
            if (massGameData is not null) SetTeamIds(game, massGameData);
        }
        else if (IsMine(game.p2))
        {
            game.p1.pid = 2;
            game.p2.pid = 1;
        }
        else if (game is { gamerule: not "coop", p3: { } third } && IsMine(third))
        {
            game.p1.pid = 3;
            third.pid = 1;
        }
    }

    /// <summary>
    /// Gives the two teams of a mass duel user ids, as if each were one player. The local player's team gets his own id, any other team its number (1
    /// or 2).
    /// </summary>
    static void SetTeamIds(GameState game, MassGameState mass)
    {
        var me = Main.myData["userid"].Int;
        game.p1.userid = mass.index == 1 ? me : 1;
        game.p2.userid = mass.index == 2 ? me : 2;
        myPlayer = mass.index switch { 0 => null, 1 => game.p1, 2 => game.p2, _ => myPlayer };
    }

    /// <summary>Sets the names of bots, and of teams without a name. In tournaments, also hides the names of opponents.</summary>
    static void SetNames(GameState game)
    {
        foreach (var player in game.Seats)
        {
            if (game.gamerule == "duel_massgame" && player is { userid: not 0, name: "" }) player.name = Lang.Get($"massgame_create_p{player.gpId}_name");
            var robotName = Lang.Get(robotNames[player.gpId - 1]);
            if (player is { userid: not 0, name: "" })
            {
                player.name = player.vipskin == "" ? robotName : Lang.Get("botname_" + player.vipskin);
                if (player.vipskin.Contains("SKEL") || player.vipskin.Contains("DARK")) player.clanname = Lang.Get("bot_clanname_dark");
                if (player.vipskin.Contains("ELFI")) player.clanname = Lang.Get("bot_clanname_elfi");
            }
            if (player.name != robotName) player.orig_name = player.name;
            var isDarkLord = player.gpId == 3 && player.userid == DarkLord;
            var isOpponent = player.userid != 0 && player != myPlayer && !isDarkLord;
            if (is_tournament && isOpponent) player.name = robotName;
        }
    }

    /// <summary>Sets whose turn it is.</summary>
    static void SetActing(GameState game)
    {
        actActionPlayers = [.. game.Seats.Where(player => player.action)];
        actActionPlayer = actActionPlayers.LastOrDefault();
        if (game is { state: "DRAW", phase: "GQEVALUATE" }) actActionPlayers = [.. game.Seats.Where(player => player.order > 0)];
    }

    /// <summary>
    /// Sets the attacker, who has chosen an area, and the defender, who owned it. "land" is the state of all areas before the attack; see
    /// <see cref="GameState.areas"/>.
    /// </summary>
    static void SetAttack(GameState game, string land)
    {
        foreach (var player in game.Seats) player.attacker = player.defender = false;
        foreach (var player in game.Seats.Where(player => player.selection > 0))
        {
            player.attacker = true;
            game.attacker = player;
            if (GetPlayerFromOwner(MapAreaData.Of(land, player.selection).owner) is not { } owner) continue;
            owner.defender = true;
            game.defender = owner;
        }
    }

    /// <summary>
    /// Returns how many players answer the current question; 0 if there is none. Coop matches don't need this number, so it is always 0 there.
    /// </summary>
    static int PlayersInQuestion(GameState game)
    {
        if (game.phase is not ("GQANSWER" or "GQEVALUATE" or "MCQANSWER" or "MCQEVALUATE") || game.gamerule == "coop") return 0;
        return PlayersInNextQuestion(game);
    }

    /// <summary>
    /// Returns how many players usually answer a question in this stage of the match. Before the land is distributed, this is the number for its first
    /// question.
    /// </summary>
    internal static int PlayersInNextQuestion(GameState game)
    {
        var isDuel = game.gamerule is "duel" or "duel_massgame";
        return game.state switch
        {
            "START" or "BASES" or "AREAS" or "REST" => isDuel ? 2 : 3,
            "WAR" => 2,
            "DRAW" when isDuel => 2,
            // players with equal points play a tie-break
            "DRAW" => game.Seats.Select(player => player.points).Distinct().Count() switch { 1 => 3, 2 => 2, _ => 0 },
            _ => 0,
        };
    }

    /// <summary>Sets the direction of the bar that shows the rounds, which depends on the window's aspect ratio.</summary>
    static void SetOrientation(GameState game)
    {
        var orientation = GetAspectName() == "4:3" ? "horizontal" : "vertical";
        if (orientation == game.roundMarkerOrientation) return;
        game.roundMarkerOrientation = orientation;
        instance?.uiCanvas?.ReplaceRoundMarker();
    }
}
