using SkiaSharp;

namespace Vexillora.Engine.Graphics;

/// <summary>Draws the user interface with Skia: on the graphics card, or in main memory if there is none.</summary>
public interface ISkia : IDisposable
{
    /// <summary>Creates a transparent surface that keeps its content between frames. Draw on it only within <see cref="Use"/>.</summary>
    SKSurface CreateLayer(int width, int height);

    /// <summary>
    /// Runs an action that draws on surfaces from <see cref="CreateLayer"/>. Drawing on them is allowed only within such an action. Calls can be
    /// nested.
    /// </summary>
    void Use(Action draw);

    /// <summary>Draws parts of a window-sized surface into the window. "drawAbove" is called for each part, to draw what lies on top.</summary>
    void DrawOnWindow(SKSurface layer, IReadOnlyList<SKRectI> parts, Action<SKCanvas> drawAbove);

    /// <summary>Wraps a texture as an image that Skia can draw. Dispose of the image before the texture is changed or disposed of.</summary>
    SKImage WrapTexture(GpuTexture texture);
}
