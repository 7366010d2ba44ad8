namespace Vexillora.Client.Adviser;

/// <summary>
/// Page of the advisor pop-up that works like a message box. OK runs the action that is registered for the page's callback id, see
/// <see cref="AlertActions"/>.
/// </summary>
[DeveloperScreen]
[AdvisorPage("alert_dialog")]
public sealed class AlertDialogContent : Component, ContentExtraDataBase
{
    JsonValue extraData = JsonValue.Missing;
    Button OkButton = null!;

    public void InitFromJson(JsonValue json) => extraData = json;

    protected override void FirstFrame() => Draw();

    public void Draw() => OkButton.Node.SetActive(extraData["ok"].Bool);

    void OnOkClick()
    {
        Main.AlertOnOk(extraData["callbackId"].Text);
        TutorialV2.Hide(true);
    }
}
