namespace Vexillora.Client.Social;

/// <summary>Panel for reporting another player's bad behaviour.</summary>
public sealed class ReportPanel : Component
{
    public Text titleText = null!, userNameText = null!;

    /// <summary>Check boxes for the reasons of the report: offensive name, offensive messages, cheating, and something else.</summary>
    public Toggle toggle1 = null!, toggle2 = null!, toggle3 = null!, toggle4 = null!;

    public TextField commentsInputField = null!;

    protected override void Shown() => Draw();

    public void Draw()
    {
        titleText.Value = Lang.Get("profile_report_title");
        userNameText.Value = ProfileV2_external.externalPlayerData["profiles"][0]["name"].Text;
        Toggle[] reasons = [toggle1, toggle2, toggle3, toggle4];
        foreach (var (k, toggle) in reasons.Index()) toggle.Node.SetText("Text", Lang.Get($"profile_report_reason_{k + 1}"));
    }

    public void OnOkButton() => ProfileV2_external.instance?.OnReportPanelOk(toggle1.IsOn, toggle2.IsOn, toggle3.IsOn, toggle4.IsOn, commentsInputField.Value);

    void OnCloseButton() => ProfileV2_external.instance?.OnReportPanelClose();
}
