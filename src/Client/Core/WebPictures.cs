using SkiaSharp;

namespace Vexillora.Client.Core;

/// <summary>Downloads images, and rejects files that are too large or aren't images.</summary>
public static class WebPictures
{
    const int MaxFileBytes = 20 << 20;

    static readonly HttpClient client = new() { Timeout = TimeSpan.FromSeconds(30), MaxResponseContentBufferSize = MaxFileBytes };

    /// <summary>Downloads the file at a web address. Tests replace this function.</summary>
    public static Func<string, Task<byte[]>> Fetch { get; set; } = client.GetByteArrayAsync;

    /// <summary>
    /// Downloads and decodes an image on a background thread. Throws if that fails, or if a side is longer than "maxSide" pixels; see
    /// <see cref="IsFailure"/>.
    /// </summary>
    public static Task<SKBitmap> Load(string address, int maxSide) => Task.Run(async () =>
    {
        if (!WebAddress.TryParse(address, out var uri)) throw new InvalidDataException($"\"{address}\" isn't a web address");
        return Read(await Fetch(uri.AbsoluteUri).ConfigureAwait(false), maxSide);
    });

    /// <summary>Whether this exception, thrown by <see cref="Load"/>, means that the image couldn't be loaded.</summary>
    public static bool IsFailure(Exception e) => e is HttpRequestException or TaskCanceledException or InvalidDataException or IOException;

    static SKBitmap Read(byte[] file, int maxSide)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        if (codec is not { Info: { Width: > 0, Height: > 0 } info } || Math.Max(info.Width, info.Height) > maxSide)
            throw new InvalidDataException("the file isn't an image, or it is too large");
        var format = info.WithColorType(SKColorType.Rgba8888).WithAlphaType(SKAlphaType.Premul);
        return SKBitmap.Decode(codec, format) ?? throw new InvalidDataException("the image is damaged");
    }
}
