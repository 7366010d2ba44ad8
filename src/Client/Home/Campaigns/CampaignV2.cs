using System.Globalization;
using SkiaSharp;

namespace Vexillora.Client.Home;

/// <summary>Announcement from the server, which is opened by a tile on the home screen. Some also open automatically, at most once every three hours.</summary>
public sealed class CampaignV2 : CampaignPanel
{
    const string LastSeen = "last_seen_campaign_popup";
    const long Pause = 3 * 60 * 60;

    public string iconUrl = "", imageUrl = "", linkUrl = "";
    public bool popup;

    protected override string IconUrl => iconUrl;
    protected override string ImageUrl => imageUrl;
    protected override string LinkUrl => linkUrl;

    /// <summary>
    /// Creates a panel for each announcement, and removes the old panels. A panel that the player is looking at is kept if it is still
    /// announced.
    /// </summary>
    public static CampaignV2[] UpdatePanels(Node home, JsonValue[] campaigns)
    {
        var old = home.Children.Select(child => child.Get<CampaignV2>()).OfType<CampaignV2>().ToList();
        CampaignV2[] now = [.. campaigns.Select(campaign =>
        {
            var looked = old.Find(window => window.IsOpen && window.imageUrl == campaign["image"].Text && window.linkUrl == campaign["link"].Text);
            if (looked is not null) old.Remove(looked);
            var window = looked ?? home.Add(GameClient.Layouts.Make(nameof(CampaignV2))).Get<CampaignV2>()!;
            window.iconUrl = campaign["icon"].Text;
            window.imageUrl = campaign["image"].Text;
            window.linkUrl = campaign["link"].Text;
            window.popup = campaign["popup"].Bool;
            return window;
        })];
        foreach (var window in old) window.Node.Destroy();
        return now;
    }

    public void Draw() => DownloadIcon(Node.Parent!.GetOrAdd<CampaignImages>());

    protected override void ShowImage(SKImage picture)
    {
        base.ShowImage(picture);
        if (popup) OpenAutomatically();
    }

    /// <summary>Opens the panel automatically, if nothing else is open and no announcement has done so in the last three hours.</summary>
    void OpenAutomatically()
    {
        var now = CoopUtil.GetEpochTimeNow();
        _ = long.TryParse(Storage.Settings.Text(LastSeen), NumberStyles.None, CultureInfo.InvariantCulture, out var last);
        if (now - last <= Pause || HomeSceneV2.instance is not { CanOpenOffer: true }) return;
        Storage.Settings.Set(LastSeen, now.ToString(CultureInfo.InvariantCulture));
        OnOpen();
    }

    public override void OnOpen()
    {
        if (!IsOpen) base.OnOpen();
    }
}
