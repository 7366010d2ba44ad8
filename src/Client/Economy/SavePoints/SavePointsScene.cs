namespace Vexillora.Client.Economy;

/// <summary>
/// A match that came too late to count waits for a decision, and until then no other can begin. Nothing can be bought here
/// yet, so the player lets it go.
/// </summary>
public sealed class SavePointsScene : Component
{
    Text words = null!;

    protected override void Created() =>
        words.Value = Lang.Get("savepoints_late").Replace("$num", CoopUtil.FormatNumbers(Main.myData["scores"]["daily_season_offer"].Long));

    void LetGo()
    {
        CoopUtil.DisableButtons();
        ConnectionManager.SendDailySeasonOffer(0);
    }

    /// <summary>The server has settled it, or there was nothing left to settle.</summary>
    void SetSavePointsDatas_updated()
    {
        CoopUtil.ReEnableButtons();
        Main.ChangeScene("HomeScene");
    }
}
