using SkiaSharp;

namespace Vexillora.Client.Home;

/// <summary>Downloads an advertisement by the game's makers in the background when the game starts. <see cref="SelfPromoScene"/> shows it.</summary>
[PersistentComponent]
public sealed class SelfPromoHelper : Component
{
    /// <summary>Largest width and height of the advertisement's image, in pixels.</summary>
    const int MaxSide = 4096;

    /// <summary>Image of the advertisement that <see cref="SelfPromoScene"/> shows; null until it has loaded.</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static SKImage? sprite;

    /// <summary>Returns a web address from the server's configuration for the player's language. "key" is its name without the language id.</summary>
    internal static string GetAddress(string key) => ConnectionManager.connectionConfigJson[key + Lang.langId].Text;

    void OnConfigurationTaken() => StartLoading();

    public void StartLoading()
    {
        if (GetAddress("promo_img_") is { Length: > 0 } address) _ = Load(World, address);
    }

    static async Task Load(World world, string address)
    {
        try
        {
            using var picture = await WebPictures.Load(address, MaxSide).ConfigureAwait(false);
            var image = SKImage.FromBitmap(picture);
            world.RunOnMainThread(() => sprite = image);
        }
        catch (Exception e) when (WebPictures.IsFailure(e))
        {
            Log.Warn("SelfPromoHelper.Error");
            Log.Warn(e.Message);
        }
    }
}
