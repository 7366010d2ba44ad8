namespace Vexillora.Client.Champ;

/// <summary>Joins a tournament with a code that was typed on another screen. Opens the tournament screen when the server has accepted the player.</summary>
[PersistentComponent]
public sealed class TournamentCode : Component
{
    [ResetOn(ResetEvent.Login)] static string typed = "";

    public static void Join(string code)
    {
        typed = code.Trim();
        ConnectionManager.SendTournamentJoinCode(code);
    }

    void OnTournamentData(JsonValue own)
    {
        if (typed == "" || !own["code"].Text.Equals(typed, StringComparison.OrdinalIgnoreCase)) return;
        typed = "";
        if (World.ActiveScene.Name != nameof(ChampionshipScene)) Main.ChangeScene(nameof(ChampionshipScene));
    }
}
