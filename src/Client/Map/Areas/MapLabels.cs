using System.Numerics;
using SkiaSharp;
using Vexillora.Client.Miniatures.Land;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Map.Areas;

/// <summary>Creates icons, plates and texts for the map. They face the camera and are drawn in front of everything else.</summary>
static class MapLabels
{
    /// <summary>Texture pixels per unit of the map, enough for a sharp image in large windows.</summary>
    const int Resolution = 256;

    /// <summary>
    /// Distance by which labels are moved towards the camera, so that nothing covers them. This doesn't change their position on the screen, because
    /// the camera is orthographic.
    /// </summary>
    const float CameraOffset = 1.6f;

    static readonly SKColor Ink = new(0xFF3B2312);
    static readonly Material Paint = Materials.Picture(Texture.White);
    static readonly Dictionary<string, Texture> Painted = [];

    /// <summary>Creates a label that shows an icon of the interface.</summary>
    public static Model3D CreateIcon(string name, float size, Vector3 at) =>
        CreateLabel(name, GetTexture(name, size, size, (canvas, r) => GameClient.Interface.Painter.Icons.Draw(canvas, name, r)), size, size, at);

    /// <summary>Creates an empty cream-coloured plate. Width and height are in map units.</summary>
    public static Model3D CreatePlate(float width, float height, Vector3 at) =>
        CreateLabel("Plate", GetTexture($"plate {width}", width, height, PaintPlate), width, height, at);

    /// <summary>Creates a plate with a number on it.</summary>
    public static Model3D CreateNumber(int number, float width, float height, Vector3 at) => CreateLabel("Plate", GetTexture($"number {number}", width, height, (canvas, r) =>
    {
        PaintPlate(canvas, r);
        using var paint = new SKPaint { Color = Ink, IsAntialias = true };
        using var font = new SKFont(GameClient.Interface.Painter.Typesetter.GetTypeface(800), r.Height * .56f) { Subpixel = true };
        canvas.DrawText($"{number}", r.MidX, r.MidY + font.Size * .36f, SKTextAlign.Center, font, paint);
    }), width, height, at);

    /// <summary>Creates a rectangle of one colour, for example to underline a name. It is white until the shader value "tint" is set.</summary>
    public static Model3D CreateBar(float width, float height, Vector3 at) => CreateLabel("Bar", Texture.White, width, height, at + MapView.ToPlayer * .01f);

    public static Text3D CreateText(string text, float lineHeight, float maxWidth, Vector3 at) => new("Text")
    {
        LineHeight = lineHeight,
        MaxWidth = maxWidth,
        Colour = Ink,
        Rotation = MapView.Facing,
        Position = at + MapView.ToPlayer * (CameraOffset + .02f),
        Text = text,
    };

    static Model3D CreateLabel(string name, Texture picture, float width, float height, Vector3 at)
    {
        var sign = new Model3D(name, Meshes.Upright(width, height), Paint) { Rotation = MapView.Facing, Position = at + MapView.ToPlayer * CameraOffset };
        sign.Uniforms.Set("picture", picture);
        return sign;
    }

    static Texture GetTexture(string name, float width, float height, Action<SKCanvas, SKRect> paint)
    {
        if (Painted.TryGetValue(name, out var texture)) return texture;
        return Painted[name] = Texture.Painted(() =>
        {
            var bitmap = new SKBitmap(new SKImageInfo((int)(width * Resolution), (int)(height * Resolution), SKColorType.Rgba8888, SKAlphaType.Premul));
            using var canvas = new SKCanvas(bitmap);
            paint(canvas, SKRect.Create(bitmap.Width, bitmap.Height));
            return bitmap;
        }, TextureUse.Smooth | TextureUse.Mipmaps);
    }

    static void PaintPlate(SKCanvas canvas, SKRect r)
    {
        const float unit = Resolution / 84f; // the sizes below are in pixels of a window 720 pixels high, which shows a map unit roughly 84 pixels wide
        r.Inflate(-4 * unit, -4 * unit);
        using var plate = new SKRoundRect(r, 6 * unit);
        using var paint = new SKPaint { IsAntialias = true };
        using (paint.ImageFilter = SKImageFilter.CreateDropShadowOnly(0, 1.6f * unit, 1.3f * unit, 1.3f * unit, new SKColor(30, 15, 5, 150)))
            canvas.DrawRoundRect(plate, paint);
        paint.ImageFilter = null;
        using (paint.Shader = SKShader.CreateLinearGradient(new(0, r.Top), new(0, r.Bottom), [new(0xFFFFF6DF), new(0xFFE9D5AC)], SKShaderTileMode.Clamp))
            canvas.DrawRoundRect(plate, paint);
        paint.Shader = null;
        paint.IsStroke = true;
        paint.StrokeWidth = 1.5f * unit;
        paint.Color = new SKColor(0xFF5A3A1E);
        canvas.DrawRoundRect(plate, paint);
    }
}
