using SkiaSharp;

namespace Vexillora.Client.Home;

/// <summary>Loads the images of announcements, each only once while the home screen exists.</summary>
public sealed class CampaignImages : Component
{
    const int maxRetryCnt = 3, LargestSide = 4096;
    const double RetrySeconds = 3;

    /// <summary>Maximum number of images, so that a server error can't fill the memory.</summary>
    public const int MaxImages = 12;

    sealed class CachedImage
    {
        public SKImage? Picture;
        public int Failures;

        /// <summary>Callbacks that receive the image when it has loaded.</summary>
        public Action<SKImage>? Loaded;
    }

    readonly Dictionary<string, CachedImage> all = [];

    /// <summary>Passes the image from an address to the callback, as soon as it has loaded. "what" ("icon" or "image") is only used in the log.</summary>
    public void Get(string address, string what, Action<SKImage> show)
    {
        if (!all.TryGetValue(address, out var poster))
        {
            if (all.Count == MaxImages) return;
            poster = new CachedImage();
            all[address] = poster;
            StartLoading(address, what, poster);
        }
        if (poster.Picture is { } picture) show(picture);
        else poster.Loaded += show;
    }

    void StartLoading(string address, string what, CachedImage poster)
    {
        if (IsDestroyed) return;
        if (poster.Failures > maxRetryCnt) Main.TraceLog($"Campaign max {what} downloading count reached");
        else _ = Load(World, address, what, poster);
    }

    async Task Load(World world, string address, string what, CachedImage poster)
    {
        try
        {
            var picture = await WebPictures.Load(address, LargestSide).ConfigureAwait(false);
            world.RunOnMainThread(() => SetImage(poster, picture));
        }
        catch (Exception e) when (WebPictures.IsFailure(e))
        {
            world.RunOnMainThread(() => Fail(address, what, poster, e));
        }
    }

    void SetImage(CachedImage poster, SKBitmap picture)
    {
        using (picture)
        {
            if (IsDestroyed) return;
            poster.Picture = SKImage.FromBitmap(picture);
        }
        poster.Loaded?.Invoke(poster.Picture);
        poster.Loaded = null;
    }

    void Fail(string address, string what, CachedImage poster, Exception reason)
    {
        if (IsDestroyed) return;
        Main.TraceLog($"Campaign {what} {address}: {reason.Message}");
        poster.Failures++;
        World.Tweens.Start(Node, new Sequence().Wait(RetrySeconds).Call(() => StartLoading(address, what, poster)));
    }

    protected override void Destroyed()
    {
        foreach (var poster in all.Values) poster.Picture?.Dispose();
    }
}
