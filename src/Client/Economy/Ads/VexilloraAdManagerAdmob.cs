namespace Vexillora.Client.Economy;

/// <summary>
/// Loads and shows advertisements, and reports each step to the server. Interstitials are shown after matches; rewarded videos are started by
/// the player.
/// </summary>
[PersistentComponent]
public sealed class VexilloraAdManagerAdmob : Component, IFillsScreen
{
    /// <summary>
    /// Seconds for which an advertisement still counts as visible after it has closed. While one is visible, minimising the window doesn't
    /// disconnect the player.
    /// </summary>
    const double Settling = 1;

    /// <summary>Names of the two kinds of advertisement in reports to the server.</summary>
    const string Interstitial = "Interstitial", RewardedVideo = "RewardedVideo";

    public static VexilloraAdManagerAdmob instance = null!;

    public IAdService Service { get; set; } = new PuppetAds();

    IAd? interstitial, rewardedAd;

    /// <summary>Number of rewarded videos that the server had counted today when the latest one was watched to its end.</summary>
    static int watchedBefore;

    static JsonValue Config => ConnectionManager.connectionConfigJson;

    static bool IsAllowed => Main.store switch
    {
        "GOOGLE" => Config["advert_google"].Bool,
        "APPLE" => Config["advert_apple"].Bool,
        _ => true,
    };

    bool IFillsScreen.IsOn => VexilloraAdManager.appearInterstitial || VexilloraAdManager.appearRewardedAd;

    protected override void Created() => instance = this;

    void OnPlayerReady()
    {
        if (Main.myData["market"]["adsystem_enabled"].Bool) VexilloraAdManager.AdInit();
    }

    static int Watched => Main.myData["market"]["rewarded_used"].Int;

    /// <summary>Tells the player that the reward for his video is lost, if the connection broke before the server could count the video.</summary>
    public static void AlertIfRewardLost()
    {
        if (Watched == watchedBefore) Main.AlertDraw("", Lang.Get("videoad_lost"), true, false, "");
    }

    protected override void Destroyed()
    {
        interstitial?.Destroy();
        rewardedAd?.Destroy();
    }

    protected override void Frame()
    {
        if (!VexilloraAdManager.inited) return;
        if (interstitial is not null) VexilloraAdManager.interstitialIsLoaded = interstitial.CanShow;
        if (rewardedAd is not null) VexilloraAdManager.rewardedVideoIsLoaded = rewardedAd.CanShow;
    }

    public void AdInit() => Service.AskConsent(error =>
    {
        if (error != "")
        {
            Log.Warn("The question about advertisements came to nothing: " + error);
            return;
        }
        if (VexilloraAdManager.inited || !IsAllowed) return;
        Track("AdInitStart");
        Service.Start(adapters =>
        {
            foreach (var (_, trouble) in adapters)
            {
                Track(trouble == "" ? "AdInitStatus: is initialized" : "AdInitStatus: not ready: ", trouble);
                VexilloraAdManager.inited |= trouble == "";
            }
        });
    });

    public void ShowPrivacyOptionsForm() => Service.ShowPrivacyOptions(error =>
    {
        if (error != "") Log.Warn("The choice about advertisements can't be shown: " + error);
    });

    static void Track(string word, string info = "") => ConnectionManager.SendAdTrack(word, info);

    /// <summary>Loads an advertisement, unless one is already loaded.</summary>
    public void Request(bool isRewarded)
    {
        var waiting = isRewarded ? rewardedAd : interstitial;
        var kind = isRewarded ? RewardedVideo : Interstitial;
        if (!VexilloraAdManager.inited || !IsAllowed)
        {
            if (isRewarded) BroadcastLoadFailure();
            return;
        }
        if (waiting is { CanShow: true }) return;
        waiting?.Destroy();
        SetAd(isRewarded, null);
        Track("Request" + kind);
        Service.Load(isRewarded, (ad, error) =>
        {
            if (IsDestroyed) return;
            if (ad is not null) SetAd(isRewarded, ad); // a failure must not discard what an earlier request has loaded
            if (ad is null && !isRewarded) ConnectionManager.SendAdLog("Google-failed");
            Track(kind + (ad is null ? "FailedToLoad" : "OnLoaded"), error);
            if (ad is null && isRewarded) BroadcastLoadFailure();
        });
    }

    /// <summary>Tells all screens that no rewarded video could be loaded, so that they stop waiting for it.</summary>
    static void BroadcastLoadFailure()
    {
        VideoAd.requested = false;
        Main.BroadcastToAll("RewardedVideoFailedToLoad");
    }

    void SetAd(bool isRewarded, IAd? ad)
    {
        if (isRewarded) rewardedAd = ad;
        else interstitial = ad;
    }

    public void Show(bool isRewarded)
    {
        var ad = isRewarded ? rewardedAd : interstitial;
        var kind = isRewarded ? RewardedVideo : Interstitial;
        if (ad is not { CanShow: true })
        {
            Track($"Show{kind}: NOT LOADED");
            return;
        }
        Track("Show" + kind);
        CancelCall(nameof(DelayedPlayingSetter));
        if (isRewarded) VexilloraAdManager.appearRewardedAd = true;
        else VexilloraAdManager.appearInterstitial = true;
        ad.Show(isRewarded ? RewardedEvents() : InterstitialEvents());
    }

    AdEvents InterstitialEvents() => new(
        Opened: () => Track("InterstitialOnAdOpened"),
        Closed: () =>
        {
            Track("InterstitialOnAdClosed");
            ConnectionManager.SendAdLog("Google");
            Main.CheckAndJumpDailySeasonOffer();
            EndFullScreenLater();
        },
        FailedToOpen: error =>
        {
            Track("OnAdFullScreenContentFailed: " + error);
            EndFullScreenLater();
        },
        Earned: () => { });

    AdEvents RewardedEvents() => new(
        Opened: () => Track("RewardedVideoOnAdOpening"),
        Closed: () =>
        {
            EndFullScreenLater();
            Track("RewardedVideoOnAdClosed");
        },
        FailedToOpen: _ =>
        {
            Track("RewardedVideoFailedToShow");
            EndFullScreenLater();
        },
        Earned: () =>
        {
            Main.CheckAndJumpDailySeasonOffer();
            watchedBefore = Watched;
            ConnectionManager.SendRewardedVideo();
            Track("RewardedVideoOnUserEarnedReward");
        });

    void EndFullScreenLater() => CallLater(nameof(DelayedPlayingSetter), Settling);

    void DelayedPlayingSetter() => VexilloraAdManager.appearInterstitial = VexilloraAdManager.appearRewardedAd = false;
}
