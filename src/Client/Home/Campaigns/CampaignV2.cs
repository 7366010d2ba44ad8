using System.Globalization;
using SkiaSharp;

namespace Vexillora.Client.Home;

/// <summary>
/// Panel with an announcement from the server. A tile on the home screen opens it; some also open automatically, at most once every three hours.
/// </summary>
public sealed class CampaignV2 : CampaignPanel
{
    /// <summary>Name of the setting that stores when an announcement last opened automatically.</summary>
    const string LastSeen = "last_seen_campaign_popup";

    /// <summary>Seconds between two announcements that open automatically.</summary>
    const long Pause = 3 * 60 * 60;

    public string iconUrl = "", imageUrl = "", linkUrl = "";

    /// <summary>Whether the announcement can open automatically.</summary>
    public bool popup;

    protected override string IconUrl => iconUrl;
    protected override string ImageUrl => imageUrl;
    protected override string LinkUrl => linkUrl;

    /// <summary>
    /// Creates a panel for each announcement and removes the old panels. An open panel is kept if its announcement is still in the list.
    /// </summary>
    public static CampaignV2[] UpdatePanels(Node home, JsonValue[] campaigns)
    {
        var old = home.Children.Select(child => child.Get<CampaignV2>()).OfType<CampaignV2>().ToList();
        CampaignV2[] panels = [.. campaigns.Select(campaign =>
        {
            var open = old.Find(window => window.IsOpen && window.imageUrl == campaign["image"].Text && window.linkUrl == campaign["link"].Text);
            if (open is not null) old.Remove(open);
            var window = open ?? home.Add(GameClient.Layouts.Make(nameof(CampaignV2))).Get<CampaignV2>()!;
            window.iconUrl = campaign["icon"].Text;
            window.imageUrl = campaign["image"].Text;
            window.linkUrl = campaign["link"].Text;
            window.popup = campaign["popup"].Bool;
            return window;
        })];
        foreach (var window in old) window.Node.Destroy();
        return panels;
    }

    public void Draw() => DownloadIcon(Node.Parent!.GetOrAdd<CampaignImages>());

    protected override void ShowImage(SKImage picture)
    {
        base.ShowImage(picture);
        OpenAutomatically();
    }

    /// <summary>
    /// Opens the announcement if the server asks for it, its image has loaded, nothing else is open and no reward is waiting. At most one announcement
    /// opens automatically every three hours.
    /// </summary>
    public void OpenAutomatically()
    {
        if (!popup || imageGo.Image is null || Main.rewardData.Exists) return;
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
