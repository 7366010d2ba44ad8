using SkiaSharp;

namespace Vexillora.Client.Core;

/// <summary>
/// An image from the network: <c>&lt;netpicture url="#SERVER/maps/hu.png" w="120" h="80"/&gt;</c>. Its child elements are shown until
/// it is loaded.
/// </summary>
[LayoutExtension]
public sealed class NetPicture : Picture
{
    /// <summary>Largest width and height of an image in pixels, and number of further attempts after a failed download.</summary>
    const int MaxSide = 4096, MaxRetries = 3;
    const double RetrySeconds = 3;

    string url = "";

    public NetPicture() : base("netpicture") => Add<Downloader>();

    static void Register() => Layouts.ElementFactories["netpicture"] = () => new NetPicture();

    /// <summary>Web address of the image. "#SERVER/…" is a file on the game's server.</summary>
    public string Url
    {
        get => url;
        set
        {
            if (url == value) return;
            url = value;
            Show(null);
            if (Get<Downloader>() is { IsShown: true } downloader) downloader.Start();
        }
    }

    /// <summary>Called after the download, with true if the image is shown and false if it couldn't be loaded.</summary>
    public Action<bool>? Done { get; set; }

    protected override bool SetAttribute(string attribute, string value)
    {
        if (attribute != "url") return base.SetAttribute(attribute, value);
        Url = value;
        return true;
    }

    void Show(SKImage? picture)
    {
        var old = Image;
        Image = picture;
        old?.Dispose();
        foreach (var placeholder in Elements) placeholder.SetActive(picture is null);
    }

    /// <summary>Downloads the image when the element is first shown, and retries up to three times.</summary>
    sealed class Downloader : Component
    {
        string requestedUrl = "";
        int retries;

        NetPicture Owner => (NetPicture)Node;

        protected override void Shown() => Start();

        protected override void Destroyed() => Owner.Show(null);

        /// <summary>Starts the download, unless this address is already loaded or loading.</summary>
        public void Start()
        {
            if (Owner.Url == requestedUrl) return;
            requestedUrl = Owner.Url;
            retries = 0;
            CancelCall(nameof(Download));
            if (requestedUrl != "") Download();
        }

        void Download() => _ = Load(World, requestedUrl);

        async Task Load(World world, string address)
        {
            try
            {
                var picture = await WebPictures.Load(address, MaxSide).ConfigureAwait(false);
                world.RunOnMainThread(() => Take(address, picture));
            }
            catch (Exception e) when (WebPictures.IsFailure(e))
            {
                world.RunOnMainThread(() => Fail(address, e));
            }
        }

        /// <summary>Shows the downloaded image, unless another address has been set meanwhile.</summary>
        void Take(string address, SKBitmap picture)
        {
            using (picture)
            {
                if (IsDestroyed || address != requestedUrl) return;
                Owner.Show(SKImage.FromBitmap(picture));
            }
            Owner.Done?.Invoke(true);
        }

        void Fail(string address, Exception reason)
        {
            if (IsDestroyed || address != requestedUrl) return;
            Main.TraceLog($"NetPicture: {address}: {reason.Message}");
            // Only network errors are worth a retry: a file that isn't an image won't become one.
            if (reason is not InvalidDataException && retries++ < MaxRetries) CallLater(nameof(Download), RetrySeconds);
            else Owner.Done?.Invoke(false);
        }
    }
}
