namespace Vexillora.Client.Home;

/// <summary>Screen with an advertisement by the game's makers. A click on the image opens a web page.</summary>
public sealed class SelfPromoScene : Component
{
    Picture img = null!;

    protected override void FirstFrame()
    {
        if (SelfPromoHelper.sprite is null)
        {
            OnClose();
            return;
        }
        img.Image = SelfPromoHelper.sprite;
        img.Get<ButtonAnimation>()?.Remove();
    }

    void OnClick()
    {
        if (SelfPromoHelper.GetAddress("promo_url_") is { Length: > 0 } address) WebAddress.Open(address);
    }

    void OnClose() => Main.ChangeScene("HomeScene");
}
