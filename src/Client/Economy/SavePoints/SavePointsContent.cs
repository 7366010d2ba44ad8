namespace Vexillora.Client.Economy;

/// <summary>Page of the advisor pop-up that confirms that the player has improved today's score. It shows the score before and after this.</summary>
[AdvisorPage("savepoints_success")]
public sealed class SavePointsContent : Component, ContentExtraDataBase
{
    /// <summary>Data that the page shows: today's score before and after the player has improved it, and the card or gold that he has paid.</summary>
    JsonValue extraData = JsonValue.Missing;
    Element Points = null!;
    Card Card = null!;

    public void InitFromJson(JsonValue json) => extraData = json;

    protected override void FirstFrame() => Draw();

    public void Draw()
    {
        Points.SetText("OldPoints/Label", extraData["oldPoints"].Text);
        Points.SetText("NewPoints/Label", extraData["newPoints"].Text);
        Card.SetType(extraData["resultCardType"].Text).SetValue(extraData["resultCardValue"].Text);
        UIVFXDissolve.DissolveOut((Element)Card.Node, 2, 1, () =>
        {
            Card.Node.SetActive(false);
            Points.ScaleTo(1.3f, .5).With(Ease.OutBack);
        });
    }

    /// <summary>Opens the player's room (where friends meet for a match) if he is in one, otherwise the home screen.</summary>
    void OnCloseClick()
    {
        TutorialV2.Hide(false);
        Main.ChangeScene(Main.SceneAfterMatch);
    }
}
