using SkiaSharp;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>
/// Part of UserInterface that draws half-transparent elements, each on a surface of its own first. Without a graphics card, large surfaces are
/// reused, because creating one takes longer than drawing on it.
/// </summary>
public sealed partial class UserInterface
{
    /// <summary>Offscreen surfaces with at least this many pixels are kept, and reused for the next half-transparent element.</summary>
    const int MinReusedSize = 200_000;

    readonly Stack<SKSurface> fadingSurfaces = [];

    /// <summary>Whether the surfaces for half-transparent elements were used since the last frame. If not, they are freed.</summary>
    bool hasFaded;

    /// <summary>Starts to draw a half-transparent element on an offscreen surface.</summary>
    /// <param name="canvas">Receives the canvas to draw on until <see cref="EndFading"/>.</param>
    /// <returns>The surface to pass to <see cref="EndFading"/>; null if a layer of Skia's own is used instead.</returns>
    SKSurface? BeginFading(ref SKCanvas canvas, float opacity)
    {
        var area = canvas.DeviceClipBounds;
        if (Skia is not SkiaInMemory || area.Width * area.Height < MinReusedSize)
        {
            using var paint = MakeOpacityPaint(opacity);
            canvas.SaveLayer(paint);
            return null;
        }
        hasFaded = true;
        var surface = fadingSurfaces.TryPop(out var known) ? known : Skia.CreateLayer(windowSize.Width, windowSize.Height);
        surface.Canvas.Save();
        surface.Canvas.ClipRect(area);
        surface.Canvas.Clear(SKColors.Transparent);
        surface.Canvas.SetMatrix(canvas.TotalMatrix);
        canvas = surface.Canvas;
        return surface;
    }

    /// <summary>Draws the offscreen surface with the finished element onto the canvas, with the element's opacity.</summary>
    /// <param name="canvas">The canvas that was used before <see cref="BeginFading"/>.</param>
    void EndFading(SKCanvas canvas, SKSurface? surface, float opacity)
    {
        if (surface is null)
        {
            canvas.Restore();
            return;
        }
        surface.Canvas.RestoreToCount(1);
        using var paint = MakeOpacityPaint(opacity);
        using var pixels = surface.PeekPixels();
        using var picture = SKImage.FromPixels(pixels); // drawing the surface itself would copy it first
        canvas.Save();
        canvas.ResetMatrix();
        canvas.DrawImage(picture, 0, 0, SKSamplingOptions.Default, paint);
        canvas.Restore();
        fadingSurfaces.Push(surface);
    }

    void FreeFadingSurfaces()
    {
        if (!hasFaded)
            while (fadingSurfaces.TryPop(out var surface)) surface.Dispose();
        hasFaded = false;
    }

    static SKPaint MakeOpacityPaint(float opacity) => new() { Color = SKColors.White.WithAlpha((byte)MathF.Round(255 * opacity)) };
}
