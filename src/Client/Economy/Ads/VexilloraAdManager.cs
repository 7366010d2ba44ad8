namespace Vexillora.Client.Economy;

/// <summary>Loads and shows advertisements. There are none if the server's configuration names no advertising network.</summary>
public static class VexilloraAdManager
{
    const string Admob = "admob";

    [ResetOn(ResetEvent.ClientEnd)] public static bool inited, interstitialIsLoaded, rewardedVideoIsLoaded;

    /// <summary>Whether an advertisement after a match is visible. Stays true for a second after it has closed.</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static bool appearInterstitial;

    /// <summary>Whether a rewarded video is visible. Stays true for a second after it has closed.</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static bool appearRewardedAd;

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

    /// <summary>
    /// Lets the player change his answer to the question whether advertisements may be personalised. Also works without an advertising network.
    /// </summary>
    public static void ShowPrivacyOptionsForm() => VexilloraAdManagerAdmob.instance.ShowPrivacyOptionsForm();
}
