namespace Vexillora.Client.Economy;

/// <summary>
/// Loads and shows advertisements, and reports each step to the server. "Interstitials" appear after matches; "rewarded videos" are started by
/// the player.
/// </summary>
[PersistentComponent]
public sealed class VexilloraAdManagerAdmob : Component, IFillsScreen
{
    /// <summary>
    /// Seconds for which a closed advertisement still counts as visible. While one is visible, minimising the window doesn't disconnect the player.
    /// </summary>
    const double VisibleAfterClose = 1;

    /// <summary>Names of the two kinds of advertisement in reports to the server.</summary>
    const string Interstitial = "Interstitial", RewardedVideo = "RewardedVideo";

    public static VexilloraAdManagerAdmob instance = null!;

    /// <summary>Source of the advertisements. By default, they are built in and need no advertising network.</summary>
    public IAdService Service { get; set; } = new PuppetAds();

    IAd? interstitial, rewardedAd;

    /// <summary>
    /// The server's count of today's rewarded videos when the player finished the latest one. If the server still sends the same count, it hasn't
    /// rewarded him.
    /// </summary>
    static int watchedBeforeLatest;

    static JsonValue Config => ConnectionManager.connectionConfigJson;

    /// <summary>Whether the server allows advertisements for the store from which the game was installed.</summary>
    static bool IsAllowed => Main.store switch
    {
        "GOOGLE" => Config["advert_google"].Bool,
        "APPLE" => Config["advert_apple"].Bool,
        _ => true,
    };

    bool IFillsScreen.IsCoveringScreen => VexilloraAdManager.appearInterstitial || VexilloraAdManager.appearRewardedAd;

    protected override void Created() => instance = this;

    /// <summary>Initialises the advertisements after a login, if the player has switched them on.</summary>
    void OnPlayerReady()
    {
        if (Main.myData["market"]["adsystem_enabled"].Bool) VexilloraAdManager.AdInit();
    }

    static int WatchedToday => Main.myData["market"]["rewarded_used"].Int;

    /// <summary>
    /// Shows an alert if the reward for the latest video is lost, because the connection broke before the server could count the video.
    /// </summary>
    public static void AlertIfRewardLost()
    {
        if (WatchedToday == watchedBeforeLatest) Main.AlertDraw("", Lang.Get("videoad_lost"), true, false, "");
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
            Log.Warn("Couldn't ask whether advertisements may be personalised: " + error);
            return;
        }
        if (VexilloraAdManager.inited || !IsAllowed) return;
        Track("AdInitStart");
        Service.Start(adapters =>
        {
            foreach (var (_, error) in adapters)
            {
                Track(error == "" ? "AdInitStatus: is initialized" : "AdInitStatus: not ready: ", error);
                VexilloraAdManager.inited |= error == "";
            }
        });
    });

    public void ShowPrivacyOptionsForm() => Service.ShowPrivacyOptions(error =>
    {
        if (error != "") Log.Warn("Couldn't show the settings for personalised advertisements: " + error);
    });

    /// <summary>Reports a step of an advertisement, such as its opening, to the server. "info" is an error text.</summary>
    static void Track(string step, string info = "") => ConnectionManager.SendAdTrack(step, info);

    /// <summary>
    /// Loads a rewarded video, or an advertisement for the end of a match if "isRewarded" is false. Does nothing if one is already loaded.
    /// </summary>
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

    /// <summary>Tells all screens that no rewarded video could be loaded.</summary>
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
            watchedBeforeLatest = WatchedToday;
            ConnectionManager.SendRewardedVideo();
            Track("RewardedVideoOnUserEarnedReward");
        });

    void EndFullScreenLater() => CallLater(nameof(DelayedPlayingSetter), VisibleAfterClose);

    /// <summary>Marks the closed advertisement as no longer visible.</summary>
    void DelayedPlayingSetter() => VexilloraAdManager.appearInterstitial = VexilloraAdManager.appearRewardedAd = false;
}
