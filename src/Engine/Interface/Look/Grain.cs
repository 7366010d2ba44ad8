using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>Creates repeating textures for materials such as wood. Each is computed only once, because noise shaders are slow.</summary>
static class Grain
{
    const int Size = 256;

    /// <summary>Creates a repeating texture of light and dark spots.</summary>
    /// <param name="fx">Horizontal frequency of the noise. Lower values give longer spots.</param>
    /// <param name="fy">Vertical frequency of the noise.</param>
    /// <param name="fibre">Strength of the fine noise that differs from pixel to pixel.</param>
    public static SKShader Shader(float seed, float fx, float fy, float strength, float fibre)
    {
        using var noise = SKShader.CreatePerlinNoiseFractalNoise(fx, fy, 4, seed, new SKPointI(Size, Size));
        using var bitmap = new SKBitmap(new SKImageInfo(Size, Size, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        using (var canvas = new SKCanvas(bitmap)) using (var paint = new SKPaint { Shader = noise, BlendMode = SKBlendMode.Src }) canvas.DrawPaint(paint);
        var random = new Random((int)seed);
        var pixels = bitmap.Pixels;
        for (var i = 0; i < pixels.Length; i++)
        {
            var v = (pixels[i].Red - 128) / 128f + fibre * ((float)random.NextDouble() - .5f);
            var a = (byte)Math.Clamp(Math.Abs(v) * strength * 1.8f, 0, 70);
            pixels[i] = v > 0 ? new SKColor(255, 244, 214, a) : new SKColor(70, 34, 14, a);
        }
        bitmap.Pixels = pixels;
        // Drawing takes five times as long with another pixel format.
        using var quick = new SKBitmap(new SKImageInfo(Size, Size, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        bitmap.PeekPixels().ReadPixels(quick.PeekPixels());
        return SKImage.FromBitmap(quick).ToShader(SKShaderTileMode.Repeat, SKShaderTileMode.Repeat, new SKSamplingOptions(SKFilterMode.Linear));
    }
}
