namespace Vexillora.Client.Champ;

/// <summary>Whoever types a tournament's code on another screen is led to it once the server has let him in.</summary>
[Lasting]
public sealed class TournamentCode : Component
{
    [Belongs(Of.Login)] static string typed = "";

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
