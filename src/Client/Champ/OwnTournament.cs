namespace Vexillora.Client.Champ;

/// <summary>The tournament that the player has joined: its badge floats over most screens, until he leaves.</summary>
[Lasting]
public sealed class OwnTournament : Component
{
    static readonly string[] scenesWithoutBadge = ["RewardSceneV2", Main.MatchScene, "ChampionshipScene", "HomeScene", "WaitingScene"];

    /// <summary>He has left, and the server hasn't confirmed it: news that were under way belong to the past.</summary>
    [Belongs(Of.Login)] public static bool isLeaving;

    public static void Leave()
    {
        (Main.tournamentData, isLeaving) = (JsonValue.Missing, true);
        Main.ChampTimerBadgeShow();
    }

    /// <summary>Whether he has to leave it before he can play anything else. One that is over he leaves by that alone.</summary>
    public static bool Binds()
    {
        if (Main.tournamentData["state"] == "end")
        {
            ConnectionManager.SendTournamentLeave(Main.tournamentData["id"].Int);
            Leave();
        }
        return Main.tournamentData.Exists;
    }

    void ON_SCENE_LOADED(Scene scene)
    {
        if (scene.Name == Main.MatchScene) Main.ChampTimerBadgeHide();
        else Main.ChampTimerBadgeShow();
    }

    internal static void ShowBadge()
    {
        var runs = Main.tournamentData.Exists && Main.tournamentData["state"].Text is not ("" or "end" or "close");
        Main.instance.champTimerBadge.SetActive(runs && !scenesWithoutBadge.Contains(World.Current.ActiveScene.Name));
    }
}

/// <summary>Words that <see cref="Main"/> gets from here.</summary>
public static class TournamentWords
{
    extension(Main)
    {
        public static void ChampTimerBadgeShow() => OwnTournament.ShowBadge();
        public static void ChampTimerBadgeHide() => Main.instance.champTimerBadge.SetActive(false);
    }
}
