using Raylib_cs;
using SkiaSharp;

namespace Vexillora.Engine.Graphics;

/// <summary>
/// Draws the user interface in main memory, then copies it to the window as a texture. With a software renderer, this needs less time and memory than
/// drawing by OpenGL.
/// </summary>
public sealed class SkiaInMemory : ISkia
{
    readonly ShaderProgram copyShader = new("screen.vert", "sheet.frag");
    SKSurface? surface;
    GpuTexture? texture;

    public SKSurface CreateLayer(int width, int height) =>
        SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul))
        ?? throw new InvalidOperationException($"There is too little memory for a layer of {width} x {height} pixels.");

    public void Use(Action draw) => draw();

    public void DrawOnWindow(SKSurface layer, IReadOnlyList<SKRectI> parts, Action<SKCanvas> drawAbove)
    {
        int width = Raylib.GetRenderWidth(), height = Raylib.GetRenderHeight();
        if (surface is null || texture is null || texture.Width != width || texture.Height != height)
        {
            FreeSurfaces();
            surface = CreateLayer(width, height);
            texture = new GpuTexture(width, height, TextureKind.Colour, TextureUse.Sharp);
        }
        using SKPixmap source = layer.PeekPixels(), painted = surface.PeekPixels();
        foreach (var part in parts)
        {
            using (var samePart = painted.ExtractSubset(part)) source.ReadPixels(samePart!, part.Left, part.Top); // DrawImage() would first copy the whole layer
            surface.Canvas.Save();
            surface.Canvas.ClipRect(part);
            drawAbove(surface.Canvas);
            surface.Canvas.Restore();
        }
        Rlgl.DrawRenderBatchActive();
        TextureUnits.Reset();
        foreach (var part in parts) texture.Fill(part, painted);
        copyShader.Use();
        copyShader.Set("picture", texture);
        GpuState.Use2D(Blending.Premultiplied);
        foreach (var part in parts)
        {
            GpuState.UseWindow(new(0, 0, width, height), part, height);
            Meshes.Screen.OnGpu.Draw();
        }
        GpuState.Restore();
    }

    public SKImage WrapTexture(GpuTexture texture)
    {
        using var bitmap = texture.Read();
        return SKImage.FromBitmap(bitmap);
    }

    public void Dispose()
    {
        FreeSurfaces();
        copyShader.Dispose();
    }

    void FreeSurfaces()
    {
        surface?.Dispose();
        texture?.Dispose();
    }
}
