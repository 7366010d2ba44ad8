using SkiaSharp;

namespace Vexillora.Engine.Graphics;

/// <summary>Where the interface is painted: on the graphics card, or in memory where there is none.</summary>
public interface ISkia : IDisposable
{
    /// <summary>A transparent picture, to be drawn once and shown often. Draw on it within <see cref="Use"/>.</summary>
    SKSurface CreateLayer(int width, int height);

    /// <summary>All painting on layers happens inside such a call; calls may be nested.</summary>
    void Use(Action draw);

    /// <summary>Lays these parts of a layer of the window's size over what it shows already, and draws what lies above, once for each.</summary>
    void DrawOnWindow(SKSurface layer, IReadOnlyList<SKRectI> parts, Action<SKCanvas> above);

    /// <summary>
    /// A 3D picture that Skia can draw like any other. It shows what the texture holds at that time and must be
    /// disposed of before the texture.
    /// </summary>
    SKImage Show(GpuTexture texture);
}
