namespace Vexillora.Client.Modes;

/// <summary>Button that opens the page for creating a mass duel (two large teams), or tells the player what he needs for that.</summary>
public sealed class MassGameCreateBtn : Component
{
    protected override void Created() => Node.SetText("Text", Lang.Get("massgame_name"));

    public void OnClick()
    {
        // allowed unless the configuration forbids it
        var isForbidden = ConnectionManager.connectionConfigJson["massgame_create"] == false;
        if (!Main.developerMode && isForbidden) Main.AlertDraw("", Lang.Get("unlock_castle_lvl22_temp_alert"), true, false, "");
        else if (Main.streamer) Main.ChangeScene("MassGameCreateScene");
        else ShowRequirements();
    }

    /// <summary>
    /// Opens the window that tells which settings of a mass duel (two large teams) registered players, paying players and streamers can change.
    /// Guests are asked to register instead.
    /// </summary>
    public static void ShowRequirements()
    {
        switch (AccountManagement_helper.GetMyAccountRank())
        {
            case "fox" or "loggedout": Main.DrawWolforderAlertWindow(); break;
            case "lion" or "bear" or "wolf" or "dragon": Main.DrawMassgameCreateAlertWindow(); break;
        }
    }
}
