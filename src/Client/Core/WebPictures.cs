using SkiaSharp;

namespace Vexillora.Client.Core;

/// <summary>Pictures from the network: of a sensible size, and nothing but pictures.</summary>
public static class WebPictures
{
    const int LargestFile = 20 << 20;

    static readonly HttpClient client = new() { Timeout = TimeSpan.FromSeconds(30), MaxResponseContentBufferSize = LargestFile };

    /// <summary>Fetches a file; tests hand in their own.</summary>
    public static Func<string, Task<byte[]>> Fetch { get; set; } = client.GetByteArrayAsync;

    /// <summary>Fetches and unpacks a picture beside the main thread. What is refused or fails ends in an exception that <see cref="IsFailure"/> knows.</summary>
    public static Task<SKBitmap> Load(string address, int largestSide) => Task.Run(async () =>
    {
        if (!WebAddress.Find(address, out var uri)) throw new InvalidDataException($"\"{address}\" is no web address");
        return Read(await Fetch(uri.AbsoluteUri).ConfigureAwait(false), largestSide);
    });

    public static bool IsFailure(Exception e) => e is HttpRequestException or TaskCanceledException or InvalidDataException or IOException;

    static SKBitmap Read(byte[] file, int largestSide)
    {
        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        if (codec is not { Info: { Width: > 0, Height: > 0 } info } || Math.Max(info.Width, info.Height) > largestSide) throw new InvalidDataException("the file is no picture that can be shown");
        return SKBitmap.Decode(codec, info.WithColorType(SKColorType.Rgba8888).WithAlphaType(SKAlphaType.Premul)) ?? throw new InvalidDataException("the picture is damaged");
    }
}
