namespace Vexillora.Client.Economy;

/// <summary>The advertisements that pay for gifts.</summary>
public sealed class VexilloraAdManager
{
    public static readonly VexilloraAdManager instance = new();

    /// <summary>One fills the screen right now.</summary>
    public static bool appearInterstitial, appearRewardedAd;

    public void AdInit() => Main.TraceLog("Vexillora.VexilloraAdManager.AdInit");
}
