namespace Vexillora.Client.Champ;

/// <summary>Joins a tournament with a code that the player has typed on another screen. Opens the tournament screen when the server has accepted the player.</summary>
[PersistentComponent]
public sealed class TournamentCode : Component
{
    [ResetOn(ResetEvent.Login)] static string typedCode = "";

    public static void Join(string code)
    {
        typedCode = code.Trim();
        ConnectionManager.SendTournamentJoinCode(code);
    }

    void OnTournamentData(JsonValue tournament)
    {
        if (typedCode == "" || !tournament["code"].Text.Equals(typedCode, StringComparison.OrdinalIgnoreCase)) return;
        typedCode = "";
        if (World.ActiveScene.Name != nameof(ChampionshipScene)) Main.ChangeScene(nameof(ChampionshipScene));
    }
}
