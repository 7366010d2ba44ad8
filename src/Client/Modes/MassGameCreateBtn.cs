namespace Vexillora.Client.Modes;

/// <summary>Opens a mass duel for whoever may, and tells the others what they need.</summary>
public sealed class MassGameCreateBtn : Component
{
    protected override void Created() => Node.Say("Text", Lang.Get("massgame_name"));

    public void OnClick()
    {
        // A configuration that doesn't name it allows it.
        if (!Main.developerMode && ConnectionManager.connectionConfigJson["massgame_create"] == false) Main.AlertDraw("", Lang.Get("unlock_castle_lvl22_temp_alert"), true, false, "");
        else if (Main.streamer) Main.ChangeScene("MassGameCreateScene");
        else AskWhoMay();
    }

    /// <summary>Registered players see what each of them may settle; a guest must register first.</summary>
    public static void AskWhoMay()
    {
        switch (AccountManagement_helper.GetMyAccountRank())
        {
            case "fox" or "loggedout": Main.DrawWolforderAlertWindow(); break;
            case "lion" or "bear" or "wolf" or "dragon": Main.DrawMassgameCreateAlertWindow(); break;
        }
    }
}
