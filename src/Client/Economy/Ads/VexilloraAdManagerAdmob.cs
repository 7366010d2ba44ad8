namespace Vexillora.Client.Economy;

/// <summary>
/// Loads and shows advertisements and tells the server each step of their lives. There are two kinds: the break after a match, and
/// the video that earns a gift.
/// </summary>
[Lasting]
public sealed class VexilloraAdManagerAdmob : Component, IFillsScreen
{
    /// <summary>After the end of an advertisement the game takes no notice yet of being sent to the background.</summary>
    const double Settling = 1;

    /// <summary>The words of the two kinds that differ more than in their names.</summary>
    const string Interstitial = "Interstitial", RewardedVideo = "RewardedVideo";

    public static VexilloraAdManagerAdmob instance = null!;

    /// <summary>Who brings them.</summary>
    public IAdService Service { get; set; } = new PuppetAds();

    IAd? interstitial, rewardedAd;

    /// <summary>So many videos had brought their gifts before the last one was seen.</summary>
    static int before;

    static JsonValue Config => ConnectionManager.connectionConfigJson;

    static bool IsAllowed => Main.store switch { "GOOGLE" => Config["advert_google"].Bool, "APPLE" => Config["advert_apple"].Bool, _ => true };

    bool IFillsScreen.IsOn => VexilloraAdManager.appearInterstitial || VexilloraAdManager.appearRewardedAd;

    protected override void Created() => instance = this;

    void OnPlayerReady()
    {
        if (Main.myData["market"]["adsystem_enabled"].Bool) VexilloraAdManager.AdInit();
    }

    static int Watched => Main.myData["market"]["rewarded_used"].Int;

    /// <summary>The line broke before the server's answer; the count tells whether it has heard of the video.</summary>
    public static void TellLostGift()
    {
        if (Watched == before) Main.AlertDraw("", Lang.Get("videoad_lost"), true, false, "");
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

    /// <summary>Loads one, unless one is waiting to be shown. What was shown or is still on its way gives way to it.</summary>
    public void Request(bool isRewarded)
    {
        var (waiting, kind) = (isRewarded ? rewardedAd : interstitial, isRewarded ? RewardedVideo : Interstitial);
        if (!VexilloraAdManager.inited || !IsAllowed)
        {
            if (isRewarded) TellFailure();
            return;
        }
        if (waiting is { CanShow: true }) return;
        waiting?.Destroy();
        Keep(isRewarded, null);
        Track("Request" + kind);
        Service.Load(isRewarded, (ad, error) =>
        {
            if (Gone) return;
            if (ad is not null) Keep(isRewarded, ad); // an earlier load may have brought one already
            if (ad is null && !isRewarded) ConnectionManager.SendAdLog("Google-failed");
            Track(kind + (ad is null ? "FailedToLoad" : "OnLoaded"), error);
            if (ad is null && isRewarded) TellFailure();
        });
    }

    /// <summary>Nobody waits for a video any more, on whichever screen he is by now.</summary>
    static void TellFailure()
    {
        VideoAd.requested = false;
        Main.BroadcastToAll("RewardedVideoFailedToLoad");
    }

    void Keep(bool isRewarded, IAd? ad)
    {
        if (isRewarded) rewardedAd = ad;
        else interstitial = ad;
    }

    public void Show(bool isRewarded)
    {
        var (ad, kind) = (isRewarded ? rewardedAd : interstitial, isRewarded ? RewardedVideo : Interstitial);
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
            Settle();
        },
        FailedToOpen: error =>
        {
            Track("OnAdFullScreenContentFailed: " + error);
            Settle();
        },
        Earned: () => { });

    AdEvents RewardedEvents() => new(
        Opened: () => Track("RewardedVideoOnAdOpening"),
        Closed: () =>
        {
            Settle();
            Track("RewardedVideoOnAdClosed");
        },
        FailedToOpen: _ =>
        {
            Track("RewardedVideoFailedToShow");
            Settle();
        },
        Earned: () =>
        {
            Main.CheckAndJumpDailySeasonOffer();
            before = Watched;
            ConnectionManager.SendRewardedVideo();
            Track("RewardedVideoOnUserEarnedReward");
        });

    void Settle() => CallLater(nameof(DelayedPlayingSetter), Settling);

    void DelayedPlayingSetter() => VexilloraAdManager.appearInterstitial = VexilloraAdManager.appearRewardedAd = false;
}
