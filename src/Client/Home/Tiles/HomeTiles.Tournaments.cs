namespace Vexillora.Client.Home;

/// <summary>Tournaments that can be joined, or will be.</summary>
public static partial class HomeTiles
{
    /// <summary>One that begins within this time calls.</summary>
    const int SoonSeconds = 180;

    /// <summary>The next of the ordinary tournaments; for who takes part in one, his own.</summary>
    static IEnumerable<Element> PutTournamentScrollItems() =>
        Main.tournamentsData.Exists && Main.tournamentData["state"].Text is "open" or "start" or "game" ? [OwnTournament()]
        : Tournaments.Where(tournament => tournament["qlistid"].Int <= 0).Take(1)
            .Select(tournament => Tournament("tournamentScrollItem", tournament, tournament["tournament"] == "mass" || tournament["gametype"].Int == (int)Main.GAMETYPES.DUEL_MASSGAME));

    /// <summary>Counts to his next round.</summary>
    static Element OwnTournament()
    {
        var tile = Tile("tournamentScrollItem", () => Open("tournament"));
        var isOpen = Main.tournamentData["state"] == "open";
        var next = Main.tournamentData[isOpen ? "start" : "next"].Long;
        CountDown(tile, next, isOpen ? "bgGreen" : "bgBrown");
        tile.Show("ALERT", Main.tournamentData["state"] != "game" && CoopUtil.GetTimeDiff(next) < SoonSeconds);
        return tile;
    }

    /// <summary>Those that ask from a list of questions, in the player's language.</summary>
    static IEnumerable<Element> PutQlistTournamentScrollItems() => Tournaments
        .Where(tournament => tournament["qlistid"].Int > 0 && (tournament["lang"] == 0 || tournament["lang"].Int > 0 && tournament["lang"].Int == Lang.GetLangIdIndex()))
        .Select(tournament => Tournament("qlistTournamentScrollItem", tournament, isMass: false));

    static IEnumerable<JsonValue> Tournaments => Main.tournamentsData["tournaments"];

    static Element Tournament(string template, JsonValue tournament, bool isMass)
    {
        var tile = Tile(template, () =>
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
