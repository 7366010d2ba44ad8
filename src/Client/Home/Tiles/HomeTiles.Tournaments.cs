namespace Vexillora.Client.Home;

/// <summary>Part of HomeTiles: the tiles for tournaments.</summary>
public static partial class HomeTiles
{
    /// <summary>Number of seconds before a round of a tournament at which an exclamation mark appears on its tile.</summary>
    const int SoonSeconds = 180;

    static bool HasJoinedTournament => Main.tournamentsData.Exists && Main.tournamentData["state"].Text is "open" or "start" or "game";

    /// <summary>
    /// Creates the tile for the tournament that the player has joined, with a countdown to the start or end of a round. It leads guests and new
    /// players back to the tournament, too.
    /// </summary>
    static IEnumerable<Element> PutOwnTournament()
    {
        if (!HasJoinedTournament) yield break;
        var tile = CreateTile("tournamentScrollItem", () => Main.ChangeScene("ChampionshipScene"));
        var isOpen = Main.tournamentData["state"] == "open";
        var next = Main.tournamentData[isOpen ? "start" : "next"].Long;
        CountDown(tile, next, isOpen ? "bgGreen" : "bgBrown");
        tile.Show("ALERT", Main.tournamentData["state"] != "game" && CoopUtil.GetTimeDiff(next) < SoonSeconds);
        yield return tile;
    }

    /// <summary>
    /// Creates the tile for the next tournament, unless the player has already joined one. Tournaments with special questions have tiles of their own.
    /// </summary>
    static IEnumerable<Element> PutNextTournament()
    {
        if (HasJoinedTournament || Tournaments.FirstOrDefault(tournament => tournament["qlistid"].Int <= 0) is not { } next) yield break;
        var isMass = next["tournament"] == "mass" || next["gametype"].Int == (int)Main.GAMETYPES.DUEL_MASSGAME;
        yield return CreateTournamentTile("tournamentScrollItem", next, isMass);
    }

    /// <summary>Creates the tiles for tournaments with a special question list, except those for other languages.</summary>
    static IEnumerable<Element> PutQlistTournamentScrollItems() => Tournaments
        .Where(tournament => tournament["qlistid"].Int > 0 && IsInMyLanguage(tournament))
        .Select(tournament => CreateTournamentTile("qlistTournamentScrollItem", tournament, isMass: false));

    static bool IsInMyLanguage(JsonValue tournament)
    {
        var language = tournament["lang"];
        return language == 0 || language.Int > 0 && language.Int == Lang.GetLangIdIndex();
    }

    static IEnumerable<JsonValue> Tournaments => Main.tournamentsData["tournaments"];

    /// <summary>Creates the tile for a tournament, which opens its page when it is clicked.</summary>
    /// <param name="template">
    /// Template in HomeTileSet.xml: "qlistTournamentScrollItem" for a tournament with special questions, otherwise "tournamentScrollItem".
    /// </param>
    /// <param name="tournament">The tournament's data from the server.</param>
    /// <param name="isMass">Whether it is a mass duel (two large teams).</param>
    static Element CreateTournamentTile(string template, JsonValue tournament, bool isMass)
    {
        var tile = CreateTile(template, () =>
        {
            ChampionshipScene.jumpToTournamentOnStart = true;
            if (isMass) ChampionshipScene.static_massgame_id = tournament["id"].Int;
            else ChampionshipScene.static_tournament_id = tournament["id"].Int;
            Open("tournament");
        });
        var isOpen = tournament["state"] == "open";
        CountDown(tile, tournament[isOpen ? "start" : "open"].Long, isOpen ? "bgGreen" : "bgBrown");
        tile.Show("ALERT", CoopUtil.GetTimeDiffToDate(CoopUtil.GetTimeFromEpoch(tournament["start"].Long)) < SoonSeconds);
        return tile;
    }
}
