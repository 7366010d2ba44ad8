namespace Vexillora.Client.Champ;

/// <summary>What the server tells of tournaments and ranklists.</summary>
static class ChampMessages
{
    [Told("ranklist")] static void TakeRanklist(JsonValue list) => Main.BroadcastToAll("OnRanklistData", Main.ranklistData = list);
    [Told("tournaments")] static void TakeTournaments(JsonValue list) => Main.BroadcastToAll("OnTournamentsData", Main.tournamentsData = list);

    [Told("tournament")]
    static void TakeOwn(JsonValue message)
    {
        if (OwnTournament.isLeaving) return;
        Main.BroadcastToAll("OnTournamentData", Main.tournamentData = message);
        if (Main.tournamentData["state"] == "close")
        {
            Main.tournamentData = JsonValue.Missing;
            if (World.Current.ActiveScene.Name != Main.MatchScene) Main.AlertDraw("", Lang.Get("champ_closed"), true, false, "TOURNAMENT_CLOSED");
        }
        Main.ChampTimerBadgeShow();
    }

    [OnOk("TOURNAMENT_CLOSED")]
    static void GoHome() => Main.HistoryHome();
}
