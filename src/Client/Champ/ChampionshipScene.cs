namespace Vexillora.Client.Champ;

/// <summary>Which page of the tournaments is open.</summary>
public static class ChampionshipScene
{
    /// <summary>The page on which one's own tournament is made comes first, once.</summary>
    public static bool jumpToCreateTournament;
}
