namespace Vexillora.Client.Economy;

/// <summary>
/// Screen that appears after a match and announces an advertisement. The advertisement starts after at least 5 seconds, and the player can leave the
/// screen after 8.
/// </summary>
public sealed class GameEndPromoScene : Component
{
    /// <summary>Seconds from the opening of this screen until the advertisement can start.</summary>
    const double AdDelay = 5;

    /// <summary>Seconds from the opening of this screen until the player can continue without an advertisement.</summary>
    const double SkipDelay = 8;

    /// <summary>"wait" during the first seconds, "go" while the advertisement can start, and "ready" once it has started.</summary>
    public string state = "wait";

    Text textMain1 = null!, textMain2 = null!, textLoader1 = null!, textLoader2 = null!, textFooter = null!;
    Bar loaderBar = null!;
    Button closeButton = null!;

    protected override void FirstFrame()
    {
        closeButton.Enabled = false;
        textMain1.SetKey("game_end_dragon_promo_box_1");
        textMain2.SetKey("game_end_dragon_promo_box_2");
        textFooter.SetKey("game_end_dragon_promo_footer");
        textLoader1.SetKey("game_end_dragon_promo_header");
        textLoader2.SetKey("game_end_dragon_promo_noad");
        loaderBar.Value = 0;
        loaderBar.FillTo(1, (float)SkipDelay).With(Ease.Linear);
        CallLater(nameof(WaitEnd), AdDelay);
        CallLater(nameof(BtnEnable), SkipDelay);
        Draw();
    }

    protected override void Frame() => Draw();

    /// <summary>Allows the advertisement to start.</summary>
    void WaitEnd() => state = "go";

    void BtnEnable() => closeButton.Enabled = true;

    void Draw()
    {
        if (state == "ready") return;
        var isAdReady = state == "go" && VexilloraAdManager.interstitialIsLoaded;
        textLoader1.SetActive(state == "wait");
        textLoader2.SetActive(state == "go" && !isAdReady);
        if (!isAdReady) return;
        state = "ready";
        StartInterstitial();
    }

    static void StartInterstitial()
    {
        SoundManager.instance.musicSource.Volume = 0;
        VexilloraAdManager.ShowInterstitial();
    }

    void OnClose() => Main.CheckAndJumpDailySeasonOffer();
}
