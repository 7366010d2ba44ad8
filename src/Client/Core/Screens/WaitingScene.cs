namespace Vexillora.Client.Core;

/// <summary>Tells what the client is doing while it starts, connects and logs in.</summary>
public sealed class WaitingScene : Component
{
    public Text infoPanelField = null!;

    /// <summary>Stands there instead of the client's state when it isn't empty.</summary>
    public string infoPanelText = "";

    Element infoPanel = null!;
    Icon Hourglass = null!;

    protected override void Created() =>
        World.Tweens.Number(Hourglass, 0, 180, .7, t => Hourglass.Turn = t).With(Ease.InOutCubic).After(1).Loop();

    protected override void Frame()
    {
        infoPanelField.Value = infoPanelText != "" ? infoPanelText : Main.clientStateText;
        infoPanel.SetActive(infoPanelField.Value != "");
    }
}
