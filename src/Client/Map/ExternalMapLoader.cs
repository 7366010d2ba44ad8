using SkiaSharp;
using Vexillora.Client.Miniatures.Land;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Map;

/// <summary>A picture from the network that lies on the table in place of its own design.</summary>
public sealed class ExternalMapLoader : Component
{
    const int LargestFile = 20 << 20, LargestSide = 8192;

    static readonly HttpClient Client = new() { Timeout = TimeSpan.FromSeconds(30), MaxResponseContentBufferSize = LargestFile };

    /// <summary>The last picture that came, for all maps.</summary>
    public static Texture? sprite;

    public int retryCnt, maxRetryCnt = 3;

    /// <summary>The last attempt.</summary>
    public Task Loading { get; private set; } = Task.CompletedTask;

    /// <summary>Fetches a file; tests hand in their own.</summary>
    public static Func<string, Task<byte[]>> Fetch { get; set; } = Client.GetByteArrayAsync;

    public void StartLoading()
    {
        if (retryCnt > maxRetryCnt)
        {
            Main.TraceLog("ExternalMapLoader. max retry count reached");
            return;
        }
        Main.TraceLog("ExternalMapLoader.StartLoading");
        if (GameEngineV2Main.gameData is { } game) Loading = GetRequest(game.mapurl);
    }

    async Task GetRequest(string url)
    {
        try
        {
            if (!WebAddress.IsWebAddress(url, out _)) throw new InvalidDataException($"\"{url}\" is no web address");
            var picture = await Task.Run(async () => Read(await Fetch(url))).ConfigureAwait(false);
            World.Later(() => Show(picture));
        }
        catch (Exception e) when (e is HttpRequestException or TaskCanceledException or InvalidDataException or IOException)
        {
            World.Later(() => TryAgain(e.Message));
        }
    }

    static SKBitmap Read(byte[] file)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        if (codec is not { Info: { Width: > 0 and <= LargestSide, Height: > 0 and <= LargestSide } info }) throw new InvalidDataException("the file is no picture that can be shown");
        return SKBitmap.Decode(codec, info.WithColorType(SKColorType.Rgba8888).WithAlphaType(SKAlphaType.Premul)) ?? throw new InvalidDataException("the picture is damaged");
    }

    void TryAgain(string reason)
    {
        if (Gone) return;
        Main.TraceLog("ExternalMapLoader.Error");
        Main.TraceLog(reason);
        retryCnt++;
        CallLater(nameof(StartLoading), 3);
    }

    void Show(SKBitmap picture)
    {
        if (Gone)
        {
            picture.Dispose(); // its map is gone too
            return;
        }
        Main.TraceLog("ExternalMapLoader.GetRequest Done");
        var (width, height) = MapView.Cover(picture.Width, picture.Height);
        sprite = new Texture(picture, TextureUse.Smooth | TextureUse.Mipmaps | TextureUse.SeenFlat);
        var shown = (Model3D)Node;
        shown.Material = Materials.Picture(sprite);
        shown.Mesh = Meshes.Flat(width, height);
    }
}
