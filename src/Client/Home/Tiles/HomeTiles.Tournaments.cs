namespace Vexillora.Client.Home;

/// <summary>Tournaments that can be joined, or will be.</summary>
public static partial class HomeTiles
{
    /// <summary>One that begins within this time calls.</summary>
    const int SoonSeconds = 180;

    /// <summary>The next of the ordinary tournaments.</summary>
    static IEnumerable<Element> PutTournamentScrollItems() => Tournaments.Where(tournament => tournament["qlistid"].Int <= 0).Take(1)
        .Select(tournament => Tournament("tournamentScrollItem", tournament, tournament["tournament"] == "mass" || tournament["gametype"].Int == (int)Main.GAMETYPES.DUEL_MASSGAME));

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
