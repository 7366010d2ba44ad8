namespace Vexillora.Client.Economy;

/// <summary>Points were saved: the card that paid for it burns away, and the new number grows.</summary>
[AdviserPage("savepoints_success")]
public sealed class SavePointsContent : Component, ContentExtraDataBase
{
    JsonValue extraData = JsonValue.Missing;
    Element Points = null!;
    Card Card = null!;

    public void InitFromJson(JsonValue json) => extraData = json;

    protected override void FirstFrame() => Draw();

    public void Draw()
    {
        Points.Say("OldPoints/Label", extraData["oldPoints"].Text);
        Points.Say("NewPoints/Label", extraData["newPoints"].Text);
        Card.SetType(extraData["resultCardType"].Text).SetValue(extraData["resultCardValue"].Text);
        UIVFXDissolve.DissolveOut((Element)Card.Node, 2, 1, () =>
        {
            Card.Node.SetActive(false);
            Points.ScaleTo(1.3f, .5).With(Ease.OutBack);
        });
    }

    /// <summary>A reward that came meanwhile is handed over at home.</summary>
    void OnCloseClick()
    {
        TutorialV2.Hide(false);
        Main.ChangeScene(Main.LandingScene);
    }
}
