namespace Vexillora.Client.Economy;

/// <summary>Gives all screens access to the advertisements. There are none unless the server's configuration names a provider.</summary>
public static class VexilloraAdManager
{
    const string Admob = "admob";

    [ResetOn(ResetEvent.ClientEnd)] public static bool inited, interstitialIsLoaded, rewardedVideoIsLoaded;

    /// <summary>Whether a break after a match (interstitial) or a rewarded video fills the screen, or did so until a second ago.</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static bool appearInterstitial, appearRewardedAd;

    static VexilloraAdManagerAdmob? Provider => ConnectionManager.connectionConfigJson["ad_provider"] == Admob ? VexilloraAdManagerAdmob.instance : null;

    public static void AdInit()
    {
        Main.TraceLog("Vexillora.VexilloraAdManager.AdInit: " + ConnectionManager.connectionConfigJson["ad_provider"].Text);
        Provider?.AdInit();
    }

    public static void RequestInterstitial() => Provider?.Request(isRewarded: false);
    public static void ShowInterstitial() => Provider?.Show(isRewarded: false);
    public static void RequestRewardedVideo() => Provider?.Request(isRewarded: true);
    public static void ShowRewardedVideo() => Provider?.Show(isRewarded: true);

    /// <summary>Lets the player change his answer about personalised advertisements, even if no provider is configured.</summary>
    public static void ShowPrivacyOptionsForm() => VexilloraAdManagerAdmob.instance.ShowPrivacyOptionsForm();
}
