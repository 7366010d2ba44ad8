using SkiaSharp;
using Vexillora.Client.Miniatures.Land;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Map;

/// <summary>Downloads the image that replaces the background of the map in some matches.</summary>
public sealed class ExternalMapLoader : Component
{
    /// <summary>Largest width and height of the image, in pixels.</summary>
    const int MaxSide = 8192;

    /// <summary>Number of failed downloads of the image, and maximum number of retries.</summary>
    public int retryCnt, maxRetryCnt = 3;

    /// <summary>Task that downloads the image. It is complete if no download is running.</summary>
    public Task Loading { get; private set; } = Task.CompletedTask;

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
            var picture = await WebPictures.Load(url, MaxSide).ConfigureAwait(false);
            World.RunOnMainThread(() => Show(picture));
        }
        catch (Exception e) when (WebPictures.IsFailure(e))
        {
            World.RunOnMainThread(() => TryAgain(e.Message));
        }
    }

    void TryAgain(string reason)
    {
        if (IsDestroyed) return;
        Main.TraceLog("ExternalMapLoader.Error");
        Main.TraceLog(reason);
        retryCnt++;
        CallLater(nameof(StartLoading), 3);
    }

    void Show(SKBitmap picture)
    {
        if (IsDestroyed)
        {
            picture.Dispose(); // the map was closed meanwhile
            return;
        }
        Main.TraceLog("ExternalMapLoader.GetRequest Done");
        var (width, height) = MapView.Cover(picture.Width, picture.Height);
        var background = (Model3D)Node;
        background.Material = Materials.Picture(new Texture(picture, TextureUse.Smooth | TextureUse.Mipmaps | TextureUse.Anisotropic));
        background.Mesh = Meshes.Flat(width, height);
    }
}
