using SkiaSharp;

namespace Vexillora.Client.Home;

/// <summary>Loads the images of announcements from their web addresses, each only once while the home screen exists.</summary>
public sealed class CampaignImages : Component
{
    /// <summary>How often loading an image is repeated after a failure.</summary>
    const int maxRetryCnt = 3;

    /// <summary>Largest width and height of an image, in pixels.</summary>
    const int MaxSide = 4096;

    /// <summary>Seconds to wait before loading an image is repeated.</summary>
    const double RetrySeconds = 3;

    /// <summary>Maximum number of images to load, so that an endless list from the server can't fill the memory.</summary>
    public const int MaxImages = 12;

    sealed class CachedImage
    {
        public SKImage? Picture;
        public int Failures;

        /// <summary>Callbacks that receive the image when it has loaded.</summary>
        public Action<SKImage>? Loaded;
    }

    readonly Dictionary<string, CachedImage> all = [];

    /// <summary>Loads the image at a web address and passes it to the callback. "kind" ("icon" or "image") is only used in the log.</summary>
    public void Get(string address, string kind, Action<SKImage> show)
    {
        if (!all.TryGetValue(address, out var cached))
        {
            if (all.Count == MaxImages) return;
            cached = new CachedImage();
            all[address] = cached;
            StartLoading(address, kind, cached);
        }
        if (cached.Picture is { } picture) show(picture);
        else cached.Loaded += show;
    }

    void StartLoading(string address, string kind, CachedImage cached)
    {
        if (IsDestroyed) return;
        if (cached.Failures > maxRetryCnt) Main.TraceLog($"Campaign max {kind} downloading count reached");
        else _ = Load(World, address, kind, cached);
    }

    async Task Load(World world, string address, string kind, CachedImage cached)
    {
        try
        {
            var picture = await WebPictures.Load(address, MaxSide).ConfigureAwait(false);
            world.RunOnMainThread(() => SetImage(cached, picture));
        }
        catch (Exception e) when (WebPictures.IsFailure(e))
        {
            world.RunOnMainThread(() => Fail(address, kind, cached, e));
        }
    }

    void SetImage(CachedImage cached, SKBitmap picture)
    {
        using (picture)
        {
            if (IsDestroyed) return;
            cached.Picture = SKImage.FromBitmap(picture);
        }
        cached.Loaded?.Invoke(cached.Picture);
        cached.Loaded = null;
    }

    void Fail(string address, string kind, CachedImage cached, Exception reason)
    {
        if (IsDestroyed) return;
        Main.TraceLog($"Campaign {kind} {address}: {reason.Message}");
        cached.Failures++;
        World.Tweens.Start(Node, new Sequence().Wait(RetrySeconds).Call(() => StartLoading(address, kind, cached)));
    }

    protected override void Destroyed()
    {
        foreach (var cached in all.Values) cached.Picture?.Dispose();
    }
}
