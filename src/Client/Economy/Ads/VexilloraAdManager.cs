namespace Vexillora.Client.Economy;

/// <summary>The advertisements that pay for gifts, for the screens. The configuration says who brings them; without a word there are none.</summary>
public static class VexilloraAdManager
{
    const string Admob = "admob";

    [Belongs(Of.Run)] public static bool inited, interstitialIsLoaded, rewardedVideoIsLoaded;

    /// <summary>One fills the screen right now, or did a moment ago.</summary>
    [Belongs(Of.Run)] public static bool appearInterstitial, appearRewardedAd;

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

    /// <summary>Works whoever brings the videos, and without any.</summary>
    public static void ShowPrivacyOptionsForm() => VexilloraAdManagerAdmob.instance.ShowPrivacyOptionsForm();
}
