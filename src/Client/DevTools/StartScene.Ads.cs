namespace Vexillora.Client.DevTools;

/// <summary>Part of the developer panel: buttons that load and play video ads.</summary>
public sealed partial class StartScene
{
    Element interstitialBTN = null!, rewardedBTN = null!;

    protected override void Frame()
    {
        interstitialBTN.Get<Button>()!.Enabled = VexilloraAdManager.interstitialIsLoaded;
        rewardedBTN.Get<Button>()!.Enabled = VexilloraAdManager.rewardedVideoIsLoaded;
    }

    partial void OnAdClick(string id)
    {
        switch (id)
        {
            case "reqinterstitial": VexilloraAdManager.RequestInterstitial(); break;
            case "reqrewarded": VexilloraAdManager.RequestRewardedVideo(); break;
            case "interstitial" when VexilloraAdManager.interstitialIsLoaded: Play(VexilloraAdManager.ShowInterstitial); break;
            case "rewarded" when VexilloraAdManager.rewardedVideoIsLoaded: Play(VexilloraAdManager.ShowRewardedVideo); break;
        }
    }

    /// <summary>Shows a video ad with "showAd", and mutes the game's music.</summary>
    static void Play(Action showAd)
    {
        showAd();
        SoundManager.instance.musicSource.Volume = 0;
    }
}
