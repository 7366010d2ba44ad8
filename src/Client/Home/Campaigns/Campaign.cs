using SkiaSharp;

namespace Vexillora.Client.Home;

/// <summary>Icon that opens an announcement from the server; any screen can include it. It is hidden during a sale.</summary>
[DeveloperScreen(IsWindow = true)]
public sealed class Campaign : CampaignPanel
{
    static JsonValue Data => Main.myData["campaign"] is { Kind: JsonKind.Array } campaigns ? campaigns[0] : Main.myData["campaign"];

    protected override string IconUrl => Data["icon"].Text;
    protected override string ImageUrl => Data["image"].Text;
    protected override string LinkUrl => Data["link"].Text;

    Element iconBtn = null!;

    protected override void FirstFrame() => OnMyDataChanged();

    void OnMyDataChanged()
    {
        iconBtn.SetActive(false);
        if (IsOpen) OnClose();
        if (Main.myData["market"]["salesoffer"]["name"].Text != "") return;
        if (Data.Exists) DownloadIcon(Node.GetOrAdd<CampaignImages>());
        else Main.TraceLog("Campaign: no campaign!");
    }

    /// <summary>Shows the icon, and shakes it a little to draw attention.</summary>
    protected override void ShowIcon(SKImage picture)
    {
        base.ShowIcon(picture);
        iconBtn.SetActive(true);
        World.Tweens.Start(iconBtn, new Tween(2, () => t => iconBtn.Scale = 1 + .1f * (1 - t) * MathF.Sin(t * MathF.Tau * 10))).With(Ease.Linear).After(2);
    }
}
