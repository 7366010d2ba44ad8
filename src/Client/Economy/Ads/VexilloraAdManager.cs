namespace Vexillora.Client.Economy;

/// <summary>The advertisements that pay for gifts.</summary>
public sealed class VexilloraAdManager
{
    public static readonly VexilloraAdManager instance = new();

    /// <summary>One fills the screen right now.</summary>
    public static bool appearInterstitial, appearRewardedAd;

    /// <summary>Has one ready for the end of a match.</summary>
    public static void RequestInterstitial() => Main.TraceLog("Vexillora.VexilloraAdManager.RequestInterstitial");

    public void AdInit() => Main.TraceLog("Vexillora.VexilloraAdManager.AdInit");
}
