using Raylib_cs;
using SkiaSharp;

namespace Vexillora.Engine.Graphics;

/// <summary>
/// Draws the user interface in main memory, then copies it to the window as a texture. With a software renderer, this needs less time and memory than
/// drawing by OpenGL.
/// </summary>
public sealed class SkiaInMemory : ISkia
{
    readonly ShaderProgram copy = new("screen.vert", "sheet.frag");
    SKSurface? sheet;
    GpuTexture? onCard;

    public SKSurface CreateLayer(int width, int height) =>
        SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul))
        ?? throw new InvalidOperationException($"There is no memory for a layer of {width} x {height}.");

    public void Use(Action draw) => draw();

    public void DrawOnWindow(SKSurface layer, IReadOnlyList<SKRectI> parts, Action<SKCanvas> above)
    {
        int width = Raylib.GetRenderWidth(), height = Raylib.GetRenderHeight();
        if (sheet is null || onCard is null || onCard.Width != width || onCard.Height != height)
        {
            Forget();
            sheet = CreateLayer(width, height);
            onCard = new GpuTexture(width, height, TextureKind.Colour, TextureUse.Sharp);
        }
        using SKPixmap below = layer.PeekPixels(), painted = sheet.PeekPixels();
        foreach (var part in parts)
        {
            using (var same = painted.ExtractSubset(part)) below.ReadPixels(same!, part.Left, part.Top); // drawn as an image, the whole layer would be copied
            sheet.Canvas.Save();
            sheet.Canvas.ClipRect(part);
            above(sheet.Canvas);
            sheet.Canvas.Restore();
        }
        Rlgl.DrawRenderBatchActive();
        TextureUnits.Forget();
        foreach (var part in parts) onCard.Fill(part, painted);
        copy.Use();
        copy.Set("picture", onCard);
        GpuState.Use2D(Blending.Premultiplied);
        foreach (var part in parts)
        {
            GpuState.ToWindow(new(0, 0, width, height), part, height);
            Meshes.Screen.OnGpu.Draw();
        }
        GpuState.Restore();
    }

    public SKImage WrapTexture(GpuTexture texture)
    {
        using var picture = texture.Read();
        return SKImage.FromBitmap(picture);
    }

    public void Dispose()
    {
        Forget();
        copy.Dispose();
    }

    void Forget()
    {
        sheet?.Dispose();
        onCard?.Dispose();
    }
}
