using SkiaSharp;

namespace Vexillora.Client.Economy;

/// <summary>Draws a warm glow behind a highlighted element. In a layout: <c>&lt;art art="lanternlight"/&gt;</c>.</summary>
[LayoutExtension]
static class LanternLight
{
    static readonly SKColor[] light = [new(0xD0FFE9A0), new(0x80FFD97A), new(0x00FFD97A)];

    static void Register() => Art.Register("lanternlight", (canvas, place, _, _) =>
    {
        var shape = SKMatrix.CreateScale(place.Width / 2, place.Height / 2).PostConcat(SKMatrix.CreateTranslation(place.MidX, place.MidY));
        using var paint = new SKPaint { Shader = SKShader.CreateRadialGradient(default, 1, light, [0, .5f, 1], SKShaderTileMode.Clamp, shape) };
        canvas.DrawRect(place, paint);
        paint.Shader.Dispose();
    });
}
