namespace Vexillora.Client.Adviser;

/// <summary>A message box in which the advisor speaks: OK does what its callback id says.</summary>
[FromPanel]
[AdviserPage("alert_dialog")]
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
