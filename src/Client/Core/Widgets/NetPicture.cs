using SkiaSharp;

namespace Vexillora.Client.Core;

/// <summary>
/// A picture from the network: <c>&lt;netpicture url="#SERVER/maps/hu.png" w="120" h="80"/&gt;</c>, or by code <c>picture.Url = …</c>.
/// What stands inside it is shown until the picture is there. It is asked for once it is seen, and three times more if that fails.
/// </summary>
[ForLayouts]
public sealed class NetPicture : Picture
{
    const int LargestSide = 4096, MostRetries = 3;
    const double RetrySeconds = 3;

    string url = "";

    public NetPicture() : base("netpicture") => Add<Fetching>();

    static void Register() => Layouts.Kinds["netpicture"] = () => new NetPicture();

    /// <summary>A web address, or "#SERVER/…" for a file of the server that the game plays on.</summary>
    public string Url
    {
        get => url;
        set
        {
            if (url == value) return;
            url = value;
            Show(null);
            if (Get<Fetching>() is { IsShown: true } fetching) fetching.Start();
        }
    }

    /// <summary>Hears the end: whether the picture came, or was given up.</summary>
    public Action<bool>? Done { get; set; }

    protected override bool Set(string attribute, string value)
    {
        if (attribute != "url") return base.Set(attribute, value);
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

    sealed class Fetching : Component
    {
        string wanted = "";
        int retries;

        NetPicture Owner => (NetPicture)Node;

        protected override void Shown() => Start();

        protected override void Destroyed() => Owner.Show(null);

        /// <summary>What is there or on its way isn't asked for again.</summary>
        public void Start()
        {
            if (Owner.Url == wanted) return;
            (wanted, retries) = (Owner.Url, 0);
            CancelCall(nameof(Ask));
            if (wanted != "") Ask();
        }

        void Ask() => _ = Load(World, wanted);

        async Task Load(World world, string address)
        {
            try
            {
                var picture = await WebPictures.Load(address, LargestSide).ConfigureAwait(false);
                world.Later(() => Take(address, picture));
            }
            catch (Exception e) when (WebPictures.IsFailure(e))
            {
                world.Later(() => Fail(address, e));
            }
        }

        void Take(string address, SKBitmap picture)
        {
            using (picture)
            {
                if (Gone || address != wanted) return;
                Owner.Show(SKImage.FromBitmap(picture));
            }
            Owner.Done?.Invoke(true);
        }

        void Fail(string address, Exception reason)
        {
            if (Gone || address != wanted) return;
            Main.TraceLog($"NetPicture: {address}: {reason.Message}");
            // What is no picture won't become one.
            if (reason is not InvalidDataException && retries++ < MostRetries) CallLater(nameof(Ask), RetrySeconds);
            else Owner.Done?.Invoke(false);
        }
    }
}
